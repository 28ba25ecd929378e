using Kestrine.Model.Scaling;

namespace Kestrine.Game.Configuration;

/// <summary>The current level of detail, which the quality level sets.</summary>
public static class LodQualityModule
{
    static LodQualityModule() => Engine.Resetting += static () =>
    {
        Changed = null;
        LOD = Lod.One;
    };

    public static event Action<Lod>? Changed;

    public static Lod LOD
    {
        get;
        set
        {
            field = value;
            Changed?.Invoke(value);
        }
    }
}

/// <summary>Shows its object only if the current level of detail is higher than this component's level.</summary>
public sealed class LodSwitcher : Component
{
    [Authored] Lod lod = Lod.One;

    protected override void OnCreated() => LodQualityModule.Changed += Show;
    protected override void OnEnabled() => Show(LodQualityModule.LOD);

    protected override void OnDestroyed() => LodQualityModule.Changed -= Show;

    void Show(Lod shown) => Object.Active = lod < shown;
}

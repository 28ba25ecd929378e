using Kestrine.Model.Scaling;

namespace Kestrine.Game.Configuration;

/// <summary>How much of a scene the quality level shows.</summary>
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

/// <summary>Shows its object only where the quality level has more detail than this.</summary>
public sealed class LodSwitcher : Component
{
    [Authored] Lod lod = Lod.One;

    protected override void OnCreated() => LodQualityModule.Changed += Show;
    protected override void OnEnabled() => Show(LodQualityModule.LOD);

    protected override void OnDestroyed() => LodQualityModule.Changed -= Show;

    void Show(Lod shown) => Object.Active = lod < shown;
}

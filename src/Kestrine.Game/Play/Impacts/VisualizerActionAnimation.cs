using Vantor.Animation;

namespace Kestrine.Game.Play.Impacts;

/// <summary>Knows the colour in which the stage answers the music now.</summary>
public interface IVisualizerProvider
{
    Color CurrentImpactColor { get; }
}

/// <summary>Sprites that a clip moves once. They lie below the visualiser, whose colour they take.</summary>
public sealed class VisualizerActionAnimation : Component
{
    static readonly int TopColorId = Shader.Property("_TopColor"), BottomColorId = Shader.Property("_BottomColor");

    [Authored] ClipPlayer animation = null!;

    SpriteRenderer[]? spriteRenderers;
    IVisualizerProvider? visualizer;
    Action<VisualizerActionAnimation> onComplete = static _ => { };
    bool active;

    SpriteRenderer[] SpriteRenderers => spriteRenderers ??= [.. GetAllInChildren<SpriteRenderer>(true)];

    /// <summary>Looks everything up and builds it, so that the song needn't wait for it.</summary>
    public void Prepare(Action<VisualizerActionAnimation> onComplete)
    {
        this.onComplete = onComplete;
        // Everything in it hears now that it was created.
        Object.Active = true;
        Object.Active = false;
        visualizer = GetInParents<IVisualizerProvider>(true);
        animation.ClipTime = 0;
        foreach (SpriteRenderer renderer in SpriteRenderers) _ = renderer.WorldBounds;
    }

    public void SetColors(Color baseColor, Color darkColor)
    {
        foreach (SpriteRenderer renderer in SpriteRenderers)
        {
            if (renderer.SharedMaterial is not { } material || !material) continue;
            material.Properties.Set(TopColorId, baseColor);
            material.Properties.Set(BottomColorId, darkColor);
        }
    }

    public void Fire()
    {
        if (visualizer != null)
            foreach (SpriteRenderer renderer in SpriteRenderers) renderer.Color = visualizer.CurrentImpactColor.WithAlpha(renderer.Color.A);
        active = animation.Play();
    }

    protected override void OnUpdate()
    {
        if (!active || animation.IsPlaying) return;
        active = false;
        onComplete(this);
    }
}

using Vantor.Animation;

namespace Kestrine.Play.Stage;

/// <summary>Provides the current colour of the stage's impacts.</summary>
public interface IVisualizerProvider
{
    Color CurrentImpactColor { get; }
}

/// <summary>Sprites that a clip animates once. They are children of the visualiser, whose colour they take.</summary>
public sealed class VisualizerActionAnimation : VisualizerAction
{
    [Authored] ClipPlayer animation = null!;

    SpriteRenderer[] spriteRenderers = [];
    IVisualizerProvider? visualizer;
    bool active;

    /// <summary>Looks everything up and builds it, so that the song needn't wait for it.</summary>
    protected override void OnCreated()
    {
        Setup(GetInParents<IVisualizerProvider>(true));
        spriteRenderers = [.. GetAllInChildren<SpriteRenderer>(true)];
        animation.ClipTime = 0;
        foreach (var renderer in spriteRenderers) _ = renderer.WorldBounds;
    }

    public void Setup(IVisualizerProvider? visualizer) => this.visualizer = visualizer;

    public override void Fire()
    {
        if (visualizer != null)
            foreach (var renderer in spriteRenderers) renderer.Color = visualizer.CurrentImpactColor.WithAlpha(renderer.Color.A);
        animation.Play();
        // Without a clip, the action is over with the next frame.
        active = true;
    }

    protected override void OnUpdate()
    {
        if (!active || animation.IsPlaying) return;
        active = false;
        OnComplete();
    }
}

using Vantor.Animation;

namespace Kestrine.Play.Stage;

/// <summary>Provides the current colour of the stage's impacts.</summary>
public interface IVisualizerProvider
{
    Color CurrentImpactColor { get; }
}

/// <summary>Sprites that are animated once by a clip. They get their colour from the visualiser, which is one of their parents.</summary>
public sealed class VisualizerActionAnimation : VisualizerAction
{
    [Authored] ClipPlayer animation = null!;

    SpriteRenderer[] spriteRenderers = [];
    IVisualizerProvider? visualizer;
    bool active;

    /// <summary>Finds the sprites and creates their meshes now, since this would take too long during the song.</summary>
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
        // The action completes when the clip ends. If there is no clip, it completes in the next frame.
        active = true;
    }

    protected override void OnUpdate()
    {
        if (!active || animation.IsPlaying) return;
        active = false;
        OnComplete();
    }
}

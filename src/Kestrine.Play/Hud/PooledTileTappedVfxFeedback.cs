using Quillon.UI.Pools;

namespace Kestrine.Play.Hud;

/// <summary>The flash that is shown where an event's tile was collected. It then returns to its pool.</summary>
public sealed class PooledTileTappedVfxFeedback : Component
{
    [Authored] FlowMotion? ani = null;
    [Authored] SpriteRenderer? sprite = null;
    /// <summary>The flash's height on holds. On other notes, the flash is half as high as the tile.</summary>
    [Authored] float fixedHeight = 0.5f;

    protected override void OnStarted()
    {
        if (ani) ani.Settings.OnSequenceComplete.Add(Release);
    }

    void Release() => PooledGameObject.Release(Object);

    public void Show(CollectableCollectionData data)
    {
        var note = data.Interaction;
        if (sprite) sprite.Size = new(note.VisualWidth * 0.5f, note is HoldInteraction ? fixedHeight : note.VisualHeight * 0.5f);
        if (ani) ani.PlayFromStart();
    }
}

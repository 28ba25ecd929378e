namespace Quillon.UI.Scenery;

/// <summary>Makes its object's renderers draw earlier or later.</summary>
public sealed class RenderQueueSetter : Component
{
    /// <summary>Render queue for the materials. -1 adds the offset to each material's own queue instead.</summary>
    [Authored] int Queue = -1;
    [Authored] int Offset = 0;

    protected override void OnCreated()
    {
        foreach (var renderer in Object.GetAll<Renderer>())
            if (renderer.Material is { } material) material.Queue = Queue == -1 ? material.Queue + Offset : Queue;
    }
}

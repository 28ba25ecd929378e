namespace Quillon.UI.Scenery;

/// <summary>Has what its object draws drawn earlier or later.</summary>
public sealed class RenderQueueSetter : Component
{
    /// <summary>-1 moves each material by the offset.</summary>
    [Authored] int Queue = -1;
    [Authored] int Offset = 0;

    protected override void OnCreated()
    {
        foreach (var renderer in Object.GetAll<Renderer>())
            if (renderer.Material is { } material) material.Queue = Queue == -1 ? material.Queue + Offset : Queue;
    }
}

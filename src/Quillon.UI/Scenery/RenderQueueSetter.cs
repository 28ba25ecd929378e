namespace Quillon.UI.Scenery;

/// <summary>Changes the order in which its object's renderers are drawn.</summary>
public sealed class RenderQueueSetter : Component
{
    /// <summary>The render queue of the materials. If it is -1, <see cref="Offset"/> is added to each material's own queue.</summary>
    [Authored] int Queue = -1;
    [Authored] int Offset = 0;

    protected override void OnCreated()
    {
        foreach (var renderer in Object.GetAll<Renderer>())
            if (renderer.Material is { } material) material.Queue = Queue == -1 ? material.Queue + Offset : Queue;
    }
}

namespace Quillon.UI.Flow;

/// <summary>An image whose shape is drawn by a core, if it has one. Its mutators then change the shape one after another.</summary>
public class FlowImage : Image
{
    [Authored] protected FlowImageCore? flowImageCore;
    [Authored] protected List<FlowImageMutator> flowImageMutators = [];

    public bool HasCoreComponent => flowImageCore != null;

    /// <summary>The image's core and its mutators, without missing ones.</summary>
    public IEnumerable<FlowImageComponent> FlowImageComponents
    {
        get
        {
            if (flowImageCore) yield return flowImageCore;
            foreach (var mutator in flowImageMutators)
            {
                if (mutator) yield return mutator;
            }
        }
    }

    public T? GetImageComponent<T>() where T : class
    {
        if (flowImageCore is T core && flowImageCore) return core;
        foreach (var mutator in flowImageMutators)
        {
            if (mutator is T found && mutator) return found;
        }
        return null;
    }

    public void SetCore(FlowImageCore? core)
    {
        if (core) core.Image = this;
        flowImageCore = core;
        MarkAll();
    }

    public void AddMutator(FlowImageMutator? mutator)
    {
        if (!mutator) return;
        mutator.Image = this;
        flowImageMutators.Add(mutator);
        MarkAll();
    }

    public void RemoveMutator(FlowImageMutator? mutator)
    {
        if (!mutator) return;
        mutator.Image = null;
        flowImageMutators.Remove(mutator);
        MarkAll();
    }

    /// <summary>Gives the core and the mutators their reference to this image, so that templates needn't set it.</summary>
    protected override void OnValidate()
    {
        foreach (var component in FlowImageComponents)
        {
            if (!component.Image) component.Image = this;
        }
    }

    protected override bool IsShapedByOthers => flowImageCore || flowImageMutators.Count > 0;

    // Disabled components are applied, too, since they only describe the picture.
    protected override void Populate(MeshBuilder mesh)
    {
        if (!flowImageCore || flowImageCore.PreloadVertexData()) base.Populate(mesh);
        if (flowImageCore) flowImageCore.OnPopulateMesh(mesh);
        foreach (var mutator in flowImageMutators)
        {
            if (mutator) mutator.OnPopulateMesh(mesh);
        }
    }
}

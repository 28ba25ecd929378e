namespace Quillon.Hosting.Contexts;

/// <summary>A container that can also create components on its context's object, and inject whole trees of scene objects.</summary>
public sealed class DiVantorContainer : DiContainer
{
    public DiVantorContainer(DiContext context, DiContainer? parent = null) : base(parent)
    {
        Context = context;
        Bind<DiVantorContainer>().FromInstance(this);
        Bind<DiContext>().FromInstance(context);
        Bind<DiSceneLoader>().Lazy();
    }

    public DiContext Context { get; }

    public override void Inject(object? target)
    {
        if (target is SceneObject sceneObject)
            InjectSceneObject(sceneObject);
        else
            base.Inject(target);
    }

    /// <summary>Injects every component of the object and its descendants. There must be no other context among them.</summary>
    public void InjectSceneObject(SceneObject? sceneObject, bool includeInactive = true)
    {
        if (!sceneObject) return;
        foreach (var component in sceneObject.GetAllInChildren<Component>(includeInactive))
        {
            if (IsOtherContext(component))
                throw new InjectFailureException(
                    $"{typeof(DiContext).FullName} found, use DiVantorContainer.InjectSceneObjectContainingContexts" +
                    " to inject instead - for performance reasons.");
            base.Inject(component);
        }
    }

    /// <summary>Does the same as <see cref="InjectSceneObject"/>, but leaves out components that belong to other contexts.</summary>
    public void InjectSceneObjectContainingContexts(SceneObject? sceneObject, bool includeInactive = true)
    {
        if (!sceneObject) return;
        List<Component> components = [];
        AddInjectableComponentsRecursive(sceneObject, components, includeInactive);
        InjectAll(components);
    }

    internal void InjectAll(List<Component> components)
    {
        foreach (var component in components)
            if (component)
                base.Inject(component);
    }

    internal void AddInjectableComponentsRecursive(SceneObject node, List<Component> result, bool includeInactive = true)
    {
        if (HasOtherContext(node)) return;
        result.AddRange(node.Components);
        foreach (var child in node.Children)
            if (includeInactive || child.Active)
                AddInjectableComponentsRecursive(child, result, includeInactive);
    }

    internal bool HasOtherContext(SceneObject node) => node.Components.Any(IsOtherContext);

    protected override object CreateInstance(Type type, Action<object> made) =>
        type.IsAssignableTo(typeof(Component)) ? AddComponent(Context.Object, type, made) : base.CreateInstance(type, made);

    /// <summary>Adds a component, and injects it before its OnCreated. If that fails, the component is destroyed.</summary>
    internal static Component AddComponent(SceneObject sceneObject, Type type, Action<object> made) => sceneObject.Add(type, component =>
    {
        try
        {
            made(component);
        }
        catch
        {
            component.Destroy();
            throw;
        }
    });

    bool IsOtherContext(Component component) => component is DiContext && component != Context;
}

namespace Quillon.Hosting.Contexts;

/// <summary>
/// Owns a container until its scene object is destroyed. Installers add the bindings, then the services that aren't created on demand are
/// created, and then the context's components are injected.
/// </summary>
public class DiContext : Component
{
    [Authored] bool autoStart = true;
    [Authored] DiVantorInstaller[] installers = [];
    /// <summary>Whether the components of the context's own object and of its descendants are injected.</summary>
    [Authored] bool injectChildObjects = false;
    [Authored] bool findFromParentTransform = false;
    [Authored] DiContext? parentContext = null;
    [Authored] ParentDiContainerResource? parentResource = null;

    protected DiVantorContainer? container;

    /// <summary>The context's container. Null until the context has started.</summary>
    public DiVantorContainer Container => container!;

    /// <summary>Creates a context in code. If an installer fails, the context is destroyed.</summary>
    public static T Create<T>(string? name = null, IReadOnlyList<IDiInstaller>? installers = null, DiContainer? parent = null)
        where T : DiContext, new()
    {
        SceneObject holder = new(string.IsNullOrEmpty(name) ? typeof(T).Name : name, active: false);
        var sceneContext = DiSceneContext.Current;

        try
        {
            var context = holder.Add<T>();
            context.container = context.CreateContainer(parent);
            holder.Active = true;

            foreach (var installer in installers ?? [])
                context.Install(installer);
            context.InstallInstallers();
            context.container.Initialize();
            return context;
        }
        catch
        {
            DiSceneContext.Current = sceneContext;
            holder.DestroyNow();
            throw;
        }
    }

    protected override void OnCreated()
    {
        if (autoStart)
            StartContext();
    }

    protected override void OnDestroyed() => container?.Abandon();

    protected virtual void StartContext()
    {
        if (container != null) return;
        container = CreateContainer(GetParentContainer());
        try
        {
            InstallAndInjectBindings();
        }
        catch
        {
            Object.Destroy();
            throw;
        }
    }

    protected virtual DiContainer? GetParentContainer()
    {
        if (findFromParentTransform)
            parentContext = Object.GetComponentInParents<DiContext>(inclusive: false);
        if (parentContext) return parentContext.container;
        return parentResource ? parentResource.GetParentContainer() : null;
    }

    protected virtual DiVantorContainer CreateContainer(DiContainer? parent) => new(this, parent) { Name = Object.Name };

    // The components are collected before the installers add more of them, and injected after all services that aren't lazy have been
    // created.
    protected virtual void InstallAndInjectBindings()
    {
        List<Component> components = [];
        FindInjectableComponents(components);
        InstallInstallers();
        Container.Initialize();
        RemoveInstallersFromObjectsToInject(components);
        InjectComponents(components);
    }

    /// <summary>Removes the installers from the components that will be injected, since they have already been injected.</summary>
    protected virtual void RemoveInstallersFromObjectsToInject(List<Component> components) =>
        components.RemoveAll(component => Array.IndexOf(installers, component) >= 0);

    protected virtual void InjectComponents(List<Component> components) => Container.InjectAll(components);

    protected virtual void FindInjectableComponents(List<Component> result)
    {
        if (injectChildObjects)
            FindInjectableComponentsInside(Object, result);
    }

    protected void FindInjectableComponentsInside(SceneObject sceneObject, List<Component> result) =>
        Container.AddInjectableComponentsRecursive(sceneObject, result);

    protected void FindInjectableComponentsInScene(bool includeOtherScenes, List<Component> result)
    {
        foreach (var scene in Scenes.All)
            if (includeOtherScenes || scene == Object.Scene)
                foreach (var root in scene.Roots)
                    if (root.Active)
                        FindInjectableComponentsInside(root, result);
    }

    protected virtual void InstallInstallers()
    {
        foreach (var installer in installers)
            Install(installer);
    }

    protected void Install(IDiInstaller? installer)
    {
        if (!installer.Exists()) return;
        Container.Inject(installer);
        installer.InstallTo(Container);
    }
}

public interface IDiContextFactory
{
    DiContext Create();
}

/// <summary>Creates empty contexts that stay when scenes are unloaded.</summary>
public sealed class DiContextFactory : IDiContextFactory
{
    public DiContext Create()
    {
        var context = DiContext.Create<DiContext>("Di Context", [new DiInstaller()]);
        context.Object.Persistent = true;
        return context;
    }
}

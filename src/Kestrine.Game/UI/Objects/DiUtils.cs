namespace Kestrine.Game.UI.Objects;

public interface IFactory<T>
{
    T Create();
}

/// <summary>Creates injected objects, and binds types to them.</summary>
public static class DiUtils
{
    /// <summary>
    /// Creates an object with the constructor that fits the arguments, and injects its dependencies. Without arguments, the constructor's
    /// parameters are resolved, too.
    /// </summary>
    public static object Instantiate(this DiInjector injector, Type type, params object[] extraArgs) =>
        extraArgs.Length == 0 ? injector.CreateInstance(type) : injector.Inject(Activator.CreateInstance(type, extraArgs)!);

    public static T Instantiate<T>(this DiInjector injector, params object[] extraArgs) => (T)injector.Instantiate(typeof(T), extraArgs);

    public static T AddComponent<T>(this DiContainer container, SceneObject sceneObject) where T : Component, new() =>
        sceneObject.Add<T>(component => container.Inject(component));

    /// <summary>Copies a template. The copy is injected before its components' OnCreated is called.</summary>
    public static SceneObject InstantiateAndInject(this DiVantorContainer container, SceneObject template, SceneObject? parent = null) =>
        template.Instantiate(parent ? parent : container.Context.Object, prepare: container.Inject);

    /// <summary>
    /// Copies a template, and returns the copy's first component of this type. Null if there is none, although the copy exists.
    /// </summary>
    public static T? InstantiateAndInject<T>(this DiVantorContainer container, SceneObject template) where T : Component =>
        container.InstantiateAndInject(template).GetInChildren<T>(true);

    public static T InstantiateAndInject<T>(this DiVantorContainer container, T template) where T : Component =>
        container.InstantiateAndInject<T>(template.Object)!;

    /// <summary>Binds a component of the template, which is copied once for each context.</summary>
    public static DiBindingChain<T> InstantiateAndBind<T>(this DiContainer container, SceneObject? template) where T : Component =>
        template ? container.Bind<T>().FromMethod(resolving => resolving.Copy(template).GetInChildren<T>(true)!)
            : container.Bind<T>().FromNull();

    /// <summary>Copies a template and injects the copy. The copy gets a parent only if the container belongs to a scene.</summary>
    static SceneObject Copy(this DiContainer container, SceneObject template) =>
        container is DiVantorContainer inScene ? inScene.InstantiateAndInject(template) : template.Instantiate(prepare: copy =>
        {
            foreach (var component in copy.GetAllInChildren<Component>(true)) container.Inject(component);
        });

    // These methods create one copy for each context, on the layer in their name

    /// <summary>Binds an element that is always visible, unlike a screen.</summary>
    public static DiBindingChain<T> InstantiateAndBindUIHud<T>(this DiContainer container, SceneObject template) where T : Component =>
        container.BindMade(factory => factory.InstantiateUIHud<T>(template));
    public static DiBindingChain<T> InstantiateAndBindUIBottom<T>(this DiContainer container, SceneObject template) where T : Component =>
        container.BindMade(factory => factory.InstantiateUIBottom<T>(template));

    /// <summary>Binds a screen, which is hidden until it enters.</summary>
    public static DiBindingChain<T> InstantiateAndBindUIHudScreen<T>(this DiContainer container, SceneObject template) where T : UIScreen =>
        container.BindMade(factory => factory.InstantiateUIHudScreen<T>(template));
    public static DiBindingChain<T> InstantiateAndBindUITopScreen<T>(this DiContainer container, SceneObject template) where T : UIScreen =>
        container.BindMade(factory => factory.InstantiateUITopScreen<T>(template));
    public static DiBindingChain<T> InstantiateAndBindTransitionUIScreen<T>(this DiContainer container, SceneObject template)
        where T : UIScreen => container.BindMade(factory => factory.InstantiateUITransitionScreen<T>(template));

    static DiBindingChain<T> BindMade<T>(this DiContainer container, Func<VantorFactory, T?> make) where T : Component =>
        container.Bind<T>().FromMethod(resolving => make(resolving.Resolve<VantorFactory>()!)!);

    public static DiBindingChain<T> BindFromFactory<T, TFactory>(this DiContainer container) where TFactory : IFactory<T> =>
        container.Bind<T>().FromMethod(_ => container.Resolve<VantorFactory>()!.Instantiate<TFactory>().Create());
}

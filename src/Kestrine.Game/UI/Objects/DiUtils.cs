namespace Kestrine.Game.UI.Objects;

public interface IFactory<T>
{
    T Create();
}

/// <summary>Makes objects that are injected, and binds types to such objects.</summary>
public static class DiUtils
{
    /// <summary>Takes the constructor that fits the arguments, then fills in what is marked.</summary>
    public static object Instantiate(this DiInjector injector, Type type, params object[] extraArgs) =>
        injector.Inject(Activator.CreateInstance(type, extraArgs)!);

    public static T AddComponent<T>(this DiContainer container, SceneObject sceneObject) where T : Component, new() =>
        sceneObject.Add<T>(component => container.Inject(component));

    /// <summary>The copy is injected before any of its components hears that it was created.</summary>
    public static SceneObject InstantiateAndInject(this DiVantorContainer container, SceneObject template, SceneObject? parent = null) =>
        template.Instantiate(parent ? parent : container.Context.Object, prepare: container.Inject);

    /// <summary>One copy for each context.</summary>
    public static DiBindingChain<T> InstantiateAndBind<T>(this DiContainer container, SceneObject? template) where T : Component =>
        template
            ? container.Bind<T>().FromMethod(
                resolving => resolving.GetVantorContainer().InstantiateAndInject(template).GetInChildren<T>(true)!)
            : container.Bind<T>().FromNull();

    /// <summary>One copy for each context, among the huds. It is no screen, and always there.</summary>
    public static DiBindingChain<T> InstantiateAndBindUIHud<T>(this DiContainer container, SceneObject template) where T : Component =>
        container.Bind<T>().FromMethod(resolving => resolving.Resolve<VantorFactory>()!.InstantiateUIHud<T>(template)!);

    public static DiBindingChain<T> BindFromFactory<T, TFactory>(this DiContainer container) where TFactory : IFactory<T> =>
        container.Bind<T>().FromMethod(_ => container.Resolve<VantorFactory>()!.Instantiate<TFactory>().Create());
}

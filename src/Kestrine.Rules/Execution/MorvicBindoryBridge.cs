/*
 * Wraps one DiContainer and offers it as both the binding and the resolving side of the rules'
 * container. AddDiToContext builds the bridge, lets the host and then the game bind through it,
 * and finally hands it to the context. Resolving goes to the container, while injection and
 * creation go to its injector.
 */
namespace Kestrine.Rules.Execution;

/// <summary>Implements the rules' container with the dependency injection that the whole game uses.</summary>
public sealed class MorvicBindoryBridge(DiContainer container) : IMorvicDiContainer, IMorvicDiBindings
{
    /// <summary>
    /// Resolved before this class binds anything, so a new container must already supply its own
    /// injector.
    /// </summary>
    readonly DiInjector injector = container.Resolve<DiInjector>()!;

    public DiContainer Container => container;

    /// <summary>Creates the context's dependency container. The host's bindings are added before the game's.</summary>
    public static MorvicBindoryBridge AddDiToContext(MorvicContext context, IMorvicDiBindingsRegistra? externalBinder)
    {
        MorvicBindoryBridge bridge = new(new DiContainer());
        // The bridge binds itself, so that rules can take the container as a dependency.
        bridge.BindInstance<IMorvicDiContainer>(bridge);
        bridge.BindInstance<IMorvicEventDispatcher>(context.Events);
        externalBinder?.Register(bridge, context);
        context.GameSetup.GetDiBindingsRegistrar()?.Register(bridge, context);
        // On a new context, DiContainer is null until this call, so registrars must use the bridge
        // they are given. It throws if the context already has a container.
        context.SetupDiContainer(bridge);
        return bridge;
    }

    /// <summary>
    /// The container returns null for an unbound type, which becomes an exception here.
    /// </summary>
    public T Resolve<T>() where T : class => container.Resolve<T>() ?? throw NotBound(typeof(T));
    public object Resolve(Type type) => container.Resolve(type) ?? throw NotBound(type);
    public T Inject<T>(T obj) where T : class => injector.Inject(obj);
    public T CreateInstance<T>() where T : class => injector.CreateInstance<T>();
    public object CreateInstance(Type type) => injector.CreateInstance(type);

    public void Bind<TConcrete>() where TConcrete : class => container.Bind<TConcrete>();
    public void Bind<TInterface, TConcrete>() where TInterface : class where TConcrete : class, TInterface =>
        container.Bind<TInterface>().From<TConcrete>();
    public void BindBoth<TInterface, TConcrete>() where TInterface : class where TConcrete : class, TInterface =>
        container.Bind<TConcrete>().And<TInterface>();
    public void BindInstance<TInterface>(TInterface instance) where TInterface : class =>
        container.Bind<TInterface>().FromInstance(instance);
    public void RebindInstance<TInterface>(TInterface instance) where TInterface : class =>
        container.Rebind<TInterface>().FromInstance(instance);
    public object GetUnderlyingDiImplementation() => container;

    static InvalidOperationException NotBound(Type type) => new($"The rules have nothing bound for {type.FullName}");
}

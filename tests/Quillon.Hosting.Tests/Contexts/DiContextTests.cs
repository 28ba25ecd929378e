/*
 * Checks how a DiContext runs installers, creates and injects components, updates services and
 * cleans up. Components and counters append to the static list `Heard`, from which the tests read
 * the order of events. Frames lets the engine go on, which pending destructions and update calls
 * need before their effects can be checked. Several tests keep a signal outside the context, so
 * that they can still dispatch after it has gone.
 */
namespace Quillon.Hosting.Tests.Contexts;

public sealed class DiContextTests : EngineTest
{
    static readonly List<string> Heard = [];

    public DiContextTests()
    {
        // The list is static, as the components are created by the container, so it would
        // otherwise keep entries of earlier tests.
        Heard.Clear();
        // Gives the app a setup to which no installers are assigned, so each test installs what it
        // needs.
        AppLifeCycleSetup.ResourceInstance = new SceneObject("setup").Add<AppLifeCycleSetup>();
    }

    class Service;

    class Listener : Component, IDiDestroyedHandler
    {
        [Inject] readonly Service service = null!;
        [Inject] readonly Signal<int> signal = null!;

        protected override void OnCreated()
        {
            // Uses both injected fields, so it would fail if OnCreated ran before the injection.
            Heard.Add("created with " + service.GetType().Name);
            signal.Add(Listen);
        }

        /// <summary>
        /// Without this, the signal would go on calling the component after the context has gone.
        /// </summary>
        public void OnDiDestroyed() => signal.Remove(Listen);

        void Listen(int number) => Heard.Add("heard " + number);
    }

    static DiInstallerCallback Installing(Action<DiContainer> install) => new(container => install(container));

    [Fact]
    public void Components_are_injected_before_their_OnCreated_and_destroyed_with_the_context()
    {
        Signal<int> signal = new();
        var context = DiContext.Create<DiContext>("test", [Installing(container =>
        {
            container.Bind<Service>();
            container.Bind<Signal<int>>().FromInstance(signal);
            // Nobody resolves the listener: creating the context creates it on a child object
            // named after its class.
            container.Bind<Listener>().AsNewChildSceneObject();
        })]);
        Assert.Equal("test", context.Container.Name);
        Assert.True(context.Object.Find("Listener"));
        signal.Dispatch(1);
        context.Object.Destroy();
        Frames();
        signal.Dispatch(2);
        Assert.Equal(["created with Service", "heard 1"], Heard);
        // The entry that is left isn't the listener's, since "heard 2" is missing above.
        Assert.Single(signal.GetInvocationList());
    }

    [Fact]
    public void A_failing_installer_leaves_no_context_behind()
    {
        Signal<int> signal = new();
        // The parent supplies the Service and the signal that the listener in the failing session
        // needs.
        var parent = DiContext.Create<DiContext>(installers: [Installing(container =>
        {
            container.Bind<Service>();
            container.Bind<Signal<int>>().FromInstance(signal);
        })]);
        var objects = SceneObject.FindAll<Component>(includeInactive: true).Length;
        Assert.Throws<IOException>(() => SessionContext.Create(Installing(container =>
        {
            container.Bind<Listener>();
            // Creates the component and lets it subscribe before the failure, so the clean-up has
            // something to undo. If it missed the listener, "heard 1" would appear below.
            Assert.NotNull(container.Resolve<Listener>());
            throw new IOException("broken");
        }), parent.Container));
        Assert.False(SessionContext.Exists);
        signal.Dispatch(1);
        Assert.Equal(["created with Service"], Heard);
        Frames();
        Assert.Equal(objects, SceneObject.FindAll<Component>(includeInactive: true).Length);
        // The failed session must not count as existing, or this call would be refused.
        Assert.NotNull(SessionContext.Create(null, parent.Container));
    }

    class Needs : Component { [Inject] readonly Service service = null!; public override string ToString() => service.ToString()!; }

    [Fact]
    public void A_component_that_cannot_be_injected_is_destroyed()
    {
        var context = DiContext.Create<DiContext>();
        context.Container.Bind<Needs>();
        // Service isn't bound yet, so injection fails when the component has already been added to
        // the context's object. It must be gone after the next frame, and a later attempt must
        // succeed.
        Assert.Throws<InjectFailureException>(() => context.Container.Resolve<Needs>());
        Frames();
        Assert.False(context.Object.TryGet(out Needs? _));
        context.Container.Bind<Service>();
        Assert.NotNull(context.Container.Resolve<Needs>());
    }

    class Counter(string name) : IUpdatableBehaviour, ILateUpdatableBehaviour
    {
        public Action Updating = () => { };

        public void Update()
        {
            Heard.Add(name);
            Updating();
        }

        public void LateUpdate() => Heard.Add("late " + name);
    }

    [Fact]
    public void Services_are_updated_in_order_even_if_some_are_added_or_removed_meanwhile()
    {
        var context = DiContext.Create<DiContext>();
        // One DiVantorBehaviour serves both interfaces.
        context.Container.Bind<IDiUpdater>().And<IDiLateUpdater>().From<DiVantorBehaviour>();
        var updater = context.Container.Resolve<IDiUpdater>()!;
        Counter a = new("a"), b = new("b"), c = new("c");
        // In the first frame b is removed before its turn and c has to wait, which leaves "a". In
        // the second, a repeats both calls, and c still runs just once.
        a.Updating = () =>
        {
            updater.RemoveUpdatable(b);
            updater.AddUpdatable(c);
        };
        updater.AddUpdatable(a);
        updater.AddUpdatable(b);
        context.Container.Resolve<IDiLateUpdater>()!.AddLateUpdatable(a);
        Frames(2);
        Assert.Equal(["a", "late a", "a", "c", "late a"], Heard);
    }

    [Fact]
    public void Copies_are_injected_before_their_OnCreated_is_called()
    {
        // The original is inactive, so its listener's OnCreated doesn't run without injection. The
        // copy is inactive too, until it is activated below. The listener sits on a child to show
        // that injection reaches the whole hierarchy.
        SceneObject original = new("original", active: false);
        new SceneObject("child", original).Add<Listener>();
        var context = DiContext.Create<DiContext>();
        context.Container.Bind<Service>();
        context.Container.Bind<Signal<int>>();
        var copy = context.Container.Resolve<DiInjector>()!.Instantiate(original)!;
        copy.Active = true;
        Assert.Equal(["created with Service"], Heard);
    }

    [Fact]
    public void Instantiate_returns_the_right_component_if_the_object_has_several_of_the_same_class()
    {
        SceneObject original = new("original");
        original.Add<Needs>();
        // This component has index 1. A search by class alone would return the one at index 0.
        var second = original.Add<Needs>();
        var context = DiContext.Create<DiContext>();
        context.Container.Bind<Service>();
        var injector = context.Container.Resolve<DiInjector>()!;
        // Both overloads of Instantiate must map the component to the one at the same index in the
        // copy.
        foreach (var copy in (Needs[])[injector.Instantiate(second)!, injector.Instantiate(second, default, default)!])
            Assert.Same(copy.Object.Components[1], copy);
    }
}

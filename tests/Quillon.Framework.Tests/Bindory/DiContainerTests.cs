/*
 * Checks how a DiContainer binds, creates, injects and destroys objects. xUnit makes a new
 * instance of the class for each test, so each one starts with its own container. A test first
 * binds types, then lets Initialize create the eager singletons or Resolve create objects on
 * demand, and compares identities to see what is shared. The small nested classes form the
 * dependency graphs, with injection through fields, constructors and methods.
 */
namespace Quillon.Framework.Tests.Bindory;

public sealed class DiContainerTests
{
    readonly DiContainer container = new() { Name = "test" };

    interface IA;
    interface IB;
    class A : IA, IB;
    class NeedsA { [Inject] public A A = null!; }
    class NeedsNeedsA(NeedsA inner) { public NeedsA Inner => inner; }

    [Fact]
    public void One_instance_is_resolved_for_all_its_types_even_from_child_containers()
    {
        container.Bind<IA>().And<IB>().From<A>();
        DiContainer child = new(container);
        object a = child.Resolve<IA>()!;
        Assert.Same(a, container.Resolve<IB>());
        // Just the two interfaces are keys of the binding. The class A itself isn't one, and
        // resolving an unbound type gives null instead of throwing.
        Assert.Null(child.Resolve<A>());
    }

    [Fact]
    public void Resolving_an_existing_instance_allocates_nothing()
    {
        container.Bind<IA>().AndBindWithId<A>("id").From<A>();
        DiContainer child = new(container);
        // Covers two hits and a miss in one call: IB isn't bound, so the result is null if both
        // keys give the same object. Otherwise it is `this`, which makes Assert.Null fail.
        object? Ask() => child.Resolve<IA>() == child.Resolve<A>("id") ? child.Resolve<IB>() : this;
        // This call creates the instance of A, so that the measured one does nothing but look it
        // up.
        Ask();
        Assert.Equal(0, AllocatedBytes.Of(() => Assert.Null(Ask())));
    }

    [Fact]
    public void Only_injected_singletons_that_are_not_lazy_are_created_during_initialisation()
    {
        List<string> made = [];
        A Make(string name)
        {
            made.Add(name);
            return new A();
        }
        // Initialize has to inject "eager", so it must create it. The other three wait for
        // Resolve: "lazy" is put off explicitly, "ready" comes from FromMethod without injection,
        // and "new" has no single instance.
        container.BindWithId<A>("eager").FromMethodInjected(_ => Make("eager"));
        container.BindWithId<A>("lazy").Lazy().FromMethodInjected(_ => Make("lazy"));
        container.BindWithId<A>("ready").FromMethod(_ => Make("ready"));
        container.BindWithId<A>("new").NotSingle().FromMethod(_ => Make("new"));
        container.Initialize();
        Assert.Equal(["eager"], made);
        // Each id is resolved twice: the objects differ for "new" and are the same for the three
        // singletons.
        foreach (var id in new[] { "eager", "lazy", "ready", "new" })
            Assert.Equal(id == "new", container.Resolve<A>(id) != container.Resolve<A>(id));
    }

    [Fact]
    public void Constructors_and_members_are_injected_by_type_or_id()
    {
        container.Bind<A>();
        container.Bind<NeedsA>();
        container.Bind<NeedsNeedsA>();
        container.Initialize();
        Assert.Same(container.Resolve<A>(), container.Resolve<NeedsNeedsA>()!.Inner.A);
    }

    [Fact]
    public void A_resolved_array_contains_the_objects_of_all_bindings_in_order()
    {
        A a = new();
        container.BindCollection<IA>().FromInstance(a);
        container.Bind<A>().AndCollection<IA>();
        // The order follows the bindings: first the given instance, then the singleton of A, which
        // is the same object that Resolve<A> returns.
        Assert.Equal([a, container.Resolve<A>()!], container.Resolve<IA[]>()!);
        // NeedsA doesn't implement IA, so it can't be an element of the collection, and this is
        // found when binding rather than when resolving.
        Assert.Throws<BindingFailureException>(() => container.Bind<NeedsA>().AndCollection<IA>());
    }

    class Generic<T>;
    class GenericFactory : DiObjectFactory
    {
        public object? Create(DiContainer container, Type type) => type == typeof(Generic<bool>) ? null : Activator.CreateInstance(type);
    }

    [Fact]
    public void A_binding_of_an_open_generic_type_resolves_all_its_closed_types()
    {
        container.Bind(typeof(Generic<>), new GenericFactory());
        Assert.NotNull(container.Resolve<Generic<int>>());
        // What the factory makes isn't kept, so two requests give two objects.
        Assert.NotSame(container.Resolve<Generic<string>>(), container.Resolve<Generic<string>>());

        // A type that the factory doesn't make is resolved by the parent container.
        DiContainer child = new(container);
        child.Bind(typeof(Generic<>), new GenericFactory());
        // The factories of both containers return null for this type, so the result is null. Once
        // the closed type itself is bound in the parent, both containers give its single instance.
        Assert.Null(child.Resolve<Generic<bool>>());
        container.Bind<Generic<bool>>();
        Assert.Same(container.Resolve<Generic<bool>>(), child.Resolve<Generic<bool>>());
    }

    [Fact]
    public void A_missing_dependency_is_reported_unless_it_is_optional_or_bound_to_null()
    {
        var failure = Assert.Throws<InjectFailureException>(() => container.Inject(new NeedsA()));
        Assert.Contains("NeedsA.A", failure.Message);
        Assert.Equal("A", failure.MemberInfo!.Name);

        OptionalA optional = new();
        container.Inject(optional);
        Assert.Null(optional.A);

        // A binding to null satisfies a required member, which threw above while there was no
        // binding at all.
        container.Bind<A>().FromNull();
        container.Inject(new NeedsA());
    }

    /// <summary>
    /// The field starts with an object so that the test can see injection overwrite it with null.
    /// </summary>
    class OptionalA { [Inject(Optional = true)] public A? A = new(); }

    class Flaky
    {
        /// <summary>
        /// Static because the container creates the object, so the test has no instance to
        /// configure beforehand.
        /// </summary>
        public static bool Fails;
        [Inject] void Init(A a) => _ = Fails ? throw new IOException("not yet") : a;
    }

    [Fact]
    public void A_type_whose_creation_failed_can_be_resolved_later()
    {
        container.Bind<A>();
        container.Bind<Flaky>();
        Flaky.Fails = true;
        // Many failures in a row would reveal state left behind by a failed creation, such as a
        // depth count that only grows: a later attempt would then throw something other than
        // IOException.
        for (var i = 0; i < 150; i++)
            Assert.Throws<IOException>(() => container.Resolve<Flaky>());
        Flaky.Fails = false;
        Assert.NotNull(container.Resolve<Flaky>());
    }

    /// <summary>
    /// Three kinds of cycle: Chicken and Egg need each other in their constructors, First and
    /// Second in fields, while Builder and Tool mix the two.
    /// </summary>
    class Chicken(Egg egg) { public Egg Egg => egg; }
    class Egg(Chicken chicken) { public Chicken Chicken => chicken; }
    class First { [Inject] public Second Second = null!; }
    class Second { [Inject] public First First = null!; }
    class Builder(Tool tool) { public Tool Tool => tool; }
    class Tool { [Inject] public Builder Builder = null!; }

    [Fact]
    public void Only_circular_dependencies_through_a_constructor_are_refused()
    {
        container.Bind<First>();
        container.Bind<Second>();
        // A cycle of fields can be closed because the object exists before its fields are set:
        // Second gets the First that is still being injected.
        Assert.Same(container.Resolve<First>(), container.Resolve<Second>()!.First);

        // Lazy keeps Initialize below from creating this pair, so that its exception is about
        // Builder and Tool.
        container.Bind<Chicken>().Lazy();
        container.Bind<Egg>().Lazy();
        Assert.Contains("infinite dependency", Assert.Throws<BindingFailureException>(() => container.Resolve<Egg>()).Message);
        Assert.NotNull(container.Resolve<First>());

        // One constructor in the cycle is enough: Builder can't exist before it gets its Tool,
        // whose field in turn needs the Builder.
        container.Bind<Builder>();
        container.Bind<Tool>();
        Assert.Contains("Circular dependency", Assert.Throws<BindingFailureException>(container.Initialize).Message);
    }

    class Base
    {
        public readonly List<string> Calls = [];
        [Inject] protected virtual void Init() => Calls.Add("base");
    }
    class Derived : Base
    {
        [Inject] protected override void Init() => Calls.Add("override");
        [Inject] void InitDerived() => Calls.Add("derived");
    }
    /// <summary>
    /// Two injected methods declared by one class are refused. Derived is accepted because its
    /// override counts as the method of Base, which leaves InitDerived as its only own one.
    /// </summary>
    class Greedy
    {
        [Inject] void One() { }
        [Inject] void Two() { }
    }

    [Fact]
    public void Injected_methods_of_base_classes_run_first_and_overrides_run_only_once()
    {
        Derived derived = new();
        container.Inject(derived);
        Assert.Equal(["override", "derived"], derived.Calls);
        Assert.Throws<BindingFailureException>(() => container.Inject(new Greedy()));
    }

    [Fact]
    public void Contradictory_bindings_are_refused()
    {
        container.Bind<A>().FromInstance(new A());
        Assert.Throws<BindingFailureException>(() => container.Bind<A>());
        // The ids 1 and 2 keep these bindings apart from the one above, so what is refused is the
        // second source or the late NotSingle, not a duplicate key.
        Assert.Throws<InvalidOperationException>(() => container.BindWithId<A>(1).FromInstance(new A()).FromMethod(_ => new A()));
        Assert.Throws<InvalidOperationException>(() => container.BindWithId<A>(2).FromMethod(_ => new A()).NotSingle());
        // Destroy is refused before Initialize, and Initialize may run just once. Its message
        // contains the container's name.
        Assert.Throws<InvalidOperationException>(container.Destroy);
        container.Initialize();
        Assert.Contains("test", Assert.Throws<InvalidOperationException>(container.Initialize).Message);
    }

    [Fact]
    public void Bindings_of_a_linked_container_are_added_but_never_replace_existing_ones()
    {
        DiContainer other = new();
        A mine = new(), theirs = new();
        container.Bind<IA>().FromInstance(mine);
        other.Bind<IA>().And<IB>().FromInstance(theirs);
        // IA is bound in both containers and keeps its own instance, while IB exists only in the
        // other one and is added.
        container.LinkBindingsFrom(other, DiLinkBindingConflictStrategy.KeepOriginal);
        Assert.Same(mine, container.Resolve<IA>());
        Assert.Same(theirs, container.Resolve<IB>());
        // The linked container doesn't take over this key: a container still resolves DiContainer
        // to itself.
        Assert.Same(container, container.Resolve<DiContainer>());
        Assert.Throws<BindingFailureException>(() => container.LinkBindingsFrom(other, DiLinkBindingConflictStrategy.Throw));
    }

    class Service : IDiDestroyedHandler
    {
        public Action Ended = () => { };
        public void OnDiDestroyed() => Ended();
    }

    [Fact]
    public void Destroying_a_container_notifies_all_services_even_if_one_fails()
    {
        List<string> heard = [];
        Service failing = new() { Ended = () => throw new IOException("broken") }, last = new() { Ended = () => heard.Add("last") };
        // Nothing is bound here: being injected is enough for a handler to be notified. `last` is
        // injected twice but must be heard once.
        container.Inject(failing);
        container.Inject(last);
        container.Inject(last);
        container.Initialize();
        // The exception reaches the caller only after the remaining handlers have run. `failing`
        // was injected first, so stopping there would leave `heard` empty.
        Assert.Throws<IOException>(container.Destroy);
        Assert.Equal(["last"], heard);
        Assert.Throws<InvalidOperationException>(() => container.Inject(last));
    }

    [Fact]
    public void The_validator_refuses_to_inject_an_object_a_second_time()
    {
        DiSettings settings = new();
        // The validator is registered in the settings before the container is built with them.
        new MultipleInjectValidator().RegisterTo(settings);
        DiContainer strict = new(settings: settings);
        strict.Bind<A>();
        NeedsA target = new();
        strict.Inject(target);
        Assert.Throws<InjectFailureException>(() => strict.Inject(target));
    }
}

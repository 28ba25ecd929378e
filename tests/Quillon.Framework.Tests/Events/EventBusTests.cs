/*
 * Checks how an EventBus delivers events by their type: the order of listeners and child buses,
 * changes during a delivery, nested events, one-shot listeners, tokens and commands. Most
 * listeners write to `heard`, whose content is then compared with the expected sequence. The
 * policy for nested events is static and so outlives a test, unlike the bus and the list.
 */
namespace Quillon.Framework.Tests.Events;

public sealed class EventBusTests : IDisposable
{
    readonly EventBus bus = new("main");
    readonly List<string> heard = [];

    readonly record struct Ping(int Number);
    readonly record struct Pong;

    /// <summary>
    /// Without this reset, a policy set by one test would make nested events fail in the next.
    /// </summary>
    public void Dispose() => EventBus.NestedEventPolicy = NestedEventsPolicy.AlwaysAllow;

    /// <summary>
    /// Delegates made from the same method and object are equal, so a listener can be removed by
    /// naming its method again.
    /// </summary>
    void A(Ping ping) => heard.Add("A" + ping.Number);
    void B(Ping ping) => heard.Add("B" + ping.Number);

    [Fact]
    public void Events_reach_the_listeners_of_a_bus_before_those_of_its_child_buses()
    {
        EventBus child = new();
        child.AddListener<Ping>(B);
        bus.AddChildBusListener(child);
        bus.AddListener<Ping>(A);
        // A listener added twice runs twice, and removing it takes away just one of the two: "A2"
        // is heard once.
        bus.AddListener<Ping>(A);
        bus.AddListener<Pong>(_ => heard.Add("pong"));
        bus.Fire(new Ping(1));
        bus.RemoveListener<Ping>(A);
        bus.Fire(new Ping(2));
        // Events go from a bus down to its children but not up, so A doesn't hear 3.
        child.Fire(new Ping(3));
        Assert.Equal(["A1", "A1", "B1", "A2", "B2", "B3"], heard);
    }

    [Fact]
    public void Listeners_added_or_removed_during_a_delivery_affect_only_later_events()
    {
        var nested = false;
        bus.AddListener<Ping>(ping =>
        {
            // The flag ends the recursion, since this listener gets the nested Ping too.
            if (!nested)
            {
                nested = true;
                bus.Fire(new Ping(9));
            }
            // The nested delivery of 9 runs these lines first, when both deliveries have already
            // begun. So A still gets 9 and then 1, and B gets neither.
            bus.RemoveListener<Ping>(A);
            bus.AddListener<Ping>(B);
        });
        bus.AddListener<Ping>(A);
        bus.AddListener<Ping>(ping => heard.Add("last" + ping.Number));
        bus.Fire(new Ping(1));
        Assert.Equal(["A9", "last9", "A1", "last1"], heard);
    }

    [Fact]
    public void One_shot_and_unsubscribed_listeners_get_no_further_events()
    {
        bus.AddOneShotListener<Ping>(A);
        var token = bus.AddListenerWithToken<Ping>(B);
        bus.Fire(new Ping(1));
        token.Unsubscribe();
        // Unsubscribing a second time must do nothing.
        token.Unsubscribe();
        bus.Fire(new Ping(2));
        Assert.Equal(["A1", "B1"], heard);
        List<Type> types = [];
        bus.GetTypesListenedTo(types);
        // With its last listener gone, Ping must no longer be reported as a type listened to.
        Assert.Empty(types);
    }

    [Theory]
    [InlineData(NestedEventsPolicy.AlwaysAllow, false, false)]
    [InlineData(NestedEventsPolicy.DisallowFiringInSameEventBus, true, false)]
    [InlineData(NestedEventsPolicy.DisallowFiringInAllEventBuses, true, true)]
    public void A_policy_can_forbid_listeners_to_fire_further_events(
        NestedEventsPolicy policy, bool refusesSame, bool refusesOther)
    {
        EventBus.NestedEventPolicy = policy;
        EventBus other = new();
        Exception? same = null, foreign = null;
        bus.AddListener<Ping>(_ =>
        {
            // The exceptions are caught inside the listener, so that the outer Fire goes on and
            // both buses can be tried. Pong has no listeners, so the refusal doesn't depend on
            // there being any.
            same = Record.Exception(() => bus.Fire(new Pong()));
            foreign = Record.Exception(() => other.Fire(new Pong()));
        });
        bus.Fire(new Ping(1));
        Assert.Equal(refusesSame, same is NestedEventException);
        Assert.Equal(refusesOther, foreign is NestedEventException);
    }

    [Fact]
    public void An_exception_in_a_listener_does_not_affect_later_events()
    {
        var fails = true;
        bus.AddListener<Ping>(ping =>
        {
            if (fails)
                throw new IOException();
        });
        bus.AddListener<Ping>(A);
        // The exception passes through Fire to its caller and ends the delivery, so A doesn't hear
        // 1. The next Fire must not take the failed one for a delivery still going on.
        Assert.Throws<IOException>(() => bus.Fire(new Ping(1)));
        fails = false;
        bus.Fire(new Ping(2));
        Assert.Equal(["A2"], heard);
    }

    [Fact]
    public void Firing_an_event_allocates_nothing()
    {
        var sum = 0;
        bus.AddListener<Ping>(ping => sum += ping.Number);
        // The first Fire is a warm-up and stays outside the measurement.
        bus.Fire(new Ping(1));
        Assert.Equal(0, AllocatedBytes.Of(() => bus.Fire(new Ping(1))));
    }

    [Fact]
    public void A_registrar_can_end_subscriptions_to_event_buses_and_signals()
    {
        Signal<int> signal = new();
        SubscriptionTokenRegistrar registrar = new(this);
        registrar.Register(bus.AddListenerWithToken<Ping>(A));
        registrar.Register(signal.AddWithToken(number => heard.Add("signal" + number)));
        // One call ends both subscriptions, though their tokens come from different kinds of
        // sources.
        registrar.Unregister();
        bus.Fire(new Ping(1));
        signal.Dispatch(1);
        Assert.Empty(heard);
    }

    readonly record struct Done;

    sealed class Noting(List<string> heard) : EventBusCommand<Ping, Pong, Done>
    {
        protected override void Execute(Ping ping) => heard.Add("ping" + ping.Number);
        protected override void Execute(Pong pong) => heard.Add("pong");
        protected override void Execute(Done done) => heard.Add("done");
    }

    [Fact]
    public void A_command_stops_handling_events_when_its_context_is_destroyed()
    {
        DiContainer context = new();
        context.Bind<EventBus>().FromInstance(bus);
        context.Bind<List<string>>().FromInstance(heard);
        context.Bind<Noting>();
        // Nothing resolves Noting: Initialize creates it as an eager singleton, and from then on
        // it listens to the bus.
        context.Initialize();
        void FireAll()
        {
            bus.Fire(new Ping(1));
            // TryFire delivers to an existing bus, and on the null reference in the next statement
            // it does nothing, so "pong" is heard once.
            bus.TryFire(new Pong());
            ((EventBus?)null).TryFire(new Pong());
            bus.Fire(new Done());
            // An event type without listeners is ignored.
            bus.Fire("something else");
        }
        FireAll();
        context.Destroy();
        FireAll();
        Assert.Equal(["ping1", "pong", "done"], heard);
    }
}

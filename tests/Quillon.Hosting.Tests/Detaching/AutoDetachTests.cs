namespace Quillon.Hosting.Tests.Detaching;

public sealed class AutoDetachTests : EngineTest
{
    readonly List<string> heard = [];
    readonly SceneObject holder;
    readonly Component component;
    readonly Signal<int> signal = new();

    public AutoDetachTests()
    {
        holder = new SceneObject("holder", active: false);
        component = holder.Add<BaseCoroutineRunner>();
    }

    void Listen(int number) => heard.Add("signal " + number);
    void ListenToBus(int number) => heard.Add("bus " + number);
    bool ListenToChain(int number)
    {
        heard.Add("chain " + number);
        return false;
    }

    [Fact]
    public void Subscriptions_end_when_their_object_is_destroyed_even_if_it_was_never_active()
    {
        EventBus bus = new();
        Chain<int> chain = new();
        signal.Add(Listen, component);
        chain.Add(ListenToChain, component);
        bus.AddListener<int>(ListenToBus, holder);
        void Announce(int number)
        {
            signal.Dispatch(number);
            chain.Dispatch(number);
            bus.Fire(number);
        }
        Announce(1);
        holder.Destroy();
        Frames();
        Announce(2);
        Assert.Equal(["signal 1", "chain 1", "bus 1"], heard);
    }

    [Fact]
    public void Remove_ends_only_the_subscriptions_that_are_tied_to_the_given_object()
    {
        signal.Add(Listen);
        signal.Add(Listen, component);
        signal.Add(Listen, component);
        AutoSignalDetach.Get(holder).Remove(signal, (Action<int>)Listen);
        signal.Dispatch(1);
        Assert.Equal(["signal 1"], heard);
    }

    [Fact]
    public void A_pooled_object_keeps_its_subscriptions_only_if_it_is_configured_to_do_so()
    {
        signal.Add(Listen, component);
        var detach = AutoSignalDetach.Get(component);
        detach.RemoveOnPoolSleep = false;
        detach.OnPoolSleep();
        signal.Dispatch(1);
        detach.RemoveOnPoolSleep = true;
        detach.OnPoolSleep();
        signal.Dispatch(2);
        Assert.Equal(["signal 1"], heard);
    }
}

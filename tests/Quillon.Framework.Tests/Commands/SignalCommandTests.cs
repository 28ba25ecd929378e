/*
 * Checks commands that a container attaches to signals, chains and bindable signals. BindCommand
 * ties a command to a signal type, and resolving the signal gives one to which the command already
 * listens. The commands record themselves in an injected Journal, so that the tests can compare
 * order, texts and the identity of the command objects.
 */
namespace Quillon.Framework.Tests.Commands;

public sealed class SignalCommandTests
{
    readonly DiContainer container = new();

    class Journal { public readonly List<(object Command, string Text)> Entries = []; }

    class Kept : SignalCommand<string>
    {
        [Inject] readonly Journal journal = null!;
        public override void Execute(string text) => journal.Entries.Add((this, text));
    }

    /// <summary>
    /// The marker interface makes each dispatch use a new command object, whereas Kept is reused.
    /// </summary>
    class Single : SignalCommand<int>, SingleLifespanCommand
    {
        [Inject] readonly Journal journal = null!;
        public override void Execute(int number) => journal.Entries.Add((this, number.ToString()));
    }

    class Claims : ChainCommand<int>
    {
        /// <summary>
        /// True means handled: 2 ends here, while 1 goes on to the later listeners.
        /// </summary>
        public override bool Execute(int number) => number > 1;
    }

    [Fact]
    public void A_bound_command_is_injected_and_runs_before_other_listeners()
    {
        Journal journal = new();
        container.Bind<Journal>().FromInstance(journal);
        container.BindCommand<Signal<string>, Kept, string>();
        container.BindCommand<Signal<int>, Single, int>();

        DiContainer child = new(container);
        // This second Journal must stay unused: the commands are injected by the container that
        // bound them, so their entries appear in the first one even if the signal is resolved by
        // the child.
        child.Bind<Journal>().FromInstance(new Journal());
        var signal = child.Resolve<Signal<string>>()!;
        signal.Add(text => journal.Entries.Add((signal, text)));
        signal.Dispatch("a");
        signal.Dispatch("b");
        var single = child.Resolve<Signal<int>>()!;
        single.Dispatch(1);
        single.Dispatch(2);

        Assert.Equal(["a", "a", "b", "b", "1", "2"], journal.Entries.Select(entry => entry.Text));
        // Entries 0 and 2 come from Kept, 1 and 3 from the listener added above, 4 and 5 from
        // Single.
        Assert.Same(journal.Entries[0].Command, journal.Entries[2].Command);
        Assert.NotSame(journal.Entries[4].Command, journal.Entries[5].Command);
    }

    [Fact]
    public void Later_listeners_do_not_get_an_event_that_a_chain_command_has_handled()
    {
        container.BindChainCommand<Chain<int>, Claims, int>();
        var chain = container.Resolve<Chain<int>>()!;
        List<int> passed = [];
        chain.Add(number =>
        {
            passed.Add(number);
            return false;
        });
        chain.Dispatch(1);
        chain.Dispatch(2);
        Assert.Equal([1], passed);
    }

    [Fact]
    public void A_newly_bound_listener_gets_the_current_value_but_other_listeners_do_not()
    {
        var value = 1;
        List<string> heard = [];
        // The signal reads the value through this function at each Bind. Changing the variable
        // notifies nobody, so "a2" is never heard.
        BindableSignal<int> signal = new(() => value);
        signal.Bind(number => heard.Add("a" + number));
        value = 2;
        signal.Bind(number => heard.Add("b" + number));
        Assert.Equal(["a1", "b2"], heard);
    }

    [Fact]
    public void A_command_runs_as_soon_as_its_bindable_signal_gets_a_value()
    {
        Journal journal = new();
        container.Bind<Journal>().FromInstance(journal);
        container.BindCommand<BindableSignal<string>, Kept, string>();
        // Resolving attaches the command while there is no value yet. Setting the binder supplies
        // one and runs the command without a Dispatch.
        container.Resolve<BindableSignal<string>>()!.SetBinder(() => "now");
        Assert.Equal("now", Assert.Single(journal.Entries).Text);
    }
}

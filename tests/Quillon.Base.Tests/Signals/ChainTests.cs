namespace Quillon.Base.Tests.Signals;

public sealed class ChainTests
{
    readonly List<string> heard = [];

    bool Passes(int number)
    {
        heard.Add("passes" + number);
        return false;
    }

    [Fact]
    public void An_event_is_not_passed_on_after_a_listener_has_handled_it()
    {
        Chain<int> chain = new();
        Func<int, bool> once = null!;
        once = number =>
        {
            chain.Remove(once);
            return false;
        };
        chain.Add(once);
        chain.Add(Passes);
        chain.AddUnique(Passes);
        chain.Add(number => number > 1);
        chain.Add(number => Passes(-number));
        chain.Dispatch(1);
        chain.Dispatch(2);
        chain.RemoveDelegate(() => { });
        Assert.Equal(["passes1", $"passes{-1}", "passes2"], heard);
    }
}

public sealed class SignalValidatorTests : IDisposable
{
    public SignalValidatorTests() => Logger.Init([], 64);

    public void Dispose()
    {
        BaseSignal.DebugPreAdd = null;
        BaseSignal.DebugPreDispatch = null;
        Logger.Destroy();
    }

    sealed class Destroyed
    {
        public void Listen() { }
        public override bool Equals(object? other) => other == null;
        public override int GetHashCode() => 0;
    }

    [Fact]
    public void Destroyed_and_duplicate_listeners_are_reported()
    {
        SignalValidator.EnableLeakValidationLogging();
        SignalValidator.EnableMultiAddValidationLogging();
        Signal signal = new();
        signal.Add(Dispose);
        signal.AddUnique(Dispose);
        signal.Remove(Dispose);
        signal.Dispatch();
        Assert.Equal(0, Logger.Ring.GetLogSize());

        signal.Add(new Destroyed().Listen);
        signal.Dispatch();
        signal.Add(signal.RemoveAll);
        signal.Add(signal.RemoveAll);
        Assert.Contains(
            "'Listen' by 'Quillon.Base.Tests.Signals.SignalValidatorTests+Destroyed'", Logger.Ring.GetLogLine(0).message!.ToString());
        Assert.Contains("'RemoveAll'", Logger.Ring.GetLogLine(1).message!.ToString());
        Assert.Equal(SharedErrorCodes.SIGNAL, Logger.Ring.GetLogLine(1).errorCode);
    }
}

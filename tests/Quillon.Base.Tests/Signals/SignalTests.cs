namespace Quillon.Base.Tests.Signals;

public sealed class SignalTests
{
    readonly Signal<int> signal = new();
    readonly List<string> heard = [];

    void A(int value) => heard.Add("A" + value);
    void B(int value) => heard.Add("B" + value);

    [Fact]
    public void Listeners_are_called_in_order_and_Remove_removes_the_latest_of_equal_ones()
    {
        signal.Dispatch(0);
        var same = signal;
        same += A;
        signal.Add(B);
        signal.Add(A);
        signal.Dispatch(1);
        signal.Remove(A);
        signal.AddUnique(A);
        signal.Dispatch(2);
        signal.RemoveAll();
        signal.Dispatch(3);
        Assert.Equal(["A1", "B1", "A1", "A2", "B2"], heard);
    }

    [Fact]
    public void Listeners_added_or_removed_during_a_dispatch_affect_only_later_dispatches()
    {
        Action<int> once = null!;
        once = _ =>
        {
            signal.Remove(once);
            signal.Remove(B);
            signal.Add(A);
        };
        signal.Add(once);
        signal.Add(B);
        signal.Dispatch(1);
        signal.Dispatch(2);
        Assert.Equal(["B1", "A2"], heard);
    }

    [Fact]
    public void A_token_ends_only_its_own_subscription()
    {
        var token = signal.AddWithToken(A);
        var empty = signal.AddUniqueWithToken(A);
        empty.Unsubscribe();
        signal.Dispatch(1);
        token.Unsubscribe();
        token.Unsubscribe();
        signal.Dispatch(2);
        Assert.Equal(["A1"], heard);
        Assert.Equal(default, empty);
    }

    [Fact]
    public void Removing_a_callback_with_the_wrong_signature_throws()
    {
        signal.RemoveDelegate(null);
        Assert.Throws<InvalidCastException>(() => signal.RemoveDelegate(() => { }));
    }

    [Fact]
    public void Listeners_added_by_several_threads_at_once_are_all_kept()
    {
        var calls = 0;
        Parallel.For(0, 1000, i => signal.Add(_ => Interlocked.Add(ref calls, i >= 0 ? 1 : 0)));
        signal.Dispatch(0);
        Assert.Equal(1000, calls);
    }

    [Fact]
    public void Dispatch_allocates_nothing()
    {
        var sum = 0;
        signal.Add(value => sum += value);
        signal.Dispatch(1);
        Assert.Equal(0, AllocatedBytes.Of(() => signal.Dispatch(1)));
        Assert.Equal(2, sum);
    }
}

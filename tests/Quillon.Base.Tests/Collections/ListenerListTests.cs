/*
 * Checks that a round of calls copes with changes made during it: removed listeners are skipped at
 * once and added ones wait for the next round.
 */
namespace Quillon.Base.Tests.Collections;

public sealed class ListenerListTests
{
    [Fact]
    public void Listeners_can_be_removed_while_they_are_called()
    {
        ListenerList<List<int>> listeners = new();
        List<int> first = [], second = [], third = [];
        listeners.Add(first);
        listeners.Add(second);
        foreach (var listener in listeners)
        {
            listener.Add(1);
            listeners.Remove(first);
            listeners.Remove(second);
            listeners.Add(third);
        }
        // The loop body ran once, for first.
        Assert.Equal((1, 0, 0), (first.Count, second.Count, third.Count));
        foreach (var listener in listeners) listener.Add(2);
        Assert.Equal((1, 0, 1), (first.Count, second.Count, third.Count));
    }
}

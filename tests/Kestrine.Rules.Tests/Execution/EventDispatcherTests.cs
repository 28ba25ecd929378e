/*
 * Checks the order and the limits of event capturing. A dispatcher passes events to a listener
 * that collects them in a list, and a capture for one type sees matching events first. With a
 * callback, captures can repeat; without one, a single event is held until it is cleared.
 */
namespace Kestrine.Rules.Tests.Execution;

public class EventDispatcherTests
{
    /// <summary>
    /// Record structs compare by value, so a new instance can serve as the expected event.
    /// </summary>
    readonly record struct Small(int Number);

    readonly record struct Other;

    readonly ListMorvicEventDispatcher heard = new();
    readonly MorvicEventDispatcher events;

    public EventDispatcherTests() => events = new(heard);

    [Fact]
    public void A_capturing_callback_receives_an_event_before_the_listeners()
    {
        List<object> caught = [];
        // Capturing object catches events of any type.
        events.SetCapturing(typeof(object), caught.Add);
        events.Dispatch(new Small(1));
        events.DispatchAllocated("two");
        Assert.Equal([new Small(1), "two"], caught);
        Assert.Equal(caught, heard.List);

        // The list still holds two events when the callback runs, which proves that the listener
        // comes later.
        events.SetCapturing(typeof(Small), evt => Assert.Equal(2, heard.List.Count));
        events.Dispatch(new Small(3));
        events.Dispatch(new Other());
        Assert.Equal(new Small(3), events.CapturedEvent);
        events.ClearCapturing();
        Assert.False(events.HasEventCaptured);
    }

    [Fact]
    public void A_second_captured_event_throws_an_exception_if_there_is_no_callback()
    {
        events.SetCapturing(typeof(Small));
        events.Dispatch(new Small(1));
        Assert.Throws<InvalidOperationException>(() => events.Dispatch(new Small(2)));
        Assert.Equal(new Small(1), events.CapturedEvent);
        // The refused event did not reach the listener either.
        Assert.Equal([new Small(1)], heard.List);
    }

    [Fact]
    public void A_type_of_event_has_a_listener_while_its_events_are_being_captured()
    {
        Assert.True(events.HasListener<Other>());
        // Without a listener, only the captured type counts as heard. Dispatching another type
        // must still not throw.
        MorvicEventDispatcher alone = new(null);
        alone.SetCapturing(typeof(Small));
        Assert.True(alone.HasListener<Small>());
        Assert.False(alone.HasListener<Other>());
        alone.Dispatch(new Other());
    }
}

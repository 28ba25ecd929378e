namespace Kestrine.Rules.Tests.Execution;

public class EventDispatcherTests
{
    readonly record struct Small(int Number);

    readonly record struct Other;

    readonly ListMorvicEventDispatcher heard = new();
    readonly MorvicEventDispatcher events;

    public EventDispatcherTests() => events = new(heard);

    [Fact]
    public void A_capturing_callback_receives_an_event_before_the_listeners()
    {
        List<object> caught = [];
        events.SetCapturing(typeof(object), caught.Add);
        events.Dispatch(new Small(1));
        events.DispatchAllocated("two");
        Assert.Equal([new Small(1), "two"], caught);
        Assert.Equal(caught, heard.List);

        events.SetCapturing(typeof(Small), evt => Assert.Equal(2, heard.List.Count));
        events.Dispatch(new Small(3));
        events.Dispatch(new Other());
        Assert.Equal(new Small(3), events.CapturedEvent);
        events.ClearCapturing();
        Assert.False(events.HasEventCaptured);
    }

    [Fact]
    public void Capturing_without_a_callback_holds_one_event_and_a_second_throws()
    {
        events.SetCapturing(typeof(Small));
        events.Dispatch(new Small(1));
        Assert.Throws<InvalidOperationException>(() => events.Dispatch(new Small(2)));
        Assert.Equal(new Small(1), events.CapturedEvent);
        Assert.Equal([new Small(1)], heard.List);
    }

    [Fact]
    public void Capturing_an_event_counts_as_listening_to_it()
    {
        Assert.True(events.HasListener<Other>());
        MorvicEventDispatcher alone = new(null);
        alone.SetCapturing(typeof(Small));
        Assert.True(alone.HasListener<Small>());
        Assert.False(alone.HasListener<Other>());
        alone.Dispatch(new Other());
    }
}

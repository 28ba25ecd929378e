using Kestrine.Screens.Elements;

namespace Kestrine.Screens.Totaliser;

/// <summary>Applies the look of the current totaliser event to any screen, even if the event begins while the screen is open.</summary>
public sealed class TotaliserEvent_EventListenerElement : Component
{
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;

    [Authored] TotaliserEvent_InfoElement infoElement = null!;

    [Inject]
    void Listen(Signal<EventStartedEvent> eventStarted)
    {
        if (userLiveOpsEvents.FindAnyTyped<LiveOpsTotaliserEvent>() is { } running) Setup(running.Template);
        eventStarted.Add(started =>
        {
            if (started.Event is LiveOpsTotaliserEvent totaliser) Setup(totaliser.Template);
        }, this);
    }

    public void Setup(LiveOpsTotaliserEventTemplate template) => infoElement.Setup(template);
}

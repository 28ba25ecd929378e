using Kestrine.Screens.Elements;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Totaliser;

/// <summary>Shows the event's icon next to songs that count for the event.</summary>
public sealed class TotaliserEvent_PlaySongScreenElement : AbstractPlaySongScreenAddon
{
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly PlaySongScreenModel playSongScreenModel = null!;

    /// <summary>Has the states "isTotaliserSong" and "notTotaliserSong".</summary>
    [Authored] FlowMultiToggle state = null!;
    [Authored] TotaliserEvent_IconElement? iconElement = null;
    [Authored] TotaliserEvent_InfoElement? infoElement = null;

    [Inject]
    void Listen(
        Signal<PlaySongScreenSetSongEvent> songChanged, Signal<EventStartedEvent> eventStarted, Signal<EventEndedEvent> eventEnded,
        Signal<TotaliserEventRefreshBeatmapsEvent> songsRefreshed, Signal<TotaliserEventSongSwapEvent> songSwapped)
    {
        songChanged.Add(_ => Refresh(), this);
        eventStarted.Add(_ => Refresh(), this);
        eventEnded.Add(_ => Refresh(), this);
        // The event's songs may change while its dialog covers the home screen. The home screen isn't refreshed when that dialog closes.
        songsRefreshed.Add(_ => Refresh(), this);
        songSwapped.Add(_ => Refresh(), this);
    }

    public override void TransitionIn() => Refresh();

    void Refresh()
    {
        var running = userLiveOpsEvents.FindEventAutoAssociatedToBeatmap<LiveOpsTotaliserEvent>(playSongScreenModel.CurrentBeatmapTemplate);
        var counts = running is { IsTotaliserComplete: false };
        state["isTotaliserSong"] = counts;
        state["notTotaliserSong"] = !counts;
        if (iconElement) iconElement.Setup(running?.Template);
        if (infoElement) infoElement.Setup(running);
    }
}

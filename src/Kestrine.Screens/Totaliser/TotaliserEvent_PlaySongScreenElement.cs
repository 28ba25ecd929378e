using Kestrine.Screens.Home;

namespace Kestrine.Screens.Totaliser;

/// <summary>The event's sign beside a song that counts for it.</summary>
public sealed class TotaliserEvent_PlaySongScreenElement : AbstractPlaySongScreenAddon
{
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly PlaySongScreenModel playSongScreenModel = null!;
    [Inject] readonly Signal<PlaySongScreenSetSongEvent> songChanged = null!;
    [Inject] readonly Signal<EventEndedEvent> eventEnded = null!;

    [Authored] SceneObject isTotaliserSong = null!;
    [Authored] SceneObject? notTotaliserSong = null;
    [Authored] TotaliserEvent_InfoElement infoElement = null!;

    [Inject]
    void Listen()
    {
        songChanged.Add(_ => Refresh(), this);
        eventEnded.Add(_ => Refresh(), this);
    }

    public override void TransitionIn() => Refresh();

    void Refresh()
    {
        var running = userLiveOpsEvents.FindEventAutoAssociatedToBeatmap<LiveOpsTotaliserEvent>(playSongScreenModel.CurrentBeatmapTemplate);
        isTotaliserSong.Active = running is { IsTotaliserComplete: false };
        GameObjectUtils.SetActiveIfExists(notTotaliserSong, !isTotaliserSong.Active);
        if (running != null) infoElement.Setup(running);
    }
}

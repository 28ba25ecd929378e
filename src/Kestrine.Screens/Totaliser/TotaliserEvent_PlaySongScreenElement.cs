using Kestrine.Screens.Home;

namespace Kestrine.Screens.Totaliser;

/// <summary>The event's sign beside a song that counts for it.</summary>
public sealed class TotaliserEvent_PlaySongScreenElement : AbstractPlaySongScreenAddon
{
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly PlaySongScreenModel playSongScreenModel = null!;
    [Inject] readonly Signal<PlaySongScreenSetSongEvent> songChanged = null!;

    [Authored] SceneObject isTotaliserSong = null!;

    [Inject]
    void Listen() => songChanged.Add(_ => Refresh(), this);

    public override void TransitionIn() => Refresh();

    void Refresh() => isTotaliserSong.Active =
        userLiveOpsEvents.FindEventAutoAssociatedToBeatmap<LiveOpsTotaliserEvent>(
            playSongScreenModel.CurrentBeatmapTemplate) is { IsTotaliserComplete: false };
}

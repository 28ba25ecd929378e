using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shuffle;

/// <summary>Keeps the shuffle's songs up with the song that was chosen elsewhere, and with the events that begin.</summary>
public sealed class ShufflePlayFrontendController : IDiDestroyedHandler
{
    [Inject] readonly ShufflePlayModel model = null!;
    [Inject] readonly ShufflePlayController controller = null!;
    [Inject] readonly Signal<PlaySongScreenSetSongEvent> songSet = null!;
    [Inject] readonly Signal<EventStartedEvent> eventStarted = null!;

    [Inject]
    void Listen()
    {
        songSet.Add(HandleSongSet);
        eventStarted.Add(HandleEventStarted);
    }

    public void OnDiDestroyed()
    {
        songSet.Remove(HandleSongSet);
        eventStarted.Remove(HandleEventStarted);
    }

    void HandleSongSet(PlaySongScreenSetSongEvent set)
    {
        if (set.BeatmapTemplate != null && set.BeatmapTemplate != model.CurrentBeatmap?.template)
            controller.SetNewCurrentSong(set.BeatmapTemplate, ShufflePlayController.MoveCurrentType.MoveCurrentToPrevious,
                refreshVisuals: true);
    }

    void HandleEventStarted(EventStartedEvent _)
    {
        controller.ForceRefreshNextBeatmaps();
        controller.RefreshVisuals();
    }
}

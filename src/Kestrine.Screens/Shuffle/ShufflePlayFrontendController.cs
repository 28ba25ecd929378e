/*
 * Passes song selections and event starts on to ShufflePlayController, from injection until the
 * container destroys this object.
 */
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shuffle;

/// <summary>Updates the current song when the player selects another one somewhere else, and the next songs when an event begins.</summary>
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
        // A song that is already current, for example after a shuffle move, is skipped. Otherwise
        // the covers would be refreshed again for no change.
        if (set.BeatmapTemplate != null && set.BeatmapTemplate != model.CurrentBeatmap?.template)
            controller.SetNewCurrentSong(set.BeatmapTemplate, ShufflePlayController.MoveCurrentType.MoveCurrentToPrevious,
                refreshVisuals: true);
    }

    void HandleEventStarted(EventStartedEvent _)
    {
        // The new songs have to be chosen before the signal, since its listeners read them from
        // the model.
        controller.ForceRefreshNextBeatmaps();
        controller.RefreshVisuals();
    }
}

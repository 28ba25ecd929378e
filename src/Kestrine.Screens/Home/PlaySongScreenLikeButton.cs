/*
 * Shows whether the selected song is liked by reading it afresh on enabling and on either signal;
 * a press toggles the like but doesn't set the shown state itself, so that follows with the next
 * such update.
 */
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Home;

/// <summary>Adds a like to the selected song, or removes it.</summary>
public sealed class PlaySongScreenLikeButton : UIElement
{
    [Inject] readonly PlaySongScreenModel playSongScreenModel = null!;
    [Inject] readonly UserLikedBeatmaps userLikedBeatmaps = null!;
    [Inject] readonly SongLikes songLikes = null!;
    [Inject] readonly Signal<FtueTriggerEvent> ftueTriggerDispatcher = null!;

    [Authored] FlowMultiToggle state = null!;
    [Authored] UIButton button = null!;

    [Inject]
    void PostInjectInitialise(
        Signal<PlaySongScreenSetSongEvent> playSongScreenSetSongEvent, Signal<LikedBeatmapsUpdatedEvent> likedBeatmapsUpdatedEvent)
    {
        playSongScreenSetSongEvent.Add(_ => UpdateState(), this);
        likedBeatmapsUpdatedEvent.Add(_ => UpdateState(), this);
        button.AddListener(OnButtonPressed);
    }

    protected override void OnEnabled() => UpdateState();

    /// <summary>
    /// IsLikedBeatmap also gets null here, when no song is selected.
    /// </summary>
    void UpdateState() => state["isLiked"] = userLikedBeatmaps.IsLikedBeatmap(playSongScreenModel.CurrentBeatmapTemplate);

    void OnButtonPressed()
    {
        // Without a selected song, a press toggles nothing and dispatches no trigger.
        if (playSongScreenModel.CurrentBeatmapTemplate is not { } beatmap) return;
        songLikes.Toggle(beatmap);
        // Dispatched after either direction of the toggle, so a removed like counts too.
        ftueTriggerDispatcher.Dispatch(new(FtueTriggerEventType.OnWishlistCountChanged));
    }
}

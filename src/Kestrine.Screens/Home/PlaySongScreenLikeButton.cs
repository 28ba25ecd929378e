using Kestrine.Game.Commands;
using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Home;

/// <summary>Likes the song in focus, or doesn't any more.</summary>
public sealed class PlaySongScreenLikeButton : UIElement
{
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly Signal<FtueTriggerEvent> ftueTriggerDispatcher = null!;
    [Inject] readonly Signal<PlaySongScreenSetSongEvent> playSongScreenSetSongEvent = null!;
    [Inject] readonly Signal<LikedBeatmapsUpdatedEvent> likedBeatmapsUpdatedEvent = null!;
    [Inject] readonly PlaySongScreenModel playSongScreenModel = null!;
    [Inject] readonly UserLikedBeatmaps userLikedBeatmaps = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;

    [Authored] FlowMultiToggle state = null!;
    [Authored] UIButton button = null!;

    [Inject]
    void PostInjectInitialise()
    {
        playSongScreenSetSongEvent.Add(_ => UpdateState(), this);
        likedBeatmapsUpdatedEvent.Add(_ => UpdateState(), this);
        button.AddListener(OnButtonPressed);
    }

    protected override void OnEnabled() => UpdateState();

    void UpdateState() => state["isLiked"] = userLikedBeatmaps.IsLikedBeatmap(playSongScreenModel.CurrentBeatmapTemplate);

    void OnButtonPressed()
    {
        if (playSongScreenModel.CurrentBeatmapTemplate is not { } beatmap) return;
        morvicClient.Execute(likedBeatmapsSystem.GetAuditToggleBeatmap(beatmap));
        ftueTriggerDispatcher.Dispatch(new(FtueTriggerEventType.OnWishlistCountChanged));
        UpdateState();
    }
}

using Kestrine.Screens.Elements;
using Kestrine.Screens.Events;
using Kestrine.Screens.Leagues;

namespace Kestrine.Screens.Showdown;

/// <summary>
/// Shows the rivals to beat while the song is introduced. If the room closes meanwhile, the song can't be played any more.
/// </summary>
public sealed class SongLeaderboardEvent_SongIntroOverlay : BaseLiveOpsEventSongIntroOverlay<LiveOpsLeaderboardEvent>
{
    /// <summary>
    /// Seconds from the room's closing to the latest start of a play. Negative, since a play that begins in the last second would find the
    /// room closed.
    /// </summary>
    const double SecondsToBegin = -1;

    [Inject] readonly LiveOpsLeaderboardEventsClient leaderboardEvents = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly UIContainer uiContainer = null!;
    [Inject] readonly GameController gameController = null!;
    [Inject] readonly RhythmGameHUD rhythmGameHUD = null!;

    [Authored] MiniLeaderboardView miniLeaderboardView = null!;
    [Authored] EventHeaderElement? eventHeaderElement = null;

    LiveOpsLeaderboardEvent? game;

    protected override void Populate(LiveOpsLeaderboardEvent game)
    {
        this.game = game;
        if (eventHeaderElement) eventHeaderElement.Setup(game.Template);
        var room = leaderboardEvents.GetDataProvider(game);
        // Until a server answers, the board is as the player saw it last.
        if (room.LoadPlayersDataIfRequired(ShowBoard)) ShowBoard();

        void ShowBoard()
        {
            if (this) miniLeaderboardView.Setup(room.GetLatestLeaderboardUnSynced());
        }
    }

    protected override void OnFadeOut() => game = null;

    protected override void OnLateUpdate()
    {
        if (game == null || game.CanPlayMoreWithTimeLenientTest(SecondsToBegin) || interactionLocker.Locked
            || gameController.CurrentState != GameControllerState.SongIntro) return;
        // The overlay would cover the message that appears now.
        Object.Destroy();
        if (uiContainer.GetScreen<RhythmGameIntroHUD>() is { } intro && intro) intro.Object.Active = false;
        rhythmGameHUD.ForceShowAsExpired();
    }
}

using Kestrine.Screens.Elements;
using Kestrine.Screens.Events;
using Kestrine.Screens.Leagues;

namespace Kestrine.Screens.Showdown;

/// <summary>
/// Shows the rivals in the showdown's room during a song's intro. If the room closes in the meantime, the song can't be started any more.
/// </summary>
public sealed class SongLeaderboardEvent_SongIntroOverlay : BaseLiveOpsEventSongIntroOverlay<LiveOpsLeaderboardEvent>
{
    /// <summary>
    /// The latest start of a song, in seconds after the room has closed. -1 is one second before that: a song that starts even later would
    /// find the room closed.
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
        // Until the server answers, the ranking is shown as the player last saw it.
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
        // The overlay would cover the message that the time is over.
        Object.Destroy();
        if (uiContainer.GetScreen<RhythmGameIntroHUD>() is { } intro && intro) intro.Object.Active = false;
        rhythmGameHUD.ForceShowAsExpired();
    }
}

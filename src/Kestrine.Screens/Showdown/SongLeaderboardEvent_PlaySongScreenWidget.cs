using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Screens.Events;
using Kestrine.Screens.Menu;
using Quillon.UI.Flow;
using State = Kestrine.Screens.Showdown.SongLeaderboardEvent_PlaySongScreenWidgetState.State;

namespace Kestrine.Screens.Showdown;

public sealed class SongLeaderboardEvent_PlaySongScreenWidgetState
    : TypedFlowMultiToggle<SongLeaderboardEvent_PlaySongScreenWidgetState.State>
{
    public enum State { started, complete, activeNoAttempts, activeWithAttempts, waiting }
}

/// <summary>Shows the showdown on the home screen: whether the player can join a room or play, and how much time they have.</summary>
public sealed class SongLeaderboardEvent_PlaySongScreenWidget : BasePlaySongScreenEventWidget
{
    [Inject] readonly MainMenuController mainMenuController = null!;
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;

    [Authored] FlowMultiToggle states = null!;
    [Authored] TamberText[] ticketCounts = [];
    [Authored] TimeElement[] segmentTimers = [];
    [Authored] SongLeaderboardEvent_TimeDisplay? currentLeaderboardTimer = null;
    [Authored] Rooster? ticketBadge = null;
    [Authored] string ticketCountLoc = "";
    [Authored] SongLeaderboardEvent_AttemptsLeftElement? attemptsLeft = null;
    [Authored] StreamableImageUI[] bannerImages = [];
    [Authored] GradientCore? bannerGradient = null;

    LiveOpsLeaderboardEvent? leaderboardEvent;
    State currentState;
    int currentSegment;

    [Inject]
    void Listen(Signal<ShowdownStateChanged> stateChanged) => stateChanged.Add(change =>
    {
        if (change.Event == leaderboardEvent && leaderboardEvent != null) Show(leaderboardEvent);
    }, this);

    public override void Setup(IBaseLiveOpsEvent evt)
    {
        leaderboardEvent = (LiveOpsLeaderboardEvent)evt;
        Show(leaderboardEvent);
    }

    public override void TransitionIn()
    {
        if (leaderboardEvent != null) Show(leaderboardEvent);
    }

    protected override void OnBtnClicked()
    {
        liveOpsEventsFrontEnd.EventToShow = leaderboardEvent;
        mainMenuController.Open(MainMenuModel.Tab.Events);
    }

    /// <summary>Refreshes the widget when its state has changed because of the time.</summary>
    protected override void OnUpdate()
    {
        if (leaderboardEvent is { } game && (GetState(game), game.GetSegmentIndexNow()) != (currentState, currentSegment)) Show(game);
    }

    State GetState(LiveOpsLeaderboardEvent game)
    {
        var now = kestrineTime.Timestamp;
        // If the player joined a room shortly before midnight, it is still open on the next day.
        if (game.InAnActiveLeaderboard && now <= game.LeaderboardWrapUpStartTime) return State.activeWithAttempts;
        if (game.GetCurrentSegmentEndTime() < now) return State.complete;
        var segment = game.GetSegmentIndexNow();
        if (segment != game.LeaderboardSegmentIndex) return segment == 0 ? State.started : State.activeNoAttempts;
        // The player is still waiting for a room, or none was found.
        if (!game.CurrentLeaderboardEnded && !game.InAnActiveLeaderboard) return State.activeNoAttempts;
        return segment == game.Template.segments.Length - 1 ? State.complete : State.waiting;
    }

    void Show(LiveOpsLeaderboardEvent game)
    {
        currentState = GetState(game);
        currentSegment = game.GetSegmentIndexNow();
        states.Choose(currentState, State.started, State.waiting);
        foreach (var text in ticketCounts)
            if (ticketCountLoc == "") text.SetLoc(game.GachaClaimTicketsLeft);
            else text.SetLoc(TamberLang.GetTranslator(ticketCountLoc).Bind("amount", game.GachaClaimTicketsLeft));
        if (attemptsLeft) attemptsLeft.Set(game, playAnimation: false);
        foreach (var image in bannerImages) image.Load(game.Template.bannerImage);
        if (bannerGradient && game.Template.bannerGradient is { } colours) bannerGradient.Gradient = colours.ToGradient();
        if (ticketBadge) ticketBadge.SetAlertRooster(game.PullsLeft > 0, game.PullsLeft);
        foreach (var timer in segmentTimers) timer.InitialiseWithDebugOffset(game.GetCurrentSegmentEndTime());
        if (currentLeaderboardTimer) currentLeaderboardTimer.UpdateTime(game);
    }
}

using Kestrine.Game.Widgets.Countdowns;
using State = Kestrine.Screens.Showdown.SongLeaderboardEvent_TimeDisplayState.State;

namespace Kestrine.Screens.Showdown;

public sealed class SongLeaderboardEvent_TimeDisplayState : TypedFlowMultiToggle<SongLeaderboardEvent_TimeDisplayState.State>
{
    public enum State { countdownActive, wrapup, noCountdown }
}

/// <summary>Shows how long songs can still be started in a room and, after that, how long it takes until the result.</summary>
public sealed class SongLeaderboardEvent_TimeDisplay : UIElement
{
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly LiveOpsLeaderboardEventSettings settings = null!;

    [Authored] FlowMultiToggle? state = null;
    [Authored] TimeElementCircleFill? timeLeftCircleFill = null;
    [Authored] TimeElement? timeLeftElement = null;

    LiveOpsLeaderboardEvent? evtGame;
    DateTime? nextAutoUpdate;

    public void UpdateTime(LiveOpsLeaderboardEvent game)
    {
        evtGame = game;
        nextAutoUpdate = null;
        var now = kestrineTime.Timestamp;
        if (now < game.LeaderboardWrapUpStartTime)
            CountDown(State.countdownActive, game.LeaderboardWrapUpStartTime, game.Template.playActiveDuration);
        else if (now < game.LeaderboardEndTime)
            CountDown(State.wrapup, game.LeaderboardEndTime, settings.wrapUpDuration);
        else Show(State.noCountdown);
    }

    void CountDown(State shown, DateTime until, TimeSpan total)
    {
        nextAutoUpdate = until;
        if (timeLeftCircleFill) timeLeftCircleFill.SetTotalTime(total);
        if (timeLeftElement) timeLeftElement.InitialiseWithDebugOffset(until);
        Show(shown);
    }

    void Show(State shown)
    {
        if (state) state.Choose(shown, State.countdownActive, State.noCountdown);
    }

    protected override void OnUpdate()
    {
        if (kestrineTime.Timestamp > nextAutoUpdate) UpdateTime(evtGame!);
    }
}

using System.Collections;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.Results;
using Kestrine.Workshop.Bots;

namespace Kestrine.Automation.Plays;

/// <summary>Out of the song's opening, into the play. Something else has chosen the song.</summary>
public sealed class StartRhythmGameStep : TrialwickStep<Start_rhythmg_game_stepContext>
{
    protected override IEnumerator? RunCoroutineAction()
    {
        Log("Starting rhythm game.");
        yield return WaitUntil(() => GameAutoRunner.FindOpen<RhythmGameIntroHUD>()
            && resolver.Resolve<LoadingScreenController>() is { Showing: false } && resolver.Resolve<GameController>() != null);
        var play = resolver.Need<GameController>();
        if (play.CurrentState != GameControllerState.SongIntro) yield break;
        play.EndIntroAndStartGamePlay();
        yield return WaitUntil(() => play.CurrentState == GameControllerState.Playing);
    }
}

public sealed class WaitUntilRhythmGameEndedStep : TrialwickStep<Wait_until_rhythm_game_endedContext>
{
    bool resultsEnded;

    protected override float TimeoutDuration => 240;
    protected override void Setup(Wait_until_rhythm_game_endedContext context) => resultsEnded = context.RESULTS() != null;

    protected override IEnumerator? RunCoroutineAction()
    {
        yield return WaitUntil(() => resolver.Resolve<GameController>() != null);
        var play = resolver.Need<GameController>();
        yield return WaitUntil(() => play.CurrentState is GameControllerState.Results
            || !resultsEnded && play.CurrentState == GameControllerState.SongCompleteWaitingForResults);
        if (resultsEnded) yield return WaitUntil(static () => GameAutoRunner.FindOpen<SongResultsScreen>() && InputEnabled);
        Log(resultsEnded ? "In the rhythm game results state and input is enabled" : "Rhythm game ended");
    }
}

public sealed class GameplayStateIsStep : TrialwickStep<Gameplay_state_is_stepContext>
{
    GameControllerState targetState;

    protected override void Setup(Gameplay_state_is_stepContext context) =>
        targetState = context.rhythm_game_state().PLAYING() != null ? GameControllerState.Playing : GameControllerState.Failed;

    protected override void RunAction()
    {
        if (resolver.Resolve<GameController>() is not { } play) LogError("No gamecontroller found");
        else if (play.CurrentState != targetState)
            LogError($"Expected Gameplay State state: {targetState}, Current state: {play.CurrentState}");
    }
}

public sealed class SkipRhythmgameTimeStep : TrialwickStep<Skip_rhythmgame_time_stepContext>
{
    TrialwickTimespan? skipAmount;

    protected override void Setup(Skip_rhythmgame_time_stepContext context) =>
        skipAmount = context.time() is { } time ? new(time, valueFactory) : null;

    protected override void RunAction()
    {
        var play = resolver.Need<GameController>();
        if (skipAmount == null) play.SkipToEndOfSong();
        else if (skipAmount.ToTimespan() is { TotalSeconds: > 0 } skip) play.SkipAhead((float)skip.TotalSeconds);
        else LogError("Invalid Skip Amount");
    }
}

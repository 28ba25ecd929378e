/*
 * Starts, skips through and checks the play of a song, and changes some developer aids around it.
 * The steps share no fields: they get the game's objects from the resolver when they run, and
 * those objects carry the state from one step to the next. Resolve is used where an object may
 * still be missing and is tested for null, Need where the step goes straight on with the result.
 * Steps that start something poll with WaitUntil before they end, so that the next step finds the
 * new state in place.
 */
using System.Collections;
using System.Globalization;
using Kestrine.Automation.GameSteps;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.Results;
using Kestrine.Workshop.Overlay;

namespace Kestrine.Automation.Plays;

/// <summary>Ends the song's intro and starts the play, unless it has started already. The song has to be chosen before.</summary>
public sealed class StartRhythmGameStep : GameTrialwickStep<Start_rhythmg_game_stepContext>
{
    protected override IEnumerator? RunCoroutineAction()
    {
        Log("Starting rhythm game.");
        // Either condition will do: a play that is under way but hasn't reached its results, or an
        // open intro with the loading screen gone and a controller present. A missing controller
        // fails the first test without an exception.
        yield return WaitUntil(() =>
            resolver.Resolve<GameController>() is { CurrentState: >= GameControllerState.Playing and < GameControllerState.Results }
            || GameAutoRunner.FindOpen<RhythmGameIntroHUD>()
            && resolver.Resolve<LoadingScreenController>() is { Showing: false } && resolver.Resolve<GameController>() != null);
        var play = resolver.Need<GameController>();
        // In any state but the intro there is nothing left to start, so the step ends
        // successfully.
        if (play.CurrentState != GameControllerState.SongIntro) yield break;
        // Switched off before the intro ends. The step doesn't switch it back on.
        resolver.Need<GameBehaviourOptions>().BlockAndStop = false;
        play.EndIntroAndStartGamePlay();
        yield return WaitUntil(() => play.CurrentState == GameControllerState.Playing);
    }
}

public sealed class WaitUntilRhythmGameEndedStep : GameTrialwickStep<Wait_until_rhythm_game_endedContext>
{
    /// <summary>
    /// True if the script asks for the results screen as well, and not just for the end of the
    /// song.
    /// </summary>
    bool resultsEnded;

    protected override float TimeoutDuration => 240;
    protected override void Setup(Wait_until_rhythm_game_endedContext context) => resultsEnded = context.RESULTS() != null;

    protected override IEnumerator? RunCoroutineAction()
    {
        // The controller may not exist yet when the step begins, so Need is called only after this
        // wait.
        yield return WaitUntil(() => resolver.Resolve<GameController>() != null);
        var play = resolver.Need<GameController>();
        // Results always ends the wait. The state before it does so only if the script didn't ask
        // for results; accepting both means that a quick change to Results isn't missed.
        yield return WaitUntil(() => play.CurrentState is GameControllerState.Results
            || !resultsEnded && play.CurrentState == GameControllerState.SongCompleteWaitingForResults);
        // The state can change before the screen is usable, so this also waits for the open screen
        // and for input.
        if (resultsEnded) yield return WaitUntil(() => GameAutoRunner.FindOpen<SongResultsScreen>() && InputEnabled);
        Log(resultsEnded ? "In the rhythm game results state and input is enabled" : "Rhythm game ended");
    }
}

public sealed class GameplayStateIsStep : GameTrialwickStep<Gameplay_state_is_stepContext>
{
    GameControllerState targetState;

    /// <summary>
    /// Anything other than PLAYING is taken to mean Failed.
    /// </summary>
    protected override void Setup(Gameplay_state_is_stepContext context) =>
        targetState = context.rhythm_game_state().PLAYING() != null ? GameControllerState.Playing : GameControllerState.Failed;

    /// <summary>
    /// Logs only failures; a matching state passes silently.
    /// </summary>
    protected override void RunAction()
    {
        if (resolver.Resolve<GameController>() is not { } play) LogError("No gamecontroller found");
        else if (play.CurrentState != targetState)
            LogError($"Expected Gameplay State state: {targetState}, Current state: {play.CurrentState}");
    }
}

public sealed class SkipRhythmgameTimeStep : GameTrialwickStep<Skip_rhythmgame_time_stepContext>
{
    /// <summary>How far to skip. Null to skip to the song's end.</summary>
    TrialwickTimespan? skipAmount;

    protected override void Setup(Skip_rhythmgame_time_stepContext context) =>
        skipAmount = context.END() == null ? new(context.time(), valueFactory) : null;

    /// <summary>
    /// The time is converted to float before it is compared with 0, so the number tested is the
    /// number passed to SkipAhead. Zero and negative times end in the error, as this step only
    /// skips forwards.
    /// </summary>
    protected override void RunAction()
    {
        var play = resolver.Need<GameController>();
        if (skipAmount == null)
        {
            Log("Skipping rhythm game to song end.");
            play.SkipToEndOfSong();
        }
        else if ((float)skipAmount.ToTimespan().TotalSeconds is > 0 and var seconds)
        {
            Log(string.Create(CultureInfo.InvariantCulture, $"Skipping rhythm game ahead {seconds} seconds."));
            play.SkipAhead(seconds);
        }
        else LogError("Invalid Skip Amount - " + ContextText);
    }
}

/// <summary>Checks which song's music plays in the menus.</summary>
public sealed class SongAudioIsStep : GameTrialwickStep<Song_audio_is_stepContext>
{
    ITrialwickValue expectedSongIdValue = null!;

    protected override void Setup(Song_audio_is_stepContext context) => expectedSongIdValue = ReadValue(context.value());

    protected override void RunAction()
    {
        var id = expectedSongIdValue.GetStringValue();
        // The id is looked up among the beatmaps' labels, but the comparison is between songs, so
        // beatmaps with the same Song are treated alike.
        var expected = Config.SongConfig.Beatmaps.FirstOrDefault(each => each.idLabel == id)?.Song;
        var current = resolver.Need<AppMusicSelector>().SongTemplate;
        if (expected == current) Log("Expected song playing " + id);
        else LogError($"Expected song playing {id}, but it was {current?.idLabel}");
    }
}

/// <summary>Changes only the setting, which has no effect yet: songs are always played at their own speed.</summary>
public sealed class SetPlaybackSpeedStep : GameTrialwickStep<Set_playback_speed_stepContext>
{
    /// <summary>
    /// The slow flag picks one of two separate settings, and enable is the value it gets. The other
    /// setting keeps its value, so turning slow on doesn't turn fast off.
    /// </summary>
    bool enable, slow;

    protected override void Setup(Set_playback_speed_stepContext context)
    {
        enable = ReadOnOrOff(context.on_or_off());
        slow = context.SLOW() != null;
    }

    protected override void RunAction()
    {
        var settings = resolver.Need<DeviceSettings>().Developer;
        (slow ? settings.DebugSettings_RhythmGameSlowPlayback : settings.DebugSettings_RhythmGameFastPlayback).Value = enable;
        LogWarning($"Setting {(slow ? "Slow" : "Fast")} Playback to: {(enable ? "On" : "Off")}. It changes nothing yet");
    }
}

/// <summary>Shows or hides the touch debugging screen, and waits until it has opened or closed.</summary>
public sealed class ShowTouchDebugStep : GameTrialwickStep<Show_touch_debug_stepContext>
{
    bool showTouchDebug;

    protected override void Setup(Show_touch_debug_stepContext context) =>
        showTouchDebug = GameTrialwickUtils.ReadShowOrHide(context.show_or_hide());

    protected override IEnumerator? RunCoroutineAction()
    {
        // Looks for a screen that exists already, so that showing it twice doesn't request a
        // second one.
        var shown = ObjectFinderUtils.GetComponent<TouchDebuggingScreen>();
        if (!showTouchDebug)
        {
            Log("Hiding Touch Debug");
            if (shown) shown.CloseAndDestroy();
            // A screen counts as false once it is destroyed, so this waits for the closing to
            // finish. If there was no screen, it is true at once.
            yield return WaitUntil(() => !shown);
        }
        else if (shown) Log("Already showing touch debug");
        else
        {
            Log("Showing Touch Debug");
            // The screen arrives through the callback, which has to enter it before it counts as
            // open. Input isn't locked meanwhile.
            resolver.Need<ScreenManager>().RequestScreen<TouchDebuggingScreen>(static screen =>
            {
                if (!screen) return;
                screen.Enter();
                screen.HideBackground();
            }, lockInput: false);
            // The request alone doesn't mean that the screen is there, so the step ends only when
            // it is found open.
            yield return WaitUntil(static () => GameAutoRunner.FindOpen<TouchDebuggingScreen>());
        }
    }
}

/// <summary>Does nothing, since the overlay comes and goes by itself.</summary>
public sealed class ShowDebugOverlayStep : GameTrialwickStep<Show_debug_overlay_stepContext>;

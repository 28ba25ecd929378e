/*
 * Plays the given charts one after another with a bot, then shows the end screen. Run walks
 * through the steps from GetSteps, which are created lazily, so a song's GameSetup is made only
 * when its turn comes. For each song, Measure requests the intro screen, whose countdown
 * dispatches the event that starts the play, then lets the bot play and returns to the home
 * screen. Failure is checked after each step: once it is set during a song, neither another song
 * nor the end screen follows.
 */
using System.Collections;
using Kestrine.Game.Start;
using Kestrine.Screens.Play;
using Kestrine.Workshop.Bots;
using static Kestrine.Workshop.Performance.PerformanceRunnerStateSetup;

namespace Kestrine.Workshop.Performance;

/// <summary>Lets a bot play songs with simulated touches, so that a performance report is written for each. Then quits the game.</summary>
public sealed class PerformanceRunner(IReadOnlyList<BeatmapTemplate> beatmaps) : GameAutoRunner
{
    /// <summary>The longest time that a song can take, in seconds.</summary>
    const float LongestSong = 600;

    static GameController? Play => ResolveFromRhythmGameContext<GameController>();

    public override IEnumerator Run()
    {
        foreach (var step in GetSteps())
        {
            // Only song steps have RunRhythmGame set. The last step leaves it null and so leads to
            // the end screen.
            if (step.RunRhythmGame is { } data) yield return Measure(step, data);
            else yield return ShowEnd();
            if (Failure != null) yield break;
        }
    }

    IEnumerable<PerformanceRunnerStateSetup> GetSteps()
    {
        foreach (var (i, beatmap) in beatmaps.Index())
        {
            yield return new()
            {
                RunRhythmGame = new() { Title = beatmap.idLabel, GameSetup = Resolve<PlaySetups>()!.Create(beatmap, isTrial: true) },
                TestRunIndex = i, TestTotalRuns = beatmaps.Count,
            };
        }
        yield return new() { State = ePerformanceState.Complete, TestTotalRuns = beatmaps.Count };
    }

    IEnumerator Measure(PerformanceRunnerStateSetup step, RunRhythmGameData data)
    {
        Resolve<ScreenManager>()!.RequestScreen<PerformanceRunnerIntroScreen>(screen =>
        {
            if (!screen) return;
            screen.Setup(step.TestRunIndex, step.TestTotalRuns, data,
                static run => Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(run.GameSetup)));
            screen.Enter();
        });

        // The intro's countdown of 5 seconds passes inside this wait, so a longer countdown leaves
        // less time for the play to load.
        yield return WaitUntil($"{data.Title} didn't begin", static () => Play);
        Bot bot = new(DiSceneContext.Current!.Container);
        yield return WaitUntil($"{data.Title} never ended", () =>
        {
            // The condition also drives the bot: it acts once each time the wait checks whether
            // the song has ended.
            bot.PlayOn();
            // A controller that is gone also counts as the end, so a play that was left early
            // doesn't hold up the run for 600 seconds.
            return !bot.Controller || bot.Controller.CurrentState is GameControllerState.Results or GameControllerState.Failed;
        }, LongestSong);

        if (Failure != null) yield break;
        Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(ComingFromSong: true));
        // The next intro or the end screen is requested only after this, when home is open and no
        // longer locked.
        yield return WaitUntil("Home didn't come", static () => FindOpen<Screens.Home.PlaySongScreen>() && !IsLocked);
    }

    static IEnumerator ShowEnd()
    {
        Resolve<ScreenManager>()!.RequestScreen<PerformanceRunnerCompleteScreen>(static screen =>
        {
            if (!screen) return;
            screen.Setup();
            screen.Enter();
        });
        // Makes this method an iterator, as it has no other yield. The step ends right after the
        // request, without waiting for the screen's countdown.
        yield break;
    }
}

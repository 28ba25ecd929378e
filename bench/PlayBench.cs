/*
 * Measures how quickly songs open, what their frames cost and how exactly touches are judged, all
 * in one session. Open sends the game to a song and returns once its intro has begun and the
 * loading screen had time to go; Play then lets a bot play the scene that is current. Both use the
 * shared Session, which has to be set before Open is called. Other benchmarks set it and call the
 * two methods as well.
 */
using System.Collections;
using System.Diagnostics;
using Kestrine.Workshop.Bots;
using Kestrine.Game.Configuration;
using Kestrine.Game.Events;
using Kestrine.Game.Start;
using Kestrine.Model.Play;
using Kestrine.Model.Songs;
using Kestrine.Play.Flow;
using Kestrine.Play.Notes;
using Kestrine.Rules.Features;
using Kestrine.Rules.Play;
using Kestrine.Screens.Shell;
using Quillon.Base.Signals;
using Quillon.Framework.Bindory;
using Quillon.Hosting.Contexts;
using Quillon.Framework.Events;
using Vantor;
using Vantor.Desktop;

namespace Bench;

/// <summary>
/// Measures the time from choosing a song to its music, the processor time of each frame of a song, and how exactly touches are judged. Run
/// it with GALLIUM_NOOP=1, otherwise software rendering is measured, too.
/// </summary>
static class PlayBench
{
    /// <summary>
    /// Seconds by which the bot is told to miss the perfect moment. Run subtracts it from the
    /// judged times, so only the error of the judging remains.
    /// </summary>
    const double Late = 0.02;

    internal static DiContainer Session { get; set; } = null!;

    public static void Run(string[] options)
    {
        using var platform = new DesktopPlatform(new() { Offscreen = true, Width = 720, Height = 1280, DataFolder = Path.GetTempPath() });
        Engine.Start(platform);
        Quillon.Base.Logging.Logger.Init([]);
        Session = GameStart.Begin();

        // Takes one chart per song, so a song with several charts is opened only once here.
        foreach (var chart in Config.SongConfig.Beatmaps.DistinctBy(chart => chart.Song))
            Console.WriteLine($"{chart.idLabel}: music {Open(chart):F0} ms after it was chosen");

        var song = Config.SongConfig.Beatmaps.First(chart => chart.idLabel == "glass_tides-hard");
        Open(song);
        Recording recording = new();
        var frames = Play(60, _ => 0, recording);
        // Sorted values can be read as percentiles by their index: of 6,000 frames, the median is
        // at 3,000 and the 99 % limit at 5,940.
        frames.Sort();
        Console.WriteLine(
            $"{recording.Frames.Count} frames: {frames[frames.Count / 2]:F2} ms (median), 99 % under {frames[frames.Count * 99 / 100]:F2} ms, at most {frames[^1]:F2} ms");
        // The difference between the last and the first sample counts just the collections during
        // the recording.
        var (memories, first) = (recording.Memories, recording.Memories[0]);
        Console.WriteLine(
            $"objects took {memories.Max(static frame => frame.MonoUsedHeapSize) >> 20} MB at most, "
            + $"with {memories[^1].GarbageCollections - first.GarbageCollections} collections");

        foreach (var rate in (int[])[24, 60, 144])
        {
            var errors = new List<double>();
            Open(song);
            // Subscribed only after the song is open and removed after the play, so each rate
            // gathers its own notes.
            var listening = Session.Resolve<EventBus>()!.AddListenerWithToken<ScoreRecordedEvent>(judged =>
            {
                // Misses are left out. A note judged 0.023 s from perfect is 3 ms off, since 0.02
                // s were intended.
                if (judged.ScoreType != ScoreType.Miss) errors.Add(Math.Abs(judged.TimeFromPerfect - Late) * 1000);
            });
            Play(rate, _ => Late);
            listening.Unsubscribe();
            errors.Sort();
            Console.WriteLine(
                $"{rate} frames a second: {errors.Count} notes judged {errors[errors.Count / 2]:F2} ms off (median), 99 % under {errors[errors.Count * 99 / 100]:F2} ms");
        }
        Engine.Shutdown();
    }

    /// <summary>Opens a song in real time, and returns the milliseconds until its intro.</summary>
    internal static double Open(BeatmapTemplate chart)
    {
        // Opening is measured in real time, so a fixed step left by an earlier Play has to be
        // removed.
        Time.Step = null;
        var setup = GameSetup.CreateSimple(chart, null, Session.Resolve<FeatureFlags>());
        // The play reports its end to a listener that does nothing, so no results screen or retry
        // follows from it.
        setup.GameOverFlowType = typeof(Nobody);
        var isThere = false;
        // Listens before the song is requested, so the intro can't be missed. The flag stays true
        // even if the state changes again before the loop looks at it.
        var listening = Session.Resolve<EventBus>()!.AddListenerWithToken<GameControllerStateChangedEvent>(
            changed => isThere |= changed.NewState == GameControllerState.SongIntro);
        var start = Stopwatch.GetTimestamp();
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(setup));
        while (!isThere)
        {
            Engine.Frame();
            // The intro is noticed only between frames, so the result can be up to about this
            // pause too long.
            Thread.Sleep(8);
        }
        var took = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        listening.Unsubscribe();
        // Waits until the loading screen has disappeared. Otherwise, the next song would start without one.
        Time.Step = 1 / 60.0;
        for (var i = 0; i < 60; i++) Engine.Frame();
        return took;
    }

    /// <summary>Returns the processor time of each frame between the intro and the end, in milliseconds.</summary>
    internal static List<double> Play(int rate, Func<Interaction, double?> error, Recording? recording = null)
    {
        Time.Step = 1.0 / rate;
        var play = DiSceneContext.Current!.Container;
        var bot = new Bot(play) { Error = error };
        // Room for 50,000 values up front keeps the list from growing, and so from allocating,
        // during the play.
        var frames = new List<double>(50_000);
        // Relies on the order of the states: those up to Playing keep the loop going, and any
        // later one ends it.
        while (bot.Controller.CurrentState <= GameControllerState.Playing)
        {
            bot.Play();
            // The bot acts before the clock starts, so its own work isn't counted. A frame after
            // which the game isn't in the Playing state is run but not recorded, which leaves out
            // the intro and the last frame.
            var start = ProcessorTime.Milliseconds;
            Engine.Frame();
            if (bot.Controller.CurrentState != GameControllerState.Playing) continue;
            frames.Add(ProcessorTime.Milliseconds - start);
            recording?.Collect();
        }
        return frames;
    }

    /// <summary>Ignores all events of a play.</summary>
    sealed class Nobody : IRhythmGameFlowListener
    {
        public void HandleGameIntro() { }
        public void HandleGameStart() { }
        public void HandleGameOver(RhythmGameResult results, Func<IEnumerator> onRetry, Action onEnd, Action onAboutToRetry) { }
        public void ShowGameFailed(Action onResumeGame, Action onEndGame, int numStars) { }
        public void QuitGameImmediately() { }
    }
}

/*
 * Works in two ways. Given a chart, it starts a session, lets a bot play the chart and reports
 * time and allocations per frame. Without one, it starts a session only to read the names of the
 * charts, shuts the engine down and runs this program again for each, adding the chart to the
 * options. A child process therefore takes the first way and starts no others. The frames are
 * recorded in the order of play, and the report is made only after the song has ended.
 */
using System.Diagnostics;
using Gallery.Play;
using Kestrine.Workshop.Bots;
using Kestrine.Game.Configuration;
using Kestrine.Game.Events;
using Kestrine.Game.Server;
using Kestrine.Game.Start;
using Kestrine.Model.Play;
using Kestrine.Play.Notes;
using Kestrine.Play.Score;
using Kestrine.Screens.Play;
using Kestrine.Screens.Shell;
using Kestrine.Tests;
using Quillon.Base.Signals;
using Quillon.Framework.Bindory;
using Quillon.Hosting.Contexts;
using Quillon.Framework.Events;
using Vantor;
using Vantor.Desktop;
using Vantor.Platforms;

namespace Bench;

/// <summary>
/// Measures how much memory the game allocates while a bot plays a whole song, between the first note and the last. Options: a chart;
/// "clumsy" for a bot that makes mistakes; "gl" to draw with OpenGL; "peer" for a player at the tests' server, in real time. Without a
/// chart, all hard and deluxe charts are played, each in a new process without a warm-up.
/// </summary>
static class GarbageBench
{
    public static void Run(string[] options)
    {
        // A chart is recognized by its hyphen, so no other option may contain one.
        var chart = options.FirstOrDefault(static option => option.Contains('-'));
        // Declared before the server, so it is disposed after it.
        using var platform = Start(options.Contains("gl"));
        // The tests' server. The build puts it beside this program.
        using var peer = options.Contains("peer") && chart is not null ? new PeerProcess(withMoney: true) : null;
        // Must be set before the session begins, so that the session starts with the server's
        // services.
        if (peer is not null) GameStart.Services = ServerServices.TryUse($"127.0.0.1:{peer.Port}")!;
        DiContainer? session = null;
        // The session begins as a routine that needs frames to progress, and the callback hands
        // over the container when it is ready.
        Routine.Start(GameStart.Begin(begun => session = begun));
        while (session is null) Engine.Frame();
        if (chart is not null) Measure(session, chart, options.Contains("clumsy"), inRealTime: peer is not null);
        // Copied into an array while the engine is still running, because the names are used after
        // it has shut down.
        string[] all = [.. Config.SongConfig.Beatmaps.Select(static beatmap => beatmap.idLabel!)
            .Where(static id => id.EndsWith("-hard") || id.EndsWith("-deluxe"))];
        Engine.Shutdown();
        if (chart is not null) return;
        // When the program was started through "dotnet", the process's path is that of the host,
        // which needs the assembly as its first argument. Otherwise the path is the program itself
        // and nothing has to precede the options.
        string[] program = Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet"
            ? [typeof(GarbageBench).Assembly.Location] : [];
        foreach (var id in all)
        {
            // With the option "clumsy", the arguments are "garbage", "clumsy" and the chart.
            // Waiting for each process keeps two plays from running at once and disturbing each
            // other's times.
            using var play = Process.Start(Environment.ProcessPath!, [.. program, "garbage", .. options, id]);
            play.WaitForExit();
        }
    }

    /// <summary>
    /// Starts the engine on the chosen platform and returns the platform, which the caller must
    /// dispose of.
    /// </summary>
    static IDisposable Start(bool draws)
    {
        if (draws)
        {
            DesktopPlatform desktop = new(new() { Offscreen = true, Width = 720, Height = 1280, DataFolder = Path.GetTempPath() });
            Engine.Start(desktop);
            return desktop;
        }
        HeadlessPlatform headless = new();
        Engine.Start(headless);
        return headless;
    }

    static void Measure(DiContainer session, string chart, bool isClumsy, bool inRealTime)
    {
        Time.Step = 1 / 60.0;
        var isOpen = false;
        // The listener is added before the play is requested, so the event can't be missed.
        session.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(_ => isOpen = true);
        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(
            new(session.Resolve<PlaySetups>()!.Create(Config.SongConfig.Beatmaps.First(beatmap => beatmap.idLabel == chart))));
        while (!isOpen) Engine.Frame();

        // The play has its own container, which is available from the current scene only after the
        // play has opened. The session's container is used just to get there.
        DiContainer play = DiSceneContext.Current!.Container;
        Bot bot = new(play) { Gestures = isClumsy ? Mistakes.Make : null };
        // The bot plays up to the start of the first note without recording, so loading and the
        // lead-in don't count. The chart must have at least one note.
        var notes = play.Resolve<GameInteractionController>()!.Interactions;
        while (bot.Controller.SongTime < notes[0].Info.StartExecuteTime) bot.PlayFrame();
        var frames = PlayToTheEnd(bot, inRealTime);

        // Sorts a copy. The frames themselves stay in the order of play, which the report on
        // allocations needs.
        var times = frames.Select(static frame => frame.Milliseconds).Order().ToArray();
        var scoring = play.Resolve<GameScoring>()!;
        Console.WriteLine(
            $"{chart}: {times.Length} frames, {notes.Count} notes, {scoring.ScoreTypeCounts[ScoreType.Miss]} missed, {scoring.MaxScoringStreak} in a row; a frame takes {times[times.Length / 2]:F2} ms (median), 99 % of them under {times[times.Length * 99 / 100]:F2} ms");
        var allocated = frames.Where(static frame => frame.Bytes > 0).ToArray();
        Console.WriteLine($"    {allocated.Sum(static frame => frame.Bytes)} bytes allocated in {allocated.Length} frames");
        // Groups the frames by the exact number of bytes, since equal sizes often point to the
        // same cause. The groups with the largest totals come first: ten frames of 1,000 bytes
        // precede one of 5,000. Grouping keeps the order of play, so the first frame of a group is
        // its earliest.
        foreach (var sizes in allocated.GroupBy(static frame => frame.Bytes)
            .OrderByDescending(static sizes => sizes.Sum(static frame => frame.Bytes)).Take(12))
            Console.WriteLine($"{sizes.Count(),8} × {sizes.Key} bytes, first at {sizes.First().SongTime:F2} s");
    }

    /// <summary>Returns every frame of the play except the last.</summary>
    static List<(double SongTime, double Milliseconds, long Bytes)> PlayToTheEnd(Bot bot, bool inRealTime)
    {
        // The start for the pacing in real time: after 120 recorded frames, the loop waits until
        // at least 2 seconds have passed.
        var begun = Stopwatch.GetTimestamp();
        // Room for 500 seconds at 60 frames a second before the list has to grow.
        List<(double, double, long)> frames = new(30_000);
        while (true)
        {
            var songTime = bot.Controller.SongTime;
            // The bot acts before the counters are read, so what it allocates itself is not
            // charged to the game.
            bot.Play();
            long before = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
            Engine.Frame();
            var took = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            var bytes = GC.GetAllocatedBytesForCurrentThread() - before;
            // The frame in which the play leaves its playing state is dropped, because it also
            // contains the work of ending the song.
            if (bot.Controller.CurrentState != GameControllerState.Playing) return frames;
            frames.Add((songTime, took, bytes));
            // In real time, so that the connection sends its heartbeats during the song.
            while (inRealTime && Stopwatch.GetElapsedTime(begun).TotalSeconds < frames.Count / 60.0) Thread.Sleep(1);
        }
    }
}

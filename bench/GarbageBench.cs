using System.Diagnostics;
using Gallery.Play;
using Kestrine.Game.Configuration;
using Kestrine.Game.Play;
using Kestrine.Game.Play.Notes;
using Kestrine.Game.Start;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Play;
using Kestrine.Screens.Shell;
using Quillon.Base.Signals;
using Quillon.Framework.Bindory;
using Quillon.Framework.Contexts;
using Quillon.Framework.Events;
using Vantor;
using Vantor.Platforms;

namespace Bench;

/// <summary>A bot plays a whole song without a window: what it allocates between the first note and the last.</summary>
static class GarbageBench
{
    public static void Run(string[] options)
    {
        using HeadlessPlatform platform = new();
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        DiContainer session = GameStart.Begin();
        // Its richest chart.
        var beatmap = Config.SongConfig.Beatmaps.Where(beatmap => beatmap.Song!.idLabel == options.FirstOrDefault("glass_tides"))
            .MaxBy(static beatmap => beatmap.GetInteractionData().Length)!;
        bool isOpen = false;
        session.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(_ => isOpen = true);
        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(session.Resolve<SongListResults>()!.CreateGameSetup(beatmap)));
        while (!isOpen) Engine.Frame();

        DiContainer play = DiSceneContext.Current!.Container;
        Bot bot = new(play);
        var notes = play.Resolve<GameInteractionController>()!.Interactions;
        double first = notes[0].Info.StartExecuteTime, last = notes.Max(static note => note.Info.EndExecuteTime);
        List<double> times = new(20_000);
        List<(double SongTime, long Bytes)> allocated = new(20_000);
        for (double songTime = 0; songTime < last; songTime = bot.Controller.SongTime)
        {
            bot.Play();
            long before = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
            Engine.Frame();
            double took = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            long bytes = GC.GetAllocatedBytesForCurrentThread() - before;
            if (songTime < first) continue;
            times.Add(took);
            if (bytes > 0) allocated.Add((songTime, bytes));
        }
        times.Sort();
        Console.WriteLine($"{beatmap.idLabel}: {times.Count} frames, {notes.Count} notes; a frame takes {times[times.Count / 2]:F2} ms (median), 99 % of them under {times[times.Count * 99 / 100]:F2} ms");
        Console.WriteLine($"{allocated.Sum(static frame => frame.Bytes)} bytes allocated in {allocated.Count} frames");
        foreach (var sizes in allocated.GroupBy(static frame => frame.Bytes).OrderByDescending(static sizes => sizes.Sum(static frame => frame.Bytes)).Take(12))
            Console.WriteLine($"{sizes.Count(),8} × {sizes.Key} bytes, first at {sizes.First().SongTime:F2} s");
        Engine.Shutdown();
    }
}

using System.Globalization;
using Kestrine.Game.Configuration;
using Kestrine.Game.Start;
using Kestrine.Screens.Shell;
using Quillon.Base.Signals;
using Quillon.Hosting.Contexts;
using Vantor;
using Vantor.Desktop;

namespace Bench;

/// <summary>
/// Prints the process's memory in the menus: after the start, and after each song of an hour that is played quickly, with real drawing. The
/// number of songs is an option.
/// </summary>
static class MemoryBench
{
    public static void Run(string[] options)
    {
        var songs = options.Length > 0 ? int.Parse(options[0], CultureInfo.InvariantCulture) : 30;
        using var platform = new DesktopPlatform(
            new() { Offscreen = true, Width = 720, Height = 1280, DataFolder = KnownPlayer.CreateFolder() });
        Engine.Start(platform);
        Quillon.Base.Logging.Logger.Init([]);
        GameStart.Open();
        while (!SessionContext.Exists) Engine.Frame();
        PlayBench.Session = SessionContext.Current!.Container;
        ShowMenus(8);
        Report("the start");
        var charts = Config.SongConfig.Beatmaps.DistinctBy(chart => chart.Song).ToArray();
        for (var i = 0; i < songs; i++)
        {
            var chart = charts[i % charts.Length];
            PlayBench.Open(chart);
            // Plays with six frames per second instead of sixty. This saves time, since each frame takes equally long.
            PlayBench.Play(6, static _ => 0);
            PlayBench.Session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(ComingFromSong: true));
            // Waits until memory is released: two seconds after the home screen, which appears late on a busy machine.
            ShowMenus(12);
            Report($"{i + 1} songs, the last {chart.idLabel}");
        }
        Engine.Shutdown();
    }

    static void ShowMenus(double seconds)
    {
        Time.Step = null;
        for (var end = Time.Unscaled + seconds; Time.Unscaled < end; Thread.Sleep(10)) Engine.Frame();
    }

    static void Report(string after)
    {
        var held = Recording.Memory;
        var process = held.MonoHeapSize + held.NativeUsedHeapSize >> 20;
        Console.WriteLine(
            $"{process} MB after {after}; objects {held.MonoUsedHeapSize >> 20} MB in {held.MonoHeapSize >> 20} MB, "
            + $"{GC.GetTotalMemory(true) >> 20} MB in use");
    }
}

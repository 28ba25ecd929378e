/*
 * Lets a bot play one chart offscreen at a fixed step of a sixtieth of a second and reports the
 * processor time per frame. It borrows PlayBench's session and Open to reach the song, so the
 * session has to be set first. PlayFrame lets the bot act before each engine frame, both while
 * waiting for the song and while measuring.
 */
using Kestrine.Game.Configuration;
using Kestrine.Game.Events;
using Kestrine.Screens.Shell;
using Kestrine.Workshop.Bots;
using Quillon.Hosting.Contexts;
using Vantor;
using Vantor.Desktop;

namespace Bench;

/// <summary>
/// Measures the processor time that a song takes on a machine without a graphics card, summed over all threads that draw.
/// </summary>
static class PictureBench
{
    const int Frames = 120;

    public static void Run(string[] options)
    {
        using var platform = new DesktopPlatform(new() { Offscreen = true, Width = 720, Height = 1280, DataFolder = Path.GetTempPath() });
        Engine.Start(platform);
        Quillon.Base.Logging.Logger.Init([]);
        PlayBench.Session = GameStart.Begin();
        PlayBench.Open(Config.SongConfig.Beatmaps.First(chart => chart.idLabel == "glass_tides-hard"));
        Time.Step = 1 / 60.0;
        var bot = new Bot(DiSceneContext.Current!.Container);
        while (bot.Controller.CurrentState != GameControllerState.Playing) PlayFrame();
        // Half a second of play passes uncounted, so the start of the song doesn't distort the
        // mean.
        for (var i = 0; i < 30; i++) PlayFrame();

        var start = Environment.CpuUsage.TotalTime;
        for (var i = 0; i < Frames; i++) PlayFrame();
        var frame = (Environment.CpuUsage.TotalTime - start).TotalMilliseconds / Frames;
        // Milliseconds per frame times 60 are milliseconds per second, and a tenth of that is the
        // percentage of a core: 25 ms give 150 %, one and a half cores.
        Console.WriteLine(
            $"{platform.Graphics.Name}: {frame:F1} ms of processor a frame, {frame * 60 / 10:F0} % of a core at 60 frames a second");
        Engine.Shutdown();

        void PlayFrame()
        {
            bot.Play();
            Engine.Frame();
        }
    }
}

/*
 * Runs in two roles. Without a folder as its only option, it creates a player and starts itself
 * twice as a new process on that player's folder. With a folder, it is such a process: it opens
 * the game, lets ReportDrawing print when the logo is drawn, and runs frames until the logo is
 * complete and then until IsMenuOpen is true.
 */
using System.Collections;
using System.Diagnostics;
using Kestrine.Game.UI.Loading;
using Kestrine.Game.UI.Screens;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shell;
using Vantor;
using Vantor.Desktop;
using AppContext = Quillon.Hosting.Contexts.AppContext;

namespace Bench;

/// <summary>
/// Measures the time from the start of the process to the company's logo, and from the logo's end to a menu that answers.
/// </summary>
static class OpeningBench
{
    public static void Run(string[] options)
    {
        if (options is not [var folder])
        {
            // Measured in new processes: this one has loaded much of the game to create the player.
            var player = KnownPlayer.CreateFolder();
            foreach (var start in (string[])["The first start of a version", "Any later one"])
            {
                Console.WriteLine(start + ":");
                // The first command-line argument is this program's own path, which dotnet needs
                // to run it again. Both processes get the same folder, so the second finds what
                // the first has left there.
                using var measured = Process.Start("dotnet", [Environment.GetCommandLineArgs()[0], "opening", player]);
                measured.WaitForExit();
            }
            return;
        }
        GameStart.ReadAhead();
        using WarmStart warm = new(folder);
        using var platform = new DesktopPlatform(new() { Offscreen = true, Width = 540, Height = 960, DataFolder = folder });
        Engine.Start(platform);
        // Started before the game opens, so that it is already waiting when the first picture is
        // drawn.
        Routine.Start(ReportDrawing());
        GameStart.Open();
        Engine.Frame();
        var logo = SceneObject.FindAll<CompanyLogoScreen>()[0];
        while (!logo.Complete) Engine.Frame();
        // Takes clock time and processor time together. The latter sums all threads, so it can
        // exceed the former.
        var (end, spent) = (Stopwatch.GetTimestamp(), Environment.CpuUsage.TotalTime);
        while (!IsMenuOpen()) Engine.Frame();
        Console.WriteLine(
            $"the menu {Stopwatch.GetElapsedTime(end).TotalMilliseconds:F0} ms after the logo's end, {(Environment.CpuUsage.TotalTime - spent).TotalMilliseconds:F0} ms of processor; {SinceStart:F0} ms after the start");
        Engine.Shutdown();
    }

    /// <summary>
    /// Counts from the system's start time of the process, so loading the runtime is included.
    /// </summary>
    static double SinceStart => (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds;

    static IEnumerator ReportDrawing()
    {
        yield return WaitForDrawing.Instance;
        Console.WriteLine(
            $"the logo after {SinceStart:F0} ms, {Environment.CpuUsage.TotalTime.TotalMilliseconds:F0} ms of processor");
    }

    /// <summary>
    /// The container may not exist yet in early frames, which counts as closed. The second test of
    /// home uses the object's own conversion to bool, beyond the check for null.
    /// </summary>
    internal static bool IsMenuOpen() => AppContext.Instance.Container is { } app
        && app.Resolve<UIContainer>()!.GetScreen<PlaySongScreen>() is { } home && home && home.CanClose()
        && !app.Resolve<LoadingScreenController>()!.Showing && !app.Resolve<InteractionLocker>()!.Locked;
}

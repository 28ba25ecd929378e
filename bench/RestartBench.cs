/*
 * Restarts the session again and again in one offscreen process, so that anything a restart leaves
 * behind shows up as growing numbers. Run opens the game and waits for its menus, then dispatches
 * a restart and waits for the next session's menus in each round. AwaitMenus drives the engine's
 * frames, and Report prints the state of the process.
 */
using System.Diagnostics;
using System.Globalization;
using Kestrine.Game.UI.Loading;
using Kestrine.Game.UI.Screens;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shell;
using Quillon.Base.Signals;
using Quillon.Hosting.Contexts;
using AppContext = Quillon.Hosting.Contexts.AppContext;
using Vantor;
using Vantor.Desktop;

namespace Bench;

/// <summary>Prints the process's memory after one restart of the session, and after many. The number of restarts is an option.</summary>
static class RestartBench
{
    public static void Run(string[] options)
    {
        var restarts = options.Length > 0 ? int.Parse(options[0], CultureInfo.InvariantCulture) : 100;
        using var platform = new DesktopPlatform(
            new() { Offscreen = true, Width = 90, Height = 160, DataFolder = KnownPlayer.CreateFolder() });
        Engine.Start(platform);
        Quillon.Base.Logging.Logger.Init([]);
        Time.Step = 1 / 20.0;
        GameStart.Open();
        AwaitMenus(null);
        for (var i = 1; i <= restarts; i++)
        {
            // Must be read before the dispatch, because AwaitMenus knows the new session by its
            // being another object than this one.
            var before = SessionContext.Current;
            AppContext.Instance.Container.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
            AwaitMenus(before);
            if (i == 1 || i % 10 == 0) Report(i);
        }
        Engine.Shutdown();
    }

    static void AwaitMenus(SessionContext? before)
    {
        var patience = Stopwatch.StartNew();
        // The order matters: the containers are asked for screens only once a session exists that
        // isn't the old one. With null for the old one, as at the first start, any session will
        // do.
        while (!SessionContext.Exists || SessionContext.Current == before
            || !AppContext.Instance.Container.Resolve<UIContainer>()!.GetScreen<PlaySongScreen>()
            || AppContext.Instance.Container.Resolve<LoadingScreenController>()!.Showing
            || AppContext.Instance.Container.Resolve<InteractionLocker>()!.Locked)
        {
            if (patience.Elapsed.TotalMinutes > 2) throw new TimeoutException("The menus never came.");
            Engine.Frame();
        }
    }

    static void Report(int restarts)
    {
        // The first collection finds objects with finalizers, and the second can free them after
        // those have run. Otherwise they would count as memory still in use.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        using var process = Process.GetCurrentProcess();
        // The handles are counted in /proc/self/fd, so the report needs Linux.
        Console.WriteLine(
            $"{restarts,3} restarts: objects {GC.GetTotalMemory(true) / 1048576.0:0.0} MB, process {process.WorkingSet64 >> 20} MB, {process.Threads.Count} threads, "
            + $"{Directory.GetFileSystemEntries("/proc/self/fd").Length} handles, {SceneObject.FindAll<Component>(true).Length} components");
    }
}

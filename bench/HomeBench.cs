using System.Diagnostics;
using Kestrine.Game.Configuration;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Loading;
using Kestrine.Game.UI.Screens;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Shell;
using Quillon.Base.Signals;
using Quillon.Framework.Bindory;
using Vantor;
using Vantor.Desktop;

namespace Bench;

/// <summary>
/// From the end of a play's results to a home that answers, and from one tab to the next. Run it with GALLIUM_NOOP=1, or a processor that
/// draws is measured too.
/// </summary>
static class HomeBench
{
    static DiContainer session = null!;

    public static void Run(string[] options)
    {
        using var platform = new DesktopPlatform(
            new() { Offscreen = true, Width = 720, Height = 1280, DataFolder = Directory.CreateTempSubdirectory().FullName });
        Engine.Start(platform);
        session = GameStart.Begin();
        Go(new(IsSessionStartEvent: true));
        List<double> returns = [];
        for (var i = 0; i < 6; i++)
        {
            PlayBench.Session = session;
            PlayBench.Open(Config.SongConfig.Beatmaps[i]);
            returns.Add(Go(new(ComingFromSong: true)));
        }
        Console.WriteLine($"from the results to a home that answers: {string.Join(", ", returns.Select(static time => $"{time:F0}"))} ms");

        var menu = session.Resolve<ContextHolder>()!.FrontendContext!.Container.Resolve<MainMenuController>()!;
        MainMenuModel.Tab[] tabs = [.. Enum.GetValues<MainMenuModel.Tab>().Where(menu.Has)];
        for (var round = 1; round <= 3; round++)
            foreach (var tab in tabs.Where(static tab => tab != MainMenuModel.Tab.Main).Append(MainMenuModel.Tab.Main))
            {
                var (start, worst) = (Stopwatch.GetTimestamp(), 0.0);
                var going = Routine.Start(menu.StartFlow(tab));
                do
                {
                    var spent = ProcessorTime.Milliseconds;
                    Engine.Frame();
                    worst = Math.Max(worst, ProcessorTime.Milliseconds - spent);
                }
                while (!going.IsDone || session.Resolve<InteractionLocker>()!.Locked);
                Console.WriteLine(
                    $"round {round}, {tab}: {Stopwatch.GetElapsedTime(start).TotalMilliseconds:F0} ms, the worst frame {worst:F0} ms of processor");
                for (var i = 0; i < 40; i++) Engine.Frame();
            }
        Engine.Shutdown();
    }

    static double Go(GotoMainMenu_Event way)
    {
        // By the player's clock: the play has gone through its song faster.
        Time.Step = null;
        var start = Stopwatch.GetTimestamp();
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(way);
        do Engine.Frame();
        while (session.Resolve<UIContainer>()!.GetScreen<PlaySongScreen>() is not { State: ScreenState.Active }
            || session.Resolve<LoadingScreenController>()!.Showing
            || session.Resolve<InteractionLocker>()!.Locked);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}

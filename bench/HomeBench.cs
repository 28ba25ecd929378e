using System.Diagnostics;
using Kestrine.Game.Configuration;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Loading;
using Kestrine.Game.UI.Screens;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Home;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Season;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Shell;
using Quillon.Base.Signals;
using Quillon.Framework.Bindory;
using Vantor;
using Vantor.Desktop;

namespace Bench;

/// <summary>
/// Measures switching tabs, opening the most used dialogs, and returning from a play's results to a home screen that accepts input. In the
/// first round, everything is opened for the first time. Run it with GALLIUM_NOOP=1, otherwise software rendering is measured, too.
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
        RunFrames();
        for (var round = 1; round <= 3; round++)
        {
            Console.WriteLine($"round {round}");
            OpenTabs();
            OpenDialog<OptionsDialog>();
            OpenDialog<SettingsDialog>();
            OpenDialog<SeasonDialog>();
            OpenDialog<ProfileScreen>();
            OpenDialog<SongCollectionScreen>(static songs => songs.Setup(openingWishlistBox: false));
        }
        List<double> returns = [];
        for (var i = 0; i < 6; i++)
        {
            PlayBench.Session = session;
            PlayBench.Open(Config.SongConfig.Beatmaps[i]);
            returns.Add(Go(new(ComingFromSong: true)));
        }
        Console.WriteLine($"from the results to a home that answers: {string.Join(", ", returns.Select(static time => $"{time:F0}"))} ms");
        Engine.Shutdown();
    }

    static DiContainer Menus => session.Resolve<ContextHolder>()!.FrontendContext!.Container;

    static void OpenTabs()
    {
        var menu = Menus.Resolve<MainMenuController>()!;
        var tabs = Enum.GetValues<MainMenuModel.Tab>().Where(menu.Has);
        foreach (var tab in tabs.Where(static tab => tab != MainMenuModel.Tab.Main).Append(MainMenuModel.Tab.Main))
            Measure($"{tab}", () => menu.Open(tab));
    }

    static void OpenDialog<T>(Action<T>? setup = null) where T : UIDialog
    {
        Measure(typeof(T).Name, () => Menus.Resolve<ScreenManager>()!.RequestDialog(setup ?? (static _ => { })));
        session.Resolve<UIContainer>()!.GetScreen<T>()!.Close();
        RunFrames();
    }

    /// <summary>
    /// Opens something within a frame, as a tap does, and waits until input is accepted. Then measures 40 more frames, since the slowest
    /// one may come later, while lists fill.
    /// </summary>
    static void Measure(string what, Action open)
    {
        var start = Stopwatch.GetTimestamp();
        MainThread.Post(open);
        var worst = 0.0;
        do worst = Math.Max(worst, MeasureFrame());
        while (session.Resolve<InteractionLocker>()!.Locked);
        var answer = Stopwatch.GetElapsedTime(start);
        worst = Math.Max(worst, RunFrames());
        Console.WriteLine($"  {what}: {answer.TotalMilliseconds:F0} ms, the worst frame {worst:F0} ms of processor");
    }

    static double RunFrames() => Enumerable.Range(0, 40).Max(static _ => MeasureFrame());

    static double MeasureFrame()
    {
        var spent = ProcessorTime.Milliseconds;
        Engine.Frame();
        return ProcessorTime.Milliseconds - spent;
    }

    static double Go(GotoMainMenu_Event way)
    {
        // Back to real time: the play ran faster.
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

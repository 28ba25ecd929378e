/*
 * Times a ranking request and the opening of the league screen, each twice in one process, so that
 * the first result can be compared with the repeated one. Run starts an offscreen engine, builds
 * the session and lets sixty frames pass. Rank then asks the game service directly, while Open
 * goes through the main menu's flow; both start a clock, begin the work and wait in Await for a
 * condition. Open also leaves the league again before it returns, which the next opening relies
 * on.
 */
using System.Diagnostics;
using Gallery.Scenes;
using Kestrine.Game.Configuration;
using Kestrine.Game.Widgets.Leaderboards;
using Kestrine.Model.Commands;
using Kestrine.Model.Requirements;
using Kestrine.Model.Songs;
using Kestrine.Rules.Outside;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Leagues;
using Kestrine.Screens.Menu;
using Quillon.Framework.Bindory;
using Quillon.Hosting.Routines;
using Vantor;
using Vantor.Desktop;

namespace Bench;

/// <summary>
/// Measures how long the league takes to open for a player who owns every song: from the tap to the first frame with all visible rows and
/// their pictures. Run it with GALLIUM_NOOP=1, otherwise software rendering is measured, too.
/// </summary>
sealed class LeagueBench : AmongRivals
{
    protected override void Prepare(DiContainer session)
    {
        // Only campaign songs that the player lacks are granted, so none is created twice. They
        // are added before base.Prepare, which therefore finds the full collection.
        var owned = session.Resolve<UserBeatmaps>()!;
        foreach (var song in Config.SongConfig.Beatmaps.Where(song => song.availability == BeatmapAvailability.InCampaign
            && !owned.IsOwned(song)))
            owned.Cmd_CreateBeatmapTO(song, BeatmapRewardSource.VinylRecordBox);
        base.Prepare(session);
    }

    public static void Run(string[] options)
    {
        using var platform = new DesktopPlatform(
            new() { Offscreen = true, Width = 720, Height = 1280, DataFolder = Directory.CreateTempSubdirectory().FullName });
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        LeagueBench bench = new();
        bench.Build();
        // The home screen is still busy in its first frames.
        for (var i = 0; i < 60; i++) Engine.Frame();
        bench.Rank("ranked for the first time");
        bench.Rank("ranked again");
        bench.Open("opened for the first time");
        bench.Open("opened again");
        Engine.Shutdown();
    }

    void Rank(string what)
    {
        var name = Session.Resolve<LeaderboardNaming>()!.GetGlobalLeaderboardName(BeatmapVariantType.Regular);
        // The number of results is also the signal that the answer is there: the wait ends once it
        // is above zero, so an empty ranking would not end it.
        var answered = 0;
        var start = Stopwatch.GetTimestamp();
        Session.Resolve<IReadOnlyGameService>()!.Execute<Leaderboard_Resp>(
            RpcType.Leaderboard, new Leaderboard_Req(Config.GameConfig.Root) { leaderboardName = name, count = 1000 },
            answer => answered = answer.results.Length);
        Await(() => answered > 0);
        Console.WriteLine(
            $"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:F1} ms: {answered} players {what}, with the frame that it waits for");
    }

    void Open(string what)
    {
        var (menu, runner) = (Menus.Resolve<MainMenuController>()!, Menus.Resolve<ICoroutineRunner>()!);
        var start = Stopwatch.GetTimestamp();
        // StartCoroutine doesn't wait for the whole flow, so the condition below decides when the
        // clock stops.
        runner.StartCoroutine(menu.StartFlow(MainMenuModel.Tab.Leaderboard));
        // Eight rows fill the screen.
        Await(() => SceneObject.FindAll<LeagueLeaderboardElement>().Count(static row => row.Config is { Loaded: true }
            && row.Object.GetAllInChildren<Vantor.UI.RawImage>().All(static picture => picture.Texture)) >= 8);
        Console.WriteLine($"{Stopwatch.GetElapsedTime(start).TotalMilliseconds:F0} ms: {what}");
        // The way back isn't timed. Waiting until the league's screens are inactive keeps this
        // run's finished rows from fulfilling the next run's condition at once.
        runner.StartCoroutine(menu.StartFlow(MainMenuModel.Tab.Main));
        Await(
            () => SceneObject.FindAll<LeagueScreen>().All(static screen => screen.State == Kestrine.Game.UI.Screens.ScreenState.Inactive));
    }
}

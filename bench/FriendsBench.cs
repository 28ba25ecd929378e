/*
 * Starts the game as if it were connected to a server, then opens the list of friends again and
 * again with alternating numbers of friends. Each round sets up the friendships, opens the social
 * screen on another tab, and times the switch to the friends' tab until enough rows exist. It then
 * times scrolling and returns to the home screen, so that every round starts from the same place.
 * The medians over all rounds are printed at the end.
 */
using System.Diagnostics;
using Kestrine.Game.Configuration;
using Kestrine.Game.Social;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Screens;
using Kestrine.Screens.Friends;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.News;
using Kestrine.Screens.Shell;
using Kestrine.Model.Commands;
using Quillon.Base.Signals;
using Vantor;
using Vantor.Platforms;

namespace Bench;

/// <summary>Measures opening and scrolling the list of friends, with 20 friends and with 1,000. Nothing is drawn.</summary>
static class FriendsBench
{
    public static void Run(string[] options)
    {
        using var platform = new HeadlessPlatform(1080, 1920);
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        // Pretends to play on a server, since only there players have friends.
        AppConfig.EndPointName = "peer";
        var session = GameStart.Begin();
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        var screens = session.Resolve<UIContainer>()!;
        while (screens.GetScreen<PlaySongScreen>() is not { State: ScreenState.Active }) Engine.Frame();
        var menus = session.Resolve<ContextHolder>()!.FrontendContext!.Container;
        var players = session.Resolve<SocialPlayers>()!;
        // Marks the friends as already loaded, since they are made up here and don't come from a
        // server.
        players.HasLoadedFriendsOnce = true;
        // The first opening also loads and creates everything. Later ones are repeated, since a single measurement says little on a busy
        // machine.
        Dictionary<int, List<double>> openings = new() { [20] = [], [1000] = [] };
        // One opening with 20 friends, then nine pairs of 20 and 1000. The first opening is kept
        // too, so there are ten times for 20 friends and nine for 1000; the median hardly feels
        // one slow value.
        foreach (var friends in (int[])[20, .. Enumerable.Repeat<int[]>([20, 1000], 9).SelectMany(static pair => pair)])
        {
            Befriend(players, friends);
            // The screen opens on a different tab first, so its own opening is not part of the
            // time for the list.
            menus.Resolve<SocialScreenController>()!.Open(SocialScreen.TabState.Social);
            while (screens.GetScreen<SocialScreen>() is not { State: ScreenState.Active }) Engine.Frame();
            var screen = screens.GetScreen<SocialScreen>()!;
            var worst = 0.0;
            // The clock starts before the tab is selected, so that call counts towards the opening
            // time. The worst frame covers only the engine's frames.
            var start = Stopwatch.GetTimestamp();
            screen.SelectState(SocialScreen.TabState.Friends);
            var list = screen.Object.GetInChildren<FriendsFlowListElement>()!;
            // The list counts as open once eight rows are active. At least one frame runs, even if
            // the rows are there at once.
            do worst = Math.Max(worst, Measure(Engine.Frame));
            while (list.ActiveElements.Count < 8);
            openings[friends].Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            Console.WriteLine(
                $"{friends} friends, {list.Configs.Count} rows: open after {Stopwatch.GetElapsedTime(start).TotalMilliseconds:F1} ms, worst frame {worst:F1} ms");
            list.GetFlowList().ScrollToEnd();
            // Sorted times of 300 frames: entry 150 is the median and entry 285 the 95 % bound.
            double[] times = [.. Enumerable.Range(0, 300).Select(static _ => Measure(Engine.Frame)).Order()];
            Console.WriteLine(
                $"  a frame that scrolls: {times[150]:F2} ms (median), 95 % under {times[285]:F2} ms, at most {times[^1]:F2} ms");
            menus.Resolve<MainMenuController>()!.Open(MainMenuModel.Tab.Main);
            while (screens.GetScreen<PlaySongScreen>() is not { State: ScreenState.Active }) Engine.Frame();
        }
        foreach (var (friends, times) in openings)
            Console.WriteLine($"{friends} friends: open after {times.Order().ElementAt(times.Count / 2):F1} ms (median of {times.Count})");
        Engine.Shutdown();
    }

    /// <summary>
    /// Goes through the same 1000 names each time, whatever the number of friends. After a round
    /// with 1000, a call with 20 thus takes the friendship back from players 20 to 999. The flag
    /// and the connection type are set together so that they agree.
    /// </summary>
    static void Befriend(SocialPlayers players, int friends)
    {
        for (var i = 0; i < 1000; i++)
        {
            var player = players.UpdateOrCreatePlayer(players.CreateMockPlayer("friend " + i));
            player.AreGameFriends = i < friends;
            player.ConnectionType = i < friends ? SocialPlayerConnection.Linked : SocialPlayerConnection.NoConnection;
        }
    }

    static double Measure(Action act)
    {
        var start = Stopwatch.GetTimestamp();
        act();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}

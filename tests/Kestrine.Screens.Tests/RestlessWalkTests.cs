using System.Diagnostics;
using System.Globalization;
using Kestrine.Game.Start;
using Kestrine.Model.Rpc;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Tests.Restless;
using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

/// <summary>A restless player who keeps pressing until the end of the test. KESTRINE_WALK sets the number of steps.</summary>
public sealed class RestlessWalkTests : IDisposable
{
    /// <summary>
    /// The most seconds for which the player's input may be locked. The first limit is in the game's time. The second one is in real time,
    /// since the server's answers depend on the machine.
    /// </summary>
    const double LongestLock = 25, LongestRealLock = 100;

    /// <summary>A day on which events of all kinds are running.</summary>
    static readonly DateTime day = new(2026, 12, 26, 10, 0, 0, DateTimeKind.Utc);

    readonly HashSet<Type> seen = [];

    public void Dispose() => Config.ResetConfigs();

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    public void Input_is_unlocked_again_after_every_action_of_the_player(int seed, bool isRich)
    {
        using SeededGame game = new(seed, day);
        var session = GameStart.Begin();
        if (isRich) MakeRich(session);
        Walk(game, session, seed, int.Parse(Environment.GetEnvironmentVariable("KESTRINE_WALK") ?? "250", CultureInfo.InvariantCulture));
    }

    [Fact]
    public void Input_is_unlocked_again_after_every_action_even_with_a_slow_server()
    {
        using PeerProcess peer = new(moreOptions: "--debug --their-time");
        using SeededGame game = new(3, day) { IsAtServer = true };
        using PeerConnection on = new(peer);
        // Raises the time limits: a busy machine also delays the server's answers, and this test isn't about lost connections.
        Config.GameConfig.Config.RpcServicesConfig!.NetConfig = new() { responseTimeoutMsecs = 60_000, retryTimeoutMsecs = 120_000 };
        DiContainer? session = null;
        Routine.Start(GameStart.Begin(begun => session = begun));
        Eventually.Await(() => session != null, Engine.Frame);
        GiveCurrencies();
        peer.Tell("delay 2000");
        Walk(game, session!, 3, 50);
    }

    void Walk(SeededGame game, DiContainer session, int seed, int steps)
    {
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        RestlessPlayer player = new(game, new(seed));
        while (game.Step < steps)
        {
            player.Move();
            seen.UnionWith(SeededGame.Screens.Select(static screen => screen.GetType()));
            WaitWhileLocked(game);
            Assert.True(game.Complaints.Count == 0, $"{string.Join('\n', game.Complaints)}\nafter\n{game.Lately}");
            if (game.Step % 1000 == 0) Report(game.Step);
        }
        Report(steps);
    }

    static void MakeRich(DiContainer session)
    {
        var beatmaps = session.Resolve<UserBeatmaps>()!;
        foreach (var song in session.Resolve<CampaignSongsSystem>()!.AllBeatmapsInUserCampaign.Skip(3).Take(30))
            beatmaps.Cmd_CreateBeatmapTO(song, BeatmapRewardSource.VinylRecordBox);
        GiveCurrencies();
    }

    static void GiveCurrencies()
    {
        foreach (var currency in Config.GameConfig.Currencies) RandomPossessions.Give(currency, 100);
    }

    static void WaitWhileLocked(SeededGame game)
    {
        var (start, clock) = (Time.Now, Stopwatch.StartNew());
        while (SeededGame.App<InteractionLocker>().Locked
            && (Time.Now - start < LongestLock || clock.Elapsed.TotalSeconds < LongestRealLock)) game.Frame();
        var left = SeededGame.App<InteractionLocker>();
        Assert.False(left.Locked, $"Locked by {string.Join(", ", left.Debug_GetLockIds)} after\n{game.Lately}");
    }

    void Report(int step)
    {
        // Restarts the test's time limit. A game that has come this far doesn't hang, however long the whole test runs.
        HangTimeoutAttribute.Begin();
        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();
        TestContext.Current.TestOutputHelper?.WriteLine($"{step} steps: {GC.GetTotalMemory(true) >> 20} MB, "
            + $"{SceneObject.FindAll<Component>().Length} components, {seen.Count} screens: {string.Join(" ", seen.Select(static screen => screen.Name).Order())}");
    }
}

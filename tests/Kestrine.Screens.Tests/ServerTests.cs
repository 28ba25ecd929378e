using System.Collections;
using System.Text;
using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Game.Start;
using Kestrine.Model.Commands;
using Kestrine.Model.Rpc;
using Kestrine.Online.Rpc;
using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Execution;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Outside;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Play;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Results;
using Kestrine.Screens.Shell;
using Kestrine.Tests;
using Quillon.Base.Logging;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>The whole game with its player on a server, which runs in a process of its own.</summary>
public sealed class ServerTests : IDisposable
{
    const int EverAndEver = 600_000;

    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly string players = Directory.CreateTempSubdirectory("kestrine-peer-").FullName;
    readonly NetworkConfiguration shippedPatience;
    readonly Recorder log = new();
    readonly PeerProcess peer;
    readonly PeerConnection on;
    DiContainer session = null!;

    public ServerTests()
    {
        MorvicEnvironment.IsDebug = true;
        Engine.Start(platform);
        Logger.Init([log]);
        Quillon.Base.Logging.Channels.VantorLogger.Init();
        Vantor.Graphics.Drawing.IsOn = false;
        shippedPatience = Config.GameConfig.Config.RpcServicesConfig!.NetConfig!;
        Config.GameConfig.Config.RpcServicesConfig.NetConfig = new() { responseTimeoutMsecs = 500 };
        SetPatience(EverAndEver);
        peer = new(players, "--debug");
        on = new(peer);
        Routine.Start(GameStart.Begin(begun => session = begun));
        Until(() => session != null);
        // Waits until the server has also received the player's first songs.
        Deliver();
    }

    public void Dispose()
    {
        on.Dispose();
        Engine.Shutdown();
        Logger.Destroy();
        platform.Dispose();
        peer.Dispose();
        Directory.Delete(players, true);
        Config.GameConfig.Config.RpcServicesConfig!.NetConfig = shippedPatience;
    }

    /// <summary>Sets how long the game keeps retrying before it gives up on the server.</summary>
    static void SetPatience(int milliseconds)
    {
        Config.GameConfig.Config.RpcServicesConfig!.NetConfig!.retryTimeoutMsecs = milliseconds;
        // A session keeps the configuration that it began with.
        foreach (var services in SceneObject.FindAll<RpcServices>()) services.Config.NetConfig!.retryTimeoutMsecs = milliseconds;
    }

    /// <summary>Kills the server. The game gives up after three seconds here, and not after half a minute.</summary>
    void PullPlug()
    {
        SetPatience(3000);
        peer.Kill();
    }

    /// <summary>Waits in real time, on which the connection depends.</summary>
    static void Until(Func<bool> condition)
    {
        // Waiting hardly uses the processor, so the limit can't be processor time.
        for (var end = DateTime.UtcNow.AddSeconds(240); !condition(); Thread.Sleep(1))
        {
            if (DateTime.UtcNow > end)
                throw new TimeoutException($"{Errors.QueuedIncident} {App.Resolve<AppStateMonitor>()!.appState} locked by "
                    + string.Join(", ", App.Resolve<InteractionLocker>()!.Debug_GetLockIds) + " on "
                    + string.Join(", ", App.Resolve<GameCanvas>()!.Screens.Where(static screen => screen)));
            Engine.Frame();
        }
    }

    static void Wait(double seconds)
    {
        var end = DateTime.UtcNow.AddSeconds(seconds);
        Until(() => DateTime.UtcNow > end);
    }

    static DiContainer App => Quillon.Hosting.Contexts.AppContext.Instance.Container;
    static ErrorHandling Errors => App.Resolve<ErrorHandling>()!;
    static RpcServices Connection => SceneObject.FindAll<RpcServices>().Last();
    static T? Shown<T>() where T : UIScreen =>
        App.Resolve<GameCanvas>()!.Screens.OfType<T>().FirstOrDefault(static screen => screen && screen.CanClose());

    IMorvicClient Client => session.Resolve<IMorvicClient>()!;

    int Gems => session.Resolve<UserCurrencies>()!.ActualHardCurrencyAmount;

    void GiveGems() => Client.Execute(new Cheat_MorvicAudit(Config.Root)
    {
        cheat = CheatType.Currency, value1 = 100, longvalue1 = Config.GameConfig.CommonCurrencies.HardCurrency!.id,
    });

    internal static void Deliver()
    {
        Connection.GetService<WriteAccessGameService>()!.Flush();
        Until(() => Connection.NumberOfRequestsInQueue == 0);
    }

    /// <summary>Restarts the session, as the game does after an error. The player is loaded from the server again.</summary>
    void Restart()
    {
        var before = session;
        App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
        AwaitSessionAfter(before);
    }

    void AwaitSessionAfter(DiContainer before)
    {
        Until(() => SessionContext.Current is { } current && current && current.Container != before);
        session = SessionContext.Current!.Container;
        Until(() => !App.Resolve<InteractionLocker>()!.Locked);
        Assert.Null(Errors.QueuedIncident);
    }

    /// <summary>Waits until the player is told about the lost connection, restarts the server, and continues in a new session.</summary>
    void GoOnAfterPopup()
    {
        var before = session;
        Until(() => Shown<PopupScreen>() != null);
        Until(() => !App.Resolve<InteractionLocker>()!.Locked);
        SetPatience(EverAndEver);
        peer.Restart();
        Shown<PopupScreen>()!.GetAllInChildren<UIButton>().First(static button => button.IsActiveAndEnabled).OnTapped();
        AwaitSessionAfter(before);
    }

    [Fact]
    public void A_server_that_returns_in_time_gets_all_commands_even_if_the_game_restarts_meanwhile()
    {
        var had = Gems;
        GiveGems();
        peer.Kill();
        GiveGems();
        Wait(0.3);
        var before = session;
        App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
        Wait(0.3);
        peer.Restart();
        AwaitSessionAfter(before);
        Assert.Equal(had + 200, Gems);
    }

    [Fact]
    public void The_language_changes_only_after_the_server_has_answered()
    {
        var (before, gems) = (session, Gems);
        peer.Tell("hold cheating");
        GiveGems();
        App.Resolve<LocalisationSystem>()!.SetNewLanguage("en", showLoadingScreen: false);
        peer.AwaitHeld();
        Wait(0.1);
        Assert.True(SessionContext.Current is { } current && current && current.Container == before);
        Assert.NotEqual(0, Connection.NumberOfRequestsInQueue);
        peer.Tell("hold off");
        AwaitSessionAfter(before);
        Assert.Equal(gems + 100, Gems);
    }

    [Fact]
    public void Gifts_that_wait_on_the_server_are_given_in_the_next_session()
    {
        var had = Gems;
        peer.Tell("gift 2");
        Restart();
        Until(() => Gems == had + 100);
    }

    [Fact]
    public void A_purchase_counts_as_known_to_the_server_only_after_the_server_has_answered()
    {
        peer.Kill();
        Client.Execute(new ClearIAPPurchase_MorvicAudit(Config.Root));
        Wait(0.3);
        Assert.False(GameStart.Services.AreAllPurchasesKnown);
        peer.Restart();
        Until(static () => GameStart.Services.AreAllPurchasesKnown);
    }

    [Fact]
    public void A_lost_server_is_reported_and_the_player_can_continue_when_it_returns()
    {
        // The server is lost during a request.
        peer.Tell("lose 100");
        Client.Request(new GetPublicProfile_MorvicRpcReq(Config.Root) { clide = "somebody" }, null);
        Assert.True(App.Resolve<InteractionLocker>()!.Locked);
        PullPlug();
        GoOnAfterPopup();

        // The server is lost while a session begins.
        PullPlug();
        App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
        GoOnAfterPopup();

        // The server is lost during a song. The player is only told after the song's results.
        PlayWhileTheServerGoes();
        Shown<SongResultsScreen>()!.GetAllInChildren<UIButton>().First(static button => button.Name == "Continue").OnTapped();
        GoOnAfterPopup();
    }

    [Fact]
    public void A_play_counts_exactly_once_even_if_the_server_was_unreachable_at_its_end()
    {
        PullPlug();
        EndSong();
        GoOnAfterPopup();
        Assert.Equal(1, PlayedSongs);

        // The game is closed before the server has returned.
        PullPlug();
        EndSong();
        GameStart.Services.EndSession();
        foreach (var connection in SceneObject.FindAll<RpcServices>()) connection.Object.DestroyNow();
        peer.Restart();
        SetPatience(EverAndEver);
        Restart();
        Assert.Equal(2, PlayedSongs);

        // The server has already received this play. Only its answer is lost.
        peer.Tell("lose 1");
        EndSong();
        PullPlug();
        GoOnAfterPopup();
        Assert.Equal(3, PlayedSongs);
        Restart();
        Assert.Equal(3, PlayedSongs);
    }

    int PlayedSongs => CountPlayed(session);
    void EndSong() => EndSong(session);

    internal static int CountPlayed(DiContainer session) =>
        session.Resolve<UserBeatmaps>()!.Songs.Sum(static song => song.PlayedCount);

    internal static void EndSong(DiContainer session)
    {
        var client = session.Resolve<IMorvicClient>()!;
        var song = session.Resolve<UserBeatmaps>()!.Songs[0].template!;
        client.Execute(new RhythmGameIntro_MorvicAudit(Config.Root) { song = song });
        client.Execute(new RhythmGameStarted_MorvicAudit(Config.Root) { song = song, uniqueId = Guid.NewGuid().ToString() });
        client.Execute(new RhythmGameEnded_MorvicAudit(Config.Root)
        {
            song = song, resultType = SongResultType.TotallyComplete, checkpointReached = 5,
            score = new(Config.Root) { normalizedScore = 0.5f, absoluteScore = 1000 },
        });
    }

    /// <summary>Plays a whole song in a few seconds, up to the results. The server is killed after the first notes.</summary>
    void PlayWhileTheServerGoes()
    {
        Until(() => App.Resolve<AppStateMonitor>()!.appState == AppStateType.Frontend && !App.Resolve<InteractionLocker>()!.Locked);
        var song = session.Resolve<UserBeatmaps>()!.Songs[0].template!;
        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(session.Resolve<PlaySetups>()!.Create(song)));
        Until(() => Shown<RhythmGameIntroHUD>() != null);
        var play = DiSceneContext.Current!.Container;
        Bot bot = new(play);
        var score = play.Resolve<GameScoring>()!;
        void Frame()
        {
            bot.Play();
            Engine.Frame();
        }
        Time.Step = 1 / 30.0;
        Eventually.Await(() => score.InteractionScore > 0, Frame);
        PullPlug();
        // During a play, each frame extends the time limit for retries by this much. On a busy machine, a single frame may take seconds.
        SetPatience(8000);
        Eventually.Await(() => Shown<SongResultsScreen>() != null, Frame);
        Time.Step = null;
        // Waits longer than the game would retry at home, where retries are limited in real time.
        Wait(9);
        Assert.Null(Errors.QueuedIncident);
        Assert.NotNull(Shown<SongResultsScreen>());
    }

    [Fact]
    public void An_exception_in_a_callback_does_not_discard_later_commands()
    {
        var (before, had) = (session, Gems);
        Client.Request(
            new GetPublicProfile_MorvicRpcReq(Config.Root) { clide = "somebody" }, static _ => throw new DivideByZeroException());
        // This command is only executed after the request has been answered.
        GiveGems();
        Until(() => Shown<PopupScreen>() != null && !App.Resolve<InteractionLocker>()!.Locked);
        Shown<PopupScreen>()!.GetAllInChildren<UIButton>().First(static button => button.IsActiveAndEnabled).OnTapped();
        AwaitSessionAfter(before);
        Assert.Equal(had + 100, Gems);
    }

    [Fact]
    public void Cheats_can_be_used_if_the_server_allows_them()
    {
        MorvicEnvironment.IsDebug = false;
        Kestrine.Game.Configuration.DeveloperRun.Begin(typeof(object).Assembly);
        try
        {
            Restart();
            Assert.True(MorvicEnvironment.IsDebug);
            var had = Gems;
            GiveGems();
            Deliver();
            Assert.Equal(had + 100, Gems);
        }
        finally { Kestrine.Game.Configuration.DeveloperRun.End(); }
    }

    [Fact]
    public void A_newer_version_is_announced_once_at_home_and_the_session_continues()
    {
        Restart();
        Until(() => App.Resolve<AppStateMonitor>()!.appState == AppStateType.Frontend && !App.Resolve<InteractionLocker>()!.Locked);
        peer.Tell("newer 99");
        GiveGems();
        Deliver();
        var home = DiSceneContext.Current!.Container.Resolve<IHomePopup[]>()!.OfType<OptionalUpgrade>().Single();
        IEnumerator? showing = null;
        Until(() => (showing = home.TryShow()) != null);
        Routine.Start(showing!);
        Until(() => Shown<PopupScreen>() != null);
        Assert.Contains(
            Shown<PopupScreen>()!.GetAllInChildren<TamberText>(), static text => text.Text == Lang.Tran("error-118"));
        Assert.Null(home.TryShow());
        Shown<PopupScreen>()!.GetAllInChildren<UIButton>().First(static button => button.IsActiveAndEnabled).OnTapped();
        Until(() => Shown<PopupScreen>() == null);
        Assert.Same(session, SessionContext.Current!.Container);

        var settings = Config.GameConfig.ErrorHandling!;
        var popups = settings.ErrorCodeMappings;
        settings.ErrorCodeMappings = [];
        try
        {
            ((IMaintenanceListener)session.Resolve<CommsBootstrap>()!).OnOptionalUpgrade(null);
            Assert.Null(home.TryShow());
        }
        finally
        {
            settings.ErrorCodeMappings = popups;
        }
    }

    [Fact]
    public void The_message_about_a_newer_version_can_contain_an_error_code()
    {
        Restart();
        Until(() => App.Resolve<AppStateMonitor>()!.appState == AppStateType.Frontend && !App.Resolve<InteractionLocker>()!.Locked);
        var english = Config.LangConfig.GetTranslationById("error-118")!.translations.Single(static line => line.key == "en");
        var shipped = english.value;
        english.value = "Newer ([code])";
        try
        {
            ((IMaintenanceListener)SessionContext.Current!.Container.Resolve<CommsBootstrap>()!).OnOptionalUpgrade(null);
            Routine.Start(DiSceneContext.Current!.Container.Resolve<IHomePopup[]>()!.OfType<OptionalUpgrade>().Single().TryShow()!);
            Until(() => Shown<PopupScreen>() != null);
            Assert.Contains(Shown<PopupScreen>()!.GetAllInChildren<TamberText>(), static text => text.Text == "Newer (118)");
        }
        finally
        {
            english.value = shipped;
        }
    }

    [Fact]
    public void Each_command_counts_exactly_once_even_if_the_connection_is_faulty()
    {
        var had = Gems;
        string[] faults = ["repeat 2", "lose 1", "drop 1", "half 1", "reorder 1", "delay 700", "delay 0"];
        foreach (var fault in faults)
        {
            peer.Tell(fault);
            GiveGems();
            Deliver();
        }
        Assert.Null(Errors.QueuedIncident);
        Restart();
        Assert.Equal(had + 100 * faults.Length, Gems);
    }

    [Fact]
    public void Hostile_messages_end_their_connection_without_filling_the_memory()
    {
        var had = Gems;
        // Compressed, this gigabyte of zeros takes only a megabyte.
        using MemoryStream zeros = new();
        using (System.IO.Compression.GZipStream zip = new(zeros, System.IO.Compression.CompressionLevel.Fastest, leaveOpen: true))
            for (var i = 0; i < 1000; i++) zip.Write(new byte[1 << 20]);
        // A thousand records, each inside the next one.
        byte[] nested = [];
        for (var i = 0; i < 1000; i++) nested = [0x0A, .. Varint(nested.Length), .. nested];
        byte[][] frames =
        [
            [0xFF, 0xFF, 0xFF, 0xFF], [0x7F, 0xFF, 0xFF, 0xFF], [0, 0, 0, 4, 0, 0, 0, 99],
            Kestrine.Online.Gateway.Frames.Write(new ServerClientMessageHeader { tokenid = "?", compressed = true }, zeros.ToArray()),
            Kestrine.Online.Gateway.Frames.Write(new ServerClientMessageHeader { tokenid = "?" }, nested),
            [0, 0, 1, 0, 1, 2, 3],
        ];
        foreach (var frame in frames)
        {
            var allocated = GC.GetTotalAllocatedBytes();
            peer.Tell("send " + Convert.ToHexString(frame));
            GiveGems();
            Deliver();
            Assert.InRange(GC.GetTotalAllocatedBytes() - allocated, 0, 200 << 20);
        }
        Assert.Null(Errors.QueuedIncident);
        Restart();
        Assert.Equal(had + 100 * frames.Length, Gems);

        static byte[] Varint(int value) => value < 128 ? [(byte)value] : [(byte)(value | 128), .. Varint(value >> 7)];
    }

    [Fact]
    public void Even_idle_players_are_told_when_their_account_connects_elsewhere()
    {
        peer.Tell("send " + Convert.ToHexString(Kestrine.Online.Gateway.Frames.Write(
            new ServerClientMessageHeader { status = GatewayStatus.GW_DUPLICATE_CONNECTION_FOUND }, [])));
        Until(() => Errors.QueuedIncident != null);
        Assert.Equal(ErrorCodes.CommsDisconnected, Errors.QueuedIncident!.ErrorCode);
    }

    [Fact]
    public void A_command_that_the_server_refuses_ends_the_session_and_has_no_effect()
    {
        var had = Gems;
        peer.Tell("refuse 30001");
        GiveGems();
        Until(() => Errors.QueuedIncident != null);
        Assert.Equal(30001, Errors.QueuedIncident!.ErrorCode);
        Until(() => Errors.QueuedIncident == null);
        Restart();
        Assert.Equal(had, Gems);
        log.CheckForSecrets(Connection);
    }

    [Fact]
    public void A_score_enters_the_ranking_of_the_song_on_the_server()
    {
        var song = session.Resolve<UserBeatmaps>()!.Songs[0].template!;
        EndSong();
        Deliver();
        LeaderboardWithViews_Resp? board = null;
        session.Resolve<IReadOnlyGameService>()!.Execute<LeaderboardWithViews_Resp>(
            RpcType.LeaderboardWithViews, new LeaderboardWithViews_Req(Config.Root)
            {
                leaderboardName = session.Resolve<LeaderboardNaming>()!.GetBeatmapLeaderboardName(song), count = 10,
            }, answer => board = answer);
        Until(() => board != null);
        var own = Assert.Single(board!.results);
        Assert.Equal((session.Resolve<IMorvicPlayerData>()!.Clide, 1), (own.player!.clide, board.playerLeaderboardInfo!.position));
        Assert.True(own.score > 0);
    }

    [Fact]
    public void A_ranking_shows_the_player_as_they_look_now()
    {
        EndSong();
        Deliver();
        var (user, worn) = (session.Resolve<SocialPlayers>()!.User, session.Resolve<UserPlayerVisuals>()!.CallingCard!.template);
        var other = session.Resolve<UserCallingCards>()!.UnlockedCallingCards.First(card => card.template != worn).template;
        session.Resolve<IMorvicClient>()!.Execute(new SetCallingCard_MorvicAudit(Config.Root) { callingCard = other });
        SyncResult? ranking = null;
        session.Resolve<SocialLeaderboards>()!.TryLoadNext(
            session.Resolve<LeaderboardNaming>()!.GetGlobalLeaderboardInfo(BeatmapVariantType.Regular, friendsOnly: false), 0,
            answer => ranking = answer);
        Until(() => ranking != null);
        Assert.Same(user, Assert.Single(ranking!.Value.AvailableResults).Player);
        Assert.Equal(other, user.Visuals!.callingCard!.template);
    }

    [Fact]
    public void A_command_that_the_client_refuses_causes_no_error()
    {
        Client.ExecuteAndCaptureEvent<Transaction>(new BuyShopItem_MorvicAudit(Config.Root));
        GiveGems();
        Restart();
    }

    /// <summary>Records everything that the game logs.</summary>
    sealed class Recorder : ILogHandler
    {
        readonly StringBuilder text = new();

        public void Init() { }
        public void Destroy() { }

        public void HandleLog(int entryIndex, LogEntry entry)
        {
            lock (text) text.Append(entry.channel).Append(' ').Append(entry.message).Append(' ').Append(entry.exception).Append('\n');
        }

        public void CheckForSecrets(RpcServices connection)
        {
            StringBuilder report = new();
            connection.CollateLog(report);
            lock (text)
            {
                // Makes sure that the log isn't empty.
                Assert.Contains("ExecuteAudit", text.ToString());
                Assert.DoesNotContain(connection.Authentication!.AuthTicket!.Ticket!, text.Append(report).ToString());
                // All tickets of this player begin with the same part, which the log must not contain either.
                Assert.DoesNotContain(connection.Authentication.AuthTicket.Ticket!.Split('.')[0], text.ToString());
            }
        }
    }
}

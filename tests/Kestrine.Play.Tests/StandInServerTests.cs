using Kestrine.Game.Alone;
using Kestrine.Game.Commands;
using Kestrine.Game.Server;
using Kestrine.Game.Social;
using Kestrine.Online.Analytics;
using Kestrine.Online.Rpc;
using Kestrine.Screens.Home;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Shell;
using Quillon.Serialisation;

namespace Kestrine.Play.Tests;

/// <summary>
/// Replaces the game's local services with a server. This is a single class, which a program sets before it starts the game. The server may
/// answer at any time.
/// </summary>
public sealed class StandInServerTests : OpenedGame
{
    sealed class Server : LocalServices, IWriteAccessGameService
    {
        public StorageMode Mode;
        public Action<MyProfileTO?>? Login;
        public Action<ExecuteMorvicRpcResp?>? Answer;
        public readonly List<ExecuteMorvicAuditReq> Received = [];

        public override StorageMode StorageMode => Mode;
        public override IWriteAccessGameService ConnectSession(DiContainer app) => this;

        void IWriteAccessGameService.StartSession(StartSessionRequest request, Action<MyProfileTO?> callback) => Login = callback;
        void IWriteAccessGameService.Queue(ExecuteMorvicAuditReq audit) => Received.Add(audit);
        void IWriteAccessGameService.Execute(ExecuteMorvicRpcReq request, Action<ExecuteMorvicRpcResp?> callback) => Answer = callback;
    }

    sealed class SilentServer : LocalServices
    {
        public int Attempts;

        public override System.Collections.IEnumerator Connect(DiContainer app)
        {
            Attempts++;
            while (true) yield return null;
        }
    }

    readonly Server server = new();

    static MorvicGameClient Client => SessionContext.Current!.Container.Resolve<MorvicGameClient>()!;
    static SetPlayerName_MorvicAudit Rename(string name) => new(Config.Root) { name = name };

    /// <summary>Opens the game, and lets the server store the profile from then on. Returns this profile.</summary>
    byte[] OpenAndMoveToServer()
    {
        GameStart.Services = server;
        try { OpenMenus(); }
        finally { GameStart.Services = new(); }
        var profile = Client.Context!.BaseProfileTO.ToBytes();
        server.Mode = StorageMode.Server;
        Restart();
        return profile;
    }

    void Restart()
    {
        server.Login = null;
        App.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
        Eventually.Await(() => server.Login != null, Engine.Frame);
    }

    static MyProfileTO Read(byte[] profile) => ProtoItem.FromBytes<MyProfileTO>(profile, Config.Root);

    [Fact]
    public void The_first_session_restarts_after_a_long_suspension_even_while_connecting()
    {
        SilentServer silent = new();
        Config.GameConfig.Config.restartAfterPausedDuration = TimeSpan.FromHours(1);
        Prefs.SetInt("privacyNoticeAccepted", 1);
        GameStart.Services = silent;
        try
        {
            GameStart.Open();
            Eventually.Await(() => silent.Attempts == 1 && !GameStart.IsUnderWay, Engine.Frame);
        }
        finally { GameStart.Services = new(); }
        App.Resolve<AppPauseResumeRestartDetection>()!.DebugDispatchRestarting();
        Eventually.Await(() => silent.Attempts == 2, Engine.Frame);
    }

    [Fact]
    public void The_privacy_button_shows_a_text_about_the_server_or_opens_its_privacy_page()
    {
        var profile = OpenAndMoveToServer();
        server.Login!(Read(profile));
        Await<PlaySongScreen>();
        DiSceneContext.Current!.Container.Resolve<ScreenManager>()!.RequestDialog<SupportDialog>();
        var row = Await<SupportDialog>().GetAllInChildren<UIButton>().Single(static button => button.Object.Name == "Privacy");
        // The button is tapped twice, as players do if a dialog takes a moment to open.
        row.OnTapped();
        row.OnTapped();
        Assert.Contains(Await<InfoPopupDialog>().GetAllInChildren<TamberText>(), static text => text.LocalisedKey == "privacy-text-server");
        Assert.Single(SceneObject.FindAll<InfoPopupDialog>());

        const string Page = "https://example.org/privacy";
        Config.GameConfig.Config.privacyPolicyUrlLoc = new() { id = "page", translations = [new() { key = "en", value = Page }] };
        row.OnTapped();
        Assert.Equal([Page], platform.OpenedAddresses);
    }

    [Fact]
    public void Requests_are_answered_locally_after_a_moment_if_services_are_mocked()
    {
        GameStart.Services = new MockedServices();
        Config.GameConfig.Analytics.enabled = true;
        try
        {
            OpenMenus();
            Assert.True(App.Resolve<Analytics<AnalyticContext>>()!.Context.CanSend);
            Assert.Equal(StorageMode.Local, Client.Settings.Mode);
            Assert.True(Assert.Single(SceneObject.FindAll<RpcServices>()) is { IsMocked: true, IsOnline: true });
            LeaderboardWithViews_Resp? board = null;
            SessionContext.Current!.Container.Resolve<IReadOnlyGameService>()!.Execute<LeaderboardWithViews_Resp>(
                RpcType.LeaderboardWithViews, new LeaderboardWithViews_Req(Config.Root)
                {
                    leaderboardName = SessionContext.Current.Container.Resolve<LeaderboardNaming>()!.GetBeatmapLeaderboardName(
                        Config.SongConfig.Beatmaps[0]), count = 3,
                }, answer => board = answer);
            Assert.Null(board);
            Eventually.Await(() => board != null, Engine.Frame);
            Assert.Equal(3, board!.results.Length);

            var session = SessionContext.Current.Container;
            session.Resolve<Signal<LoadAllSocialFriendsEvent>>()!.Dispatch(new(OnlyIfRequired: false, JustRetrieveClides: false, null));
            var asking = session.Resolve<SocialPlayers>()!.GetOrCreatePlayer("incomming1");
            Eventually.Await(() => asking.HasLoaded, Engine.Frame);
            Assert.Equal(SocialPlayerConnection.TheyRequested, asking.ConnectionType);
        }
        finally
        {
            GameStart.Services.EndSession();
            GameStart.Services = new();
        }
    }

    [Fact]
    public void The_game_waits_for_the_profile_and_ignores_empty_answers_from_the_server()
    {
        var profile = OpenAndMoveToServer();
        for (var i = 0; i < 300; i++) Engine.Frame();
        Assert.False(SessionContext.Current);
        server.Login!(Read(profile));
        Await<PlaySongScreen>();
        Client.Execute(Rename("Kim"));
        Assert.IsType<SetPlayerName_MorvicAudit>(server.Received[^1].audit);

        ExecuteMorvicRpcResp refusal = new(Config.Root) { result = new(Config.Root) { error = 4711 } };
        foreach (var empty in (ExecuteMorvicRpcResp?[])[null, new(Config.Root), refusal])
        {
            MorvicResponseResult? result = null;
            Client.Request(new GetPublicProfile_MorvicRpcReq(Config.Root) { clide = "somebody" }, answer => result = answer);
            Assert.True(Client.WaitingForRpcResult);
            var error = Assert.Throws<InvalidOperationException>(() => server.Answer!(empty));
            // The log must show that the error came from the server, not from this device.
            Assert.StartsWith($"OnRpcResult had error: {result!.Error} - ", error.Message);
            Assert.False(result!.IsSuccessful);
            // A second answer to the same request must be ignored.
            server.Answer!(empty);
            Client.Execute(Rename("Lou"));
        }
    }

    [Fact]
    public void Commands_are_not_sent_until_earlier_requests_are_answered()
    {
        var profile = OpenAndMoveToServer();
        server.Login!(Read(profile));
        Await<PlaySongScreen>();
        List<string> order = [];
        Client.Request(new GetPublicProfile_MorvicRpcReq(Config.Root) { clide = "somebody" }, _ => order.Add("first"));
        var answerFirst = server.Answer!;
        Client.Execute(Rename("Kim"));
        Client.Request(new GetPublicProfile_MorvicRpcReq(Config.Root) { clide = "somebody" }, _ => order.Add("second"));
        Assert.DoesNotContain(server.Received, sent => sent.audit is SetPlayerName_MorvicAudit);
        ExecuteMorvicRpcResp answer = new(Config.Root)
        {
            result = new(Config.Root) { response = new GetPublicProfile_MorvicRpcResp(Config.Root) },
        };
        answerFirst(answer);
        Assert.Equal(["first"], order);
        Assert.IsType<SetPlayerName_MorvicAudit>(server.Received[^1].audit);
        server.Answer!(answer);
        Assert.Equal(["first", "second"], order);
        Assert.False(Client.WaitingForRpcResult);
    }

    [Fact]
    public void An_error_is_shown_if_the_profile_does_not_arrive_in_time_and_a_late_profile_is_ignored()
    {
        var profile = OpenAndMoveToServer();
        var late = server.Login!;
        Time.Step = 1;
        var popup = Await<ErrorPopupScreen>();
        late(Read(profile));
        Assert.False(SessionContext.Current);
        Time.Step = 1 / 60.0;
        server.Login = null;
        Tap(popup.GetInChildren<UIButton>()!);
        Eventually.Await(() => server.Login != null, Engine.Frame);
        server.Login!(Read(profile));
        Await<PlaySongScreen>();
        late(Read(profile));
        Assert.NotNull(Shown<PlaySongScreen>());
    }
}

using System.Collections;
using Kestrine.Game.Alone;
using Kestrine.Game.Attribution;
using Kestrine.Game.Commands;
using Kestrine.Game.Developer;
using Kestrine.Game.Reminders;
using Kestrine.Game.Server;
using Kestrine.Game.Social;
using Kestrine.Online.Analytics;
using Kestrine.Screens.FirstRun;

namespace Kestrine.Screens.Shell;

/// <summary>Loads the player's profile, and creates the session's context, which contains the services of the rules.</summary>
public static class PlayerSession
{
    /// <summary>
    /// Starts a session. The callback is called when the profile has been loaded: during this call if the profile is on this device,
    /// otherwise later, or never. To stop waiting for it, close the returned client.
    /// </summary>
    public static MorvicGameClient Begin(DiContainer app, Action<SessionContext> callback)
    {
        // The server may have changed how long a pause has to be before the session restarts.
        RestartAfterLongPauses(app);
        app.Resolve<Scaling>()!.ApplyFromConfig();
        PhysicalDragThreshold.Apply(app.Resolve<EventDispatcher>(), Config.GameConfig);

        var services = app.Resolve<LocalServices>()!;
        MorvicEventsDispatcher events = new();
        MorvicClientTime time = new(ServerTime.Instance);
        MorvicClientSettings settings = new(
            new MorvicGameSetup(new(), time), Config.GameConfigHandle.Root, services.StorageMode, app.Resolve<LocalSaves>()!)
        {
            EventDispatcher = events, ExternalDiBindingsRegistra = services,
        };
        MorvicGameClient client = new(settings, new MorvicToRpcExecuter(services.ConnectSession(app)));

        client.StartSession(CreateRequest(app, services.GetPlayerId(app)), () =>
        {
            var session = SessionContext.Create(new ClientInstaller(client, events));
            session.Object.Destroyed += _ =>
            {
                client.Close();
                services.EndSession();
            };
            events.SetSessionContainer(session.Container);
            services.OnSessionBegun(session.Container);
            client.StartUpdatingExecutionTime(session.Object);
            app.Resolve<KestrineAppTime>()!.SetCheatOffset(session.Container.Resolve<UserDebugData>()!.GetDebugCheatSkipTimespan());
            callback(session);
        });

        return client;
    }

    /// <summary>Tells the session's services that they can start.</summary>
    public static void Continue(DiContainer session) => session.Resolve<Signal<ContinueWithSession_Event>>()!.Dispatch(default);

    /// <summary>
    /// Starts analytics, reminders and other external services. Call this only when it is certain who the player is, and all data of the
    /// previous player has been removed.
    /// </summary>
    public static void StartOutsideServices(DiContainer session)
    {
        session.Resolve<FirebaseController>()!.EnsureInitialised();
        session.Resolve<FirebaseAnalyticsController>()!.Initialise();
        session.Resolve<ExternalAppEventDispatcher>()!.SessionStart();
        session.Resolve<LumoraNotificationsService>()!.Initialise(null);
        session.Resolve<GooglePlayGroupingClientController>()?.Initialise();
    }

    /// <summary>Requests the number behind the player's name if it is missing. Only servers assign these numbers.</summary>
    public static void SyncNameIfNeeded(DiContainer session) => session.Resolve<NameUidSync>()?.CheckIfNameUidNeedsSync();

    /// <summary>
    /// Gives new players their first songs without asking for their taste in music. This is for automated runs, and for starts that go
    /// straight into a song.
    /// </summary>
    public static void GiveFirstSongs(MorvicGameClient client)
    {
        var root = Config.GameConfigHandle.Root;
        if (client.DiContainer!.Resolve<UserBeatmaps>()!.Songs.Count > 0 || Config.GameConfig.Questionnaires is not [var questionnaire, ..])
            return;
        client.Execute(new AnswerQuestionnaire_MorvicAudit(root) { questionnaire = questionnaire }.WithRequiredAnswers());
    }

    /// <summary>Makes sessions restart after long pauses of the game. Called at the start of each session.</summary>
    public static void RestartAfterLongPauses(DiContainer app)
    {
        var pauses = app.Resolve<AppPauseResumeRestartDetection>()!;
        pauses.RestartAfterDuration = Config.GameConfig.Config.restartAfterPausedDuration;
        pauses.ExtraTimeForPurchase = Config.GameConfig.Config.restartAfterPausedExtraTimeForIAP;
    }

    /// <summary>Connects to the server. Call this before <see cref="Begin"/>. Returns null if there is no server.</summary>
    public static IEnumerator? Connect(DiContainer app) => app.Resolve<LocalServices>()!.Connect(app);

    static StartMorvicSessionRequest CreateRequest(DiContainer app, string playerId)
    {
        var root = Config.GameConfigHandle.Root;
        var analytics = app.Resolve<Analytics<AnalyticContext>>()!.Context;
        var report = DescribeStart(app);

        return new(root)
        {
            clide = playerId,
            morvicData = new(root)
            {
                clide = playerId, clientVersion = AppConfig.AppVersion,
                appId = analytics.Application.app_id, installId = analytics.GetInstallId(),
            },
            session = new(root) { appVersion = AppConfig.AppVersion },
            cheatClientCountryCode = LoginLocationPrefs.BaseLocationForLogin,
            analytics_device = report.device, analytics_attribution = report.attribution, analytics_testing = report.testing,
        };
    }

    /// <summary>Describes the device for the server, which sends the analytics event for the session's start.</summary>
    static AnalyticsEventSessionStartTO DescribeStart(DiContainer app)
    {
        AnalyticsEventSessionStartTO report = new();
        KestrineAppAnalytics.PopulateDeviceInfo(report);
        report.device!.lod = app.Resolve<Scaling>()!.ScalingLevelId;
        report.AddTesting(Config.GameConfigHandle.Version);
        if (app.Resolve<IAttributionSdk>() is not { } attribution) return report;
        AppsFlyerSetup.InitSdk(attribution, app.Resolve<AppsFlyerEventListener>()!);
        report.SetAttribution("AppsFlyer", attribution.InstallId);
        return report;
    }

    /// <summary>Binds the services of the commands' client, so that screens and commands use the same objects.</summary>
    sealed class ClientInstaller(MorvicGameClient client, IMorvicEventDispatcher events) : IDiInstaller
    {
        public void InstallTo(DiVantorContainer container)
        {
            container.Bind<IMorvicEventDispatcher>().FromInstance(events);
            container.Bind(typeof(Signal<>), new RuleSignals());
            container.LinkBindingsFrom(client.DiContainer!, DiLinkBindingConflictStrategy.KeepOriginal);
            container.Bind<IMorvicClient>().And<MorvicGameClient>().FromInstance(client);
        }
    }
}

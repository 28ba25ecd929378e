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

/// <summary>Starts the player's profile, and makes the session's context with the rules' own services in it.</summary>
public static class PlayerSession
{
    /// <summary>
    /// Begins a session, and calls back when the profile has been loaded: during this call if it is on this device, otherwise later, or
    /// never. A caller that no longer wants to wait closes the client.
    /// </summary>
    public static MorvicGameClient Begin(DiContainer app, Action<SessionContext> callback)
    {
        // The server may have changed how long a pause has to be for a restart.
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

    /// <summary>Tells the session's services that they may begin their work.</summary>
    public static void Continue(DiContainer session) => session.Resolve<Signal<ContinueWithSession_Event>>()!.Dispatch(default);

    /// <summary>
    /// Starts analytics, reminders and other outside services. Called once the session's player is certain, and nothing of the previous
    /// player is left.
    /// </summary>
    public static void StartOutsideServices(DiContainer session)
    {
        session.Resolve<FirebaseController>()!.EnsureInitialised();
        session.Resolve<FirebaseAnalyticsController>()!.Initialise();
        session.Resolve<ExternalAppEventDispatcher>()!.SessionStart();
        session.Resolve<LumoraNotificationsService>()!.Initialise(null);
        session.Resolve<GooglePlayGroupingClientController>()?.Initialise();
    }

    /// <summary>Fetches the number behind the player's name if it is missing. Only servers assign these numbers.</summary>
    public static void SyncNameIfNeeded(DiContainer session) => session.Resolve<NameUidSync>()?.CheckIfNameUidNeedsSync();

    /// <summary>
    /// Gives a new player the first songs without asking which music they like. For starts that go straight into a song, and for automated
    /// runs.
    /// </summary>
    public static void GiveFirstSongs(MorvicGameClient client)
    {
        var root = Config.GameConfigHandle.Root;
        if (client.DiContainer!.Resolve<UserBeatmaps>()!.Songs.Count > 0 || Config.GameConfig.Questionnaires is not [var questionnaire, ..])
            return;
        client.Execute(new AnswerQuestionnaire_MorvicAudit(root) { questionnaire = questionnaire }.WithRequiredAnswers());
    }

    /// <summary>
    /// Makes the session restart after long pauses. Called when a session begins, since there is nothing to restart before.
    /// </summary>
    public static void RestartAfterLongPauses(DiContainer app)
    {
        var pauses = app.Resolve<AppPauseResumeRestartDetection>()!;
        pauses.RestartAfterDuration = Config.GameConfig.Config.restartAfterPausedDuration;
        pauses.ExtraTimeForPurchase = Config.GameConfig.Config.restartAfterPausedExtraTimeForIAP;
    }

    /// <summary>Connects to the server, which has to be done before <see cref="Begin"/>. Null if there is none.</summary>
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

    /// <summary>Describes the device for the server, which reports the session's start to the analytics.</summary>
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

    /// <summary>Binds the client's own services, so that screens use the same objects as the commands.</summary>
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

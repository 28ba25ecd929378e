using System.Collections;
using System.Globalization;
using System.Text;
using Kestrine.Game.Ads;
using Kestrine.Game.Alone;
using Kestrine.Game.Analytics;
using Kestrine.Game.Commands;
using Kestrine.Game.Developer;
using Kestrine.Game.Notifications;
using Kestrine.Game.Social;
using Kestrine.Game.UI.Loading;
using Kestrine.Online.Accounts;
using Kestrine.Online.Gateway;
using Kestrine.Online.Payments;
using Kestrine.Online.RemoteConfiguration;
using Kestrine.Online.Rpc;
using Kestrine.Online.SignIn;

namespace Kestrine.Game.Server;

/// <summary>
/// Connects to the server that keeps the player's profile. Requests that the server doesn't support yet are answered on this machine.
/// </summary>
public class ServerServices(EndPointConfig endPoint) : LocalServices, IWriteAccessGameService, IReadOnlyGameService
{
    /// <summary>
    /// The environment's name in the configuration. All servers share this name, so credentials are stored under the server's address
    /// instead.
    /// </summary>
    const string OwnEnvironment = "peer";
    /// <summary>Longest time in seconds that a new session waits until the previous session's last commands have been sent.</summary>
    const double LongestLeave = 60;

    CommsBootstrap? comms;
    /// <summary>The parent company's account service, for this session. Null where players can't sign in to it.</summary>
    QuillSocialHYID? accountService;
    VantorCoroutineRunner? accountServiceRunner;
    CMSManager? configuration;
    /// <summary>The previous session's connection, while it still sends that session's last commands.</summary>
    CommsBootstrap? leaving;
    /// <summary>The last command about a purchase, until the server has run it.</summary>
    INetworkCommand? purchaseUnderWay;
    /// <summary>This session's commands that the server hasn't confirmed yet.</summary>
    UnconfirmedCommands? unconfirmed;
    IEventBus? eventBus;
    SyncResp? syncResp;

    public override StorageMode StorageMode => StorageMode.Server;

    public override string EndPointName => comms?.Services.EndPoint?.name ?? base.EndPointName;
    public override SyncResp? SyncResp => syncResp;

    WriteAccessGameService WriteAccess => comms!.Services.GetService<WriteAccessGameService>()!;
    ReadOnlyProfileGameService ReadOnly => comms!.Services.GetService<ReadOnlyProfileGameService>()!;

    /// <summary>Makes the game use the server at this address. Returns null if the address is neither HOST:PORT nor "mock".</summary>
    public static LocalServices? TryUse(string address)
    {
        if (address == EndPointConfig.MockHost)
        {
            AppConfig.EndPointName = address;
            return new MockedServices();
        }
        var colon = address.LastIndexOf(':');
        if (colon < 1) return null;
        if (!ushort.TryParse(address.AsSpan(colon + 1), NumberStyles.None, CultureInfo.InvariantCulture, out var port) || port == 0)
            return null;
        AppConfig.AppConnectivity = AppConfig.AppConnectivityType.Default;
        AppConfig.EndPointName = OwnEnvironment;
        return new ServerServices(new(address[..colon].Trim('[', ']'), port));
    }

    public override void BindApp(DiVantorContainer app) => app.Bind<IAdSdk>().From<HouseAdSdk>();

    public override IEnumerator Connect(DiContainer app)
    {
        EndSession();
        eventBus = app.Resolve<IEventBus>();

        // The new session begins with the server's state, so the previous session's commands must have arrived.
        yield return Routine.WaitUntil(() => leaving is not { IsBusy: true }, LongestLeave);
        leaving?.Close();
        leaving = null;
        purchaseUnderWay = null;

        comms = CommsBootstrap.Create(app);
        CMSService configurationService = new();
        comms.RegisterService(configurationService);
        comms.RegisterService(new WriteAccessGameService());
        comms.RegisterService(new ReadOnlyProfileGameService());
        comms.RegisterService(new PaymentService(app.Resolve<IPaymentAnalytics>()));
        UserService accounts = new();
        comms.RegisterService(accounts);

        var playerLogin = app.Resolve<IPlayerLogin>();
        var flags = app.Resolve<AppContextFeatureFlags>()!;
        var wasHYIDEnabled = flags.FeatureFlags.HYIDEnabled;
        Logger.LogCh("login", "featureFlags.HYIDEnabled =", wasHYIDEnabled);
        var canSignIn = app.Resolve<DeviceSettings>()!.HyidAllowed.Value && HarrowbyId.IsHere && playerLogin is not null;
        var hasAccountService = wasHYIDEnabled && canSignIn;

        LoginManager logins = new(
            accounts, hasAccountService ? new HarrowbyMigrationHandler(playerLogin!.ShowConflicts) : new SimpleLoginMigrationHandler(),
            app.Resolve<ILoginDeletionHandler>(), () => Restart(app), environmentAuthToken: "");
        if (hasAccountService) BeginAccountService(logins);
        else Logger.LogCh("login", "HYID not enabled. Just using Veskor.");

        Login? login = null;
        AppProfile.SetupStartup();
        VeskorProvider device = new();
        List<AuthProvider> providers = [device];
        if (accountService is not null) providers.Add(accountService.GetAuthTokenProvider());
        providers.AddRange(CreateMoreLogins(logins));

        // A tester who has just been asked how to sign in isn't asked about A/B tests, too.
        var canShowABTests = true;
        yield return new LoginPicker(new([endPoint], endPoint.name), [.. providers], null, playerLogin is null ? null : picker =>
        {
            canShowABTests = false;
            Logger.LogCh("Startup", "Harrowby Show DevLogin");
            playerLogin.Show(picker);
        }).PickLogin(picked => login = picked);

        // A developer's quick login can't be combined with the account service.
        var isQuickLogin = (login!.AuthConfig as AuthConfig)?.GetProvider<QuickLoginProvider>() is not null;
        if (accountService is not null && isQuickLogin)
            Logger.LogCh("login", "HYID feature flag is on but we are using a QuickLogin. Disabling HYID.");

        LoginContext.Create(new DiInstallerCallback(container =>
        {
            container.Bind<CommsBootstrap>().FromInstance(comms);
            container.Bind<ILoginManager>().FromInstance(logins);
            if (accountService is not null && !isQuickLogin) container.Bind<QuillSocialHYID>().FromInstance(accountService);
        }));

        var services = comms.Services;
        // Removes the previous session's correction of the clock. The server's next answers correct the clock again, before the session
        // begins: a session that begins in the future would be refused.
        ServerTime.Instance.ResetServerOffset();
        var loading = app.Resolve<LoadingScreenController>()!;
        loading.SetProgress(0.02f);
        yield return services.Connect(login!);
        loading.SetProgress(0.05f);
        if (!services.IsOnline) yield break;

        unconfirmed = new(services);
        yield return unconfirmed.DeliverEarlier(WriteAccess);
        if (!services.IsOnline) yield break;

        configuration = new(configurationService);
        if (canShowABTests && app.Resolve<IABTestPicker>() is { } picker) yield return picker.Pick(configuration);
        yield return new ConfigurationDownload(configuration, app).Run();
        loading.SetProgress(0.07f);

        if (flags.FeatureFlags.HYIDEnabled == wasHYIDEnabled)
        {
            Logger.LogCh("Startup", "We didn't need to restart after receiving CMS. Continuing on.");
            yield break;
        }

        Logger.LogCh("Startup", "We needed to restart after receiving CMS.");
        // A new device has just created an account, since it didn't know of the account service yet. If the player is signed in to the
        // service, the new account is forgotten, and the restart uses the one that the service knows.
        if (!wasHYIDEnabled && canSignIn && device.ReceivedFirstVeskor && HarrowbyId.CurrentAccount is not null) VeskorProvider.Forget();

        // The session restarts with another login, since the account service was switched on or off.
        EndSession();
        app.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
    }

    /// <summary>Creates login providers in addition to those of the device and of the parent company.</summary>
    protected virtual IEnumerable<AuthProvider> CreateMoreLogins(ILoginManager logins) => [];

    /// <summary>Restarts the session, since another account has been signed in.</summary>
    static void Restart(DiContainer app)
    {
        Logger.LogCh("login", "Restarting app");
        app.Resolve<Signal<RestartForHYIDChange_Event>>()!.Dispatch(default);
    }

    void BeginAccountService(LoginManager logins)
    {
        Logger.LogCh("login", "HYID enabled, creating now.");
        accountServiceRunner = new SceneObject("AccountService") { Persistent = true }.Add<VantorCoroutineRunner>();
        HarrowbyId.Language = LocaleKeysMap.GetHarrowbyIdLang();
        var game = GameEnvironment.Production();
        Logger.LogCh("login", "HYID using environment name:", AppConfig.EndPointName, "gameEnv:", game.Name,
            ", hyidEnv:", HyidEnvironment.Production, ", hyidProduction:", true);
        accountService = new(logins, accountServiceRunner, HyidEnvironment.Production, "kestrine", game);
        Logger.LogCh("login", "HYID authoTokenProvider:", accountService.GetAuthTokenProvider().GetType().Name);
    }

    void EndAccountService()
    {
        if (accountService is null) return;
        Logger.LogCh("HYID", "Calling Dispose() on HYID.");
        HarrowbyId.CloseWindow();
        accountService.Dispose();
        accountService = null;
        if (accountServiceRunner) accountServiceRunner.Object.Destroy();
    }

    /// <summary>Returns the id that the server has given the player.</summary>
    public override string GetPlayerId(DiContainer app) => comms?.Services.Authentication?.Clide ?? "";

    public override IWriteAccessGameService ConnectSession(DiContainer app) => this;

    public override void BindSession(DiVantorContainer session)
    {
        base.BindSession(session);
        session.Bind<IPaymentService>().FromInstance(comms!.Services.GetService<PaymentService>()!);
        session.Bind<WriteAccessGameService>().FromInstance(WriteAccess);
        session.Bind<ReadOnlyProfileGameService>().FromInstance(ReadOnly);
        session.Bind<UserService>().FromInstance(comms.Services.GetService<UserService>()!);
        session.Bind<KestrineSessionAnalytics>();
        session.Bind<GameNotificationService>();
        session.Bind<UserSocialNotificationsManager>();
        session.Bind<NameUidSync>();
        session.Bind<CMSABTesting>().FromInstance(configuration!.ABTesting);
    }

    protected override void BindQuestions(DiVantorContainer session)
    {
        session.Bind<IReadOnlyGameService>().FromInstance(this);
        session.Bind<IProfilePictures>().From<DownloadedProfilePictures>();
    }

    public override void OnSessionBegun(DiContainer session) =>
        WriteAccess.SetProfileVersionToTrack(session.Resolve<IMorvicPlayerData>()!);

    public override void EndSession()
    {
        EndAccountService();
        if (LoginContext.Exists) LoginContext.Current!.Object.Destroy();
        LoginContext.Current = null;
        syncResp = null;
        unconfirmed?.Save();
        unconfirmed = null;
        if (comms is null) return;
        leaving?.Close();
        leaving = comms;
        comms = null;
        leaving.Leave();
    }

    /// <summary>
    /// The log of this session's messages. Without a session, the log of the previous session: bug reports are often about a session that
    /// has just ended.
    /// </summary>
    public override string? CommsLog
    {
        get
        {
            if ((comms ?? leaving) is not { } known) return null;
            StringBuilder text = new();
            known.Services.CollateLog(text);
            return text.ToString();
        }
    }

    /// <summary>Creates no events, unlike the base class: seasons and events come from the server.</summary>
    public override void Register(IMorvicDiBindings rules, MorvicContext context)
    {
        new StubExternalLogicInstaller(AppConfig.EndPointName).Register(rules, context);
        rules.RebindInstance<IShowdownMultiplayerProvider>(new ServerRooms(() => WriteAccess));
    }

    public void StartSession(StartSessionRequest request, Action<MyProfileTO?> callback)
    {
        // The player has already been told that there is no connection.
        if (comms is not { Services.IsOnline: true }) return;
        SyncReq sync = new(request.Root) { startRequest = (StartMorvicSessionRequest)request };
        Config.PopulateVersionsToSyncReq(sync);
        WriteAccess.Execute(new RpcCmdPassThrough<SyncResp>(sync, RpcType.Sync, FlushMode.Immediate, answer =>
        {
            if (answer is null) return;
            syncResp = answer;
            DeveloperRun.FollowServer(answer.allowsCheats);
            // The server's configuration is applied before the rules read the databases.
            Config.SetFromSyncResp(answer);
            callback(answer.profile);
        }));
    }

    public override bool AreAllPurchasesKnown => purchaseUnderWay is null;

    public void Queue(ExecuteMorvicAuditReq audit)
    {
        // The session has just ended.
        if (unconfirmed is not { } session) return;

        // The server must know what a purchase includes before the player pays: the game or the offer may end while the store asks for the
        // payment.
        var isPurchase = audit.audit is StartIAPPurchase_MorvicAudit or UpdateShopIAPState_MorvicAudit
            or ClearIAPPurchase_MorvicAudit or ClearShopIAPState_MorvicAudit;
        // The start and end of a play are sent at once, too, so that nothing is left to be sent in the middle of the song.
        var isUrgent = isPurchase || audit.audit is RhythmGameStarted_MorvicAudit or RhythmGameEnded_MorvicAudit;

        RpcCmdPassThrough<ExecuteMorvicAuditResp> command = new(
            audit, RpcType.ExecuteAudit, isUrgent ? FlushMode.Immediate : FlushMode.Batched);
        if (isPurchase) purchaseUnderWay = command;
        session.Add(audit);

        command.OnSuccess = () =>
        {
            session.Confirm(audit);
            if (purchaseUnderWay == command) purchaseUnderWay = null;
        };
        command.OnError = () =>
        {
            // Negative error codes are the device's own: then the server hasn't answered.
            if (command.Error is { code: >= 0 }) session.Forget();
        };

        WriteAccess.Queue(command);
    }

    public void Execute(ExecuteMorvicRpcReq request, Action<ExecuteMorvicRpcResp?> callback)
    {
        // The session has ended, so the caller no longer needs an answer.
        if (comms is null) return;
        // Input is locked, since hardly anything works without the answer.
        var touches = eventBus.LockInteraction("ServerRequest");
        WriteAccess.Execute(new RpcCmdPassThrough<ExecuteMorvicRpcResp>(request, RpcType.ExecuteRpc, FlushMode.Immediate, answer =>
        {
            if (answer is not null) End(answer);
            // The callback is delayed, so that the error itself is reported first. The error says more than the missing answer.
            else MainThread.Post(() => End(null));
        }));

        void End(ExecuteMorvicRpcResp? answer)
        {
            using (touches) callback(answer);
        }
    }

    /// <summary>
    /// Sends a request to the server. If it changes the profile, it goes to the same service as the player's commands. Without an answer,
    /// the callback isn't called.
    /// </summary>
    public void Execute<TResp>(RpcType type, TesselItem request, Action<TResp> callback) where TResp : TesselItem
    {
        if (comms is null) return;
        AbstractGameService service = type is RpcType.GetNameUid or RpcType.ConnectToFacebook or RpcType.DisconnectFromFacebook
            ? WriteAccess : ReadOnly;
        service.Execute(new RpcCmdPassThrough<TResp>(request, type, FlushMode.NextFrame, answer =>
        {
            if (answer is not null) callback(answer);
        }));
    }
}

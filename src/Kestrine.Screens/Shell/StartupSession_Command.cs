using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.DeepLinks;
using Quillon.Base.Logging.Remote;

namespace Kestrine.Screens.Shell;

/// <summary>
/// Starts a session in the player's language and opens the menus. This happens at the start of the game, and after every restart.
/// </summary>
public sealed class StartupSession_Command : SignalCommand<StartupSession_Event>
{
    const string Channel = "Startup";
    /// <summary>How many seconds to wait for a player's profile from a server.</summary>
    const double Patience = 60;

    [Inject] readonly ErrorHandling errorHandling = null!;
    [Inject] readonly SessionStartupCoroutineRunner sessionStartupCoroutine = null!;
    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly LoadingScreenLiveOpsController loadingScreenPictures = null!;
    [Inject] readonly FontFallbackHandler fontFallbackHandler = null!;
    [Inject] readonly LocalisationSystem localisationSystem = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly DeviceProfile deviceProfile = null!;
    [Inject(Optional = true)] readonly IVibrator? vibrator = null;
    [Inject] readonly Scaling scaling = null!;
    [Inject] readonly TesselAssetLoader tesselAssetLoader = null!;
    [Inject] readonly AudioBankLoader audioBankLoader = null!;
    [Inject] readonly QuillAudio quillAudio = null!;
    [Inject] readonly MusicPlayer musicPlayer = null!;
    [Inject] readonly IMusicEQController musicEQController = null!;
    [Inject] readonly AudioInfoDataProvider audioInfoDataProvider = null!;
    [Inject] readonly Signal<Performance_AppStateChangedEvent> stateChangedDispatcher = null!;
    [Inject] readonly LocalSaves localSaves = null!;

    public override void Execute(StartupSession_Event evt)
    {
        stateChangedDispatcher.Dispatch(new(Performance_AppStateChangedEvent.Stage.LoadingIntoSession));
        // Another start of a session may still be running.
        sessionStartupCoroutine.StopAllCoroutines();
        VantorEngineServerTime.Refresh(Config.GameConfig.FeatureFlags);
        PlayerSession.RestartAfterLongPauses(AppContext.Instance.Container);
        sessionStartupCoroutine.StartCoroutine(StartupSessionCoroutine());
    }

    IEnumerator StartupSessionCoroutine()
    {
        if (errorHandling.ShowQueuedError()) yield break;
        Logger.LogCh(Channel, AppProfile.AppStartupType);
        AppProfile.SetupStartup();
        LogOnlineValues();
        deviceProfile.UpdateCurrentEnvironment(AppConfig.EndPointName);
        deviceProfile.DebugLogPrintCurrentEnvironment();

        // The background has to be opaque, since no other camera draws anything during the start.
        gameCanvas.SetCameraBGOpaque(true);
        if (!loadingScreenController.Showing) yield return loadingScreenController.ShowCoroutine(LoadingScreenType.Default);
        loadingScreenController.SetProgress(0);
        yield return fontFallbackHandler.SetupFallbackFonts();
        yield return localisationSystem.Initialise();

        if (PlayerSession.Connect(AppContext.Instance.Container) is { } connecting) yield return connecting;
        quillAudio.OnSessionStarted();
        gameCanvas.SetCameraBGOpaque(false);

        // The server may have sent a new configuration.
        VantorEngineServerTime.Refresh(Config.GameConfig.FeatureFlags);
        // The configuration may contain new scaling levels, and a developer may have saved another choice.
        scaling.ApplyFromConfig();
        if (AppConfig.AppConnectivity == AppConfig.AppConnectivityType.OfflineWithRemoteBundles) ApplyAssetsPatch();
        SetHapticFeedbackDefaultIfRequired();

        DiContainer? begun = null;
        var client = PlayerSession.Begin(AppContext.Instance.Container, context => begun = context.Container);
        try
        {
            // A profile on this device would have been loaded by now. If it wasn't, the player has been told why, and decides how to
            // continue.
            if (begun == null && client.Settings.Mode != StorageMode.Server) yield break;
            yield return Routine.WaitUntil(() => begun != null, Patience);
        }
        finally
        {
            // The client is closed even if a restart has stopped the waiting. Otherwise, a profile that arrives later would start a second
            // session.
            if (begun == null) client.Close();
        }

        if (begun is not { } session)
        {
            errorHandling.Throw(new(ErrorCodes.CommsDisconnected, DebugMessage: "The player's profile hasn't come"));
            yield break;
        }

        // Everything after this no longer counts as loading the session in reports about loading times and crashes.
        stateChangedDispatcher.Dispatch(new(Performance_AppStateChangedEvent.Stage.LoadedIntoSession));
        sessionStartupCoroutine.StartCoroutine(audioInfoDataProvider.SessionStarted());
        yield return ContinueWithSession(session);
    }

    IEnumerator ContinueWithSession(DiContainer session)
    {
        PlayerSession.Continue(session);
        sessionStartupCoroutine.StartCoroutine(session.Resolve<SongAssetLoader>()!.Initialise());
        LoadMissingBanks();

        var hasMusic = false;
        yield return LoadMusicSystem(() => hasMusic = true);
        if (!hasMusic) yield break;

        session.Resolve<GameAssetPreloader>()!.RefreshPreloading();
        var covers = sessionStartupCoroutine.StartCoroutine(
            session.Resolve<LoadingScreenControllerSessionContext>()!.SetupSessionContextLoadingScreens());
        // The music system's bank may have been loaded only just now. The equaliser may still be off if the previous session ended during a
        // play.
        musicPlayer.StartMusicSystem();
        musicEQController.SetEQShouldBeActive(true);

        var hasStartedAds = false;
        session.Resolve<Signal<InitialiseVideoAdsWithoutConsentEvent>>()!.Dispatch(new(() => hasStartedAds = true));
        while (!hasStartedAds) yield return null;
        yield return session.Resolve<AccountChange>()!.HandleClideChanged();
        PlayerSession.StartOutsideServices(session);
        loadingScreenPictures.RefreshScreens();
        loadingScreenPictures.KestrineTime = session.Resolve<KestrineTime>();
        TellIfConfigsAreOutOfSync();

        // Waits for the session's loading screens, since a tutorial may need one of them immediately.
        if (covers is { IsDone: false }) yield return covers;
        if (localSaves.IsTellingOfLoss) yield return WaitUntilLossIsRead();
        yield return LeadToMenus(session);
        PlayerSession.SyncNameIfNeeded(session);
    }

    /// <summary>
    /// Waits until the player has read the message that their results are lost. Otherwise, the first questions of a new game would cover
    /// it.
    /// </summary>
    IEnumerator WaitUntilLossIsRead()
    {
        yield return loadingScreenController.HideCoroutine();
        while (localSaves.IsTellingOfLoss) yield return null;
        yield return loadingScreenController.ShowCoroutine(LoadingScreenType.Default);
    }

    static IEnumerator LeadToMenus(DiContainer session)
    {
        FtueTriggerEvent trigger = new(FtueTriggerEventType.OnAfterSessionStarted, null, createResult: true);
        session.Resolve<Signal<FtueTriggerEvent>>()!.Dispatch(trigger);
        if (trigger.ResultOutput?.ActionCoroutine is { } lesson) yield return lesson;
        // The tutorial has already opened another screen.
        if (trigger.ResultOutput is { ShouldCancelNormalFlow: true }) yield break;
        yield return session.Resolve<ClaimableRewardsClientManager>()!.StartClaimingUnclaimedRewardsTask();
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
    }

    /// <summary>Applies an update of the asset bundles. The game can download such updates from the web even without a server.</summary>
    void ApplyAssetsPatch()
    {
        var patch = Config.AssetPatchConfigHandle.Data;
        Logger.LogCh("cms", "About to apply AssetsPatch, URL:", patch.downloadUrl);
        tesselAssetLoader.ApplyAssetsPatch(patch);
    }

    /// <summary>
    /// Loads the sounds that are needed everywhere, if the game's start hasn't loaded them because they had to be downloaded. The session
    /// doesn't wait for them.
    /// </summary>
    void LoadMissingBanks()
    {
        var settings = Config.AudioConfig.Settings;
        foreach (var bank in (VantorAsset?[])[settings?.GameLogoBankAsset, settings?.PersistentBankAsset])
            if (bank != null && !audioBankLoader.IsBankLoaded(bank)) Routine.Start(audioBankLoader.LoadBankCoroutine(bank));
    }

    /// <summary>
    /// Loads the music system's bank, without which no song can be played. The game's start has already loaded it, unless the server has
    /// specified another bank since then.
    /// </summary>
    IEnumerator LoadMusicSystem(Action onLoaded)
    {
        AudioBankLoadResult result = new(AudioBankLoadResultType.Success);
        if (Config.AudioConfig.Settings?.MusicSystemMetaBankAsset is { } bank)
        {
            // The previous session may still be loading the same bank.
            while (audioBankLoader.IsBankLoading(bank)) yield return null;
            if (!audioBankLoader.IsBankLoaded(bank)) yield return audioBankLoader.LoadBankCoroutine(bank, loaded => result = loaded);
        }

        if (result.Success)
        {
            onLoaded();
            yield break;
        }

        var error = string.IsNullOrEmpty(result.Error) ? "UNKNOWN" : result.Error;
        Logger.WarnCh("Audio", "MetaBank Load Error: " + error);
        errorHandling.Throw(new(ErrorCodes.MetaBankLoadFail, DebugMessage: "Failed to load MetaBank: " + error));
    }

    static void LogOnlineValues()
    {
        Logger.Log(AppProfile.MocksOnline ? "Logging in as forced offline... " : "Logging in... ");
        Logger.Log(AppProfile.MocksMorvic ? "Morvic OFFLINE... " : "Morvic ONLINE... ");
        Logger.Log(AppProfile.StartupTypeDownloadsCMS ? "Downloading CMS... " : "Not Downloading CMS... ");
    }

    /// <summary>
    /// Sets the default for vibrations until the player chooses. If the configuration has no default, vibrations are on only if their
    /// strength can be varied, since a coarse motor is unpleasant.
    /// </summary>
    void SetHapticFeedbackDefaultIfRequired()
    {
        if (deviceSettings.HapticFeedback.HasSavedValue) return;
        deviceSettings.HapticFeedback.Value = Config.GameConfig.Gameplay.defaultHapticFeedbackOn switch
        {
            YesNoAny.Yes => true,
            YesNoAny.No => false,
            _ => vibrator?.HasAmplitudeControl ?? true,
        };
    }

    /// <summary>
    /// Logs a warning if there are no grades for the songs' difficulties. This can happen if a server sends songs and grades from different
    /// versions.
    /// </summary>
    static void TellIfConfigsAreOutOfSync()
    {
        if (Config.SongConfig.Beatmaps is not [{ } beatmap, ..] || Config.GameConfig.Grades is not [{ } grade, ..]
            || beatmap.GetDifficulty() is var difficulty
                && grade.requiredScoreFractions.Any(row => row.Difficulty?.id == difficulty?.id)) return;
        var text = $"SongConfig and GameConfig are out of sync - game {Config.GameConfig.version} vs song {Config.SongConfig.version}";
        Logger.WarnCh("Config", text);
        LogstashLogger.Instance?.SendWithStandardFields(text, errorCode: ErrorCodes.ConfigsAreOutOfSync);
    }
}

public readonly record struct StartupSession_Event;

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

/// <summary>Begins a session in the player's language and leads to the menus: at the start of the game, and after every restart.</summary>
public sealed class StartupSession_Command : SignalCommand<StartupSession_Event>
{
    const string Channel = "Startup";
    /// <summary>Seconds after which nobody believes any more that the profile comes.</summary>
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
        // One that is still beginning gives way.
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
        // No other camera draws meanwhile.
        gameCanvas.SetCameraBGOpaque(true);
        if (!loadingScreenController.Showing) yield return loadingScreenController.ShowCoroutine(LoadingScreenType.Default);
        loadingScreenController.SetProgress(0);
        yield return fontFallbackHandler.SetupFallbackFonts();
        yield return localisationSystem.Initialise();
        if (PlayerSession.Connect(AppContext.Instance.Container) is { } connecting) yield return connecting;
        quillAudio.OnSessionStarted();
        gameCanvas.SetCameraBGOpaque(false);
        // The server may have sent new configuration.
        VantorEngineServerTime.Refresh(Config.GameConfig.FeatureFlags);
        // And a developer may have stored another choice.
        scaling.ApplyFromConfig();
        if (AppConfig.AppConnectivity == AppConfig.AppConnectivityType.OfflineWithRemoteBundles) ApplyAssetsPatch();
        SetHapticFeedbackDefaultIfRequired();
        DiContainer? begun = null;
        var client = PlayerSession.Begin(AppContext.Instance.Container, context => begun = context.Container);
        try
        {
            // What lies on this device has come by now, or the player was told why not, and decides how to go on.
            if (begun == null && client.Settings.Mode != StorageMode.Server) yield break;
            for (var deadline = Time.Unscaled + Patience; begun == null && Time.Unscaled < deadline;) yield return null;
        }
        finally
        {
            // Also when a restart ends the wait: a late profile must not start a second session.
            if (begun == null) client.Close();
        }
        if (begun is not { } session)
        {
            errorHandling.Throw(new(ErrorCodes.CommsDisconnected, DebugMessage: "The player's profile hasn't come"));
            yield break;
        }
        // What comes now is no part of it: neither in the reports of loading times nor in that of a crash.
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
        // Its bank may have come only now, and a play that the restart ended may have left the equaliser off.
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
        // A lesson may lead behind one of them at once.
        if (covers is { IsDone: false }) yield return covers;
        if (localSaves.IsTellingOfLoss) yield return LetPlayerReadOfLoss();
        yield return LeadToMenus(session);
        PlayerSession.SyncNameIfNeeded(session);
    }

    /// <summary>A new game begins with questions, which would cover it.</summary>
    IEnumerator LetPlayerReadOfLoss()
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
        // The lesson has decided where the player goes next.
        if (trigger.ResultOutput is { ShouldCancelNormalFlow: true }) yield break;
        yield return session.Resolve<ClaimableRewardsClientManager>()!.StartClaimingUnclaimedRewardsTask();
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
    }

    /// <summary>Who plays alone can still have newer bundles from the web.</summary>
    void ApplyAssetsPatch()
    {
        var patch = Config.AssetPatchConfigHandle.Data;
        Logger.LogCh("cms", "About to apply AssetsPatch, URL:", patch.downloadUrl);
        tesselAssetLoader.ApplyAssetsPatch(patch);
    }

    /// <summary>Sounds for everywhere come with the start, unless they lie in a download. Nobody waits for those.</summary>
    void LoadMissingBanks()
    {
        var settings = Config.AudioConfig.Settings;
        foreach (var bank in (VantorAsset?[])[settings?.GameLogoBankAsset, settings?.PersistentBankAsset])
            if (bank != null && !audioBankLoader.IsBankLoaded(bank)) Routine.Start(audioBankLoader.LoadBankCoroutine(bank));
    }

    /// <summary>It came with the start, unless a server has named another one since. Without it there is no song to play to.</summary>
    IEnumerator LoadMusicSystem(Action onLoaded)
    {
        AudioBankLoadResult result = new(AudioBankLoadResultType.Success);
        if (Config.AudioConfig.Settings?.MusicSystemMetaBankAsset is { } bank)
        {
            // For the session before this one, which was left meanwhile.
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

    /// <summary>Until the player chooses, the configuration does, or leaves it to the device: a coarse motor is a nuisance.</summary>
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

    /// <summary>Grades are for difficulties, and a server may send songs of another day than their grades.</summary>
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

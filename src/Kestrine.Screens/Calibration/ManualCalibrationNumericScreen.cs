using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Loading;
using Quillon.Base.Logging.Remote;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.Calibration;

/// <summary>
/// Lets the player find out by ear how long it takes until a sound is heard. Meanwhile the song's clock isn't corrected for this delay.
/// Only a confirmed value is stored: if the dialog ends in any other way, the old value stays.
/// </summary>
public sealed class ManualCalibrationNumericScreen : UIDialog, IBackButtonHandler
{
    public new const string Channel = "ManualCalibration";
    /// <summary>The beat near the song's end at which the song starts again.</summary>
    const int LastBeat = 81;
    const int RemoteLogCode = 22;

    [Inject] readonly BeatmapInstance beatmapInstance = null!;
    [Inject] readonly BeatmapPlayer beatmapPlayer = null!;
    [Inject] readonly MusicPlayer musicPlayer = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly DeviceProfile deviceProfile = null!;
    [Inject] readonly AudioInfoDataProvider audioInfoDataProvider = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly UserBasicInfo player = null!;
    [Inject] readonly Signal<ManualCalibrationRestartSongEvent> restartLastSong = null!;
    [Inject] readonly Signal<ManualCalibrationToggleSongEvent> toggleSongEvent = null!;
    [Inject(Optional = true)] readonly LoadingScreenController? loadingScreen = null;
    [Inject(Optional = true)] readonly KestrineAudioState? kestrineAudioState = null;

    [Authored] UIButton[] closeButtons = [];
    [Authored] UIButton[] backButtons = [];
    [Authored] UIButton? nextUxControl = null;
    [Authored] UIButton? prevUxControl = null;
    [Authored] ManualCalibrationDebugElements? debugElements = null;
    // These let developers test the dialog with a random delay that they don't know.
    [Authored] UIButton[] addRandomOffsetButtons = [];
    [Authored] TamberText[] randomOffsetTexts = [];

    ManualCalibrationNumericControls[] uxControls = [];
    int currentUxControlsIndex, randomOffsetMS;
    bool isConfirmed, isActive;
    /// <summary>A new id each time the dialog opens.</summary>
    string idForAnalytics = "";
    double openedAt;
    /// <summary>Whether the calibration's song has replaced the menus' music.</summary>
    bool tookSong;
    bool playsSong;
    Routine? startingSong;

    public bool IsActive() => isActive;
    public ManualCalibrationCommonSettings? GetSettings() => gameConfig!.Calibration.ManualCalibrationCommonSettings;
    public ManualCalibrationTestingStepSetup? GetTestingStepSetup() => GetSettings()?.TestingStepSetup;
    public ManualCalibrationNumericControls GetCurrentControls() => uxControls[currentUxControlsIndex];

    protected override void OnCreated()
    {
        uxControls = [.. this.GetAllInChildren<ManualCalibrationNumericControls>(true)];
        AddExits(CloseNow, closeButtons);
        AddExits(BackButtonPressed, backButtons);
        if (nextUxControl) nextUxControl.AddListener(() => NextUxControl(1));
        if (prevUxControl) prevUxControl.AddListener(() => NextUxControl(-1));
        addRandomOffsetButtons.TryAddListener(OnAddRandomOffsetPressed);
        toggleSongEvent.Add(OnWantToPlayCalibrationMusic, this);
    }

    /// <summary>
    /// Shows the next or previous layout of the buttons. Each layout has its own calibration value. When the player confirms, the value of
    /// the visible layout is stored.
    /// </summary>
    public void NextUxControl(int way)
    {
        currentUxControlsIndex = (currentUxControlsIndex + way + uxControls.Length) % uxControls.Length;
        for (var i = 0; i < uxControls.Length; i++) uxControls[i].Show(i == currentUxControlsIndex);
    }

    protected override IEnumerator TransitionIn()
    {
        isConfirmed = false;
        isActive = true;
        if (loadingScreen is { Showing: true })
        {
            kestrineAudioState?.LoadingEnd();
            loadingScreen.Hide();
        }

        if (debugElements) debugElements.ResetStateVariables();
        Post(GetTestingStepSetup()?.NumericSoundEventAtEnter);
        foreach (var controls in uxControls) controls.Show(false);
        yield return audioInfoDataProvider.Refresh();
        foreach (var controls in uxControls) controls.Init();
        SetRandomOffset(0);

        idForAnalytics = Guid.NewGuid().ToString();
        openedAt = Time.Now;
        if (analytics.Enabled) analytics.TrackEvent(CreateReport(CalibrationStartEvent));

        var showing = StartRoutine(GetCurrentControls().TransitionIn());
        yield return base.TransitionIn();
        yield return showing;
    }

    AnalyticsEventDynamicTO CreateReport(string name)
    {
        var output = audioInfoDataProvider.AudioInfoData;
        var offset = output.IsBluetooth
            ? deviceSettings.BluetoothAudioCalibrationSeconds : deviceSettings.SpeakerAudioCalibrationSeconds;
        return analytics.GetEvent(name).Add(PlayId, idForAnalytics).Add(AudioOutput, output.AudioOutput.ToString())
            .Add(AudioVolume, MathF.Round(output.Volume, 2)).Add(CalibrationOffsetSecs, offset.Value);
    }

    protected override IEnumerator TransitionOut()
    {
        isActive = false;

        // The value is stored first, before anything can interrupt the transition.
        if (isConfirmed)
        {
            // The value applies to the audio output that is used now: headphones may have been connected or removed while the dialog was
            // open.
            yield return audioInfoDataProvider.Refresh();
            var controls = GetCurrentControls();
            var ofControls = controls.GetCurrentCalibrationValueMS();
            var chosen = ofControls + randomOffsetMS;

            Logger.InfoCh(
                Channel, "Screen closing. Calibration value was:", ManualCalibrationUtils.ConvertToSeconds(ofControls), "seconds",
                ", randomOffset was:", randomOffsetMS, "ms", ", setting final value to:", ManualCalibrationUtils.ConvertToSeconds(chosen));
            SetCalibrationValues(ManualCalibrationUtils.ConvertToSeconds(chosen));
            SendToRemoteLog(chosen);
            controls.Complete();
            if (analytics.Enabled)
                analytics.TrackEvent(CreateReport(CalibrationEndEvent).Add(CalibrationTotalPressesUp, controls.GetTotalNumPressesUp())
                    .Add(CalibrationTotalPressesDown, controls.GetTotalNumPressesDown()));
        }

        StopSong();
        yield return GetCurrentControls().TransitionOut(!isConfirmed);
        yield return base.TransitionOut();
        GetCurrentControls().PostCloseTidy();
    }

    /// <summary>Stops the song, even if the screen is destroyed without closing first.</summary>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        isActive = false;
        StopSong();
        deviceProfile.AudioCalibrationOverride = null;
    }

    /// <summary>Confirms the value and closes the dialog.</summary>
    public void CloseNow()
    {
        if (!CanClose()) return;
        isConfirmed = true;
        Post(GetTestingStepSetup()?.NumericSoundEventFinishProcess);
        Close();
    }

    /// <summary>Closes the dialog, and leaves the calibration as it was.</summary>
    public void BackButtonPressed()
    {
        TryClose();
    }

    public bool OnBackButton()
    {
        BackButtonPressed();
        return State == ScreenState.TransitioningIn;
    }

    /// <summary>
    /// Stores the value for the current audio output. Anything but Bluetooth counts as a speaker, as it does when the value is read.
    /// </summary>
    void SetCalibrationValues(float seconds)
    {
        var isBluetooth = audioInfoDataProvider.AudioInfoData.IsBluetooth;
        Logger.InfoCh(Channel, $"Setting the calibration - We are using '{(isBluetooth ? "bluetooth" : "wired")}' output.");
        (isBluetooth ? deviceSettings.BluetoothAudioCalibrationSeconds : deviceSettings.SpeakerAudioCalibrationSeconds).Value = seconds;
        (isBluetooth ? deviceSettings.BluetoothAudioCalibrationChangedByUser
            : deviceSettings.SpeakerAudioCalibrationChangedByUser).Value = true;
    }

    /// <summary>Reports the value, so that developers can see which devices need another default.</summary>
    void SendToRemoteLog(int ms)
    {
        if (GetSettings() is { } settings && !featureFlags.IsEnabled(settings.LogstashMessagesEnabled))
        {
            Logger.LogCh(Channel, "Not sending logstash message because the setting in CMS.");
            return;
        }
        var output = audioInfoDataProvider.AudioInfoData;
        LogstashLogger.Instance?.SendWithStandardFields("ManualCalibrationNumericOutput", new()
        {
            ["profileName"] = player.Name, ["audioOutputInfo.AudioOutput"] = output.AudioOutput.ToString(),
            ["IsBluetooth"] = output.IsBluetooth, ["BluetoothOutputName"] = output.BluetoothOutputName,
            ["timeInScreen"] = Time.Now - openedAt, ["calibrationValueMS"] = ms,
        }, RemoteLogCode);
    }

    void OnAddRandomOffsetPressed()
    {
        SetRandomOffset(25 * Random.Shared.Next(-8, 17));
        Logger.LogCh(Channel, $"Picked random offset of: {randomOffsetMS} ms");
    }

    /// <summary>Sets a delay that the developer doesn't know, to test whether calibrating finds it.</summary>
    void SetRandomOffset(int ms)
    {
        randomOffsetMS = ms;
        deviceProfile.AudioCalibrationOverride = ManualCalibrationUtils.ConvertToSeconds(ms);
        foreach (var text in randomOffsetTexts) text.SetLoc(TamberLang.GetTranslator("calibration-screen-random-offset").Bind("ms", ms));
    }

    // The song

    public void OnWantToPlayCalibrationMusic(ManualCalibrationToggleSongEvent toggle)
    {
        if (!toggle.Start) StopSong();
        else if (!tookSong && isActive && GetTestingStepSetup()?.Song is { } beatmap) startingSong = StartRoutine(StartSong(beatmap));
    }

    IEnumerator StartSong(BeatmapTemplate beatmap)
    {
        tookSong = true;
        // Without this, the menus' song would still count as playing, and wouldn't start again afterwards.
        appMusicSelector.MarkMusicAsStopped();
        beatmapPlayer.SetPlaying(false);
        var isLoaded = false;
        yield return RhythmGameShared.LoadAndSetupBeatmap(
            beatmapInstance, beatmapPlayer, beatmap, null, musicPlayer, null, result => isLoaded = result.Success);
        if (!isLoaded) yield break;
        playsSong = true;
        musicPlayer.PlayNextMusic();
        // Until the new song begins, the clock still follows the previous music.
        musicPlayer.ListenForMusicPlayerStateChange(eMusicState.Game, eStateListenerType.OneOff, OnSongBegins);
        PostAudioEvents(enter: true);
        Post(GetTestingStepSetup()?.NumericSoundEventStaringProcess);
    }

    void OnSongBegins(eMusicState _) => beatmapPlayer.SetPlaying(true);

    void StopSong()
    {
        StopRoutine(startingSong);
        startingSong = null;
        if (!tookSong) return;
        tookSong = false;

        if (playsSong)
        {
            musicPlayer.StopListeningForMusicPlayerStateChange(eMusicState.Game, eStateListenerType.OneOff, OnSongBegins);
            // True if the dialog has ended without a confirmed value.
            if (!isActive && !isConfirmed) Post(GetTestingStepSetup()?.NumericSoundEventStaringProcess);
            PostAudioEvents(enter: false);
            Post(GetTestingStepSetup()?.NumericSoundEventAtExit);
        }
        playsSong = false;

        beatmapPlayer.Reset();
        restartLastSong.Dispatch(default);
    }

    protected override void OnUpdate()
    {
        if (!playsSong || beatmapPlayer.BeatIndex < LastBeat) return;
        Logger.LogCh(Channel, "Song stopped playing, playing again now.");
        beatmapPlayer.SkipToTime(0);
    }

    void Post(AudioEvent? sound) => eventBus.Fire(new PostAudioEvent(sound));

    void PostAudioEvents(bool enter)
    {
        var audio = gameConfig!.Audio;
        var isInMenus = appStateMonitor.appState == AppStateType.Frontend;
        AudioTrigger?[] triggers = (enter, isInMenus) switch
        {
            (true, true) => [audio.InGameFlowEnter, audio.GameplayFlowEnter],
            (true, false) => [audio.GameplayFlowEnter],
            (false, true) => [audio.InGameFlowExit, audio.GameplayFlowExit, audio.MainMenuFlowEnter, audio.PlaySongFlowEnter],
            (false, false) => [audio.InGameFlowExit, audio.PreholdFlowEnter],
        };
        foreach (var trigger in triggers) eventBus.Fire(new PostAudioTrigger(trigger));
    }
}

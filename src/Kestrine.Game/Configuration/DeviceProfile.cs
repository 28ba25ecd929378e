using System.Globalization;

namespace Kestrine.Game.Configuration;

/// <summary>What the game needs to know about the device: above all, the delay until a sound is heard.</summary>
public sealed class DeviceProfile : iAudioInfoDataListener, iPlayerPrefChangedListener<float>, iPlayerPrefChangedListener<bool>
{
    const float FallbackDpi = 150;

    readonly ConfigHandle<GameConfig> gameConfigHandle;
    readonly DeviceSettings deviceSettings;
    readonly KestrineFeatureScaling scaling;
    readonly AudioInfoDataProvider audioInfoDataProvider;
    float dpi, originalDpi;

    public DeviceProfile(ConfigHandle<GameConfig> gameConfigHandle, DeviceSettings deviceSettings, KestrineFeatureScaling scaling,
        AudioInfoDataProvider audioInfoDataProvider)
    {
        this.gameConfigHandle = gameConfigHandle;
        this.deviceSettings = deviceSettings;
        this.scaling = scaling;
        this.audioInfoDataProvider = audioInfoDataProvider;
        audioInfoDataProvider.AddListener(this);
        deviceSettings.SpeakerAudioCalibrationSeconds.AddListener(this, false);
        deviceSettings.SpeakerAudioCalibrationChangedByUser.AddListener(this, false);
        deviceSettings.BluetoothAudioCalibrationSeconds.AddListener(this, false);
        deviceSettings.BluetoothAudioCalibrationChangedByUser.AddListener(this, false);
        RefreshAudioCalibration();
    }

    public float SpeakerAudioCalibration { get; private set; }
    public float BluetoothAudioCalibration { get; private set; }
    /// <summary>Replaces the audio calibration while the player is calibrating. It isn't stored.</summary>
    public float? AudioCalibrationOverride { get; set; }
    /// <summary>The calibration of the audio output in use, in seconds.</summary>
    public float AudioCalibration =>
        AudioCalibrationOverride ?? (audioInfoDataProvider.AudioInfoData.IsBluetooth ? BluetoothAudioCalibration : SpeakerAudioCalibration);

    public float SpeakerCalibrationForDevice => deviceSettings.SpeakerAudioCalibrationChangedByUser.Value
        ? deviceSettings.SpeakerAudioCalibrationSeconds.Value
        : GetDefaultSpeakerCalibrationForDevice();

    public float BluetoothCalibrationForDevice => deviceSettings.BluetoothAudioCalibrationChangedByUser.Value
        ? deviceSettings.BluetoothAudioCalibrationSeconds.Value
        : GetDefaultBluetoothCalibrationForDevice();

    /// <summary>Dots per inch, calculated as if the window were as wide as a phone's screen. Can be replaced by another value.</summary>
    public float Dpi
    {
        get => dpi > 0 ? dpi : MeasuredDpi;
        set => dpi = value;
    }

    public float PixelsPerInch => Dpi;

    /// <summary>The screen's density as first measured, in dots per inch.</summary>
    public float OriginalDpi => originalDpi > 0 ? originalDpi : originalDpi = MeasuredDpi;

    float MeasuredDpi => Display.Dpi * scaling.ScreenScalingAmount is > 0 and var known ? known : FallbackDpi;

    /// <summary>Always a phone's platform, since the configuration's filters would turn off features on a desktop.</summary>
    public static Platform Platform => Platform.ANDROID;

    public string CurrentEnvironmentString { get; private set; } = AppConfig.EndPointName;

    public static string Model => Engine.Platform.Facts.Model is { Length: > 0 } model ? model : "unknown";

    public void UpdateCurrentEnvironment(string env)
    {
        Logger.Info("DeviceProfile - session started, setting current environment string to:", env);
        CurrentEnvironmentString = env;
    }

    public void DebugLogPrintCurrentEnvironment() => Logger.Info("DeviceProfile - current environment:", CurrentEnvironmentString);

    /// <summary>The folder of the game's own files, as a URL.</summary>
    public static string StreamingAssetsPath => new Uri(Assets.ContentFolder).AbsoluteUri;

    public static bool IsDebugBuild() => DeveloperRun.IsOn;
    public static bool Debug => IsDebugBuild();

    public static void SetFPS(int fps) => Time.TargetFrameRate = fps;
    public static void SetVsyncCount(int count) => Time.VSync = count;

    /// <summary>
    /// Describes the game and its display settings for reports. Audio latencies are 0, since the system doesn't report them, and
    /// calibration measures them instead.
    /// </summary>
    public string DeviceInfo => string.Create(CultureInfo.InvariantCulture, $"""
        ------ AppConfig Data ------
          APP_NAME = Lumora
          APP_BUNDLE_ID = {AppConfig.AppBundleId}
          APP_VERSION = {AppConfig.AppVersion}
          FULL_RELEASE = {!IsDebugBuild()}
          AppStartup = {AppConfig.AppStartup}
          EndpointName = {AppConfig.EndPointName}
          LOGSTASH_PATH = {AppConfig.LogCollectorHost}
          AppBundleIdForAnalytics = {AppConfig.AppBundleIdForAnalytics}
          AudioInputLatency = 0
          AudioOutputLatency = 0
          OBB Disabled
        ------ DeviceProfile Data ------
          Debug = {Debug}
          FPS = {Time.TargetFrameRate}
          vSyncCount = {Time.VSync}
          PixelsPerInch = {PixelsPerInch}
          Dpi = {Dpi}
          OriginalDpi = {OriginalDpi}
          SystemInfo.deviceModel = {Model}
          ScreenScalingAmount = {scaling.ScreenScalingAmount}
        """);

    public float GetDefaultSpeakerCalibrationForDevice() => GetCalibrationForDevice(gameConfigHandle.Data.Calibration.SpeakerCalibration);

    public float GetDefaultBluetoothCalibrationForDevice() =>
        GetCalibrationForDevice(gameConfigHandle.Data.Calibration.BluetoothCalibration);

    /// <summary>Returns the calibration offset that the configuration has for this device's model.</summary>
    public float GetCalibrationForDevice(CalibrationOffsetTemplate? template) => GetCalibrationForModel(template, Model);

    internal static float GetCalibrationForModel(CalibrationOffsetTemplate? template, string model)
    {
        if (template == null) return 0;
        foreach (var entry in template.CalibrationOffsets)
            foreach (var query in entry.NameQueries)
                if (!string.IsNullOrEmpty(query.Text) && (query.MatchExact
                    ? model.Equals(query.Text, StringComparison.OrdinalIgnoreCase)
                    : model.Contains(query.Text, StringComparison.OrdinalIgnoreCase))) return entry.Offset;
        return template.AndroidBaseCalibrationOffset;
    }

    public void RefreshAudioCalibration()
    {
        SpeakerAudioCalibration = SpeakerCalibrationForDevice;
        BluetoothAudioCalibration = BluetoothCalibrationForDevice;
    }

    public void ResetDeviceCalibrationToDefaults()
    {
        deviceSettings.SpeakerAudioCalibrationChangedByUser.Value = false;
        deviceSettings.BluetoothAudioCalibrationChangedByUser.Value = false;
    }

    public void AudioInfoDataUpdated(AudioInfo audioInfo) => RefreshAudioCalibration();
    public void PlayerPrefChanged(PlayerPrefKeyItem<float> item) => RefreshAudioCalibration();
    public void PlayerPrefChanged(PlayerPrefKeyItem<bool> item) => RefreshAudioCalibration();
}

using System.Collections;
using System.Globalization;
using Kestrine.Online.Bridge;
using Quillon.Base.Logging.Remote;

namespace Kestrine.Game.App;

/// <summary>
/// Saves what the game is doing, and deletes that note when the game is hidden or closed. If there is a note at the next start, the game
/// has crashed.
/// </summary>
public sealed class AppCrashDetection : Component
{
    const string Channel = "Game";
    const string ActivityNameKey = "crashDetection_activityName", ActivityTimeKey = "crashDetection_time";
    const int IgnoreAfterSeconds = 600, OldestNote = 100 * 24 * 60 * 60;
    /// <summary>Seconds to wait before a crash is reported, since the remote log can't be reached earlier.</summary>
    const float ReportDelay = 1;

    bool paused;

    [Inject]
    void Listen(Signal<PauseResumeOrRestartEvent> appChanged, AppContextFeatureFlags flags)
    {
        appChanged.Add(change =>
        {
            paused = change.Action == PauseResumeOrRestart.Paused;
            if (paused) ClearActivity();
        }, this);
        if (!flags.FeatureFlags.LogAndroidAppExitInfo || !TellIfAndroidEndedIt()) TellIfCrashedLastTime();
        StoreActivity("startup");
    }

    public void MarkUserActivity(string name)
    {
        if (!paused) StoreActivity(name);
    }

    static void StoreActivity(string name)
    {
        Prefs.SetString(ActivityNameKey, name);
        Prefs.SetInt(ActivityTimeKey, (int)DateTimeOffset.UtcNow.ToUnixTimeSeconds());
        Prefs.Save();
    }

    static void ClearActivity()
    {
        Prefs.Delete(ActivityNameKey);
        Prefs.Delete(ActivityTimeKey);
        Prefs.Save();
    }

    /// <summary>Reports the last run's crash if Android has recorded one. Otherwise returns false.</summary>
    bool TellIfAndroidEndedIt()
    {
        if (AndroidVitals.GetAppExitReason() is not
            {
                ReasonCode: AndroidAppExitReasonType.REASON_CRASH or AndroidAppExitReasonType.REASON_CRASH_NATIVE
                    or AndroidAppExitReasonType.REASON_ANR,
            } reason) return false;
        Logger.WarnCh(Channel, reason.ToString());
        StartRoutine(Report(
            $"Android Exit Info: {reason}", Prefs.GetString(ActivityNameKey),
            DateTimeOffset.UtcNow.ToUnixTimeSeconds() - Prefs.GetInt(ActivityTimeKey),
            reason.ReasonCode == AndroidAppExitReasonType.REASON_ANR ? ErrorCodes.AndroidANR : ErrorCodes.AndroidCrash,
            GetAndroidVersion()));
        return true;
    }

    static Dictionary<string, object?> GetAndroidVersion()
    {
        try
        {
            var version = PlatformBridge.FindClass("android.os.Build$VERSION");
            return new() { ["androidVersion"] = version.Call<string>("RELEASE"), ["androidApi"] = version.Call<string>("SDK") };
        }
        // The report is useful without the version, too.
        catch (Exception) { return []; }
    }

    void TellIfCrashedLastTime()
    {
        if (Prefs.GetString(ActivityNameKey) is not { Length: > 0 } activity) return;
        var secondsAgo = DateTimeOffset.UtcNow.ToUnixTimeSeconds() - Prefs.GetInt(ActivityTimeKey);
        var isOld = secondsAgo > IgnoreAfterSeconds;
        Logger.WarnCh(Channel, MakeErrorStr(secondsAgo, activity) + (isOld ? " - IGNORED." : ""));
        if (!isOld) StartRoutine(Report($"Hard crash detected @ {activity}", activity, secondsAgo, ErrorCodes.HardCrash));
    }

    static IEnumerator Report(string message, string? activity, long secondsAgo, int errorCode, Dictionary<string, object?>? facts = null)
    {
        yield return new WaitSeconds(ReportDelay);
        Dictionary<string, object?> fields = new(facts ?? []) { ["level"] = "Error" };
        // If no activity was saved, secondsAgo counts from 1970.
        if (secondsAgo < OldestNote) fields["sessionSince"] = secondsAgo.ToString(CultureInfo.InvariantCulture);
        if (!string.IsNullOrEmpty(activity)) fields["crashedScreen"] = activity;
        LogstashLogger.Instance?.SendWithStandardFields(message, fields, errorCode);
    }

    public static string MakeErrorStr(long secondsAgo, string activityName) =>
        $"Crash detected! Session was from {secondsAgo} seconds ago. Last activity was {activityName}";

    protected override void OnQuit() => MarkAppPausedOrEnded();
    protected override void OnDestroyed() => MarkAppPausedOrEnded();

    void MarkAppPausedOrEnded()
    {
        paused = true;
        ClearActivity();
    }
}

/// <summary>Saves each stage of loading as the current activity.</summary>
public sealed class KestrineAppCrashDetection
{
    [Inject]
    void Init(AppCrashDetection crashDetection, Signal<Performance_AppStateChangedEvent> appStateChanged) => appStateChanged.Add(change =>
    {
        // Nothing is saved when the song has started, since a slow disk would interrupt it. The note for the previous stage names the song,
        // too.
        if (change.CurrentStage != Performance_AppStateChangedEvent.Stage.LoadedIntoRhythmGame)
            crashDetection.MarkUserActivity(
                change.Beatmap is { } beatmap ? $"{change.CurrentStage}:{beatmap.idLabel}" : $"{change.CurrentStage}");
    });
}

namespace Kestrine.Game.App;

/// <summary>
/// Keeps a note of what the game does while the player sees it. One that is still there at the next start means that the run before ended
/// without a word.
/// </summary>
public sealed class AppCrashDetection : Component
{
    const string ActivityNameKey = "crashDetection_activityName", ActivityTimeKey = "crashDetection_time";
    const int IgnoreAfterSeconds = 600;

    bool paused;

    [Inject]
    void OnInject(Signal<PauseResumeOrRestartEvent> appChanged, AppContextFeatureFlags flags)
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

    /// <summary>The system knows better than a note of our own.</summary>
    static bool TellIfAndroidEndedIt()
    {
        if (AndroidVitals.GetAppExitReason() is not
            {
                ReasonCode: AndroidAppExitReasonType.REASON_CRASH or AndroidAppExitReasonType.REASON_CRASH_NATIVE
                    or AndroidAppExitReasonType.REASON_ANR,
            } reason) return false;
        Logger.Warn(reason.ToString());
        return true;
    }

    static void TellIfCrashedLastTime()
    {
        if (Prefs.GetString(ActivityNameKey) is not { Length: > 0 } activity) return;
        var secondsAgo = DateTimeOffset.UtcNow.ToUnixTimeSeconds() - Prefs.GetInt(ActivityTimeKey);
        Logger.Warn(MakeErrorStr(secondsAgo, activity) + (secondsAgo > IgnoreAfterSeconds ? " - IGNORED." : ""));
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

/// <summary>Each stage of loading is such an activity.</summary>
public sealed class KestrineAppCrashDetection
{
    [Inject]
    void Init(AppCrashDetection crashDetection, Signal<Performance_AppStateChangedEvent> appStateChanged) => appStateChanged.Add(change =>
    {
        // By then the song runs, and a slow disk would stop it. The stage before names it too.
        if (change.CurrentStage != Performance_AppStateChangedEvent.Stage.LoadedIntoRhythmGame)
            crashDetection.MarkUserActivity(
                change.Beatmap is { } beatmap ? $"{change.CurrentStage}:{beatmap.idLabel}" : $"{change.CurrentStage}");
    });
}

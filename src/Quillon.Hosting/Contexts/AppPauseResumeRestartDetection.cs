namespace Quillon.Hosting.Contexts;

/// <summary>
/// Notifies the contexts when the application is paused and resumed, and requests a restart after a long pause or if the clock was set
/// back.
/// </summary>
public class AppPauseResumeRestartDetection : Component
{
    const string Channel = "Game";
    static readonly TimeSpan debugPause = TimeSpan.FromHours(5);

    [Inject(Optional = true)] readonly Signal<RestartEvent>? restart = null;

    protected DateTime pausedTime;
    protected bool isPaused;

    /// <summary>The application restarts after a pause of at least this length. Zero turns that off.</summary>
    public TimeSpan RestartAfterDuration;
    /// <summary>Additional time for a pause while the player pays in a store, since they may have to look for their card.</summary>
    public TimeSpan ExtraTimeForPurchase;
    /// <summary>Whether the player is paying in a store.</summary>
    public bool isIAPPurchaseActive;

    bool forceRestartOnResume;

    /// <summary>The shortest pause after which the application restarts.</summary>
    TimeSpan TooLong => RestartAfterDuration + (isIAPPurchaseActive ? ExtraTimeForPurchase : TimeSpan.Zero);

    /// <summary>Restarts the application after the next pause, however short it is.</summary>
    public void SetToForceRestartOnResume() => forceRestartOnResume = true;

    public void DebugSetPaused(bool paused) => OnPaused(paused);

    /// <summary>Simulates a pause just long enough for a restart, or a pause of five hours if pauses never cause a restart.</summary>
    public void DebugDispatchRestarting()
    {
        OnPaused(true);
        pausedTime = Time.UtcNow - (RestartAfterDuration > TimeSpan.Zero ? TooLong : debugPause);
        OnPaused(false);
    }

    protected override void OnPaused(bool paused)
    {
        if (paused == isPaused) return;
        isPaused = paused;
        if (paused)
            Pause(Time.UtcNow);
        else
            Resume(Time.UtcNow);
    }

    protected virtual void Restart()
    {
        if (restart != null)
            restart.Dispatch(new RestartEvent());
        else
            EngineLog.Error(
                "No Signal<RestartEvent> binding. Either bind or override the Restart() method of AppPauseResumeRestartDetection.");
    }

    protected virtual void Dispatch(PauseResumeOrRestart action, TimeSpan timeTaken)
    {
        PauseResumeOrRestartEvent happened = new(action, timeTaken);
        if (DiSceneContext.Current)
            DispatchIn(DiSceneContext.Current, happened);
        if (SessionContext.Current)
            DispatchIn(SessionContext.Current, happened);
        DispatchIn(AppContext.Instance, happened);
    }

    static void DispatchIn(DiContext context, PauseResumeOrRestartEvent happened) =>
        context.Container.Resolve<Signal<PauseResumeOrRestartEvent>>()?.Dispatch(happened);

    void Pause(DateTime now)
    {
        pausedTime = now;
        Logger.InfoCh(Channel, $"APP: Pausing @ {now}.");
        Dispatch(PauseResumeOrRestart.Paused, TimeSpan.Zero);
    }

    void Resume(DateTime now)
    {
        var away = now - pausedTime;
        var isForced = forceRestartOnResume;
        forceRestartOnResume = false;
        if (isForced || RestartAfterDuration > TimeSpan.Zero && (away < TimeSpan.Zero || away >= TooLong))
        {
            Logger.WarnCh(Channel, isForced ? "APP: forceRestartOnResume is set. force restarting..."
                : away < TimeSpan.Zero ? $"APP: Time went backwards by {away.TotalMilliseconds:N0}ms, restarting due to uncertainty @ {now}"
                : $"APP: Paused for {away.TotalSeconds:N0} seconds, restarting @ {now}");
            Dispatch(PauseResumeOrRestart.Restarting, away);
            Restart();
            return;
        }
        Logger.InfoCh(Channel, $"APP: Resuming after {away.TotalSeconds:N0} seconds @ {now}");
        Dispatch(PauseResumeOrRestart.Resumed, away);
    }
}

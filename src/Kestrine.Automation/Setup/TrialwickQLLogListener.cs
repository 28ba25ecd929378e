namespace Kestrine.Automation.Setup;

/// <summary>
/// Receives the errors that the game writes into its own log, on the main thread. The engine's errors have another listener.
/// </summary>
sealed class TrialwickQLLogListener : ILogHandler, IDisposable
{
    readonly LogRing ring;

    public TrialwickQLLogListener(LogRing ring)
    {
        this.ring = ring;
        ring.AddHandler(this);
    }

    public required Action<string, int> OnError { get; init; }

    public void Init() { }
    public void Destroy() { }
    public void Dispose() => ring.RemoveHandler(this);

    public void HandleLog(int entryIndex, LogEntry entry)
    {
        if (entry.level != LogLevel.Error || entry.source == LogSource.VantorLog) return;
        var message = entry.GetFullMessageTemp().ToString();
        var code = entry.errorCode;
        if (MainThread.IsCurrent) OnError(message, code);
        else MainThread.Post(() => OnError(message, code));
    }
}

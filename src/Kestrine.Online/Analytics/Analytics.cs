namespace Kestrine.Online.Analytics;

/// <summary>
/// Sends the game's analytics events. They are queued until there is a session, and get the session's data when they are sent. For the main
/// thread only.
/// </summary>
public sealed class Analytics<CONTEXT> : IAnalytics where CONTEXT : class, IEventContext
{
    /// <summary>The maximum number of events that are queued until a session begins. Beyond this, the oldest are dropped.</summary>
    const int MaxWaiting = 100;

    readonly IEventBuilder<CONTEXT> eventBuilder;
    readonly Queue<IEventStructure> queue = [];
    bool isPaused;

    public Analytics(CONTEXT context, IAnalyticsLogger logger, IEventBuilder<CONTEXT> eventBuilder, IAnalyticsLogger? debugLogger = null)
    {
        Context = context ?? throw new ArgumentException("context is missing");
        this.eventBuilder = eventBuilder ?? throw new ArgumentException("Event builder is missing");
        Logger = logger ?? throw new ArgumentException("Logger manager is missing");
        DebugLogger = debugLogger;
    }

    public CONTEXT Context { get; }
    public IAnalyticsLogger Logger { get; }
    /// <summary>Gets each event before the logger does.</summary>
    public IAnalyticsLogger? DebugLogger { get; set; }
    /// <summary>Events tracked while this is false are dropped.</summary>
    public bool Enabled { get; set; } = true;

    /// <summary>Events are queued while this is true.</summary>
    public bool IsPaused
    {
        get => isPaused;
        set
        {
            isPaused = value;
            TryLogEvents();
        }
    }

    public T GetPooledEvent<T>(string eventName) where T : class, IEventStructure, new()
    {
        T made = new();
        made.SetEventName(eventName);
        return made;
    }

    public void TrackEvent(IEventStructure? eventStructure)
    {
        if (!Enabled) return;
        if (string.IsNullOrEmpty(eventStructure?.GetEventName()))
        {
            Quillon.Base.Logging.Logger.WarnCh(AnalyticsLogChannels.Analytics, "Trying to track an event with no names, ignoring");
            return;
        }
        queue.Enqueue(eventStructure);
        TryLogEvents();
        if (queue.Count > MaxWaiting) queue.Dequeue();
    }

    public void Flush()
    {
        if (!Enabled) return;
        TryLogEvents();
        DebugLogger?.Flush();
        Logger.Flush();
    }

    public void Start() => (Logger as IManagedAnalyticsLogger)?.Start();
    public void Stop() => (Logger as IManagedAnalyticsLogger)?.Stop();

    void TryLogEvents()
    {
        while (!IsPaused && Context.CanSend && queue.TryDequeue(out var next))
        {
            eventBuilder.ProcessParameters(next, Context);
            DebugLogger?.LogEvent(next);
            Logger.LogEvent(next);
        }
    }
}

/// <summary>Records nothing.</summary>
public sealed class DebugAnalytics : IAnalytics
{
    public T GetPooledEvent<T>(string eventName) where T : class, IEventStructure, new() => new();
    public void TrackEvent(IEventStructure? eventStructure) { }
}

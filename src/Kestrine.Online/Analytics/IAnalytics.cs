namespace Kestrine.Online.Analytics;

/// <summary>Records analytics events.</summary>
public interface IAnalytics
{
    /// <summary>Returns a new event for the caller to fill and to pass to <see cref="TrackEvent"/>.</summary>
    T GetPooledEvent<T>(string eventName) where T : class, IEventStructure, new();
    void TrackEvent(IEventStructure? eventStructure);
}

/// <summary>The data that all events of a session share.</summary>
public interface IEventContext
{
    /// <summary>Whether there is a session that events can belong to.</summary>
    bool CanSend { get; }
}

/// <summary>Adds the context's data to events.</summary>
public interface IEventBuilder<in SESSION> where SESSION : IEventContext
{
    void ProcessParameters(IEventStructure? structure, SESSION session);
}

/// <summary>Receives complete events, for example to upload or print them.</summary>
public interface IAnalyticsLogger
{
    void LogEvent(IEventStructure? sendEvent);
    void Flush();
}

/// <summary>A logger that works in the background between its start and its stop.</summary>
public interface IManagedAnalyticsLogger
{
    void Start();
    void Stop();
}

/// <summary>The base class for settings of loggers that are components.</summary>
public class AnalyticsLoggerSettings;

/// <summary>A logger that is a component of the manager's scene object.</summary>
public interface IAnalyticsComponentLogger<in S> : IAnalyticsLogger where S : AnalyticsLoggerSettings
{
    void Init(S settings);
}

public static class AnalyticsLogChannels
{
    public const string Analytics = "Analytics";
}

public static class AnalyticsErrors
{
    public const int ParamsError = 30001;
}

public static class CommonAnalyticEvents
{
    public const string Event_SessionStart = "session.start";
}

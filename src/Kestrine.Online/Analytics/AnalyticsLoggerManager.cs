namespace Kestrine.Online.Analytics;

/// <summary>Passes every event on to all loggers, even if one of them fails.</summary>
public sealed class AnalyticsLoggerManager : Component, IAnalyticsLogger
{
    readonly List<IAnalyticsLogger> loggers = [];

    /// <summary>Returns the game's only manager, and creates it on the first call. It survives scene changes.</summary>
    public static AnalyticsLoggerManager Create()
    {
        var manager = SceneObject.FindAll<AnalyticsLoggerManager>(includeInactive: true).FirstOrDefault();
        if (!manager) manager = new SceneObject(nameof(AnalyticsLoggerManager)).Add<AnalyticsLoggerManager>();
        manager.Object.Persistent = true;
        return manager;
    }

    public void AddLogger(IAnalyticsLogger logger) => loggers.Add(logger);
    public bool RemoveLogger(IAnalyticsLogger logger) => loggers.Remove(logger);
    /// <summary>Returns the logger of exactly that type.</summary>
    public T? FindLogger<T>() where T : class, IAnalyticsLogger => loggers.Find(static logger => logger.GetType() == typeof(T)) as T;

    /// <summary>Adds a logger component to this object, unless there is one of that type already.</summary>
    public T AddLogger<T, S>(S settings) where T : Component, IAnalyticsComponentLogger<S>, new() where S : AnalyticsLoggerSettings
    {
        if (FindLogger<T>() is { } known && known)
        {
            Logger.WarnCh(
                AnalyticsLogChannels.Analytics, $"Unable to add analytics logger of type {typeof(T).FullName} as one already exists.");
            return known;
        }
        var logger = Object.Add<T>();
        logger.Init(settings);
        AddLogger(logger);
        return logger;
    }

    public void LogEvent(IEventStructure? sendEvent)
    {
        foreach (var logger in loggers)
        {
            try { logger.LogEvent(sendEvent); }
            catch (Exception) { }
        }
    }

    public void Flush()
    {
        foreach (var logger in loggers)
        {
            try { logger.Flush(); }
            catch (Exception) { }
        }
    }
}

namespace Quillon.Hosting.Logging;

public static class VantorErrorCodes
{
    public const int NotCritical = 21001;
    public const int LightmapCanister = 21002;
    public const int LogFeatureUnsupported = 21003;
}

/// <summary>An older way to call <see cref="VantorLogHandler.Install"/>.</summary>
public static class VantorLogger
{
    /// <param name="logCallback">No longer called. Passing a callback logs an error.</param>
    public static void ListenForVantorLogs(Action<EngineLogEntry>? logCallback = null)
    {
        VantorLogHandler.Install();
        if (logCallback != null)
            Logger.Error(VantorErrorCodes.LogFeatureUnsupported, "VantorLogger.ListenForVantorLogs logCallback not supported");
    }
}

public static class VantorCharArrayExtensions
{
    /// <summary>Writes the object's name and type, or nothing if it is null or destroyed.</summary>
    public static CharArray Write(this CharArray charArray, EngineObject? o) =>
        o ? charArray.Write(o.Name).Write(" (").Write(o.GetType().FullName).Write(")") : charArray;
}

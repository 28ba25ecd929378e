using Quillon.Base.Logging.Remote;

namespace Kestrine.Online.Payments;

/// <summary>The log of payments. Instead of receipts, tokens and signatures, only their lengths are logged.</summary>
public static class IAPLog
{
    public const string LogCh = "iap";

    /// <summary>The lowest level that is written.</summary>
    public static LogLevel Level { get; set; } = LogLevel.Debug;

    /// <summary>Sends the log of payments to the log collector, too.</summary>
    public static void Init()
    {
        if (LogstashLogger.Instance?.SenderStrategy is not DefaultSenderStrategy strategy) return;
        strategy.SetChannelMinSendLevel(LogCh, LogLevel.Info);
        Debug("Logstash send configured. Any IAP logs >= info will auto send");
    }

    public static bool MatchesLevel(LogLevel level) => level >= Level;

    public static void Debug(params ReadOnlySpan<object?> values)
    {
        if (MatchesLevel(LogLevel.Debug)) Logger.DebugCh(LogCh, values);
    }

    public static void Info(params ReadOnlySpan<object?> values)
    {
        if (MatchesLevel(LogLevel.Info)) Logger.InfoCh(LogCh, values);
    }

    /// <summary>Logs a warning. Its values are joined without separators.</summary>
    public static void Warn(int code, params ReadOnlySpan<object?> message)
    {
        if (!MatchesLevel(LogLevel.Warn)) return;
        var text = Logger.Start;
        foreach (var value in message)
            if (value is not null) text.Write(value);
        Logger.Warn(text, code, LogCh);
    }

    public static void Warn(PaymentResponseCode code, params ReadOnlySpan<object?> message) => Warn((int)code, message);

    public static IResponseHandler LogErrors(IResponseHandler handler) => DelegateResponseHandler.Create(null, LogError, handler, handler);

    public static IResponseHandler<T> LogErrors<T>(IResponseHandler<T> handler) =>
        DelegateResponseHandler.Create(null, LogError, handler, handler);

    static void LogError(IErrorIncident? error)
    {
        if (error is not null) Warn(error.ErrorCode, error.DebugMessage);
    }
}

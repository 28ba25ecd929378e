namespace Quillon.Base.Logging.Remote;

/// <summary>
/// Sends selected log entries to a remote collector. Each is sent with the entries before it, and with facts about the device. Errors in
/// this class never reach the code that logged.
/// </summary>
public class LogstashLogger : ILogHandler
{
    const int FirstResend = 10;

    [ThreadStatic] static bool populatingExtraFields;

    readonly LogstashLoggerSettings settings;
    readonly ILogstashSender logstashSender;
    // Guards the fields below. Messages are sent outside the lock, since the callback that adds the application's data may be slow.
    readonly Lock choosing = new();

    LogEntry previouslySentToLogstash;
    int previouslySentNumTimesRepeated;
    int resendRepetitionsThreshold = FirstResend;

    /// <summary>Creates a logger that sends over the network. First, it sends the messages that earlier runs couldn't deliver.</summary>
    public LogstashLogger(LogstashLoggerSettings settings) : this(settings, LogstashSender.Started(settings)) { }

    public LogstashLogger(string host, int port, Func<Dictionary<string, object?>, string> jsonSerializer,
        Action<Dictionary<string, object?>>? extraFieldsPopulator = null)
        : this(new() { Host = host, Port = port, JsonSerializer = jsonSerializer, ExtraFieldsPopulator = extraFieldsPopulator }) { }

    public LogstashLogger(LogstashLoggerSettings settings, ILogstashSender sender)
    {
        Instance ??= this;
        this.settings = settings;
        logstashSender = sender;
    }

    /// <summary>The first logger that was created.</summary>
    public static LogstashLogger? Instance { get; set; }

    public ILogStrategy SenderStrategy => settings.SenderStrategy;

    public void Init() { }

    public void Destroy() { }

    // Sends the entry at once, on the thread that logs: the process may end the next moment.
    public virtual void HandleLog(int entryIndex, LogEntry entry)
    {
        try
        {
            int repeated;
            lock (choosing)
            {
                if (!settings.SenderStrategy.ShouldSendLog(settings, entry) || !PassesRepetitionFilter(entry)) return;
                previouslySentToLogstash.CopyFrom(entry);
                repeated = previouslySentNumTimesRepeated;
            }

            var message = entry.message?.ToString() ?? "";
            int? code = entry.errorCode != 0 || entry.level == LogLevel.Error ? entry.errorCode : null;
            SendWithStandardFields(message, FieldsOf(entry, message, repeated), code);
        }
        catch (Exception e)
        {
            LogstashSender.SystemLog("Failed to handle an entry: " + e.Message);
        }
    }

    /// <summary>Sends a message that isn't in the log. Any thread may call it.</summary>
    public virtual void SendWithStandardFields(string message, Dictionary<string, object?>? fields = null, int? errorCode = null)
    {
        fields ??= [];
        PopulateFields(fields, errorCode);
        AddHistory(fields);
        SendRaw(message, fields);
    }

    /// <summary>Sends a message without the standard fields.</summary>
    public virtual void SendRaw(string message, Dictionary<string, object?>? fields = null)
    {
        try
        {
            logstashSender.Send(message, fields);
        }
        catch (Exception e)
        {
            LogstashSender.SystemLog("Failed to send a message: " + e.Message);
        }
    }

    public void Service() => logstashSender.Service();

    protected virtual void PopulateFields(Dictionary<string, object?> fields, int? errorCode)
    {
        fields["clientDate"] = DateTime.Now.ToString("O");
        fields["clientUtcDate"] = DateTime.UtcNow.ToString("O");
        if (errorCode != null)
            AddErrorCode(fields, errorCode.Value);

        // The callback may log something itself, and would be called again for that.
        if (populatingExtraFields) return;
        populatingExtraFields = true;
        try
        {
            settings.ExtraFieldsPopulator?.Invoke(fields);
        }
        catch (Exception e)
        {
            LogstashSender.SystemLog("Failed to add the application's fields: " + e.Message);
        }
        finally
        {
            populatingExtraFields = false;
        }
    }

    protected virtual void AddErrorCode(Dictionary<string, object?> fields, int errorCode) =>
        fields["errorCode"] = errorCode.ToString(System.Globalization.CultureInfo.InvariantCulture);

    /// <summary>Counts equal entries in a row. Returns true for those that are sent: the 1st, 10th, 100th and so on.</summary>
    bool PassesRepetitionFilter(in LogEntry entry)
    {
        if (!settings.SenderStrategy.IsLogMessageDuplicate(settings, previouslySentToLogstash, entry))
        {
            previouslySentNumTimesRepeated = 1;
            resendRepetitionsThreshold = FirstResend;
            return true;
        }
        previouslySentNumTimesRepeated++;
        if (previouslySentNumTimesRepeated != resendRepetitionsThreshold) return false;
        resendRepetitionsThreshold *= 10;
        return true;
    }

    Dictionary<string, object?> FieldsOf(in LogEntry entry, string message, int repeated)
    {
        Dictionary<string, object?> fields = new() { ["channel"] = entry.channel, ["level"] = entry.level.ToString() };
        if (repeated > 1)
            fields["repetitions"] = repeated;
        if (entry.stackTrace != null)
            fields["stackTrace"] = entry.stackTrace.ToString();
        if (entry.exception != null)
        {
            foreach (System.Collections.DictionaryEntry data in entry.exception.Data)
                if (data.Value != null)
                    fields.TryAdd("exceptionData." + Describe(data.Key), Describe(data.Value));
            fields["exceptionType"] = entry.exception.GetType().FullName;
        }

        if (settings.AutoExtractExtraParameters)
            MessageFields.ExtractTo(fields, message);
        return fields;
    }

    /// <summary>Returns the value as text. If its ToString fails, only this value is lost, not the whole message.</summary>
    internal static string? Describe(object value)
    {
        try
        {
            return value.ToString();
        }
        catch (Exception e)
        {
            return $"({e.GetType().Name})";
        }
    }

    void AddHistory(Dictionary<string, object?> fields)
    {
        System.Text.StringBuilder history = new();
        if (settings.CollaterConfig != null)
            LogCollator.CollateCountedMessages(history, settings.CollaterConfig);
        else if (settings.LogHistoryLength > 0)
            LogCollator.CollateLatestMessagesTo(history, settings.LogHistoryLength);
        else
            return;
        fields["previousLogMessages"] = history.ToString();
    }
}

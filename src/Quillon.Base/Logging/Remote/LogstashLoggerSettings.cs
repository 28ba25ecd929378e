namespace Quillon.Base.Logging.Remote;

/// <summary>What the remote log sends, where to, and how patiently. Sink and sender read it at every use.</summary>
public sealed class LogstashLoggerSettings(string transactionDirectory)
{
    /// <summary>Where the program keeps its data. Its start says so.</summary>
    public static string DataFolder = "";

    public LogstashLoggerSettings() : this(Path.Combine(DataFolder, "LogstashSender")) { }

    public string Host = "";
    /// <summary>443 selects TLS.</summary>
    public int Port;
    public Func<Dictionary<string, object?>, string> JsonSerializer = fields => System.Text.Json.JsonSerializer.Serialize(fields);

    /// <summary>How many of the latest entries go along, where <see cref="CollaterConfig"/> is null.</summary>
    public int LogHistoryLength;
    public LogCollator.CollaterConfig? CollaterConfig = new();

    public LogLevel MinErrorLevel = LogLevel.Error;
    /// <summary>Entries with at least this code are sent at any level; -1 switches that off.</summary>
    public int MinErrorCode = 1;
    public ILogStrategy SenderStrategy = new ThrottleStrategy(new DefaultSenderStrategy());
    public TimeSpan ThrottlePeriod = TimeSpan.FromMinutes(1);
    /// <summary>Entries a period; below 1 there is no limit.</summary>
    public int ThrottleAbove = 60;

    public int MaxFieldLength = 32_500;
    /// <summary>Makes fields of the key=value pairs in messages.</summary>
    public bool AutoExtractExtraParameters;
    /// <summary>Adds the application's own fields to every message. It runs on the thread that sends.</summary>
    public Action<Dictionary<string, object?>>? ExtraFieldsPopulator;

    /// <summary>Where messages wait for their delivery, a file each.</summary>
    public string TransactionDirectory = transactionDirectory;
    public long MaxOfflineStorageBytes = 4 * 1024 * 1024;
    public TimeSpan ConnectTimeout = TimeSpan.FromSeconds(20);
    public TimeSpan InitialReconnectDelay = TimeSpan.FromSeconds(10);
    public TimeSpan MaximumReconnectDelay = TimeSpan.FromMinutes(3);
    public float ReconnectDelayIncrease = 1.25f;
    public TimeSpan LogSendInterval = TimeSpan.FromMilliseconds(100);
    public TimeSpan LogSendWaitBeforeClosing = TimeSpan.FromSeconds(3);
}

namespace Quillon.Base.Logging.Remote;

/// <summary>The settings of the remote log. They are read at every use, so that changes apply at once.</summary>
public sealed class LogstashLoggerSettings(string transactionDirectory)
{
    /// <summary>The program's data folder, which is set when it starts.</summary>
    public static string DataFolder = "";

    public LogstashLoggerSettings() : this(Path.Combine(DataFolder, "LogstashSender")) { }

    public string Host = "";
    /// <summary>The server's port. If it is 443, the connection uses TLS.</summary>
    public int Port;
    public Func<Dictionary<string, object?>, string> JsonSerializer = fields => System.Text.Json.JsonSerializer.Serialize(fields);

    /// <summary>The number of previous entries that are sent with each message, if <see cref="CollaterConfig"/> is null.</summary>
    public int LogHistoryLength;
    public LogCollator.CollaterConfig? CollaterConfig = new();

    public LogLevel MinErrorLevel = LogLevel.Error;
    /// <summary>Entries with at least this code are sent at any level; -1 switches that off.</summary>
    public int MinErrorCode = 1;
    public ILogStrategy SenderStrategy = new ThrottleStrategy(new DefaultSenderStrategy());
    public TimeSpan ThrottlePeriod = TimeSpan.FromMinutes(1);
    /// <summary>The maximum number of entries that are sent in a period. If it is less than 1, there is no limit.</summary>
    public int ThrottleAbove = 60;

    public int MaxFieldLength = 32_500;
    /// <summary>Whether the key=value pairs in messages are also sent as fields.</summary>
    public bool AutoExtractExtraParameters;
    /// <summary>Adds the application's own fields to every message. It runs on the thread that logs.</summary>
    public Action<Dictionary<string, object?>>? ExtraFieldsPopulator;

    /// <summary>The folder in which messages are stored until they are delivered, each in a file of its own.</summary>
    public string TransactionDirectory = transactionDirectory;
    public long MaxOfflineStorageBytes = 4 * 1024 * 1024;
    public TimeSpan ConnectTimeout = TimeSpan.FromSeconds(20);
    public TimeSpan InitialReconnectDelay = TimeSpan.FromSeconds(10);
    public TimeSpan MaximumReconnectDelay = TimeSpan.FromMinutes(3);
    public float ReconnectDelayIncrease = 1.25f;
    public TimeSpan LogSendInterval = TimeSpan.FromMilliseconds(100);
    public TimeSpan LogSendWaitBeforeClosing = TimeSpan.FromSeconds(3);
}

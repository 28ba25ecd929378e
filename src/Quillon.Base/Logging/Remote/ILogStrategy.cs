namespace Quillon.Base.Logging.Remote;

/// <summary>Decides which log entries are sent to the remote log.</summary>
public interface ILogStrategy
{
    bool ShouldSendLog(LogstashLoggerSettings settings, LogEntry message);
    bool IsLogMessageDuplicate(LogstashLoggerSettings settings, LogEntry previousMessage, LogEntry incomingMessage);
}

/// <summary>Selects the log entries to send: those whose level or error code is high enough.</summary>
public sealed class DefaultSenderStrategy : ILogStrategy
{
    readonly Dictionary<string, LogLevel> levelForChannel = [];

    public void SetChannelMinSendLevel(string channel, LogLevel minSendLevel) => levelForChannel[channel] = minSendLevel;

    public bool ShouldSendLog(LogstashLoggerSettings settings, LogEntry message)
    {
        var minimum = settings.MinErrorLevel;
        if (message.channel != null && levelForChannel.TryGetValue(message.channel, out var ofChannel))
            minimum = ofChannel;
        return message.level >= minimum || settings.MinErrorCode != -1 && message.errorCode >= settings.MinErrorCode;
    }

    public bool IsLogMessageDuplicate(LogstashLoggerSettings settings, LogEntry previousMessage, LogEntry incomingMessage) =>
        previousMessage.message != null && incomingMessage.IsDuplicateOf(previousMessage);
}

/// <summary>Limits the number of entries that are sent in each period.</summary>
public sealed class ThrottleStrategy(ILogStrategy delegateStrategy) : ILogStrategy
{
    readonly ILogStrategy delegateStrategy = delegateStrategy ?? throw new ArgumentException("Delegate logstrategy expect");
    DateTime nextPeriod = DateTime.MinValue;
    int counter;

    internal Func<DateTime> getTime = () => DateTime.UtcNow;

    public bool ShouldSendLog(LogstashLoggerSettings settings, LogEntry message) =>
        delegateStrategy.ShouldSendLog(settings, message) && !ShouldThrottle(settings);

    public bool IsLogMessageDuplicate(LogstashLoggerSettings settings, LogEntry previousMessage, LogEntry incomingMessage) =>
        delegateStrategy.IsLogMessageDuplicate(settings, previousMessage, incomingMessage);

    /// <summary>Whether one more entry exceeds the period's limit. Each call counts as an entry.</summary>
    public bool ShouldThrottle(LogstashLoggerSettings settings)
    {
        if (settings.ThrottleAbove < 1) return false;
        var now = getTime();
        if (now > nextPeriod)
        {
            counter = 0;
            nextPeriod = now + settings.ThrottlePeriod;
        }
        return ++counter > settings.ThrottleAbove;
    }
}

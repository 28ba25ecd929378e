using System.Collections.Concurrent;

namespace Quillon.UI.Console;

/// <summary>Passes each log entry to the console on the main thread. Entries of other threads are queued until then.</summary>
public class ZephConsoleLogger : ILogHandler
{
    public const string AllChannelsName = " * ";

    readonly Thread mainThread = Thread.CurrentThread;
    readonly ConcurrentQueue<(int Index, LogEntry Entry)> queuedLogsFromThread = new();
    ILogResponder? logResponder;
    IChannelResponder? channelResponder;

    /// <summary>Creates the logger. Must be called on the main thread.</summary>
    public ZephConsoleLogger() => Instance = this;

    /// <summary>The last logger that was created.</summary>
    public static ZephConsoleLogger? Instance { get; private set; }

    /// <summary>The channels seen so far. The first two stand for all channels, and for entries without a channel.</summary>
    public List<string> Channels { get; } = [AllChannelsName, LogEntryExtensions.DefaultChannelName];
    /// <summary>A number that changes whenever the log changes.</summary>
    public int StateHash { get; private set; } = int.MinValue;
    /// <summary>Whether the next error opens the console. This is then set to false, so that further errors don't.</summary>
    public bool ShowConsoleOnError { get; set; }
    /// <summary>Decides which errors open the console. If it is null, all errors do.</summary>
    public Func<LogEntry, bool>? ShowConsoleOnErrorCheck { get; set; }

    public virtual void Init() { }
    public virtual void Destroy() => logResponder?.HandleLogsCleared();

    public void SetLogResponder(ILogResponder? responder) => logResponder = responder;
    public void SetChannelResponder(IChannelResponder? responder) => channelResponder = responder;

    public void HandleLog(int logIndex, LogEntry entry)
    {
        if (Thread.CurrentThread != mainThread)
        {
            queuedLogsFromThread.Enqueue((logIndex, entry.DeepCopy()));
            return;
        }
        FlushQueuedThreadLogs();
        Add(logIndex, entry);
    }

    public void FlushQueuedThreadLogs()
    {
        while (queuedLogsFromThread.TryDequeue(out var queued)) Add(queued.Index, queued.Entry);
    }

    public void Add(int logIndex, LogEntry log)
    {
        if (log.repetitions < 2)
        {
            logResponder?.HandleLogAdded(logIndex, log);
            var channel = log.GetChannel();
            if (!Channels.Contains(channel))
            {
                Channels.Add(channel);
                channelResponder?.HandleChannelAdded(channel);
            }
            // If the ring was full, this entry has replaced the oldest one.
            if (logIndex >= Logger.Ring.CircularLogLength) logResponder?.HandleLogRemoved(0);
        }
        else logResponder?.HandleLogRepeated();
        StateHash++;

        if (log.level != LogLevel.Error || !ShowConsoleOnError || !ZephConsole.Exists) return;
        if (ShowConsoleOnErrorCheck?.Invoke(log) == false) return;

        ShowConsoleOnError = false;
        // The console is opened in the next frame, since the error may have occurred during a layout.
        MainThread.Post(static () =>
        {
            if (ZephConsole.Exists) ZephConsole.instance!.Visible = true;
        });
    }

    public void Clear()
    {
        Logger.Clear();
        // Queued entries are removed, since they refer to positions in the ring buffer that new entries will take.
        queuedLogsFromThread.Clear();
        Channels.RemoveRange(2, Channels.Count - 2);
        logResponder?.HandleLogsCleared();
        StateHash++;
    }
}

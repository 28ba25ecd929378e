using Kestrine.Online.Rpc;

namespace Kestrine.Online.Analytics.Upload;

/// <summary>Brings events to the server in batches, from its start to its stop. It starts once.</summary>
public abstract class UploadingLogger<EVENT> : IAnalyticsLogger, IManagedAnalyticsLogger where EVENT : class, IEventStructure
{
    readonly AnalyticsInMemoryQueue<EVENT> queue;
    readonly AnalyticsBatchSender<EVENT> sender;
    readonly BatchLoop loop;

    /// <param name="okTimer">How long to wait after everything was sent.</param>
    private protected UploadingLogger(
        Func<EVENT[], CallOptions, Task<RpcStatus>> send, int maxBatchSize, IBackoff okTimer, IBackoff offlineTimer, IBackoff errorTimer,
        int maxQueueSize)
    {
        queue = new(maxBatchSize, maxQueueSize);
        sender = new(send, queue);
        loop = new(sender, okTimer, offlineTimer, errorTimer);
    }

    public int SendTotal => sender.SendTotal;
    public int SendSuccess => sender.SendSuccess;
    public int SendFailure => sender.SendFailure;
    public int QueueCount => queue.Count;

    /// <summary>When paused, it sends the queued events at once. Later events are queued until it resumes.</summary>
    public bool IsPaused
    {
        get => sender.IsPaused;
        set
        {
            sender.IsPaused = value;
            // Ends the current wait, whose timer would otherwise fire during the pause.
            if (value) Flush();
        }
    }

    /// <summary>Ignores events of the other model.</summary>
    public void LogEvent(IEventStructure? sendEvent)
    {
        if (sendEvent is EVENT known) queue.Add(known);
    }

    /// <summary>Sends now instead of later.</summary>
    public void Flush() => loop.Flush();
    public void Start() => loop.Start();
    public void Stop() => loop.Stop();

    /// <summary>Returns the unsent events after the stop, for the next logger. They keep their ids.</summary>
    public IEventStructure[] TakeUnsent() => queue.TakeAll();
}

public sealed class RpcProxyAnalyticsLogger(
    IAnalyticsServiceClient client, int maxBatchSize, IBackoff okTimer, IBackoff offlineTimer, IBackoff errorTimer, int maxQueueSize)
    : UploadingLogger<AnalyticsEventBaseTO>(
        async (events, options) => (await client.SendAsync(new SendAnalyticEventReq { analyticEvents = events }, options)).Status,
        maxBatchSize, okTimer, offlineTimer, errorTimer, maxQueueSize);

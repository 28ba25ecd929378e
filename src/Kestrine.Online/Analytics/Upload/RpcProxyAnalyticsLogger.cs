using Kestrine.Online.Rpc;

namespace Kestrine.Online.Analytics.Upload;

/// <summary>Uploads events to the server in batches, from its start to its stop. It can be started only once.</summary>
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

    /// <summary>A pause sends the queued events at once. Later events are queued until the logger resumes.</summary>
    public bool IsPaused
    {
        get => sender.IsPaused;
        set
        {
            sender.IsPaused = value;
            // Ends the wait between two batches, since no timer may run during the pause.
            if (value) Flush();
        }
    }

    /// <summary>Queues an event for the upload. Events of other types than EVENT are ignored.</summary>
    public void LogEvent(IEventStructure? sendEvent)
    {
        if (sendEvent is EVENT known) queue.Add(known);
    }

    /// <summary>Sends the queued events now, without waiting for the timer.</summary>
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

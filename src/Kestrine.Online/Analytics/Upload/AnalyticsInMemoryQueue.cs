namespace Kestrine.Online.Analytics.Upload;

/// <summary>Events that wait, the oldest first, and the batch that is under way.</summary>
/// <param name="maxQueueSize">Beyond it, the oldest that waits is lost.</param>
public sealed class AnalyticsInMemoryQueue<EVENT>(int maxBatchSize, int maxQueueSize) where EVENT : class, IEventStructure
{
    readonly List<EVENT> queue = [];
    readonly int maxBatchSize = Math.Max(1, maxBatchSize);
    EVENT[]? current;

    /// <summary>The number of queued events, without the current batch.</summary>
    public int Count => queue.Count;

    /// <summary>The batch to send. It stays the same until <see cref="Forget"/>; null if there is nothing to send.</summary>
    public EVENT[]? Current
    {
        get
        {
            if (current != null || queue.Count == 0) return current;
            current = [.. queue.Take(maxBatchSize)];
            queue.RemoveRange(0, current.Length);
            return current;
        }
    }

    public void Add(EVENT item)
    {
        queue.Add(item);
        if (queue.Count > maxQueueSize) queue.RemoveAt(0);
    }

    /// <summary>Drops the current batch, since it has arrived or will never be accepted.</summary>
    public void Forget() => current = null;

    /// <summary>Takes all events out, for another queue. They include the current batch, which may have arrived already.</summary>
    public EVENT[] TakeAll()
    {
        EVENT[] all = [.. current ?? [], .. queue];
        queue.Clear();
        Forget();
        return all;
    }
}

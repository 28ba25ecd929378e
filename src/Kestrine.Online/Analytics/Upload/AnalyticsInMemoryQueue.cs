namespace Kestrine.Online.Analytics.Upload;

/// <summary>A queue of events, the oldest first, and the batch that is being sent.</summary>
/// <param name="maxQueueSize">The maximum length of the queue. Beyond this, the oldest event is dropped.</param>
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

    /// <summary>Drops the current batch, when the server has received it or will never accept it.</summary>
    public void Forget() => current = null;

    /// <summary>
    /// Removes and returns all events. They include the current batch, although the server may have received that already.
    /// </summary>
    public EVENT[] TakeAll()
    {
        EVENT[] all = [.. current ?? [], .. queue];
        queue.Clear();
        Forget();
        return all;
    }
}

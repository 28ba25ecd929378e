namespace Kestrine.Online.Analytics.Upload;

/// <summary>Events that wait, the oldest first, and the batch that is under way.</summary>
/// <param name="maxQueueSize">Beyond it, the oldest that waits is lost.</param>
public sealed class AnalyticsInMemoryQueue<EVENT>(int maxBatchSize, int maxQueueSize) where EVENT : class, IEventStructure
{
    readonly List<EVENT> queue = [];
    readonly int maxBatchSize = Math.Max(1, maxBatchSize);
    EVENT[]? current;

    /// <summary>Without the batch.</summary>
    public int Count => queue.Count;

    /// <summary>The same until it is done; null when there is nothing to send.</summary>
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

    /// <summary>The batch has arrived, or nobody will ever take it.</summary>
    public void Forget() => current = null;

    /// <summary>For another queue: the batch, which may have arrived, and all behind it.</summary>
    public EVENT[] TakeAll()
    {
        EVENT[] all = [.. current ?? [], .. queue];
        queue.Clear();
        Forget();
        return all;
    }
}

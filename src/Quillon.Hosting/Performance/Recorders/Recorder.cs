/*
 * Base classes that find or create an event's bucket and hand over all buckets at once. In a
 * SamplingRecorder, Start and Stop only switch a bucket's Active flag. The subclass's Collect
 * takes the measurement and gives it to AddToActive, which appends it to a list in each active
 * bucket.
 */
namespace Quillon.Hosting.Performance.Recorders;

/// <summary>Keeps one bucket for each event, in a simple list, since there are only a few events.</summary>
public abstract class Recorder<TBucket>(Func<string, Dictionary<string, string>?, TBucket> create, bool isSupported = true) : IRecorder
    where TBucket : RecorderEvent
{
    public List<IRecorderEvent> Events { get; } = new(isSupported ? RecorderContants.DefaultEventCount : 0);
    public bool IsSupported { get; } = isSupported;

    public abstract void Start(string eventName, Dictionary<string, string>? customEventData);
    public abstract void Stop(string eventName, Dictionary<string, string>? customEventData);
    public virtual void Collect() { }
    public virtual void SetCount(string eventName, int count, Dictionary<string, string>? customEventData) { }
    public int EventCount() => Events.Count;
    public void Clear() => Events.Clear();

    public virtual List<IRecorderEvent> Reset()
    {
        // Events is one list for the recorder's whole life, so the caller gets a copy before it is
        // emptied. Active buckets leave too: sampling goes on only after another Start, in a new
        // bucket.
        List<IRecorderEvent> taken = [.. Events];
        Events.Clear();
        return taken;
    }

    protected TBucket GetBucket(string eventName, Dictionary<string, string>? customEventData)
    {
        // The oldest match wins. A bucket with the data a=1 also serves a call with a=1 and b=2,
        // but not the other way round.
        foreach (var known in Events)
            if (known.AreEqual(eventName, customEventData)) return (TBucket)known;
        var bucket = create(eventName, customEventData);
        Events.Add(bucket);
        return bucket;
    }
}

/// <summary>Takes a sample in each frame for all active events.</summary>
public abstract class SamplingRecorder<TBucket>(Func<string, Dictionary<string, string>?, TBucket> create, bool isSupported = true)
    : Recorder<TBucket>(create, isSupported) where TBucket : SampledEvent
{
    public override void Start(string eventName, Dictionary<string, string>? customEventData) =>
        SetActive(eventName, customEventData, true);
    public override void Stop(string eventName, Dictionary<string, string>? customEventData) =>
        SetActive(eventName, customEventData, false);

    protected virtual void SetActive(string eventName, Dictionary<string, string>? customEventData, bool active)
    {
        // Starting a stopped event again continues its old bucket, as long as that hasn't been
        // removed.
        if (IsSupported) GetBucket(eventName, customEventData).Active = active;
    }

    protected bool IsAnyActive
    {
        get
        {
            foreach (var known in Events)
                if (((TBucket)known).Active) return true;
            return false;
        }
    }

    /// <summary>
    /// The sample is measured once and shared by all active events. The function picks the list, so
    /// a bucket can hold several.
    /// </summary>
    protected void AddToActive<TSample>(TSample sample, Func<TBucket, List<TSample>> samples)
    {
        foreach (var known in Events)
            if (known is TBucket { Active: true } bucket) samples(bucket).Add(sample);
    }
}

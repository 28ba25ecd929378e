namespace Quillon.Hosting.Performance.Recorders;

public sealed class MemoryBucket(string eventName, Dictionary<string, string>? customEventData) : SampledEvent(eventName, customEventData)
{
    public List<Frame> Frames { get; } = new(RecorderContants.DefaultBucketSize);

    /// <summary>One frame's measurements. Sizes are in bytes, and 0 if the system doesn't report them.</summary>
    public readonly record struct Frame(
        long MonoHeapSize, long MonoUsedHeapSize, long NativeHeapSize, long NativeUsedHeapSize, long NativeUnusedHeapSize,
        long GraphicsMemory, long TempAllocatorSize, int GarbageCollections);
}

public sealed class MemoryRecorder() : SamplingRecorder<MemoryBucket>(static (name, data) => new(name, data))
{
    long heapSize;
    int heapReadAt = -1;

    public override void Collect()
    {
        if (IsAnyActive) AddToActive(Read(), static bucket => bucket.Frames);
    }

    MemoryBucket.Frame Read()
    {
        var collections = GC.CollectionCount(0);
        // The heap's size is read only after a garbage collection: it doesn't change otherwise, and reading it allocates.
        if (collections != heapReadAt)
        {
            heapSize = GC.GetGCMemoryInfo().TotalCommittedBytes;
            heapReadAt = collections;
        }
        var native = Math.Max(0, Environment.WorkingSet - heapSize);
        return new(heapSize, GC.GetTotalMemory(false), native, native, 0, 0, 0, collections);
    }
}

/*
 * Reports the mean and the peak of several memory sizes, and the number of garbage collections
 * during a recording. A local function adds a pair of fields for each size, and the TCP and file
 * writers inherit the result.
 */
using Quillon.Hosting.Performance.Recorders;

namespace Quillon.Hosting.Performance.Writers;

public abstract class MemoryJsonWriter() : JsonWriter<MemoryBucket>("Memory")
{
    protected override void AddFields(MemoryBucket bucket, Dictionary<string, object> fields)
    {
        var frames = bucket.Frames;
        Add("ManagedMemoryUsed", static frame => frame.MonoUsedHeapSize);
        Add("ManagedHeapSize", static frame => frame.MonoHeapSize);
        Add("NativeMemoryUsed", static frame => frame.NativeUsedHeapSize);
        Add("NativeMemoryUnused", static frame => frame.NativeUnusedHeapSize);
        Add("NativeHeapSize", static frame => frame.NativeHeapSize);
        Add("GraphicsMemoryUsed", static frame => frame.GraphicsMemory);
        Add("TempAllocatorSize", static frame => frame.TempAllocatorSize);
        // The counts are treated as running totals, so the difference covers the time between the
        // first and the last frame: 12 and 15 give 3.
        fields["garbageCollections"] = frames.Count < 2 ? 0L : frames[^1].GarbageCollections - frames[0].GarbageCollections;

        // For sizes of 100 and 201, the average is 150, as the division drops the fraction, and
        // the maximum is 201.
        void Add(string name, Func<MemoryBucket.Frame, long> size)
        {
            fields["average" + name] = frames.Count == 0 ? 0 : frames.Sum(size) / frames.Count;
            // Max throws on an empty sequence of longs, so DefaultIfEmpty supplies a 0 for it.
            fields["max" + name] = frames.Select(size).DefaultIfEmpty().Max();
        }
    }
}

public sealed class MemoryElasticWriter(string? host, int port) : MemoryJsonWriter
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        TcpWriterUtils.SendMessageAsync(message, host, port, onComplete);
}

public sealed class MemoryFileWriter(string filePath) : MemoryJsonWriter
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        ReportFile.AppendAsync(filePath, eventName, message, onComplete);
}

using Quillon.Hosting.Performance;
using Quillon.Hosting.Performance.Recorders;

namespace Bench;

/// <summary>
/// Records frames and memory with the game's own recorders, so that the benchmarks' numbers agree with the game's reports.
/// </summary>
sealed class Recording
{
    const string Event = "bench";

    readonly FrameRateRecorder frames = new();
    readonly MemoryRecorder memory = new();

    public Recording()
    {
        foreach (var recorder in (IRecorder[])[frames, memory]) recorder.Start(Event, null);
    }

    public IReadOnlyList<float> Frames => ((FrameBucket)frames.Events[0]).Frames;

    /// <summary>Records a frame's time and memory. Called after each frame.</summary>
    public void Collect()
    {
        frames.Collect();
        memory.Collect();
    }

    /// <summary>The current memory usage.</summary>
    public static MemoryBucket.Frame Memory
    {
        get
        {
            Recording now = new();
            now.Collect();
            return now.Memories[^1];
        }
    }

    public IReadOnlyList<MemoryBucket.Frame> Memories => ((MemoryBucket)memory.Events[0]).Frames;
}

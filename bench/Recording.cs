using Quillon.Hosting.Performance;
using Quillon.Hosting.Performance.Recorders;

namespace Bench;

/// <summary>Frames and memory by the game's own recorders, so that its reports and these numbers agree.</summary>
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

    /// <summary>Records one frame. Called after each.</summary>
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

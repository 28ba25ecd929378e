/*
 * Turns frame times in seconds into averages, an optional condensed list of frame rates, and a
 * count of frames per range of rates. The list and the ranges both use ToFps, so they round alike.
 * The Elastic and File writers pass on outputAllFrames and choose the destination.
 */
using Quillon.Hosting.Performance.Recorders;

namespace Quillon.Hosting.Performance.Writers;

public abstract class FrameRateJsonWriter(bool outputAllFrames) : JsonWriter<FrameBucket>("FPS")
{
    /// <summary>
    /// Both limits are inclusive whole numbers. The gap between 60 and 61 loses nothing, because
    /// ToFps rounds first: a rate of 60.4 becomes 60 and counts in bucket_56_60.
    /// </summary>
    static readonly Bucket[] Buckets =
    [
        new(0, 5), new(6, 10), new(11, 15), new(16, 20), new(21, 25), new(26, 30), new(31, 35), new(36, 40), new(41, 45), new(46, 50),
        new(51, 55), new(56, 60), new(61, 65), new(66, 70), new(71, 120), new(120, 240),
    ];

    protected override void AddFields(FrameBucket bucket, Dictionary<string, object> fields)
    {
        var average = bucket.Frames.Count == 0 ? 0 : bucket.Frames.Sum() / bucket.Frames.Count;
        fields["averageFrameTime"] = average;
        // This is the rate of the mean time, not the mean of the rates: 0.01 s and 0.03 s average
        // 0.02 s, which gives 50, though the rates are 100 and 33. Without frames, it is infinity,
        // which PerfJson writes as null.
        fields["averageFPS"] = 1 / average;
        if (outputAllFrames) fields["allFrames"] = FrameRateWriterTools.AggregateFrames(bucket);
        AddFrameRateBuckets(bucket, fields);
    }

    protected virtual void AddFrameRateBuckets(FrameBucket eventBucket, Dictionary<string, object> fields)
    {
        foreach (var range in Buckets)
            fields[range.Name] = eventBucket.Frames.Count(time => range.InRange(FrameRateWriterTools.ToFps(time)));
    }

    public readonly record struct Bucket(int Min, int Max)
    {
        public string Name => $"bucket_{Min}_{Max}";
        public bool InRange(int fps) => fps >= Min && fps <= Max;
    }
}

/// <summary>
/// Rates are summed as long, since two frame times of 0 would already overflow an int. The last
/// chunk may be shorter than the others, so each sum is divided by the chunk's own length.
/// </summary>
public static class FrameRateWriterTools
{
    const int ChunkLength = 30;

    /// <summary>Returns the mean frame rate of every 30 frames.</summary>
    public static int[] AggregateFrames(FrameBucket recorderEvent) =>
        [.. recorderEvent.Frames.Chunk(ChunkLength)
            .Select(static chunk => (int)(chunk.Sum(static time => (long)ToFps(time)) / chunk.Length))];

    /// <summary>Returns the frame rate. For a frame time of 0, returns a negative number, which isn't counted in any bucket.</summary>
    internal static int ToFps(float time) => time > 0 ? (int)MathF.Round(1 / time) : int.MinValue;
}

public sealed class FrameRateElasticWriter(string? host, int port, bool outputAllFrames) : FrameRateJsonWriter(outputAllFrames)
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        TcpWriterUtils.SendMessageAsync(message, host, port, onComplete);
}

public sealed class FrameRateFileWriter(string filePath, bool outputAllFrames) : FrameRateJsonWriter(outputAllFrames)
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        ReportFile.AppendAsync(filePath, eventName, message, onComplete);
}

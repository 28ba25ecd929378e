/*
 * Reports the path and the view direction of a camera, thinned out to one vector per chunk of
 * frames. AddFields passes the bucket to CameraWriterTools, whose two public methods share
 * Aggregate and differ in how they find the middle.
 */
using System.Numerics;
using Quillon.Hosting.Performance.Recorders;

namespace Quillon.Hosting.Performance.Writers;

public abstract class CameraJsonWriter() : JsonWriter<CameraBucket>("Camera")
{
    protected override void AddFields(CameraBucket bucket, Dictionary<string, object> fields)
    {
        fields["position"] = CameraWriterTools.AggregatePositions(bucket);
        fields["forward"] = CameraWriterTools.AggregateForwards(bucket);
    }
}

/// <summary>
/// Reduces every 30 frames to one vector of three numbers: the middle between the vectors of the first and the last frame.
/// </summary>
public static class CameraWriterTools
{
    const int ChunkLength = 30;
    const float Shortest = 0.00001f;

    public static float[] AggregatePositions(CameraBucket recorderEvent) =>
        Aggregate(recorderEvent.Position, static (first, last) => first + (last - first) * 0.5f);

    public static float[] AggregateForwards(CameraBucket recorderEvent) => Aggregate(recorderEvent.Forward, static (first, last) =>
    {
        // The mean of two different unit vectors is shorter than 1, so it is scaled back: (1, 0,
        // 0) and (0, 0, 1) give (0.5, 0, 0.5), then about (0.71, 0, 0.71). Opposite directions
        // cancel out and give a zero vector instead of a division by zero.
        var middle = (first + last) * 0.5f;
        var length = middle.Length();
        return length > Shortest ? middle / length : default;
    });

    /// <summary>
    /// The last chunk may be shorter: 70 samples make chunks of 30, 30 and 10, so nine numbers. No
    /// samples give an empty array.
    /// </summary>
    static float[] Aggregate(List<Vector3> samples, Func<Vector3, Vector3, Vector3> between) =>
        [.. samples.Chunk(ChunkLength).Select(chunk => between(chunk[0], chunk[^1]))
            .SelectMany(static middle => (float[])[middle.X, middle.Y, middle.Z])];
}

public sealed class CameraElasticWriter(string? host, int port) : CameraJsonWriter
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        TcpWriterUtils.SendMessageAsync(message, host, port, onComplete);
}

public sealed class CameraFileWriter(string filePath) : CameraJsonWriter
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        ReportFile.AppendAsync(filePath, eventName, message, onComplete);
}

/*
 * Reports how long a timed operation took in total, at most and on average, over TCP or to a file.
 * A total of 3000 ms with a count of 2 gives a time of 3 and an average of 1500.
 */
using Quillon.Hosting.Performance.Recorders;

namespace Quillon.Hosting.Performance.Writers;

public abstract class TimersJsonWriter() : JsonWriter<TimerBucket>("Timer")
{
    protected override void AddFields(TimerBucket bucket, Dictionary<string, object> fields)
    {
        // This field is in seconds, the others in milliseconds.
        fields["time"] = bucket.TotalMs / 1000;
        fields["totalTimeMs"] = bucket.TotalMs;
        fields["maxTimeMs"] = bucket.MaxMs;
        fields["averageTimeMs"] = bucket.TotalMs / bucket.Count;
    }
}

public sealed class TimersElasticWriter(string? host, int port) : TimersJsonWriter
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        TcpWriterUtils.SendMessageAsync(message, host, port, onComplete);
}

public sealed class TimersFileWriter(string filePath) : TimersJsonWriter
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        ReportFile.AppendAsync(filePath, eventName, message, onComplete);
}

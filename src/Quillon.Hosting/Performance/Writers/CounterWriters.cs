/*
 * Reports a counter's value over TCP or to a file. Because AddFields stores it as a string,
 * PerfJson puts it in quotes, so a count of 12 is written as "12"; a number here would change the
 * type that readers of the report see.
 */
using System.Globalization;
using Quillon.Hosting.Performance.Recorders;

namespace Quillon.Hosting.Performance.Writers;

public abstract class CounterJsonWriter() : JsonWriter<CountBucket>("Count")
{
    /// <summary>Writes the count as text, as collectors have always received it.</summary>
    protected override void AddFields(CountBucket bucket, Dictionary<string, object> fields) =>
        fields["count"] = bucket.Count.ToString(CultureInfo.InvariantCulture);
}

public sealed class CounterElasticWriter(string? host, int port) : CounterJsonWriter
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        TcpWriterUtils.SendMessageAsync(message, host, port, onComplete);
}

public sealed class CounterFileWriter(string filePath) : CounterJsonWriter
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        ReportFile.AppendAsync(filePath, eventName, message, onComplete);
}

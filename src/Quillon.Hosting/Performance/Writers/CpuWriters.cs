/*
 * Reports the mean processor frequency of a recording as a whole number, through a TCP connection
 * or to a file.
 */
using Quillon.Hosting.Performance.Recorders;

namespace Quillon.Hosting.Performance.Writers;

public abstract class CpuJsonWriter() : JsonWriter<CpuBucket>("CpuFrequency")
{
    /// <summary>
    /// The sum is a long so that many samples can't overflow an int. The division drops the
    /// fraction: 3000 and 3001 give 3000. Without samples, the result is 0.
    /// </summary>
    protected override void AddFields(CpuBucket bucket, Dictionary<string, object> fields) => fields["averageFrequency"] =
        bucket.Frequencies.Count == 0 ? 0 : (int)(bucket.Frequencies.Sum(static megahertz => (long)megahertz) / bucket.Frequencies.Count);
}

public sealed class CpuElasticWriter(string? host, int port) : CpuJsonWriter
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        TcpWriterUtils.SendMessageAsync(message, host, port, onComplete);
}

public sealed class CpuFileWriter(string filePath) : CpuJsonWriter
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        ReportFile.AppendAsync(filePath, eventName, message, onComplete);
}

/*
 * Reports how far the battery level moved between the first and the last sample of a recording:
 * 0.75 to 0.5 gives -0.25, and fewer than two samples give 0. JsonWriter calls AddFields, then
 * ExportJsonAsync, which sends the line over TCP or appends it to a file.
 */
using Quillon.Hosting.Performance.Recorders;

namespace Quillon.Hosting.Performance.Writers;

public abstract class BatteryLevelJsonWriter() : JsonWriter<BatteryLevelBucket>("BatteryLevel")
{
    /// <summary>Adds the change of the battery level, which is negative if the battery was discharged.</summary>
    protected override void AddFields(BatteryLevelBucket bucket, Dictionary<string, object> fields) =>
        fields["totalConsumption"] = bucket.BatteryLevels.Count < 2 ? 0 : bucket.BatteryLevels[^1] - bucket.BatteryLevels[0];
}

public sealed class BatteryLevelElasticWriter(string? host, int port) : BatteryLevelJsonWriter
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        TcpWriterUtils.SendMessageAsync(message, host, port, onComplete);
}

public sealed class BatteryLevelFileWriter(string filePath) : BatteryLevelJsonWriter
{
    protected override Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName) =>
        ReportFile.AppendAsync(filePath, eventName, message, onComplete);
}

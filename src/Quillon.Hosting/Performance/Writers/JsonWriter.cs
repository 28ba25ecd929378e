/*
 * Turns recorded events into exported JSON lines. For each event, WriteAsync takes the common
 * fields from WriterTools, lets the subclass add its own through AddFields, and awaits
 * ExportJsonAsync before it goes on.
 */
namespace Quillon.Hosting.Performance.Writers;

/// <summary>Writes each event as a line of JSON, and exports the lines one after another.</summary>
public abstract class JsonWriter<TBucket>(string type) : IWriter where TBucket : IRecorderEvent
{
    readonly IWriterTools writerTools = new WriterTools();

    public async Task WriteAsync(List<IRecorderEvent> recorderEvents, Action? onComplete, Dictionary<string, string>? gameData)
    {
        foreach (var recorded in recorderEvents)
        {
            var fields = writerTools.CreateFields(type, recorded.EventName, gameData, recorded.CustomEventData);
            // Measured fields are added last, so they replace game data or custom data of the same
            // name.
            AddFields((TBucket)recorded, fields);
            // The callback goes along with each event, so a list of three events passes it on
            // three times.
            await ExportJsonAsync(PerfJson.WriteLine(fields), onComplete, recorded.EventName).ConfigureAwait(false);
        }
    }

    protected abstract void AddFields(TBucket bucket, Dictionary<string, object> fields);
    protected abstract Task ExportJsonAsync(byte[] message, Action? onComplete, string eventName);
}

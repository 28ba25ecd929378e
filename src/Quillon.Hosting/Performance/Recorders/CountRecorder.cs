/*
 * Keeps a running number for each event, which Start raises by 1, Stop lowers by 1, and Add and
 * SetCount change by or to a given value.
 */
namespace Quillon.Hosting.Performance.Recorders;

public sealed class CountBucket(string eventName, Dictionary<string, string>? customEventData) : RecorderEvent(eventName, customEventData)
{
    public int Count { get; internal set; }
}

public sealed class CountRecorder() : Recorder<CountBucket>(static (name, data) => new(name, data))
{
    public override void Start(string eventName, Dictionary<string, string>? customEventData) => Add(eventName, 1, customEventData);
    public override void Stop(string eventName, Dictionary<string, string>? customEventData) => Add(eventName, -1, customEventData);
    /// <summary>
    /// An unknown event gets a bucket that begins at 0, so Start, Add with 5 and Stop leave 5.
    /// </summary>
    public void Add(string eventName, int count, Dictionary<string, string>? customEventData) =>
        GetBucket(eventName, customEventData).Count += count;
    public override void SetCount(string eventName, int count, Dictionary<string, string>? customEventData) =>
        GetBucket(eventName, customEventData).Count = count;
}

/*
 * Samples the battery's level for the active events whenever more than the interval has passed in
 * unscaled time. Whether the device is supported is decided once, at construction, by a level
 * above 0.
 */
namespace Quillon.Hosting.Performance.Recorders;

public sealed class BatteryLevelBucket(string eventName, Dictionary<string, string>? customEventData)
    : SampledEvent(eventName, customEventData)
{
    /// <summary>The recorded levels, from 0 to 1.</summary>
    public List<float> BatteryLevels { get; } = new(RecorderContants.DefaultBucketSize);
}

/// <summary>Records the battery's level at long intervals, since it changes slowly.</summary>
/// <param name="recordInterval">In seconds.</param>
public sealed class BatteryLevelRecorder(float recordInterval)
    : SamplingRecorder<BatteryLevelBucket>(static (name, data) => new(name, data), Engine.Platform.Facts.BatteryLevel > 0)
{
    float timeSinceLastRecording;

    /// <summary>
    /// Grows with each supported call of Collect, even if no event is active, and survives Reset.
    /// </summary>
    public float TotalRecordTime { get; private set; }

    public override void Collect()
    {
        if (!IsSupported) return;
        TotalRecordTime += Time.UnscaledDelta;
        timeSinceLastRecording += Time.UnscaledDelta;
        if (timeSinceLastRecording <= recordInterval) return;
        // The excess is dropped: with an interval of 10 and frames of 0.3 seconds, samples are
        // about 10.2 seconds apart.
        timeSinceLastRecording = 0;
        AddToActive(Engine.Platform.Facts.BatteryLevel, static bucket => bucket.BatteryLevels);
    }

    public override List<IRecorderEvent> Reset()
    {
        timeSinceLastRecording = 0;
        return base.Reset();
    }
}

namespace Quillon.Hosting.Performance.Recorders;

public sealed class FrameBucket(string eventName, Dictionary<string, string>? customEventData) : SampledEvent(eventName, customEventData)
{
    /// <summary>In seconds.</summary>
    public List<float> Frames { get; } = new(RecorderContants.DefaultBucketSize);
}

public sealed class FrameRateRecorder() : SamplingRecorder<FrameBucket>(static (name, data) => new(name, data))
{
    public override void Collect() => AddToActive(GetUnscaledDeltaTimeWorkaround(), static bucket => bucket.Frames);

    /// <summary>A desktop's clock is exact, and needs no rounding to the screen's refreshes.</summary>
    public static float GetUnscaledDeltaTimeWorkaround() => Time.UnscaledDelta;
}

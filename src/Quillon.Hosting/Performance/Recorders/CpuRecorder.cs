namespace Quillon.Hosting.Performance.Recorders;

public sealed class CpuBucket(string eventName, Dictionary<string, string>? customEventData) : SampledEvent(eventName, customEventData)
{
    /// <summary>The measured frequencies in MHz.</summary>
    public List<int> Frequencies { get; } = new(RecorderContants.DefaultBucketSize);
}

public sealed class CpuRecorder() : SamplingRecorder<CpuBucket>(static (name, data) => new(name, data), HostProcessor.Megahertz > 0)
{
    int frequency;
    double nextReading;

    public override void Collect()
    {
        if (!IsAnyActive) return;
        // The frequency is updated only once per second, since reading it takes time.
        if (Time.Unscaled >= nextReading)
        {
            frequency = HostProcessor.CurrentKilohertz is > 0 and var current ? current / 1000 : HostProcessor.Megahertz;
            nextReading = Time.Unscaled + 1;
        }
        AddToActive(frequency, static bucket => bucket.Frequencies);
    }
}

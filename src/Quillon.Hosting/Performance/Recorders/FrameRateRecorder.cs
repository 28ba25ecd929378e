namespace Quillon.Hosting.Performance.Recorders;

public sealed class FrameBucket(string eventName, Dictionary<string, string>? customEventData) : SampledEvent(eventName, customEventData)
{
    /// <summary>In seconds.</summary>
    public List<float> Frames { get; } = new(RecorderContants.DefaultBucketSize);
}

public sealed class FrameRateRecorder() : SamplingRecorder<FrameBucket>(static (name, data) => new(name, data))
{
    /// <summary>Slower ones leave too little of a frame's time to calculate with.</summary>
    const float SlowestScale = 0.01f;

    public override void Collect() => AddToActive(GetUnscaledDeltaTimeWorkaround(), static bucket => bucket.Frames);

    /// <summary>A phone's clock tells when it was asked, not when the screen showed the frame. A desktop's needs no rounding.</summary>
    public static float GetUnscaledDeltaTimeWorkaround()
    {
        if (!OperatingSystem.IsAndroid()) return Time.UnscaledDelta;
        if (Time.Scale == 1) return Time.Delta;
        return QuantizeByPossibleVsyncTime(
            Time.Scale > SlowestScale ? Time.Delta / Time.Scale : Time.UnscaledDelta, Engine.Platform.RefreshRate);
    }

    /// <summary>As whole refreshes of the screen, at least one.</summary>
    public static float QuantizeByPossibleVsyncTime(float reportedTime, float screenRefreshRate)
    {
        // Some screens don't tell.
        if (screenRefreshRate <= 0) return reportedTime;
        var vsync = 1 / screenRefreshRate;
        return vsync * (int)MathF.Round(Math.Max(reportedTime, vsync) / vsync);
    }
}

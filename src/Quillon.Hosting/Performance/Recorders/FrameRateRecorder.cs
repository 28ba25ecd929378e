namespace Quillon.Hosting.Performance.Recorders;

public sealed class FrameBucket(string eventName, Dictionary<string, string>? customEventData) : SampledEvent(eventName, customEventData)
{
    /// <summary>The frames' durations in seconds.</summary>
    public List<float> Frames { get; } = new(RecorderContants.DefaultBucketSize);
}

public sealed class FrameRateRecorder() : SamplingRecorder<FrameBucket>(static (name, data) => new(name, data))
{
    /// <summary>The slowest time scale at which the real frame time can be calculated from the scaled one.</summary>
    const float SlowestScale = 0.01f;

    public override void Collect() => AddToActive(GetUnscaledDeltaTimeWorkaround(), static bucket => bucket.Frames);

    /// <summary>
    /// Returns the last frame's real time. On phones, it is calculated from the scaled time, since their clock doesn't tell when the screen
    /// showed the frame.
    /// </summary>
    public static float GetUnscaledDeltaTimeWorkaround()
    {
        if (!OperatingSystem.IsAndroid()) return Time.UnscaledDelta;
        if (Time.Scale == 1) return Time.Delta;
        return QuantizeByPossibleVsyncTime(
            Time.Scale > SlowestScale ? Time.Delta / Time.Scale : Time.UnscaledDelta, Engine.Platform.RefreshRate);
    }

    /// <summary>Rounds a frame's time to whole refreshes of the screen, at least one.</summary>
    public static float QuantizeByPossibleVsyncTime(float reportedTime, float screenRefreshRate)
    {
        // Some screens don't report their refresh rate.
        if (screenRefreshRate <= 0) return reportedTime;
        var vsync = 1 / screenRefreshRate;
        return vsync * (int)MathF.Round(Math.Max(reportedTime, vsync) / vsync);
    }
}

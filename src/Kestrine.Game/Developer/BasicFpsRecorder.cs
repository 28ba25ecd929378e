namespace Kestrine.Game.Developer;

/// <summary>Counts frames, and those that came too late.</summary>
public sealed class BasicFpsRecorder : IUpdatableBehaviour
{
    double start, lastFrameTime;
    int frames;

    public BasicFpsRecorder(IDiUpdater updater)
    {
        updater.AddUpdatable(this);
        Reset();
    }

    /// <summary>A frame that takes this long is a stutter. 0 for none.</summary>
    public float StutterWarningAtSecs { get; set; } = 1 / 28f;
    /// <summary>A period is a stutter, too, if its frame rate is below this share of the previous period's. 0 for none.</summary>
    public float StutterWarningAtInstabilityPercent { get; set; } = 0.85f;
    /// <summary>Of one measurement, in seconds. Stutters that are closer together count once.</summary>
    public float Period { get; set; } = 1;

    public float Fps { get; private set; }
    public int StutterCount { get; private set; }
    /// <summary>In seconds since the start.</summary>
    public double LastStutteredTime { get; private set; } = -1;
    /// <summary>In seconds. The longest, if several stutters count as one.</summary>
    public float LastStutteredLength { get; private set; }

    public void Reset()
    {
        start = Time.Unscaled;
        lastFrameTime = Time.Unscaled;
        frames = 0;
    }

    public void Update()
    {
        var now = Time.Unscaled;
        var length = (float)(now - lastFrameTime);
        if (StutterWarningAtSecs > 0 && length >= StutterWarningAtSecs) ReportStutter(now, length);
        frames++;
        if (now >= start + Period)
        {
            var before = Fps;
            var rate = (float)(frames / (now - start));
            Fps = rate;
            if (before > 0 && rate > 0 && rate / before < StutterWarningAtInstabilityPercent) ReportStutter(now, 1 / rate);
            start = now;
            frames = 0;
        }
        lastFrameTime = now;
    }

    void ReportStutter(double now, float length)
    {
        if (now - LastStutteredTime < Period)
        {
            LastStutteredLength = Math.Max(LastStutteredLength, length);
            return;
        }
        LastStutteredTime = now;
        LastStutteredLength = length;
        StutterCount++;
    }
}

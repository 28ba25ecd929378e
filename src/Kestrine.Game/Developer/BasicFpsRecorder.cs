namespace Kestrine.Game.Developer;

/// <summary>Measures the frame rate, and counts stutters.</summary>
public sealed class BasicFpsRecorder : IUpdatableBehaviour
{
    double start, lastFrameTime;
    int frames;

    public BasicFpsRecorder(IDiUpdater updater)
    {
        updater.AddUpdatable(this);
        Reset();
    }

    /// <summary>A frame that takes at least this many seconds counts as a stutter. 0 disables this check.</summary>
    public float StutterWarningAtSecs { get; set; } = 1 / 28f;
    /// <summary>
    /// If the frame rate drops below this share of the one measured before, that counts as a stutter, too. 0 disables this check.
    /// </summary>
    public float StutterWarningAtInstabilityPercent { get; set; } = 0.85f;
    /// <summary>
    /// Seconds over which the frame rate is measured. Late frames that follow each other within this time count as one stutter.
    /// </summary>
    public float Period { get; set; } = 1;

    public float Fps { get; private set; }
    public int StutterCount { get; private set; }
    /// <summary>The time of the last stutter, in seconds since the game's start.</summary>
    public double LastStutteredTime { get; private set; } = -1;
    /// <summary>The length of the last stutter in seconds. If it consists of several late frames, the length of the longest.</summary>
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

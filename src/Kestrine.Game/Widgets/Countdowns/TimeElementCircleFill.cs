namespace Kestrine.Game.Widgets.Countdowns;

/// <summary>A colour that applies while fewer than <see cref="atSecondsLeft"/> seconds are left.</summary>
public sealed class TimeElementColorStep
{
    [Authored] public int atSecondsLeft = 0;
    [Authored] public Color color = Color.White;
    [Authored] public uint onEnterAudioEventId = 0;
}

/// <summary>A ring that empties as time runs out. It is full at the first duration it shows, unless a total time is set.</summary>
public sealed class TimeElementCircleFill : BaseTimeElementExtension
{
    [Inject(Optional = true)] readonly QuillAudio? quillAudio = null;

    [Authored] Image? fillImage = null;
    [Authored] Graphic[] colorTargets = [];
    [Authored] TimeElementColorStep[] colorSteps = [];
    [Authored] uint onEnterAudioEventId = 0;

    TimeSpan totalTime, lastTimeSpan;

    public void SetTotalTime(TimeSpan total) => totalTime = total;

    public override void UpdateTime(TimeSpan left)
    {
        if (totalTime == TimeSpan.Zero) totalTime = left;
        lastTimeSpan = left;
        if (fillImage && totalTime > TimeSpan.Zero) fillImage.FillAmount = (float)Math.Clamp(left / totalTime, 0, 1);
        if (colorSteps.Length == 0) return;
        var step = FindStep() ?? colorSteps[^1];
        foreach (var target in colorTargets) target.TrySetColor(step.color);
    }

    /// <summary>Plays the sounds for when the ring appears: its own, and the one that belongs to its current colour.</summary>
    public void TriggerOnEnterAudio()
    {
        if (FindStep() is { } step) Play(step.onEnterAudioEventId);
        Play(onEnterAudioEventId);
    }

    TimeElementColorStep? FindStep() => Array.Find(colorSteps, step => step.atSecondsLeft > lastTimeSpan.TotalSeconds);

    void Play(uint audioEventId)
    {
        if (audioEventId != 0 && quillAudio) quillAudio.PostEvent(audioEventId, source: Object);
    }
}

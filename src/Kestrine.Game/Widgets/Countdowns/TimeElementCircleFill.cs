namespace Kestrine.Game.Widgets.Countdowns;

/// <summary>From so many seconds on, another colour.</summary>
public sealed class TimeElementColorStep
{
    [Authored] public int atSecondsLeft = 0;
    [Authored] public Color color = Color.White;
}

/// <summary>A ring that empties while time runs out. Full is the first span that it sees, unless it is told.</summary>
public sealed class TimeElementCircleFill : BaseTimeElementExtension
{
    [Authored] Image? fillImage = null;
    [Authored] Graphic[] colorTargets = [];
    [Authored] TimeElementColorStep[] colorSteps = [];

    TimeSpan totalTime;

    public void SetTotalTime(TimeSpan total) => totalTime = total;

    public override void UpdateTime(TimeSpan left)
    {
        if (totalTime == TimeSpan.Zero) totalTime = left;
        if (fillImage && totalTime > TimeSpan.Zero) fillImage.FillAmount = (float)Math.Clamp(left / totalTime, 0, 1);
        if (colorSteps is not [.., var last]) return;
        var step = colorSteps.FirstOrDefault(step => step.atSecondsLeft > left.TotalSeconds) ?? last;
        foreach (var target in colorTargets) target.Color = step.color;
    }
}

using Quillon.Hosting.Performance;

namespace Kestrine.Game.Developer;

/// <summary>Shows the frame rate in a corner, over everything, with the last stutter and messages from other classes.</summary>
public sealed class PerformanceMonitorUI : UIScreen, IIgnoresBackButton
{
    const float GoodFps = 58, FairFps = 28;
    /// <summary>Seconds for which the last stutter is shown.</summary>
    const double StutterShows = 2;

    static readonly Color good = Color.FromRgba(0x00FF00FF), fair = Color.FromRgba(0xFFEB04FF), bad = Color.FromRgba(0xFF0000FF);

    [Inject] readonly BasicFpsRecorder fpsRecorder = null!;

    [Authored] TamberText fpsTxt = null!;
    [Authored] TamberText? stutteredMsTxt = null;
    [Authored] TamberText customTxt = null!;
    [Authored] TamberText? processorFreq = null;
    [Authored] SceneObject stutteredGO = null!;
    [Authored] SceneObject? processorFreqGO = null;
    [Authored] SceneObject? customTxtGO = null;

    readonly CharArray stringBuilder = new();

    public override bool ShouldLockInteractionDuringTransition => false;

    public void Show(bool show)
    {
        if (DisplayCanvas is { } canvas && canvas) canvas.Enabled = show;
        else Object.Active = show;
    }

    public void ShowProcessorFreq(bool show)
    {
        if (processorFreq) processorFreq.Object.Active = show;
        if (processorFreqGO) processorFreqGO.Active = show;
    }

    /// <param name="text">The messages of other classes, which may contain colour tags. If empty, their line is hidden.</param>
    public void UpdateCustomText(CharArray text)
    {
        customTxt.Object.Active = text.Length > 0;
        if (customTxtGO) customTxtGO.Active = text.Length > 0;
        if (text.Length > 0) customTxt.SetText(text.Span);
    }

    CharArray Begin()
    {
        stringBuilder.Length = 0;
        return stringBuilder;
    }

    protected override void OnUpdate()
    {
        if (DisplayCanvas is { } canvas && canvas && !canvas.Enabled) return;
        Begin().WriteRaw(fpsRecorder.Fps, 1, 1);
        fpsTxt.SetText(stringBuilder.Span);
        fpsTxt.Color = fpsRecorder.Fps switch { > GoodFps => good, > FairFps => fair, _ => bad };
        if (processorFreq && processorFreq.Object.ActiveInHierarchy)
        {
            Begin().WriteRaw(HostProcessor.Megahertz).Write("\n MHz");
            processorFreq.SetText(stringBuilder.Span);
        }
        var stuttered = fpsRecorder.LastStutteredTime > Time.Unscaled - StutterShows;
        stutteredGO.Active = stuttered;
        if (!stuttered || !stutteredMsTxt) return;
        Begin().WriteRaw((int)MathF.Round(fpsRecorder.LastStutteredLength * 1000)).Write("ms");
        stutteredMsTxt.SetText(stringBuilder.Span);
    }
}

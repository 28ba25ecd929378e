using System.Globalization;

namespace Kestrine.Automation.Running;

/// <summary>Takes a screenshot when a test fails.</summary>
public sealed class TrialwickErrorHandling
{
    [Inject] readonly Signal<TrialwickFailEvent> failEventListener = null!;
    [Inject] readonly TrialwickScreenshotTaker screenshotTaker = null!;

    [Inject]
    void PostInjectInitialise() => failEventListener.Add(HandleFail);

    public void HandleFail(TrialwickFailEvent failEvent)
    {
        if (failEvent.Test is not { } test) return;
        // The number makes the name unique, as several errors may happen within a second.
        var name = string.Create(CultureInfo.InvariantCulture,
            $"Errors/Error_{DateTime.Now:yyyyMMdd_HHmmss}_{test.Scenario.FullPath}_{test.AttachedScreenshots.Count + 1}");
        if (screenshotTaker.CaptureScreenshot(name) is { } picture) test.AttachScreenshot(picture);
    }
}

/*
 * Setup turns a list of tests into label texts, and the button destroys the dialog's object.
 */
namespace Kestrine.Automation.Dialogs;

/// <summary>Shows a run's results.</summary>
public sealed class TrialwickTestrunCompleteDialog : TrialwickDialog
{
    [Authored] TextLabel ConfigIdLabel = null!;
    [Authored] TextLabel TotalTestCountLabel = null!;
    [Authored] TextLabel SuccessfulTestCountLabel = null!;
    [Authored] TextLabel FailedTestCountLabel = null!;
    [Authored] TextLabel DurationLabel = null!;
    [Authored] UIButton CompleteButton = null!;

    protected override void OnCreated() => CompleteButton.AddListener(() => Object.Destroy());

    /// <param name="configId">Null when tests were chosen without a configuration.</param>
    public void Setup(string? configId, IReadOnlyList<TrialwickTest> tests)
    {
        ConfigIdLabel.Text = configId ?? "No Config";
        TotalTestCountLabel.Text = $"Total: {tests.Count}";
        Show(SuccessfulTestCountLabel, "Success", tests.Count(static test => test.State == TrialwickStepState.Passed));
        // A test that has neither passed nor failed is counted in the total only.
        Show(FailedTestCountLabel, "Fail", tests.Count(static test => test.State == TrialwickStepState.Failed));
        // Max and Min throw on an empty list of times, so without tests the duration label is left
        // as it is.
        if (tests.Count == 0) return;
        // Runs from the earliest start to the latest end, so pauses between tests are included.
        var duration = tests.Max(static test => test.EndTime) - tests.Min(static test => test.StartTime);
        DurationLabel.Text = $"Duration: {duration.Duration():hh\\:mm\\:ss}";
    }

    static void Show(TextLabel label, string title, int count)
    {
        label.Text = $"{title}: {count}";
        // A label with a count of 0 is hidden, and shown again if a later call has something to
        // count.
        label.Object.Active = count > 0;
    }
}

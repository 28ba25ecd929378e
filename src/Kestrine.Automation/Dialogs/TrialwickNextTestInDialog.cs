/*
 * Setup fills both labels once; after that the countdown moves only when the dialog's owner calls
 * UpdateTimer.
 */
using System.Globalization;

namespace Kestrine.Automation.Dialogs;

/// <summary>Shows the name of the next test, and a countdown to its start.</summary>
public sealed class TrialwickNextTestInDialog : TrialwickDialog
{
    [Authored] TextLabel TestLabel = null!;
    [Authored] TextLabel CountdownLabel = null!;

    public void Setup(string testName, float secondsLeft)
    {
        TestLabel.Text = testName;
        UpdateTimer(secondsLeft);
    }

    public void UpdateTimer(float secondsLeft)
    {
        // Rounds up, so that 1.2 reads "2 seconds" and 0.2 still reads "1 second" rather than 0.
        var left = (int)Math.Ceiling(secondsLeft);
        CountdownLabel.Text = secondsLeft <= 0 ? "Starting now..."
            : string.Create(CultureInfo.InvariantCulture, $"Starting in {left} second{(left == 1 ? "" : "s")}");
    }
}

namespace Kestrine.Automation.Setup;

/// <summary>One test of a run, and what came of it.</summary>
public sealed class TrialwickTest(ScenarioData scenario)
{
    readonly List<TrialwickScreenshot> attachedScreenshots = [];

    public ScenarioData Scenario => scenario;
    public string Name => scenario.Scenario?.Name ?? scenario.ScenarioName;
    public TrialwickStepState State => isSkipped ? TrialwickStepState.Skipped : scenario.Scenario?.State ?? TrialwickStepState.Failed;
    /// <summary>What its configuration plays before it.</summary>
    public TrialwickScenarioStep? Setup { get; set; }
    /// <summary>While it is played.</summary>
    public Routine? ScenarioYield { get; set; }
    /// <summary>Everything that was said while it was played.</summary>
    public IReadOnlyList<TrialwickLogger.LogData> Logs { get; set; } = [];
    public DateTime StartTime { get; set; }
    public DateTime EndTime { get; set; }
    public IReadOnlyList<TrialwickScreenshot> AttachedScreenshots => attachedScreenshots;

    bool isSkipped;

    public void AttachScreenshot(TrialwickScreenshot screenshot) => attachedScreenshots.Add(screenshot);
    public void Skip() => isSkipped = true;
}

/// <param name="Url">Where it can be read once it has been uploaded, or else its place beside the results.</param>
public readonly record struct TrialwickScreenshot(string FullPath, string RelativePath, string Url);

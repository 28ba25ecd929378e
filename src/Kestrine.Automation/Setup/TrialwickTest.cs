namespace Kestrine.Automation.Setup;

/// <summary>One test of a run, and its result.</summary>
public sealed class TrialwickTest(ScenarioData scenario)
{
    readonly List<TrialwickScreenshot> attachedScreenshots = [];

    public ScenarioData Scenario => scenario;
    public string Name => scenario.Scenario?.Name ?? scenario.ScenarioName;
    public TrialwickStepState State => isSkipped ? TrialwickStepState.Skipped : scenario.Scenario?.State ?? TrialwickStepState.Failed;
    /// <summary>The scenario that the configuration plays before the test.</summary>
    public TrialwickScenarioStep? Setup { get; set; }
    /// <summary>The routine that plays the test. Null while it isn't played.</summary>
    public Routine? ScenarioYield { get; set; }
    /// <summary>All log entries from the time when the test was played.</summary>
    public IReadOnlyList<TrialwickLogger.LogData> Logs { get; set; } = [];
    public DateTime StartTime { get; set; }
    public DateTime EndTime { get; set; }
    public IReadOnlyList<TrialwickScreenshot> AttachedScreenshots => attachedScreenshots;

    bool isSkipped;

    public void AttachScreenshot(TrialwickScreenshot screenshot) => attachedScreenshots.Add(screenshot);
    public void Skip() => isSkipped = true;
}

/// <param name="Url">The address of the uploaded screenshot. Without uploads, its path beside the results.</param>
public readonly record struct TrialwickScreenshot(string FullPath, string RelativePath, string Url);

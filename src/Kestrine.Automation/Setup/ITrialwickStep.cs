using System.Collections;

namespace Kestrine.Automation.Setup;

public enum TrialwickStepState { Inactive = 0, Running = 1, Passed = 2, Failed = 3, Skipped = 4 }

/// <summary>Everything that a script executes: a scenario, a line of it, a branch, a loop.</summary>
public interface ITrialwickStep
{
    string Name { get; }
    TrialwickStepState State { get; set; }
    IReadOnlyList<TrialwickLogger.LogData> GetLogs();
    ITrialwickStep[] GetChildren();
    void SetContext(ParserRuleContext context, string sourcePath);
    /// <summary>Does what can be done at once; the rest is the routine, if there is any.</summary>
    IEnumerator? Run();
    /// <summary>The script's path below the features, without extension.</summary>
    string SourcePath { get; }
    string ContextText { get; }
    /// <summary>Where in which script: "shop[12]".</summary>
    string ContextInfo { get; }
    void Stop();
    void Reset();
}

/// <summary>A question that a step asks, as often as it needs the answer. Asking changes nothing.</summary>
public interface ITrialwickConditionalStatement
{
    void SetContext(ParserRuleContext context, ITrialwickStep parentStep);
    bool Resolve();
    /// <summary>What was there instead. Only for conditions that don't hold: it may look through the whole scene.</summary>
    string Explain();
    void SurpressWarningsAndErrors();
}

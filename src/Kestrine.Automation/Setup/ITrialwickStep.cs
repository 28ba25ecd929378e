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
    /// <summary>Runs the step. Returns null if it is complete, otherwise a routine that completes it.</summary>
    IEnumerator? Run();
    /// <summary>The script's path below the folder "features", without extension.</summary>
    string SourcePath { get; }
    string ContextText { get; }
    /// <summary>The script and the line of the step in it, such as "shop[12]".</summary>
    string ContextInfo { get; }
    void Stop();
    void Reset();
}

/// <summary>A condition of a step. It can be tested any number of times, and changes nothing.</summary>
public interface ITrialwickConditionalStatement
{
    void SetContext(ParserRuleContext context, ITrialwickStep parentStep);
    bool Resolve();
    /// <summary>Explains why the condition isn't met. Only called in that case, since this may search the whole scene.</summary>
    string Explain();
    void SurpressWarningsAndErrors();
}

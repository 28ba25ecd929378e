/*
 * Collects the entries of a run and turns errors into failed scenarios. Errors come from LogError
 * or, between Start and Close, from the engine's log; both ways store an entry and then fail the
 * active parent steps. Scenarios add themselves to these parents while they run, and each entry
 * keeps a copy of the list, by which GetLogs later finds it.
 */
namespace Kestrine.Automation.Running;

/// <summary>
/// What a run did and found. An error fails the scenario that is playing, also one that the game wrote. Into the engine's log errors go as
/// warnings, since the game would start anew after one.
/// </summary>
public class TrialwickLogger
{
    public sealed record LogData(string Message, ITrialwickStep? Step, ITrialwickStep[] StepParents, DateTime Date, bool IsWarning, bool IsError)
    {
        /// <summary>"shop.feature(12): what happened".</summary>
        public override string ToString() =>
            Step is { ContextInfo: [.., ']'] place } ? $"{place.Replace("[", ".feature(")[..^1]}): {Message}" : Message;
    }

    readonly List<LogData> logs = [];
    readonly List<ITrialwickStep> activeParents = [];
    bool logging;

    public IReadOnlyList<LogData> Logs => logs;
    public IReadOnlyList<ITrialwickStep> ActiveParents => activeParents;
    public IEnumerable<LogData> Errors => logs.Where(static entry => entry.IsError);
    public event Action<ITrialwickStep?>? Failed;

    public void Start() => Vantor.Log.WrittenOnMain += HandleVantorLog;
    public void Close() => Vantor.Log.WrittenOnMain -= HandleVantorLog;

    public void Log(string message, ITrialwickStep? step = null) => Add(message, step);

    public void LogWarning(string message, ITrialwickStep? step = null) => Complain(message, step, isError: false);

    public void LogError(string message, ITrialwickStep? step = null) => Complain(message, step, isError: true);

    void Complain(string message, ITrialwickStep? step, bool isError)
    {
        // What it causes itself comes back through the engine's log.
        if (logging) return;
        // Stays set until the scenario is marked as failed, so a complaint from a Failed handler
        // during this call is dropped instead of recursing.
        logging = true;
        try
        {
            var entry = Add(message, step, isWarning: !isError, isError);
            Vantor.Log.Warning(entry.ToString());
            if (isError) MarkScenarioAsFailed(step);
        }
        finally { logging = false; }
    }

    LogData Add(string message, ITrialwickStep? step, bool isWarning = false, bool isError = false)
    {
        // The parents are copied because the list changes as scenarios start and end, while
        // GetLogs needs those of this moment.
        LogData entry = new(message, step, [.. activeParents], DateTime.UtcNow, isWarning, isError);
        logs.Add(entry);
        return entry;
    }

    void HandleVantorLog(Vantor.LogEntry entry)
    {
        if (logging || entry.Kind is not (LogKind.Error or LogKind.Exception) || GameLogging.IsIgnoredError(entry.Message)) return;
        Add(entry.Message, null, isError: true);
        MarkScenarioAsFailed(null);
    }

    void MarkScenarioAsFailed(ITrialwickStep? failedStep)
    {
        // Iterates over a copy, since a scenario's Stop removes it from activeParents.
        foreach (var parent in activeParents.ToArray())
        {
            // Must come before Stop, which turns a scenario that is still Running into a Passed
            // one.
            Fail(parent);
            parent.Stop();
        }
        Failed?.Invoke(failedStep);

        static void Fail(ITrialwickStep step)
        {
            // Steps that have already passed keep their state, but their children are still
            // visited.
            if (step.State == TrialwickStepState.Running) step.State = TrialwickStepState.Failed;
            foreach (var child in step.GetChildren()) Fail(child);
        }
    }

    public void AddActiveParentStep(ITrialwickStep step)
    {
        // Without this check a step added twice would stay active after one removal.
        if (!activeParents.Contains(step)) activeParents.Add(step);
    }

    public void RemoveActiveParentStep(ITrialwickStep step) => activeParents.Remove(step);
    public void HandleScenarioStarted() => activeParents.Clear();

    /// <summary>
    /// Finds entries logged for the step itself, and those logged while it or a step above it was
    /// an active parent. A child step therefore also gets its scenario's other entries.
    /// </summary>
    public IReadOnlyList<LogData> GetLogs(ITrialwickStep step) =>
        [.. logs.Where(entry => entry.Step == step || entry.StepParents.Any(parent => IsChildStep(parent, step)))];

    static bool IsChildStep(ITrialwickStep parent, ITrialwickStep child) =>
        parent == child || parent.GetChildren().Any(next => IsChildStep(next, child));
}

public sealed class GameTrialwickLogger : TrialwickLogger;

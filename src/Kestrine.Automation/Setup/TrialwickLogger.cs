using Kestrine.Game.App;
using Kestrine.Rules.Execution;
using Quillon.UI.Console;

namespace Kestrine.Automation.Setup;

/// <summary>The failure of a scenario.</summary>
/// <param name="Test">Null if no test was running.</param>
/// <param name="FailStep">Null when the game itself made the error.</param>
public readonly record struct TrialwickFailEvent(TrialwickTest? Test, ITrialwickStep? FailStep);

/// <summary>
/// The log of a run. An error fails the scenario that is playing, even if the game logged it. In the game's own log, automation's errors
/// appear as warnings, since the game would restart after an error.
/// </summary>
public class TrialwickLogger
{
    /// <param name="Step">The step that logged this. Null for errors found elsewhere: by a value, a callback or the game.</param>
    /// <param name="RunningStep">
    /// The same step, or else the step that was running at that time. Null if the message names its place itself.
    /// </param>
    /// <param name="StepParents">The parent steps that were active at that time, the outermost first.</param>
    public sealed record LogData(
        string Log, ITrialwickStep? Step, ITrialwickStep? RunningStep, ITrialwickStep[] StepParents, DateTime Date,
        bool IsWarning, bool IsError)
    {
        public int Frame { get; } = Time.FrameCount;

        /// <summary>Returns the message with its place, such as "shop.feature(12): what happened".</summary>
        public override string ToString() =>
            RunningStep is { ContextInfo: [.., ']'] place }
                ? $"{TrialwickDefines.GetFileName(RunningStep.SourcePath)}({place[(place.LastIndexOf('[') + 1)..^1]}): {Log}" : Log;
    }

    [Inject] readonly Signal<TrialwickFailEvent> failEventTrigger = null!;

    readonly List<LogData> logs = [];
    readonly List<ITrialwickStep> activeParents = [];
    /// <summary>
    /// The step that was running when the engine logged an error. The error arrives here a frame later, when another step may run, or none.
    /// </summary>
    readonly Dictionary<EngineLogEntry, ITrialwickStep?> writtenDuring = [];
    /// <summary>
    /// The step that failed last, and its frame. An error stops all steps at once, but the step itself may log further errors in that
    /// frame.
    /// </summary>
    (ITrialwickStep? Step, int Frame) failed;
    /// <summary>The step whose condition is being tested, or which is being created. Errors are attributed to it.</summary>
    ITrialwickStep? blamed;
    TrialwickQLLogListener? qlLogListener;
    bool logging;

    /// <summary>Error codes in the game's own log that fail no test.</summary>
    protected virtual int[] IgnoredErrorCodes => [];
    /// <summary>Error messages that contain one of these texts fail no test.</summary>
    protected virtual string[] IgnoredErrorStrings => [];

    public IReadOnlyList<ITrialwickStep> ActiveParents => activeParents;
    public IEnumerable<LogData> Errors => logs.Where(static entry => entry.IsError);

    /// <summary>Listens for errors of the game, until <see cref="Close"/>.</summary>
    public void Start()
    {
        EngineLog.Written += NoteRunningStep;
        EngineLog.WrittenOnMain += HandleVantorLog;
        qlLogListener = new(Logger.Ring) { OnError = HandleQLError };
    }

    public void Close()
    {
        EngineLog.Written -= NoteRunningStep;
        EngineLog.WrittenOnMain -= HandleVantorLog;
        qlLogListener?.Dispose();
        qlLogListener = null;
    }

    public void Log(string message, ITrialwickStep? step = null) =>
        Logger.LogCh(TrialwickDefines.LogChannel, ConvertToVantorLog(Add(message, step, step ?? FindRunningStep())));

    public void LogWarning(string message, ITrialwickStep? step = null) =>
        Complain(message, step, step ?? FindRunningStep(), isError: false);

    public void LogError(string message, ITrialwickStep? step = null) =>
        Complain(message, step, step ?? FindRunningStep(), isError: true);

    /// <summary>Logs an exception that has ended a step, or a run.</summary>
    public void LogException(Exception e, ITrialwickStep? step = null)
    {
        if (e is ScriptException) Complain(e.Message, null, null, isError: true);
        else if (e is not AlreadyLoggedException) LogError(e.Message, step);
    }

    /// <summary>Calls a function, and attributes its errors to the given step instead of the running one.</summary>
    public T LogErrorsOf<T>(ITrialwickStep? step, Func<T> act)
    {
        var before = blamed;
        blamed = step;
        try { return act(); }
        catch (Exception e)
        {
            LogException(e, step);
            throw new AlreadyLoggedException();
        }
        finally { blamed = before; }
    }

    /// <summary>Returns a step's name for reports. The name may contain values, whose errors aren't logged again.</summary>
    public string ReadName(ITrialwickStep step)
    {
        logging = true;
        try { return step.Name; }
        catch (Exception) { return step.ContextText; }
        finally { logging = false; }
    }

    void Complain(string message, ITrialwickStep? step, ITrialwickStep? running, bool isError)
    {
        // The messages that are logged below arrive here again, through the game's log.
        if (logging) return;
        // A step may read its values several times, but each error is logged only once per frame.
        if (isError && Errors.Any(told => (told.Frame, told.Log, told.RunningStep) == (Time.FrameCount, message, running))) return;
        logging = true;
        try
        {
            Logger.WarnCh(TrialwickDefines.LogChannel, ConvertToVantorLog(Add(message, step, running, isWarning: !isError, isError)));
            if (isError) MarkScenarioAsFailed(step, running);
        }
        finally { logging = false; }
    }

    static string ConvertToVantorLog(LogData entry) => entry.Step == null ? entry.Log : $"{entry.Step.ContextInfo}: {entry.Log}";

    LogData Add(string message, ITrialwickStep? step, ITrialwickStep? running, bool isWarning = false, bool isError = false)
    {
        LogData entry = new(message, step, running, [.. activeParents], DateTime.UtcNow, isWarning, isError);
        logs.Add(entry);
        return entry;
    }

    ITrialwickStep? FindRunningStep()
    {
        if (blamed != null) return blamed;
        if (activeParents.Count == 0 && failed.Frame == Time.FrameCount) return failed.Step;
        var step = activeParents.LastOrDefault();
        while (step?.GetChildren().FirstOrDefault(static child => child.State == TrialwickStepState.Running) is { } child) step = child;
        return step;
    }

    void NoteRunningStep(EngineLogEntry entry)
    {
        if (MainThread.IsCurrent && IsError(entry)) writtenDuring[entry] = FindRunningStep();
    }

    static bool IsError(EngineLogEntry entry) => entry.Kind is LogKind.Error or LogKind.Exception;

    void HandleVantorLog(EngineLogEntry entry)
    {
        writtenDuring.Remove(entry, out var running);
        if (logging || !IsError(entry) || TryIgnore(entry.Message)) return;
        running ??= FindRunningStep();
        Add(entry.Message, null, running, isError: true);
        MarkScenarioAsFailed(null, running);
    }

    void HandleQLError(string message, int errorCode)
    {
        if (!logging && !TryIgnore(message, errorCode)) LogError(message);
    }

    /// <summary>Returns whether the error is ignored. If so, hides the console, which may have opened for it.</summary>
    bool TryIgnore(string message, int errorCode = 0)
    {
        if (!IgnoredErrorCodes.Contains(errorCode) && !GameLogging.IsIgnoredError(message)
            && !IgnoredErrorStrings.Any(part => message.Contains(part, StringComparison.OrdinalIgnoreCase))) return false;
        if (ZephConsole.Exists) ZephConsole.instance!.Visible = false;
        return true;
    }

    void MarkScenarioAsFailed(ITrialwickStep? failedStep, ITrialwickStep? running)
    {
        failed = (running, Time.FrameCount);
        foreach (var parent in activeParents.ToArray())
        {
            Fail(parent);
            parent.Stop();
        }
        failEventTrigger.Dispatch(new(TrialwickTestRunner.Instance?.ActiveTest, failedStep));

        static void Fail(ITrialwickStep step)
        {
            if (step.State == TrialwickStepState.Running) step.State = TrialwickStepState.Failed;
            foreach (var child in step.GetChildren()) Fail(child);
        }
    }

    public void AddActiveParentStep(ITrialwickStep step)
    {
        if (!activeParents.Contains(step)) activeParents.Add(step);
    }

    public void RemoveActiveParentStep(ITrialwickStep step) => activeParents.Remove(step);
    public void HandleScenarioStarted() => activeParents.Clear();

    public IReadOnlyList<LogData> GetLogs() => [.. logs];

    public IReadOnlyList<LogData> GetLogs(ITrialwickStep step) =>
        [.. logs.Where(entry => entry.Step == step || entry.StepParents.Any(parent => IsChildStep(parent, step)))];

    static bool IsChildStep(ITrialwickStep parent, ITrialwickStep child) =>
        parent == child || parent.GetChildren().Any(next => IsChildStep(next, child));
}

public sealed class GameTrialwickLogger : TrialwickLogger
{
    protected override int[] IgnoredErrorCodes { get; } = [ErrorCodes.DovuvediIntensity, ErrorCodes.MemoryLeak];
}

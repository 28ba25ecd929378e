using System.Collections;
using System.Globalization;

namespace Kestrine.Automation.Running;

/// <summary>
/// The base of every step. T is the grammar's rule that the step implements. Nothing else connects the two: a new step is a new class.
/// </summary>
public abstract class TrialwickStep<T> : ITrialwickStep where T : ParserRuleContext
{
    [Inject] protected readonly TrialwickVisitor visitor = null!;
    [Inject] protected readonly TrialwickResolver resolver = null!;
    [Inject] protected readonly TrialwickLogger logger = null!;
    [Inject] protected readonly TrialwickValueFactory valueFactory = null!;
    [Inject] protected readonly TrialwickScenarioDefines scenarioDefines = null!;
    [Inject] protected readonly ITrialwickCanvasGetter canvasGetter = null!;
    [Inject] readonly Signal<TrialwickTouchEvent> touchEventSignal = null!;
    [Inject] readonly TrialwickInputSystem inputSystem = null!;
    [Inject] readonly TrialwickCallbackController callbackController = null!;

    ParserRuleContext? context;
    Routine? timeoutCoroutine;

    public virtual TrialwickStepState State
    {
        get;
        set
        {
            field = value;
            if (value == TrialwickStepState.Running) return;
            timeoutCoroutine?.Stop();
            timeoutCoroutine = null;
        }
    }

    public string SourcePath { get; private set; } = "";
    public virtual string Name => ContextText;
    public string ContextText => context?.GetContextText() ?? "";
    public string ContextInfo => context == null ? "" : $"{SourcePath}[{context.Start.Line}]";
    public override string ToString() => ContextText;

    /// <summary>Seconds until the step fails. Negative for no time limit.</summary>
    protected virtual float TimeoutDuration => 30;

    public IReadOnlyList<TrialwickLogger.LogData> GetLogs() => logger.GetLogs(this);
    public virtual ITrialwickStep[] GetChildren() => [];

    public void SetContext(ParserRuleContext context, string sourcePath)
    {
        this.context = context;
        SourcePath = sourcePath;
        State = TrialwickStepState.Inactive;
        if (context is T mine) Setup(mine);
        else LogError("Context is invalid");
    }

    protected virtual void Setup(T context) { }
    protected virtual void RunAction() { }
    protected virtual IEnumerator? RunCoroutineAction() => null;
    public virtual void Stop() { }

    public IEnumerator? Run()
    {
        RunAction();
        var routine = RunCoroutineAction();
        if (routine != null && TimeoutDuration >= 0) timeoutCoroutine = Routine.Start(TimeoutWatch());
        return routine;
    }

    /// <summary>Fails the step when its time is up. While a callback runs, only the time of the callback's own steps counts.</summary>
    IEnumerator TimeoutWatch()
    {
        var isCallbacks = callbackController.CallbackRunning;
        for (double left = TimeoutDuration, last = Time.Unscaled; left > 0; last = Time.Unscaled)
        {
            yield return null;
            if (callbackController.CallbackRunning == isCallbacks) left -= Time.Unscaled - last;
        }
        if (State == TrialwickStepState.Running) LogError(DescribeTimeout());
    }

    /// <summary>Returns the error message for a timeout, which names the open screens.</summary>
    protected virtual string DescribeTimeout() => $"Step timed out - {TimeoutDuration.ToString(CultureInfo.InvariantCulture)}s"
        + $". Open are {string.Join(", ", Finger.OpenScreens.Select(static screen => screen.GetType().Name))}";

    public virtual void Reset()
    {
        State = TrialwickStepState.Inactive;
        foreach (var child in GetChildren()) child.Reset();
    }

    protected void Log(string log) => logger.Log(log, this);
    protected void LogWarning(string log) => logger.LogWarning(log, this);
    protected void LogError(string errorLog)
    {
        State = TrialwickStepState.Failed;
        logger.LogError(errorLog, this);
    }

    protected void ShowTouch(Vector2 viewportPosition) => touchEventSignal.Dispatch(new(viewportPosition, null));

    /// <summary>Shows the tester which object is touched.</summary>
    protected void ShowTouch(SceneObject obj) => touchEventSignal.Dispatch(new(default, obj.Get<UIRect>()));

    /// <summary>Waits in real time, whatever the game's speed.</summary>
    protected static IEnumerator Wait(double secondsToWait)
    {
        for (var end = Time.Unscaled + secondsToWait; Time.Unscaled < end;) yield return null;
    }

    protected static IEnumerator WaitUntil(Func<bool> condition)
    {
        while (!condition()) yield return null;
    }

    protected ITrialwickValue ReadValue(ValueContext? value)
    {
        if (value != null) return valueFactory.CreateFromContext(value);
        LogError("Invalid value - Expecting StringLiteral, DefineLiteral or Number - " + context?.GetText());
        return valueFactory.CreateFromString("");
    }

    protected TrialwickReferenceValue? ReadReferenceValue(ValueContext? value)
    {
        if (ReadValue(value) is TrialwickReferenceValue reference) return reference;
        LogError("Cannot create ReferenceValue from context type " + value?.GetType().FullName);
        return null;
    }

    protected TrialwickObjectPath ReadObjectPath(Object_pathContext? path)
    {
        if (path == null) LogError("Invalid Object Path");
        return new(ReadValue(path?.value()));
    }

    protected static bool ReadOnOrOff(On_or_offContext? context) => context?.ON() != null;

    protected bool InputEnabled => inputSystem.InputEnabled;
}

/// <summary>The base of every condition. T is the grammar's rule that it implements.</summary>
public abstract class TrialwickConditionalStatement<T> : ITrialwickConditionalStatement where T : ParserRuleContext
{
    [Inject] protected readonly TrialwickResolver resolver = null!;
    [Inject] protected readonly TrialwickLogger logger = null!;
    [Inject] protected readonly TrialwickValueFactory valueFactory = null!;

    ITrialwickStep? parentStep;
    ParserRuleContext? context;
    bool isSilent;

    public void SetContext(ParserRuleContext context, ITrialwickStep parentStep)
    {
        this.context = context;
        this.parentStep = parentStep;
        Setup((T)context);
    }

    public void SurpressWarningsAndErrors() => isSilent = true;
    public override string ToString() => context?.GetContextText() ?? "";

    protected virtual void Setup(T context) { }
    protected abstract bool Test();
    public abstract string Explain();

    public bool Resolve()
    {
        var holds = logger.LogErrorsOf(parentStep, Test);
        if (!holds && !isSilent) logger.LogError(Explain(), parentStep);
        return holds;
    }

    protected ITrialwickValue ReadValue(ValueContext value) => valueFactory.CreateFromContext(value);
    protected TrialwickObjectPath ReadObjectPath(Object_pathContext path) => new(ReadValue(path.value()));
}

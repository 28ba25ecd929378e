namespace Kestrine.Automation.Interface;

public sealed class RegisterCallbackStep : TrialwickStep<Register_callback_when_object_activeContext>
{
    [Inject] readonly TrialwickCallbackController callbackController = null!;
    [Inject] readonly Trialwick trialwick = null!;

    readonly List<ITrialwickConditionalStatement> conditionalStatements = [];
    Register_callback_when_object_activeContext place = null!;
    ITrialwickValue callbackScenarioNameValue = null!;
    TrialwickScenarioStep? callbackScenario;

    protected override float TimeoutDuration => -1;
    /// <summary>The state of the callback's scenario. Until the callback is registered, the step's own state.</summary>
    public override TrialwickStepState State { get => callbackScenario?.State ?? base.State; set => base.State = value; }
    public override ITrialwickStep[] GetChildren() => callbackScenario == null ? [] : [callbackScenario];

    protected override void Setup(Register_callback_when_object_activeContext context)
    {
        place = context;
        callbackScenarioNameValue = ReadValue(context.value());
        foreach (var condition in context.conditional()) conditionalStatements.Add(visitor.VisitConditional(condition, this));
    }

    protected override void RunAction()
    {
        // In a loop, the scenario of the previous pass may still be set.
        callbackScenario = null;
        var scenario = trialwick.LoadScenario(callbackScenarioNameValue.GetStringValue(), SourcePath, place);
        Log($"Registering callback: {string.Join(",", conditionalStatements)} => {scenario.SourcePath}.{scenario.Id}");
        callbackController.RegisterCallback(conditionalStatements, scenario);
        callbackScenario = scenario;
    }
}

/// <summary>Removes the callback that plays a certain scenario. The script gives the scenario's name without its file.</summary>
public sealed class RemoveCallbackStep : TrialwickStep<Remove_callbackContext>
{
    [Inject] readonly TrialwickCallbackController callbackController = null!;
    ITrialwickValue callbackScenarioNameValue = null!;

    protected override void Setup(Remove_callbackContext context) => callbackScenarioNameValue = ReadValue(context.value());

    protected override void RunAction()
    {
        Log("Removing callback: " + callbackScenarioNameValue);
        callbackController.RemoveCallback(callbackScenarioNameValue.GetStringValue());
    }
}

/// <summary>Tests the state of an object that is searched for only in the popup layers.</summary>
public sealed class CallbackObjectStateConditional : TrialwickConditionalStatement<Callback_object_state_conditionalContext>
{
    [Inject] readonly ITrialwickCanvasGetter canvasGetter = null!;

    TrialwickObjectPath objectPath = null!;
    TrialwickObjectStateComparer objectStateComparer = null!;

    protected override void Setup(Callback_object_state_conditionalContext context)
    {
        objectStateComparer = TrialwickObjectStateComparer.CreateFromContext(context.object_state(), logger);
        var text = ReadValue(context.value()).GetStringValue();
        var findsInactive = objectStateComparer.TestsIfObjectIsInactive && !text.StartsWith('?');
        objectPath = new(valueFactory.CreateFromString(findsInactive ? "?" + text : text));
    }

    public override string Explain() => $"Among the popups, {objectPath} isn't {objectStateComparer.StateType}";

    protected override bool Test()
    {
        List<SceneObject> found = [.. canvasGetter.GetUICanvas()?.PopupLayers ?? []];
        if (found.Count == 0) return false;
        ObjectFinderUtils.GetComponents(objectPath.GetDynamicPath(), [], found);
        return objectStateComparer.TestObject(found.FirstOrDefault(), logErrors: false);
    }
}

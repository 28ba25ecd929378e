/*
 * Turns a state phrase from a script into one of four expected states and checks scene objects or
 * components against it. CreateFromContext resolves negation once, so the tests only compare the
 * actual state with the wanted one. Both tests report through Answer, which also writes the log.
 */
namespace Kestrine.Automation.Values;

public enum ObjectStateTestType { IsActive = 0, IsInactive = 1, IsEnabled = 2, IsDisabled = 3 }

/// <summary>
/// Tests a state such as "active" or "not enabled". A missing object counts as "not active", but not as "inactive": that state requires
/// an existing object.
/// </summary>
public sealed class TrialwickObjectStateComparer(ObjectStateTestType type, bool failIfObjectDoesntExist, TrialwickLogger logger)
{
    public ObjectStateTestType StateType { get; set; } = type;
    public bool TestsIfObjectIsInactive => StateType is ObjectStateTestType.IsInactive or ObjectStateTestType.IsDisabled;

    public static TrialwickObjectStateComparer CreateFromContext(Object_stateContext context, TrialwickLogger logger)
    {
        var isNegated = context.NOT() != null;
        var isOwnState = (context.ENABLED() ?? context.DISABLED()) != null;
        // Negation flips the wanted state. For "not disabled" the word gives false and the
        // negation turns it to true, so the type becomes IsEnabled.
        var wantsOn = (context.ACTIVE() ?? context.ENABLED()) != null != isNegated;
        var type = (isOwnState, wantsOn) switch
        {
            (true, true) => ObjectStateTestType.IsEnabled,
            (true, false) => ObjectStateTestType.IsDisabled,
            (false, true) => ObjectStateTestType.IsActive,
            (false, false) => ObjectStateTestType.IsInactive,
        };
        // A missing object passes only for "not active" and "not enabled". "inactive" has no
        // negation and "not inactive" wants the object on, so both fail without an object.
        return new(type, failIfObjectDoesntExist: wantsOn || !isNegated, logger);
    }

    /// <param name="logErrors">If false, only a passed test is logged.</param>
    public bool TestObject(SceneObject? obj, bool logErrors)
    {
        if (!obj)
        {
            if (TestsIfObjectIsInactive && !failIfObjectDoesntExist) return true;
            if (logErrors) logger.LogError($"Cannot find object when it should be {StateType}");
            return false;
        }
        // Only "enabled" and "disabled" ignore whether the object's parents are active.
        var isOn = StateType is ObjectStateTestType.IsEnabled or ObjectStateTestType.IsDisabled ? obj.Active : obj.ActiveInHierarchy;
        // An active object under a disabled canvas isn't drawn, so it fails "active". The other
        // three states don't look at the canvas.
        if (isOn && StateType == ObjectStateTestType.IsActive && obj.GetInParents<Canvas>() is { Enabled: false })
            return Answer(false, obj, " is active but its parent canvas is disabled so it's not visible", logErrors);
        return Answer(isOn != TestsIfObjectIsInactive, obj, isOn ? " is active" : " is inactive", logErrors);
    }

    /// <summary>
    /// Compares the component's own Enabled flag for all four states, without looking at its
    /// object's activity.
    /// </summary>
    public bool TestComponent(Component comp, bool logErrors) =>
        Answer(comp.Enabled != TestsIfObjectIsInactive, comp.Object, comp.Enabled ? " is active" : " is inactive", logErrors);

    bool Answer(bool passes, SceneObject obj, string state, bool logErrors)
    {
        if (passes) logger.Log(obj.Name + state);
        else if (logErrors) logger.LogError($"Failed then_object_state_step as {obj.Name}{state}");
        return passes;
    }
}

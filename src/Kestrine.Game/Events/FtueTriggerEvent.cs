namespace Kestrine.Game.Events;

/// <summary>
/// Sent when something has happened that a tutorial may wait for. To learn whether a tutorial reacts, the sender passes a result object.
/// </summary>
public readonly record struct FtueTriggerEvent(
    FtueTriggerEventType EventType, string? TriggerId = null, FtueTriggerEvent.Result? ResultOutput = null)
{
    public FtueTriggerEvent(FtueTriggerEventType eventType, string? triggerId, bool createResult)
        : this(eventType, triggerId, createResult ? new Result() : null) { }

    public FtueTriggerEvent(FtueTriggerEventType eventType, bool createResult) : this(eventType, null, createResult) { }

    /// <summary>Without a triggerable, the event triggers nothing.</summary>
    public FtueTriggerEvent(FtueTriggerableTemplate? triggerable, FtueTriggerEventType eventType)
        : this(triggerable == null ? FtueTriggerEventType.NA : eventType, triggerable?.id) { }

    public sealed class Result
    {
        /// <summary>Whether a tutorial waited for this event.</summary>
        public bool Found;
        /// <summary>Whether the tutorial's actions are done, or there are none.</summary>
        public bool ActionComplete;
        /// <summary>Whether the sender should skip what it usually does next.</summary>
        public bool ShouldCancelNormalFlow;
        public ActionRequest? ActionRan;
        /// <summary>The tutorial's running actions, which the sender can wait for.</summary>
        public Routine? ActionCoroutine => ActionRan?.Output_Coroutine;
    }
}

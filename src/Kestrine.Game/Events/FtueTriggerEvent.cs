namespace Kestrine.Game.Events;

/// <summary>Something happened that a tutorial may wait for. Who must know whether one took over asks for a result.</summary>
public readonly record struct FtueTriggerEvent(
    FtueTriggerEventType EventType, string? TriggerId = null, FtueTriggerEvent.Result? ResultOutput = null)
{
    public FtueTriggerEvent(FtueTriggerEventType eventType, string? triggerId, bool createResult)
        : this(eventType, triggerId, createResult ? new Result() : null) { }

    public FtueTriggerEvent(FtueTriggerEventType eventType, bool createResult) : this(eventType, null, createResult) { }

    /// <summary>No trigger at all without a triggerable.</summary>
    public FtueTriggerEvent(FtueTriggerableTemplate? triggerable, FtueTriggerEventType eventType)
        : this(triggerable == null ? FtueTriggerEventType.NA : eventType, triggerable?.id) { }

    public sealed class Result
    {
        /// <summary>A tutorial waited for this.</summary>
        public bool Found;
        /// <summary>What it does is done, or there is nothing to do.</summary>
        public bool ActionComplete;
        /// <summary>The firer shouldn't go on with what it usually does next.</summary>
        public bool ShouldCancelNormalFlow;
        public ActionRequest? ActionRan;
        /// <summary>What runs in answer; the firer can wait for it.</summary>
        public Routine? ActionCoroutine => ActionRan?.Output_Coroutine;
    }
}

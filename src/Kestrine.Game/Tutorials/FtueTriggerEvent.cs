using System.Collections;

namespace Kestrine.Game.Tutorials;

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

public static class FtueTriggerExtensions
{
    /// <summary>
    /// Lets tutorials have their say in the middle of a sequence. Until they are done, the player can touch things although it locks them.
    /// </summary>
    public static IEnumerator DispatchAndWait(
        this Signal<FtueTriggerEvent>? triggers, InteractionLocker? interactionLocker, FtueTriggerEventType type, string? triggerId = null)
    {
        FtueTriggerEvent trigger = new(type, triggerId, createResult: true);
        triggers?.Dispatch(trigger);
        if (trigger.ResultOutput?.ActionCoroutine is not { } lesson) yield break;
        interactionLocker?.ForceUnlock();
        // Also when the sequence is stopped meanwhile.
        try { yield return lesson; }
        finally { interactionLocker?.ResumeLock(); }
    }
}

namespace Kestrine.Game.Tutorials;

/// <summary>Something happened that a tutorial may wait for. Who must know whether one took over asks for a result.</summary>
public readonly record struct FtueTriggerEvent(FtueTriggerEventType EventType, string? TriggerId = null, FtueTriggerEvent.Result? ResultOutput = null)
{
    public FtueTriggerEvent(FtueTriggerEventType eventType, string? triggerId, bool createResult)
        : this(eventType, triggerId, createResult ? new Result() : null) { }

    public sealed class Result
    {
        public bool Found;
        public bool ActionComplete;
        /// <summary>The firer shouldn't go on with what it usually does next.</summary>
        public bool ShouldCancelNormalFlow;
        /// <summary>What runs in answer; the firer can wait for it.</summary>
        public Routine? ActionCoroutine;
    }
}

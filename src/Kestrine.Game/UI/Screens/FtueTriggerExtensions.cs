using System.Collections;

namespace Kestrine.Game.UI.Screens;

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

using System.Collections;

namespace Kestrine.Game.UI.Screens;

public static class FtueTriggerExtensions
{
    /// <summary>
    /// Triggers tutorials in the middle of a sequence and waits until they end. Meanwhile the player can touch things, although the
    /// sequence locks input.
    /// </summary>
    public static IEnumerator DispatchAndWait(
        this Signal<FtueTriggerEvent>? triggers, InteractionLocker? interactionLocker, FtueTriggerEventType type, string? triggerId = null)
    {
        FtueTriggerEvent trigger = new(type, triggerId, createResult: true);
        triggers?.Dispatch(trigger);
        if (trigger.ResultOutput?.ActionCoroutine is not { } lesson) yield break;
        interactionLocker?.ForceUnlock();
        // The lock is resumed even if the sequence is stopped meanwhile.
        try { yield return lesson; }
        finally { interactionLocker?.ResumeLock(); }
    }
}

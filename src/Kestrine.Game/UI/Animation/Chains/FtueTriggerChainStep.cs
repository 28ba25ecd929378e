using System.Collections;

namespace Kestrine.Game.UI.Animation.Chains;

/// <summary>Triggers tutorials, and waits until they end.</summary>
public sealed class FtueTriggerChainStep : GroupChainStep
{
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? ftueTriggerDispatcher = null;
    [Inject(Optional = true)] readonly InteractionLocker? interactionLocker = null;

    [Authored] string ftueTriggerable = "";

    public string FtueTriggerableString => ftueTriggerable;

    public override IEnumerator Play(SkipOverrideSettings? skipSettings, float speed)
    {
        if (ftueTriggerable == "" || ftueTriggerDispatcher is null)
            yield break;
        IsActive = true;
        yield return ftueTriggerDispatcher.DispatchAndWait(interactionLocker, FtueTriggerEventType.OnTriggerableEntered, ftueTriggerable);
        IsActive = false;
    }
}

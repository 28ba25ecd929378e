using System.Collections;
using Quillon.UI.Animation.Chains;

namespace Kestrine.Screens.Home;

/// <summary>
/// The way to a deluxe song as a short scene: a song played well sends its other version into the box. It leaves by itself.
/// </summary>
public sealed class DeluxeUnlockedStandaloneDialog : UIDialog
{
    [Authored] FlowChain showExplainedFlow = null!;

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        StartRoutine(Explain());
    }

    IEnumerator Explain()
    {
        using (eventBus.LockInteraction("Deluxe Unlock Flow")) yield return showExplainedFlow.PlayCoroutine();
        TryClose();
    }
}

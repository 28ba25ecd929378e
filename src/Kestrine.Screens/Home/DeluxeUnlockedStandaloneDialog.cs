using System.Collections;
using Kestrine.Game.Commands;
using Quillon.UI.Animation.Chains;

namespace Kestrine.Screens.Home;

/// <summary>
/// Explains deluxe songs in a short animation: playing a song well puts its deluxe version into the record box. The dialog closes by
/// itself.
/// </summary>
public sealed class DeluxeUnlockedStandaloneDialog : UIDialog
{
    /// <summary>Says that there are deluxe songs from now on, and then explains them.</summary>
    [Authored] FlowChain showUnlockedFlow = null!;
    [Authored] FlowChain showExplainedFlow = null!;
    /// <summary>Says which medal unlocks a song's deluxe version.</summary>
    [Authored] TamberText unlocksDescription = null!;

    [Inject] readonly DeluxeBeatmapsClient deluxeBeatmapsClient = null!;

    bool showExplained;

    /// <param name="showExplained">Whether the player has asked for the explanation.</param>
    public void Setup(bool showExplained) => this.showExplained = showExplained;

    protected override void OnCreated()
    {
        base.OnCreated();
        unlocksDescription.SetLoc(deluxeBeatmapsClient.GetUnlockText());
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        StartRoutine(Explain());
    }

    IEnumerator Explain()
    {
        var flow = showExplained ? showExplainedFlow : showUnlockedFlow;
        using (eventBus.LockInteraction("Deluxe Unlock Flow")) yield return flow.PlayCoroutine();
        showExplained = false;
        TryClose();
    }
}

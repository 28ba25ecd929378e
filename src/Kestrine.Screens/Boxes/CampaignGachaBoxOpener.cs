using System.Collections;

namespace Kestrine.Screens.Boxes;

/// <summary>A box is being opened, or that is over.</summary>
public readonly record struct CampaignGachaBoxOpenerEvent(bool Open);

/// <summary>Opens boxes, and shows those that were opened and not yet seen. Callbacks come once, when the show is over.</summary>
public sealed class CampaignGachaBoxOpener
{
    [Inject] readonly ICoroutineRunner runner = null!;

    /// <summary>Opens a slot's box when its countdown is over.</summary>
    public void StartOpening(CampaignGachaBoxSlotTemplate slotTemplate, Action? openedCallback = null) => openedCallback?.Invoke(); // empty yet

    /// <summary>Shows again what the player hasn't seen to the end.</summary>
    public void ShowAgain(Transaction? transaction, Action? openedCallback, PostOpenRecordBoxDestinationType postOpenRecordBoxDestination) =>
        ShowForUnseenTransaction(transaction, postOpenRecordBoxDestination, openedCallback);

    public void ShowForUnseenTransaction(Transaction? transaction, PostOpenRecordBoxDestinationType postOpenRecordBoxDestination, Action? openedCallback) =>
        ShowForUnseenTransactionSteps([.. transaction?.FindUnseenStepsOfType<GachaBoxTransactionStep>() ?? []], postOpenRecordBoxDestination, openedCallback);

    public void ShowForUnseenTransactionSteps(
        IReadOnlyList<GachaBoxTransactionStep> gachaBoxTransactionSteps, PostOpenRecordBoxDestinationType postOpenRecordBoxDestination, Action? openedCallback) =>
        runner.StartCoroutine(ShowThenCall(gachaBoxTransactionSteps, openedCallback));

    IEnumerator ShowThenCall(IReadOnlyList<GachaBoxTransactionStep> steps, Action? openedCallback)
    {
        yield return Show(steps);
        openedCallback?.Invoke();
    }

    public IEnumerator Show(IReadOnlyList<GachaBoxTransactionStep> steps)
    {
        // empty yet
        yield break;
    }
}

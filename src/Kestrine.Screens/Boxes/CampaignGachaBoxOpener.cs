using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Home;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Boxes;

/// <summary>
/// Opens boxes, and shows those that were opened and not yet seen. Callbacks come once, when the show is over, also when there was none.
/// </summary>
public sealed class CampaignGachaBoxOpener : IBoxOpener
{
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly ICoroutineRunner runner = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxSystem = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly TransactionStepRewarderHelper transactionStepRewarderHelper = null!;
    [Inject] readonly CurrencyCollector currencyCollector = null!;
    [Inject] readonly GachaBoxOpener gachaBoxOpener = null!;
    [Inject(Optional = true)] readonly PlaySongScreenController? playSongScreenController = null;
    [Inject(Optional = true)] readonly Signal<CampaignGachaBoxOpenerEvent>? openerEvent = null;
    [Inject(Optional = true)] readonly Signal<ShowPopupWithButtonsEvent>? popupSignal = null;
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? ftueTriggers = null;

    /// <summary>Opens a slot's box when its countdown is over.</summary>
    public void StartOpening(
        CampaignGachaBoxSlotTemplate slotTemplate, Action? openedCallback = null, PostOpenRecordBoxDestinationType destination = default) =>
        Open(slotTemplate, new OpenCampaignGachaBox_MorvicAudit(slotTemplate.Root) { slotTemplate = slotTemplate },
            openedCallback, destination);

    /// <summary>Pays for the rest of its countdown.</summary>
    public void SkipOpening(
        CampaignGachaBoxSlotTemplate slotTemplate, Action? openedCallback = null, PostOpenRecordBoxDestinationType destination = default) =>
        Open(slotTemplate, new SkipOpeningOfCampaignGachaBox_MorvicAudit(slotTemplate.Root) { slotTemplate = slotTemplate },
            openedCallback, destination);

    /// <summary>Pays for a box that waits for another one's countdown.</summary>
    public void ForceOpenSlot(
        CampaignGachaBoxSlotTemplate slotTemplate, Action? openedCallback = null, PostOpenRecordBoxDestinationType destination = default) =>
        Open(slotTemplate, new PayToForceOpenCampaignGachaBox_MorvicAudit(slotTemplate.Root) { slotTemplate = slotTemplate },
            openedCallback, destination);

    void Open(
        CampaignGachaBoxSlotTemplate slotTemplate, MorvicCmdAudit audit, Action? openedCallback,
        PostOpenRecordBoxDestinationType destination)
    {
        var opened = CanOpenOrShowDialog(slotTemplate)
            ? morvicClient.ExecuteAndCaptureEvent<Transaction>(audit).Value : null;
        if (opened != null)
        {
            ftueTriggers?.Dispatch(new(FtueTriggerEventType.OnCampaignBoxClaimed));
            // Shows the price in the HUD, if there was one. Currencies from the box are added when the player has seen them.
            screenManager.RequestScreen<CurrencyHUD>(bar =>
            {
                if (bar) bar.UpdateCurrencyToLastSeenValue(campaignGachaBoxSystem.GetCurrencyToSkip());
            });
        }
        ShowForUnseenTransaction(opened, destination, openedCallback);
    }

    public bool CanOpenOrShowDialog(CampaignGachaBoxSlotTemplate slotTemplate) =>
        CanOpenOrShowDialog(campaignGachaBoxSystem.GetGachaBox(slotTemplate), slotTemplate);

    /// <param name="slotTemplate">The slot that the box is in, if any.</param>
    public bool CanOpenOrShowDialog(GachaBoxTO? gachaBox, CampaignGachaBoxSlotTemplate? slotTemplate = null)
    {
        if (gachaBoxSystem.HasSongToGiveFrom(gachaBox, slotTemplate)) return true;
        popupSignal?.Dispatch(new()
        {
            PrefabAsset = Config.GameConfig.UIConfig.Screens.PopupBoxScreen,
            TitleLoc = TamberLang.GetTranslator("campaignGachaBox-nosongs-title"),
            DescriptionLoc = TamberLang.GetTranslator("campaignGachaBox-nosongs-body"),
            ButtonALoc = TamberLang.GetTranslator("campaignGachaBox-nosongs-btn"),
        });
        return false;
    }

    /// <summary>Shows a transaction's boxes, also if an earlier show was interrupted.</summary>
    public void ShowForUnseenTransaction(
        Transaction? transaction, PostOpenRecordBoxDestinationType postOpenRecordBoxDestination, Action? openedCallback) =>
        ShowForUnseenTransactionSteps(
            transaction.GetUnseenTransactionStepsForType<GachaBoxTransactionStep>(), postOpenRecordBoxDestination, openedCallback);

    public void ShowForUnseenTransactionStep(
        GachaBoxTransactionStep gachaBoxTransactionStep, PostOpenRecordBoxDestinationType postOpenRecordBoxDestination,
        Action? openedCallback) =>
        ShowForUnseenTransactionSteps([gachaBoxTransactionStep], postOpenRecordBoxDestination, openedCallback);

    public void ShowForUnseenTransactionSteps(
        IReadOnlyList<GachaBoxTransactionStep> gachaBoxTransactionSteps, PostOpenRecordBoxDestinationType postOpenRecordBoxDestination,
        Action? openedCallback)
    {
        runner.StartCoroutine(ShowThenCall());

        IEnumerator ShowThenCall()
        {
            yield return Show(
                [.. gachaBoxTransactionSteps.Select(static step => new GachaBoxBoxProvider(step))], postOpenRecordBoxDestination);
            openedCallback?.Invoke();
        }
    }

    public IEnumerator Show(
        IReadOnlyList<GachaBoxBoxProvider> boxes, PostOpenRecordBoxDestinationType postOpenRecordBoxDestination = default)
    {
        if (boxes.Count == 0) yield break;

        openerEvent?.Dispatch(new(true));
        try
        {
            if (gachaBoxOpener.CanShow(boxes))
            {
                foreach (var box in boxes) yield return gachaBoxOpener.ShowOpenFor(box, postOpenRecordBoxDestination);
                yield return ShowRest(
                    boxes[^1].Songs[^1], [.. boxes.Select(static box => box.Step?.ParentTransaction).OfType<Transaction>().Distinct()],
                    untilLanded: true);
                yield break;
            }

            OpenCaseFlow? flow = null;
            yield return screenManager.ShowDialog<OpenCaseFlow>(dialog =>
            {
                flow = dialog;
                dialog.Setup(boxes, postOpenRecordBoxDestination);
            });
            if (flow) yield return ShowRest(flow.CurrentBeatmap, flow.Transactions, untilLanded: false);
        }
        finally { openerEvent?.Dispatch(new(false)); }
    }

    /// <summary>Shows the new song and currencies on the screen to which the player returns.</summary>
    IEnumerator ShowRest(BeatmapTemplate? lastBeatmap, IReadOnlyCollection<Transaction> transactions, bool untilLanded)
    {
        if (lastBeatmap != null) playSongScreenController?.TriggerPlaySongScreenCollectedAnimation(lastBeatmap);
        List<CurrencyTransactionStep> paid = [.. transactions.SelectMany(
            static transaction => transaction.FindUnseenStepsOfType<CurrencyTransactionStep>())];
        yield return currencyCollector.CollectCurrencies(null, paid);
        if (untilLanded && paid.Count > 0) yield return currencyCollector.WaitUntilLanded();
        // Coins also fill the slots for boxes, which show that by now.
        transactionStepRewarderHelper.SendTransactionStepsSeenAudit([.. paid, .. transactions.SelectMany(
            static transaction => transaction.FindUnseenStepsOfType<CampaignGachaBoxSlotTransactionStep>())]);
    }
}

public readonly record struct CampaignGachaBoxOpenerEvent(bool Open);

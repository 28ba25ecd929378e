using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Home;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Boxes;

/// <summary>
/// Opens boxes, and shows opened boxes whose content the player hasn't seen yet. Callbacks run once, after everything was shown, or if
/// there was nothing to show.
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

    /// <summary>Opens a slot's box whose countdown has ended.</summary>
    public void StartOpening(
        CampaignGachaBoxSlotTemplate slotTemplate, Action? openedCallback = null, PostOpenRecordBoxDestinationType destination = default) =>
        Open(slotTemplate, new OpenCampaignGachaBox_MorvicAudit(slotTemplate.Root) { slotTemplate = slotTemplate },
            openedCallback, destination);

    /// <summary>Pays for the rest of a box's countdown, and opens the box.</summary>
    public void SkipOpening(
        CampaignGachaBoxSlotTemplate slotTemplate, Action? openedCallback = null, PostOpenRecordBoxDestinationType destination = default) =>
        Open(slotTemplate, new SkipOpeningOfCampaignGachaBox_MorvicAudit(slotTemplate.Root) { slotTemplate = slotTemplate },
            openedCallback, destination);

    /// <summary>Opens a box that is still waiting while another box counts down. The player pays for this.</summary>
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
            // Subtracts the price, if any, from the balance in the HUD. Currencies from the box are added after the player has seen them.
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

    /// <summary>Shows those boxes of a transaction whose contents the player hasn't fully seen yet.</summary>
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
        // Coins also fill the slots for boxes. The slots show them by now, so these steps count as seen, too.
        transactionStepRewarderHelper.SendTransactionStepsSeenAudit([.. paid, .. transactions.SelectMany(
            static transaction => transaction.FindUnseenStepsOfType<CampaignGachaBoxSlotTransactionStep>())]);
    }
}

public readonly record struct CampaignGachaBoxOpenerEvent(bool Open);

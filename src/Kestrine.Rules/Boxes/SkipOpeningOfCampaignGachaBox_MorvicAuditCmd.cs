/*
 * Ends a slot's countdown early, for payment if it is still running. Execute accepts only the
 * first slot in the countdown queue, sets the price and passes it to PaidBoxOpening, which calls
 * OnPaid between payment and claim. After success, the event gets the balance changes and the
 * transaction is completed.
 */
using System.Globalization;

namespace Kestrine.Rules.Boxes;

/// <summary>
/// Opens a box for a price that depends on the rest of its countdown. If the countdown has ended in the meantime, this is free.
/// </summary>
sealed class SkipOpeningOfCampaignGachaBox_MorvicAuditCmd(
    CampaignGachaBoxesSystem campaignGachaBoxes, PaidBoxOpening paidOpening, IMorvicAnalytics analytics, IMorvicEventDispatcher events)
    : AuditCommand<SkipOpeningOfCampaignGachaBox_MorvicAudit>
{
    public override MorvicResult Execute(SkipOpeningOfCampaignGachaBox_MorvicAudit audit)
    {
        if (audit.slotTemplate is not { } slot) return MorvicResult.CreateFail(ErrorCodes.NullObject, "Slot template is null.");
        var now = audit.timestamp;
        if (campaignGachaBoxes.GetGachaBox(slot)?.box is not { } box)
            return MorvicResult.CreateFail(ErrorCodes.CampaignGachaBoxesNotReadyToOpen,
                $"Trying to skip of campaign gacha box slot that doesn't have a valid BoxTO - {slot.id}");
        // This check also accepts a slot within the skip threshold whose countdown no longer runs,
        // so a request that arrives just after the end isn't refused.
        if (!campaignGachaBoxes.IsCountingDownWithSkipThresholdWindow(slot, now)) return Fail("Not in the counting down state");
        if (!campaignGachaBoxes.IsFirstInCountingDownQueue(slot, now)) return Fail("Not first in the countdown queue");

        var isRunning = campaignGachaBoxes.IsCountingDown(slot, now);
        Logger.LogCh("CampaignGachaBoxes", "Progressing with skip. isCountingDown =", isRunning,
            ", isCountingDownWithSkipThreshold =", true, ", shouldPaySkipCost =", isRunning, ", audit.timestamp.ticks:", now.Ticks);
        // For example, a slot that passes the window check but has stopped counting down costs 0.
        // The result still has the status Success and a currency, because Cmd_Open rejects a price
        // without success.
        var price = isRunning ? campaignGachaBoxes.GetAmountToSkip(slot, now)
            : new(CampaignGachaBoxesSystem.AmountToSkipStatus.Success, 0, campaignGachaBoxes.GetCurrencyToSkip());
        var result = paidOpening.Cmd_Open(slot, price, "Skipping box:", OnPaid, out var transaction);
        if (!result.IsSuccessful) return result;
        events.Dispatch(new CampaignGachaBoxSlotOpenEvent(slot, box, true, AuditHelpers.GetBalanceChanges(transaction), 0));
        transaction!.Complete();
        return MorvicResult.SuccessfulResult;

        void OnPaid()
        {
            if (analytics.Enabled) analytics.Track(campaignGachaBoxes.GenerateAnalyticsEventForSkipOpening(price.Amount, slot, box));
            // Done before the box is opened: coins in it may begin another countdown, which this payment doesn't cover.
            if (campaignGachaBoxes.IsAutoQueueEnabled()) campaignGachaBoxes.Cmd_SkipTimeForOtherCampaignBoxes(slot, price.DurationToSkip);
        }

        // The ticks are logged beside the date because the formatted date leaves out fractions of
        // a second.
        MorvicResult Fail(string reason) => MorvicResult.CreateFail(ErrorCodes.CampaignGachaBoxesSkippingFailed,
            string.Create(CultureInfo.InvariantCulture, $"{reason}, therefore cannot skip. Audit timestamp: {now}, ticks:{now.Ticks}"));
    }
}

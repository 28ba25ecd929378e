/*
 * Sells the immediate opening of a slot that holds a box but isn't counting down. Execute checks
 * the slot, gets the price and leaves payment and claim to PaidBoxOpening, which calls Report in
 * between. Once that succeeds, Execute completes the transaction and dispatches the event.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Boxes;

/// <summary>Opens a box that waits behind another one, for the price of its whole countdown.</summary>
sealed class PayToForceOpenCampaignGachaBox_MorvicAuditCmd(
    CampaignGachaBoxesSystem campaignGachaBoxes, PaidBoxOpening paidOpening, UserCurrencies userCurrencies, IMorvicAnalytics analytics,
    IMorvicEventDispatcher events)
    : AuditCommand<PayToForceOpenCampaignGachaBox_MorvicAudit>
{
    public override MorvicResult Execute(PayToForceOpenCampaignGachaBox_MorvicAudit audit)
    {
        if (audit.slotTemplate is not { } slot) return MorvicResult.CreateFail(ErrorCodes.NullObject, "Slot template is null.");
        if (campaignGachaBoxes.GetGachaBox(slot)?.box is not { } box)
            return MorvicResult.CreateFail(ErrorCodes.CampaignGachaBoxesNotReadyToOpen,
                $"Trying to skip of campaign gacha box slot that doesn't have a valid BoxTO - {slot.id}");
        // A running countdown is refused because its price depends on the time left, which the
        // skip command handles.
        if (campaignGachaBoxes.IsCountingDown(slot, audit.timestamp))
            return MorvicResult.CreateFail(
                ErrorCodes.CampaignGachaBoxesSkippingFailed, "This box is counting down, therefore cannot force open.");

        var price = campaignGachaBoxes.GetAmountToForceOpen(slot);
        var result = paidOpening.Cmd_Open(slot, price, "Force skipping box:", analytics.Enabled ? Report : null, out var transaction);
        if (!result.IsSuccessful) return result;
        // Cmd_Open sets the transaction before it can return success, so it isn't null here.
        transaction!.Complete();
        events.Dispatch(new CampaignGachaBoxSlotForceOpenedEvent(slot, box, AuditHelpers.GetBalanceChanges(transaction), price.Amount));
        return MorvicResult.SuccessfulResult;

        // Runs after the price is taken and before the box is claimed, so the balance added to the
        // event is the one after payment.
        void Report()
        {
            var evt = new MorvicAnalyticEvent(PurchaseEvent)
                .Add(Item, "forceOpen")
                .Add(ItemQuantity, 1)
                .Add(CurrencySpendType, price.Currency?.id)
                .Add(RecordBox_Slot_Prefix + slot.id, box.idLabel)
                .Add(CurrencySpendAmount, price.Amount);
            userCurrencies.AddCurrencyBalanceAnalytic(price.Currency, evt);
            analytics.Track(evt);
        }
    }
}

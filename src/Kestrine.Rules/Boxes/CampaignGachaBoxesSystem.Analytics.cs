/*
 * Describes the slots and the price of a skipped countdown for analytics. GetBoxIdsForAnalytic
 * walks the active slots and turns each into a name and a text through Describe;
 * AddBoxIdsIntoAnalytic passes these on to an event. The state is read at the moment of the call,
 * so call these methods before a command changes the slots if the earlier state is wanted.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Boxes;

public sealed partial class CampaignGachaBoxesSystem
{
    public void AddBoxIdsIntoAnalytic(MorvicAnalyticEvent analyticEvent, CampaignGachaBoxSlotTemplate? specificSlot = null) =>
        GetBoxIdsForAnalytic((name, value) => analyticEvent.Add(name, value), specificSlot);

    /// <summary>
    /// Calls back for each slot with its name for analytics and a description of its box, or only for <paramref name="specificSlot"/> if it
    /// isn't null.
    /// </summary>
    public void GetBoxIdsForAnalytic(Action<string, string>? callback, CampaignGachaBoxSlotTemplate? specificSlot = null)
    {
        if (callback == null) return;
        foreach (var slot in GetActiveSlots())
            if (slot.template is { } template && (specificSlot == null || template == specificSlot))
                callback(RecordBox_Slot_Prefix + template.id, Describe(slot));
    }

    /// <summary>
    /// Only builds the event; sending it is left to the caller. The box comes as an argument and is
    /// left out if null, while the end of the countdown is looked up from the slot.
    /// </summary>
    public MorvicAnalyticEvent GenerateAnalyticsEventForSkipOpening(
        int amountToSkip, CampaignGachaBoxSlotTemplate template, GachaBoxTemplate? boxTemplate)
    {
        var evt = new MorvicAnalyticEvent(PurchaseEvent)
            .Add(Item, "skipTimer")
            .Add(ItemQuantity, 1)
            .Add(CurrencySpendType, GetCurrencyToSkip()?.id)
            .Add(CurrencySpendAmount, amountToSkip)
            .Add(RecordBox_EndTime, DateUtils.ToUnixMs(GetCountdownEndTime(template)));
        if (boxTemplate != null) evt.Add(RecordBox_Slot_Prefix + template.id, boxTemplate.idLabel);
        userCurrencies.AddCurrencyBalanceAnalytic(GetCurrencyToSkip(), evt);
        return evt;
    }

    /// <summary>
    /// A slot without a box gives "empty" at an amount of 0 and "inprogress" from 1 on. With a box,
    /// the first state that applies wins, so a claimable box is never reported as counting down,
    /// and "locked" is what remains.
    /// </summary>
    string Describe(CampaignGachaBoxSlotTO slot)
    {
        if (slot.gachaBox?.box is not { } box) return slot.currentAmount < 1 ? "empty" : "inprogress";
        var state =
            CanBeClaimed(slot.template) ? "canbeclaimed"
            : IsCountingDown(slot, Now) ? "countingdown"
            : CanCountdownBegin(slot.template) ? "canbegincountdown"
            : "locked";
        return $"{box.idLabel}:{state}";
    }
}

namespace Kestrine.Rules.Boxes;

public sealed partial class CampaignGachaBoxesSystem
{
    public void AddBoxIdsIntoAnalytic(MorvicAnalyticEvent analyticEvent, CampaignGachaBoxSlotTemplate? specificSlot = null) =>
        GetBoxIdsForAnalytic((name, value) => analyticEvent.Add(name, value), specificSlot);

    /// <summary>Says of every slot, or of one, which box it holds and how far that is.</summary>
    public void GetBoxIdsForAnalytic(Action<string, string>? callback, CampaignGachaBoxSlotTemplate? specificSlot = null)
    {
        if (callback == null) return;
        foreach (var slot in GetActiveSlots())
            if (slot.template is { } template && (specificSlot == null || template == specificSlot))
                callback($"record_box_slot_{template.id}", Describe(slot));
    }

    public MorvicAnalyticEvent GenerateAnalyticsEventForSkipOpening(
        int amountToSkip, CampaignGachaBoxSlotTemplate template, GachaBoxTemplate? boxTemplate)
    {
        var evt = new MorvicAnalyticEvent("ig.purchase")
            .Add("ig_item", "skipTimer")
            .Add("ig_item_quantity", 1)
            .Add("ig_currency_type_spend", GetCurrencyToSkip()?.id)
            .Add("ig_currency_quantity_spend", amountToSkip)
            .Add("record_box_end_time", DateUtils.ToUnixMs(GetCountdownEndTime(template)));
        if (boxTemplate != null) evt.Add($"record_box_slot_{template.id}", boxTemplate.idLabel);
        userCurrencies.AddCurrencyBalanceAnalytic(GetCurrencyToSkip(), evt);
        return evt;
    }

    string Describe(CampaignGachaBoxSlotTO slot)
    {
        if (slot.gachaBox?.box is not { } box) return slot.currentAmount < 1 ? "empty" : "inprogress";
        var state = CanBeClaimed(slot.template) ? "canbeclaimed"
            : IsCountingDown(slot, Now) ? "countingdown"
            : CanCountdownBegin(slot.template) ? "canbegincountdown" : "locked";
        return $"{box.idLabel}:{state}";
    }
}

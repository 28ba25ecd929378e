namespace Kestrine.Rules.Boxes;

// Fills the slots with the currency that playing earns.
public sealed partial class CampaignGachaBoxesSystem
{
    public enum CanContributeState { CanContribute = 0, CantContributeSlotsFull = 1, CantContributeNoMoreSongs = 2 }

    public bool CanContributeToSlots() => CanContributeToSlotsState() == CanContributeState.CanContribute;

    public CanContributeState CanContributeToSlotsState()
    {
        if (GetActiveSlots().TrueForAll(IsFull)) return CanContributeState.CantContributeSlotsFull;
        return slots.HasNextGachaBoxForSlots() ? CanContributeState.CanContribute : CanContributeState.CantContributeNoMoreSongs;
    }

    /// <summary>Returns the slot that is filled next: the fullest of those that aren't full yet.</summary>
    public CampaignGachaBoxSlotTO? GetNextActiveSlot() =>
        GetActiveSlots().Where(slot => !IsFull(slot) && !slot.countingDown).MaxBy(slot => slot.currentAmount);

    /// <summary>
    /// Distributes an amount over the slots. Whatever doesn't fit into them is ignored. The player's balance isn't changed here.
    /// </summary>
    public void Cmd_AddCurrency(
        CurrencyDefinition? currency, int amount, Transaction? transaction, TransactionStep? parentStep, RewardSource? rewardSource,
        RewardSystemOptions options)
    {
        if (currency == null)
        {
            Logger.ErrorCh(Channel, ErrorCodes.NullRef, "Trying to add null currency to the Campaign Gacha Boxes");
            return;
        }
        if (!IsCurrencyForCampaignGachaBoxes(currency))
        {
            Logger.ErrorCh(Channel, ErrorCodes.CampaignGachaBoxesProcessingWrongCurrency,
                "Trying to add invalid currency to the Campaign Gacha Boxes -", currency.id);
            return;
        }
        Logger.LogCh(Channel, "Adding currency to boxes:", currency.idLabel, ", amount:", amount, ", RewardSource:", rewardSource,
            ", canContribute:", CanContributeToSlots());
        if (!slots.HasNextGachaBoxForSlots()) slots.Cmd_RefreshNextGachaBox();
        if (!CanContributeToSlots())
        {
            Logger.LogCh(Channel, "Not adding because canContribute is false.");
            return;
        }
        if (amount < 1)
        {
            // Rewards of 0 are configured on purpose.
            if (amount < 0)
                Logger.ErrorCh(Channel, ErrorCodes.CampaignGachaBoxesZeroOrNegativeAmount,
                    "Trying to give 0 or less to Campaign Gacha Boxes -", currency.id, ", amount =", amount);
            return;
        }

        slots.Cmd_SetRequiredForAnyEmptySlots();
        var boxesBefore = slots.Data.numBoxesAllocated;
        while (amount > 0 && CanContributeToSlots() && GetNextActiveSlot() is { } slot)
        {
            var before = slot.currentAmount;
            var gained = Math.Min(slot.requiredAmount - before, amount);
            amount -= gained;
            Logger.LogCh(Channel, "Adding to slot:", slot.template?.idLabel, ", before:", before, ", required:", slot.requiredAmount,
                ", going to give:", gained, ", left to give:", amount);
            if (slot.template is { } template)
                transaction?.AddStep(new CampaignGachaBoxSlotTransactionStep(template, gained, before), parentStep, rewardSource);
            slots.Cmd_AddProgressToSlot(slot, gained);
        }
        Logger.LogCh(Channel, amount == 0 ? "No more left to give. Finishing." : "Cannot contribute to slots anymore. Finishing.");
        // A slot that is now full may have got a box with the last song, which another slot's box would have given.
        if (slots.Data.numBoxesAllocated != boxesBefore) Cmd_EnsureGachaBoxesAreValid();
    }
}

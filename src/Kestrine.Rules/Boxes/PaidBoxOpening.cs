namespace Kestrine.Rules.Boxes;

/// <summary>Opens a slot's box for a price. Everything that could fail is checked before the player pays.</summary>
sealed class PaidBoxOpening(
    CampaignGachaBoxesSystem campaignGachaBoxes, UserCurrencies userCurrencies, HardGates hardGates, GameConfig gameConfig,
    IMorvicEventDispatcher events)
{
    /// <param name="what">For the log.</param>
    /// <param name="onPaid">Called before the box opens.</param>
    /// <param name="transaction">Holds the price and what was in the box. The caller completes it.</param>
    public MorvicResult Cmd_Open(
        CampaignGachaBoxSlotTemplate slot, CampaignGachaBoxesSystem.AmountToSkipResult price, string what, Action? onPaid,
        out Transaction? transaction)
    {
        transaction = null;
        if (!price.IsSuccess())
            return MorvicResult.CreateFail(ErrorCodes.CampaignGachaBoxesSkippingFailed,
                $"Skip failed due to the skip amount calculation. Status:{price.Status}");
        var check = campaignGachaBoxes.CheckOpening(slot);
        if (!check.IsSuccessful) return check;
        if (!userCurrencies.CanAfford(price.Currency, price.Amount))
            return MorvicResult.CreateFail(ErrorCodes.CanNotAfford, "Can't afford campaign gacha box skip cost.");

        transaction = campaignGachaBoxes.CreateTransaction(campaignGachaBoxes.GetGachaBox(slot)!);
        if (price.Currency != null) userCurrencies.TryDecrease(price.Currency, price.Amount, transaction);
        // The payment isn't shown: the player has just agreed to it.
        transaction.FindUnseenStepOfType<CurrencyTransactionStep>()?.Cmd_SetSeen(events);
        Logger.LogCh("CampaignGachaBoxes", what, slot.idLabel, ", using currency:", price.Currency?.idLabel, ", amount:", price.Amount);
        onPaid?.Invoke();
        var claim = campaignGachaBoxes.Cmd_ClaimGachaBoxSlot(slot, transaction);
        if (!claim.IsSuccess()) return claim.CreateMorvicResult();
        var passTime = campaignGachaBoxes.GetHardGatePassTimeForUnlockingTime(price.DurationToSkip);
        if (passTime > TimeSpan.Zero)
            hardGates.Cmd_ConsumeHardGatePassReward(new(gameConfig.Root) { duration = passTime }, transaction, null);
        return MorvicResult.SuccessfulResult;
    }
}

/*
 * Opens the box in a slot and works out what it costs to skip its countdown. CheckOpening and
 * CheckClaim only look, while Cmd_ClaimGachaBoxSlot checks again, empties the slot and then gives
 * the rewards through a transaction. The price methods return a status with the price and take no
 * payment. A caller therefore settles the countdown or the payment itself before it claims.
 */
using System.Globalization;

namespace Kestrine.Rules.Boxes;

// Opens a box when its countdown has ended, or for a price.
public sealed partial class CampaignGachaBoxesSystem
{
    /// <summary>
    /// NullRef is 0, so a default ClaimResult counts as a failure.
    /// </summary>
    public enum ClaimStatus { NullRef = 0, SongLegalStatus = 1, Success = 2, NoBeatmaps = 3, NotEnoughLikedSongs = 4 }
    /// <summary>
    /// Success is 0 here, unlike in ClaimStatus, so a default AmountToSkipResult reads as a success
    /// with a price of 0. Create failures with an explicit status.
    /// </summary>
    public enum AmountToSkipStatus
    {
        Success = 0, FailedNullSlot = 1, FailedNotCountingDown = 2, FailedCountdownFinished = 3, FailedIsCountingDown = 4,
    }

    /// <summary>
    /// CheckClaim sets ErrorString only for SongLegalStatus, where it holds the id of the song that
    /// isn't approved.
    /// </summary>
    public readonly record struct ClaimResult(ClaimStatus Status, string? ErrorString = null)
    {
        public bool IsSuccess() => Status == ClaimStatus.Success;

        /// <summary>
        /// NullRef has no arm of its own and ends in the last one, as would a status added later.
        /// </summary>
        public MorvicResult CreateMorvicResult() => Status switch
        {
            ClaimStatus.Success => MorvicResult.SuccessfulResult,
            ClaimStatus.SongLegalStatus => MorvicResult.CreateFail(
                ErrorCodes.SongLegalStateDisabled,
                "Trying to open a gacha box with a song reward that is removed:" + (ErrorString ?? "{null}")),
            ClaimStatus.NoBeatmaps =>
                MorvicResult.CreateFail(ErrorCodes.NullObject, "Trying to claim a box but there was no beatmaps in it."),
            ClaimStatus.NotEnoughLikedSongs => MorvicResult.CreateFail(
                ErrorCodes.NotEnoughLikedBeatmapsToOpen, "Trying to claim a wishlist box but user doesn't have enough liked beatmaps."),
            _ => MorvicResult.CreateFail(ErrorCodes.NullObject, "Trying to claim a box but there was a null somewhere."),
        };
    }

    /// <summary>
    /// Amount, Currency and DurationToSkip have meaning only on success. Failures leave them at 0,
    /// null and zero, so check the status first.
    /// </summary>
    public readonly record struct AmountToSkipResult(
        AmountToSkipStatus Status, int Amount = 0, CurrencyDefinition? Currency = null, TimeSpan DurationToSkip = default)
    {
        public bool IsSuccess() => Status == AmountToSkipStatus.Success;
    }

    /// <summary>Whether the slot's box can be opened. Commands check this before they change anything.</summary>
    public MorvicResult CheckOpening(CampaignGachaBoxSlotTemplate slot)
    {
        // A missing box and missing songs are tested before CheckClaim because they have their own
        // error codes here. CheckClaim would report both as NullObject.
        if (GetGachaBox(slot) is not { } box)
            return MorvicResult.CreateFail(ErrorCodes.CampaignGachaBoxesNotReadyToOpen, $"Slot {slot.id} has no box to open.");
        if (!gachaBoxSystem.HasSongToGiveFrom(box, slot))
            return MorvicResult.CreateFail(ErrorCodes.CampaignGachaBoxesNoSongsLeftInCurrentBox,
                $"No more songs left to give in current venue - {slot.id}");
        return CheckClaim(slot).CreateMorvicResult();
    }

    /// <summary>Checks everything that could keep the slot's box from being opened.</summary>
    public ClaimResult CheckClaim(CampaignGachaBoxSlotTemplate? template)
    {
        if (slots.GetSlotTO(template) is not { } slot)
        {
            Logger.ErrorCh(Channel, ErrorCodes.NullRef, "Trying to reset a campaign gacha box slot that doesn't exist -", template?.id);
            return new(ClaimStatus.NullRef);
        }
        if (slot.gachaBox is not { } box)
        {
            Logger.ErrorCh(Channel, ErrorCodes.NullRef, "Trying to claim a null gacha box");
            return new(ClaimStatus.NullRef);
        }

        // Comes before the search for songs, so that a box that lacks likes is reported as such
        // and not as one without songs.
        if (LacksLikes(box))
        {
            Logger.WarnWithCode(Channel, ErrorCodes.NotEnoughLikedBeatmapsToOpen,
                "Not enough liked beatmaps to open box -", box.box?.idLabel);
            return new(ClaimStatus.NotEnoughLikedSongs);
        }
        if (!gachaBoxSystem.HasSongToGiveFrom(box, template)) return new(ClaimStatus.NoBeatmaps);
        // Stops at the first song that isn't approved, so the result names one song even if
        // several are affected.
        foreach (var beatmap in box.GetSongsToGive())
            if (!beatmap.IsApproved())
                return new(ClaimStatus.SongLegalStatus, beatmap?.id.ToString(CultureInfo.InvariantCulture) ?? "null");
        return new(ClaimStatus.Success);
    }

    /// <param name="transaction">Null to let the claim create and complete its own.</param>
    public ClaimResult Cmd_ClaimGachaBoxSlot(CampaignGachaBoxSlotTemplate? template, Transaction? transaction)
    {
        // Checked before the first change, so that a refusal leaves the slot, the counter and the
        // transaction as they were.
        var check = CheckClaim(template);
        if (!check.IsSuccess()) return check;
        var slot = slots.GetSlotTO(template)!;
        var box = slot.gachaBox!;
        var ownTransaction = transaction == null;
        transaction ??= CreateTransaction(box);

        // Added before the rewards, since the cards and a replacement reward are attached to this
        // step as their parent.
        GachaBoxTransactionStep step = new(box);
        transaction.AddStep(step, null, transaction.Source);
        // Read before the slot is reset, because the analytics for a card choice need it
        // afterwards.
        var countdownEnd = slot.countingDownEndTime;
        // The slot is emptied before its box is given, since systems that react to the rewards must not find the box there.
        slots.Cmd_ResetSlot(slot);
        slots.Cmd_SetRequiredForAnyEmptySlots();
        userCurrencies.NumGoldDiscBoxesOpened++;
        Logger.LogCh(Channel, "Opening box. Slot id:", template!.idLabel, ", gachaBox id:", box.box?.idLabel ?? "NULL",
            ", now opened number of boxes:",
            userCurrencies.NumGoldDiscBoxesOpened);
        // Such a box gets its contents only now: songs are drawn first, then cards, and only if
        // both leave it without rewards is a replacement given. Other boxes were filled earlier,
        // so at most their cards still have to be claimed.
        if (box.box?.PopulationSetting == GachaBoxPopulationSettingType.WhenOpened)
        {
            gachaBoxSystem.EvaluateGachaBoxBeatmaps(box);
            cardGachaBoxes.Cmd_PopulateCards(box, step, allowAutoClaim: true);
            cardGachaBoxes.SendChoiceAnalyticIfRequired(box, template, countdownEnd);
            if (!box.IsRewardsPopulated() && !TryGiveReplacement(transaction, step)) return new(ClaimStatus.NoBeatmaps);
        }
        else if (box.IsCardRewards()) cardGachaBoxes.Cmd_TryAutoClaimNonChoiceCards(box, step);
        // Must follow the drawing above, since the songs of a box filled on opening aren't known
        // before it.
        foreach (var beatmap in box.GetSongsToGive())
        {
            Logger.LogCh(Channel, "Giving song:", beatmap.idLabel);
            unlockSongProcess.Cmd_UnlockSong(beatmap, BeatmapRewardSource.VinylRecordBox, transaction, null);
        }
        // A transaction that was passed in stays open, so that its owner can add further steps and
        // complete it.
        if (ownTransaction) transaction.Complete();
        return new(ClaimStatus.Success);
    }

    /// <summary>
    /// Labels the transaction with the box's id for analytics. A caller that passes this
    /// transaction to the claim has to complete it.
    /// </summary>
    public Transaction CreateTransaction(GachaBoxTO box)
    {
        var transaction = rewardSystem.CreateTransaction(RewardSource.CampaignGachaBox);
        transaction.Analytics_RewardSourceString = box.box?.idLabel;
        return transaction;
    }

    public CurrencyDefinition? GetCurrencyToSkip() => Settings.boxOpeningSkipCurrency;

    /// <summary>The price for skipping the rest of a countdown.</summary>
    public AmountToSkipResult GetAmountToSkip(CampaignGachaBoxSlotTemplate? template, DateTime now)
    {
        if (Find(template, nameof(GetAmountToSkip)) is not { } slot) return new(AmountToSkipStatus.FailedNullSlot);
        var timeLeft = slot.countingDownEndTime - now;
        // A countdown that ends exactly now has finished, so there is nothing left to pay for.
        // This is tested first to tell it from a slot that isn't counting down.
        if (slot.countingDown && timeLeft <= TimeSpan.Zero) return new(AmountToSkipStatus.FailedCountdownFinished);
        return IsCountingDown(slot, now) ? PriceOf(slot, timeLeft) : new(AmountToSkipStatus.FailedNotCountingDown);
    }

    /// <summary>The price of a whole countdown, for a box that waits behind another one.</summary>
    public AmountToSkipResult GetAmountToForceOpen(CampaignGachaBoxSlotTemplate? template)
    {
        if (Find(template, nameof(GetAmountToForceOpen)) is not { } slot) return new(AmountToSkipStatus.FailedNullSlot);
        // A box that can be claimed or is already counting down is refused, since the first costs
        // nothing and the second is priced by GetAmountToSkip for the time left.
        if (CanBeClaimed(template)) return new(AmountToSkipStatus.FailedCountdownFinished);
        if (IsCountingDown(slot, Now)) return new(AmountToSkipStatus.FailedIsCountingDown);
        // Without a box template the duration is zero, which GetSkipCost still prices at 1 or
        // more.
        return PriceOf(slot, slot.gachaBox?.box?.CampaignBoxCountdownDuration ?? default);
    }

    /// <summary>
    /// False for every failed status too, so it doesn't prove that the player has too little
    /// currency.
    /// </summary>
    public bool CanAffordSkip(CampaignGachaBoxSlotTemplate? template, DateTime now) =>
        GetAmountToSkip(template, now) is { Status: AmountToSkipStatus.Success } price
            && userCurrencies.CanAfford(price.Currency, price.Amount);

    /// <summary>The price for skipping the given time. At least 1.</summary>
    public int GetSkipCost(GachaBoxTO? box, TimeSpan timeLeft)
    {
        // An empty override counts as none, so the general costs apply to it as they do to a
        // missing box.
        var costs = box?.box?.openingSkipCostsOverride is { Length: > 0 } own ? own : Settings.boxOpeningSkipCosts;
        return Math.Max(1, CurrencyConversions.ConvertFromTimeSpan(costs, timeLeft));
    }

    /// <summary>How long a player may go on playing with full slots after paying to skip a countdown of this length.</summary>
    public TimeSpan GetHardGatePassTimeForUnlockingTime(TimeSpan timeSpan)
    {
        if (!featureFlags.HardGatePassFromChestSkipping || !featureFlags.HardGateEnabled || timeSpan <= TimeSpan.Zero) return TimeSpan.Zero;
        // The entry with the highest minimum that the time reaches wins, whatever their order.
        // With minimums of 1 and 4 hours, 5 hours gives the pass of the 4-hour entry, exactly 1
        // hour that of the 1-hour entry, and 30 minutes none.
        return Settings.hardGatePassRewardByChestDurations.Where(entry => timeSpan >= entry.min).MaxBy(entry => entry.min)?.duration
            ?? TimeSpan.Zero;
    }

    /// <summary>
    /// Shared by both price methods, which differ only in the duration: the time left or the whole
    /// countdown.
    /// </summary>
    AmountToSkipResult PriceOf(CampaignGachaBoxSlotTO slot, TimeSpan duration) =>
        new(AmountToSkipStatus.Success, GetSkipCost(slot.gachaBox, duration), GetCurrencyToSkip(), duration);

    /// <summary>Gives the replacement for a box for which there are no songs left.</summary>
    bool TryGiveReplacement(Transaction transaction, TransactionStep? parentStep)
    {
        // On false nothing was added, and the claim ends with NoBeatmaps. Otherwise the reward
        // joins the given transaction, which isn't completed here.
        if (gachaBoxSystem.TryFindSongReplacementReward() is not { } replacement) return false;
        rewardSystem.AddRewardFromTemplate(replacement, transaction, parentStep);
        return true;
    }
}

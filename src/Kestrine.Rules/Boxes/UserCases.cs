/*
 * Keeps the player's card counts and the number of cards each case needs, both stored in the
 * profile. OnSessionStarted creates the missing requirements, which Cmd_ClaimCard then reads. A
 * claim records the old counts in its transaction step, adds the cards, and repeatedly gives a
 * reward, takes the cards and raises the requirement. The last seen counts are read back from
 * those recorded steps while the player hasn't seen them yet.
 */
namespace Kestrine.Rules.Boxes;

/// <summary>The player's cards. Enough cards of one kind open their case, which needs more cards each time.</summary>
public sealed class UserCases(MyProfileTO profileTO)
{
    const string Channel = "Cases";

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly CasesSystem cases = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly LiveOpsBundlesSystem liveOpsBundles = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly UserRandoms userRandoms = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    /// <summary>
    /// A new object is also assigned to the profile, so changes made through Data are changes to
    /// the profile.
    /// </summary>
    public CasesTO Data { get; } = profileTO.cases ??= new(profileTO.Root);

    /// <summary>Despite the name, the number of boxes of cards that were filled so far.</summary>
    public int NumCasesOpened => Data.numCasesOpened;

    public void OnSessionStarted()
    {
        // Only cases without an entry get one, so progress already made is kept. A case with no
        // configured counts gets -1, which keeps the loop in Cmd_ClaimCard from ever opening it.
        foreach (var caseTemplate in gameConfig.CaseSettings.allCardBoxes)
            if (Find(Data.countRequiredToOpenCase, caseTemplate) == null)
                Data.countRequiredToOpenCase.Add(
                    Create(caseTemplate, caseTemplate.countRequiredToOpenCase is [var first, ..] ? first : -1));
    }

    public int GetCardCountForCase(CaseTemplate? caseTemplate) => Find(Data.cards, caseTemplate)?.count ?? 0;

    public CaseAndCountTO? GetCardAndCount(CardTemplate? card) =>
        card == null ? null : Data.cards.Find(entry => entry.caseTemplate?.card == card);

    /// <summary>-1 if unknown.</summary>
    public int GetCardCountRequiredToOpenCase(CaseTemplate? caseTemplate)
    {
        if (caseTemplate == null) return -1;
        if (Find(Data.countRequiredToOpenCase, caseTemplate) is { } entry) return entry.count;
        Logger.ErrorCh(Channel, ErrorCodes.Cases_NoRequiredCountForCaseTemplate, "No count specified for CaseTemplate:", caseTemplate.id);
        return -1;
    }

    /// <summary>
    /// Returns how many cards the case will need after it was opened <paramref name="fromCurrentDelta"/> more times. After the last
    /// configured number, the number stays the same.
    /// </summary>
    public int GetCardCountRequiredToOpenCase(CaseTemplate? caseTemplate, int existingRequireAmount, int fromCurrentDelta)
    {
        // Without configured counts there is nothing to advance to: the existing amount stays,
        // raised to 0 if negative. A null case gives 0.
        if (caseTemplate?.countRequiredToOpenCase is not { Length: > 0 } amounts)
            return caseTemplate == null ? 0 : Math.Max(0, existingRequireAmount);
        var index = Array.IndexOf(amounts, existingRequireAmount);
        // An amount that isn't in the list has no position to advance from. It is kept if
        // positive, otherwise the first configured count applies.
        if (index < 0) return existingRequireAmount > 0 ? existingRequireAmount : amounts[0];
        // With counts [2, 4, 10], an amount of 4 and a delta of 1 give 10. From 10 the index is
        // capped at the last entry, so the result is 10 again.
        return amounts[Math.Min(index + fromCurrentDelta, amounts.Length - 1)];
    }

    /// <summary>The number of cards that the player was shown last. Displays count up from there.</summary>
    public int GetLastSeenCardCountForCase(CaseTemplate? caseTemplate) =>
        caseTemplate?.card == null ? 0 : FindLastSeen(caseTemplate.card, step => step.CardsBefore) ?? GetCardCountForCase(caseTemplate);

    public int GetLastSeenCardCountRequiredToOpenCase(CaseTemplate? caseTemplate) =>
        caseTemplate?.card == null
            ? 0 : FindLastSeen(caseTemplate.card, step => step.RequiredCardsBefore) ?? GetCardCountRequiredToOpenCase(caseTemplate);

    /// <summary>Adds the cards, and opens their case as often as there are enough cards.</summary>
    public void Cmd_ClaimCard(CardAndCountTO? cardToAdd, CardsClaimedTransactionStep claimTransactionStep)
    {
        if (cardToAdd?.card is not { } card)
        {
            Logger.ErrorCh(Channel, ErrorCodes.NullObject, "Trying to add null card.");
            return;
        }
        if (card.currency != null)
        {
            Logger.ErrorCh(Channel, ErrorCodes.Cases_AttemptingToAddCurrencyCardToCase,
                "Attempted to add a card with currency type. This needs to be handled outside.");
            return;
        }
        // A card that belongs to no case is dropped here, before any count or transaction step
        // changes.
        if (cases.GetCaseForCard(card) is not { } caseTemplate) return;

        var held = Find(Data.cards, caseTemplate);
        if (held == null) Data.cards.Add(held = Create(caseTemplate, 0));
        var required = GetCardCountRequiredToOpenCase(caseTemplate);
        // Both counts must be recorded before the cards are added, since FindLastSeen uses them as
        // the starting point for displays.
        claimTransactionStep.CardsBefore.Add(new(Data.Root) { card = card, count = held.count });
        claimTransactionStep.RequiredCardsBefore.Add(new(Data.Root) { card = card, count = required });
        held.count += cardToAdd.count;
        var source = claimTransactionStep.Source;
        events.Dispatch(new CardsReceivedEvent(card, cardToAdd.count, source == RewardSource.VideoAdBonusCardsReward, source));

        // One claim can open the case several times. With counts [2, 4, 10], 1 card held and 9
        // added, the 10 cards pay 2, then 4, and the last 4 stay because 10 are needed next. The
        // check for a positive requirement prevents an endless loop, as subtracting 0 or -1 would
        // never use up the cards. TryGiveReward comes last because it already gives the reward.
        while (required > 0 && held.count >= required && TryGiveReward(caseTemplate, claimTransactionStep))
        {
            held.count -= required;
            events.Dispatch(new CardsConsumedEvent(caseTemplate, card, required));
            Cmd_RaiseRequiredCount(caseTemplate);
            // Must be read again after the raise, or the next round would charge the old price.
            required = GetCardCountRequiredToOpenCase(caseTemplate);
        }
        liveOpsBundles.Cmd_NewCardsReceived();
    }

    public void Cmd_CaseDropped(CardPickerTemplate? pickerUsed) => Data.numCasesOpened++;

    /// <summary>
    /// Compares ids rather than template objects. A null case finds nothing.
    /// </summary>
    static CaseAndCountTO? Find(List<CaseAndCountTO> entries, CaseTemplate? caseTemplate) =>
        caseTemplate == null ? null : entries.Find(entry => entry.caseTemplate_id == caseTemplate.id);

    CaseAndCountTO Create(CaseTemplate caseTemplate, int count) => new(Data.Root) { caseTemplate = caseTemplate, count = count };

    /// <summary>
    /// Takes the card's first entry among the unseen steps. If two unseen claims recorded 3 and
    /// then 5, the result is 3. Null means that no unseen step has the card, and callers then use
    /// the current count.
    /// </summary>
    int? FindLastSeen(CardTemplate card, Func<CardsClaimedTransactionStep, List<CardAndCountTO>> getCounts) =>
        userTransactions.GetUnseenSteps<CardsClaimedTransactionStep>().SelectMany(getCounts)
            .FirstOrDefault(entry => entry.card == card)?.count;

    /// <summary>
    /// Gives the case's reward, or a replacement if no song is left. False if there is nothing at all to give: the player then keeps the
    /// cards.
    /// </summary>
    bool TryGiveReward(CaseTemplate caseTemplate, TransactionStep parentStep)
    {
        // A case without a box counts as rewarded, so its cards are still taken and its
        // requirement still rises.
        if (caseTemplate.gachaBoxToGenerate is not { } box) return true;
        GachaBoxTO gachaBox = new(Data.Root) { box = box };
        gachaBoxSystem.EvaluateGachaBoxBeatmaps(gachaBox, new MorvicRandom(userRandoms.GetNextRandomSongSeed()));
        // The box is given only if the draw put rewards in it. Like the replacement below, it
        // joins the claim's transaction under the claim's step.
        if (gachaBox.IsRewardsPopulated())
        {
            GachaBoxRewardTO reward = new(Data.Root) { Source = RewardSource.CaseCards, GachaBox = gachaBox };
            rewardSystem.AddRewardFromTO(reward, parentStep.ParentTransaction, parentStep, overrideRewardSource: RewardSource.CaseCards);
            return true;
        }
        if (gachaBoxSystem.TryFindSongReplacementReward() is not { } replacement) return false;
        rewardSystem.AddRewardFromTemplate(
            replacement, parentStep.ParentTransaction, parentStep, overrideRewardSource: RewardSource.CaseCards);
        return true;
    }

    void Cmd_RaiseRequiredCount(CaseTemplate caseTemplate)
    {
        if (Find(Data.countRequiredToOpenCase, caseTemplate) is not { } entry)
        {
            Logger.ErrorCh(
                Channel, ErrorCodes.Cases_NoRequiredCountInProfile, "No required count in profile for CaseTemplate:", caseTemplate.id);
            return;
        }
        // The stored count is first moved onto the configured list, so that its position can be
        // found and advanced by one. With counts [5, 10, 20], a stored 7 becomes 10 and the next
        // requirement is 20.
        var next = GetCardCountRequiredToOpenCase(caseTemplate, FindConfiguredCount(caseTemplate, entry.count), 1);
        if (next == 0)
            Logger.ErrorCh(Channel, ErrorCodes.Cases_ErrorCalculatingNextAmountRequired,
                "Error calculating next required amount for CaseTemplate:", caseTemplate.id);
        else entry.count = next;
    }

    /// <summary>
    /// Returns the count if it is still configured, else the next larger configured count, or the last one if all are smaller.
    /// </summary>
    static int FindConfiguredCount(CaseTemplate caseTemplate, int count)
    {
        var amounts = caseTemplate.countRequiredToOpenCase;
        if (amounts.Length == 0 || amounts.Contains(count)) return count;
        // Takes the first count that is large enough, which is the next larger one only if the
        // list is in ascending order. With [5, 10, 20], 7 gives 10, and 30 finds none and gives
        // 20.
        var index = Array.FindIndex(amounts, amount => amount >= count);
        return index < 0 ? amounts[^1] : amounts[index];
    }
}

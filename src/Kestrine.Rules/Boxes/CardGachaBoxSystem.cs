namespace Kestrine.Rules.Boxes;

/// <summary>
/// Fills boxes with cards: either those that the configuration fixes, or cards for one or more cases, drawn by weight. Gives no more cards
/// than the player can use.
/// </summary>
public sealed partial class CardGachaBoxSystem
{
    const string Channel = "Cases";
    const int MinCaseWeight = 1;

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserRandoms userRandoms = null!;
    [Inject] readonly UserDebugData userDebugData = null!;
    [Inject] readonly UserCases userCases = null!;
    [Inject] readonly CasesSystem cases = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly IMorvicAnalytics analytics = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    /// <summary>For developers: whether boxes may hold more cards than the player can use.</summary>
    public bool Debug_IgnoreBoxCountChecking { get; set; }

    public CaseSettings CaseSettings => gameConfig.CaseSettings;

    /// <param name="parentGachaBoxStep">The step of the box being opened.</param>
    /// <param name="allowAutoClaim">Cards that need no choice are claimed at once, under that step.</param>
    public void Cmd_PopulateCards(GachaBoxTO gachaBoxTO, GachaBoxTransactionStep? parentGachaBoxStep, bool allowAutoClaim)
    {
        if (gachaBoxTO.box?.DropCards is not { } dropCards) return;
        MorvicRandom random = new(userRandoms.GetNextRandomSongSeed());
        CardSelectionTO selection = new(gachaBoxTO.Root) { seed = random.Seed1 };
        gachaBoxTO.cardSelection = selection;
        var isLiveOpsBundle = parentGachaBoxStep?.Source == RewardSource.LiveOpsBundle;

        if (dropCards.fixedCards.Length > 0)
        {
            foreach (var fixedCard in dropCards.fixedCards) AddCards(selection, fixedCard.card, fixedCard.count, isLiveOpsBundle);
            selection.needsToChoose = dropCards.fixedCardsIsChoice && selection.cardOptions.Count > 1;
            selection.cardPicker = dropCards.fixedOptions.FirstOrDefault();
            if (selection.cardPicker == null) Logger.ErrorCh(Channel, ErrorCodes.NullObject, "Tried to make a cardPicker but it was null.");
        }
        else Drop(gachaBoxTO.box, dropCards, selection, random, isLiveOpsBundle);

        userCases.Cmd_CaseDropped(selection.cardPicker);
        if (allowAutoClaim && parentGachaBoxStep != null) Cmd_TryAutoClaimNonChoiceCards(gachaBoxTO, parentGachaBoxStep);
    }

    public int CalculateCardCount(MorvicRandom random, CardPickerTemplate picker)
    {
        if (userDebugData.GetCardCaseForceAmount() is var forced and not 0)
            return Math.Max(Math.Min(forced, picker.cardsMax), picker.cardsMin);
        if (picker.cardAmountProbability is { entries.Length: > 0 } table
            && WeightedRandoms.ChooseFromWeight(
                table.entries, entry => entry.weight, random) is { cardAmount: not 0 } entry) return entry.cardAmount;
        return random.Range(picker.cardsMin, picker.cardsMax + 1);
    }

    /// <summary>Applies the case's multiplier to the number of cards drawn.</summary>
    public int GetModifiedCardCount(CaseTemplate caseTemplate, int pickerCardCount) =>
        pickerCardCount > 0 && caseTemplate.dropCountMultiplier > 0 ? Multiply(caseTemplate, pickerCardCount) : pickerCardCount;

    public bool CanGiveAllCards(CardTemplate? cardTemplate, int amount)
    {
        if (cardTemplate == null) return false;
        if (cardTemplate.GiveDeluxeSong && !(featureFlags.DeluxeModeEnabled && deluxeBeatmaps.IsDeluxeFeatureUnlocked())) return false;
        return cardTemplate.currency != null || CalculateUsefulCount(cardTemplate, amount) == amount;
    }

    /// <summary>Whether every card in a filled box can still be given.</summary>
    public bool CalculateIsValid(GachaBoxTO? gachaBoxTO) =>
        gachaBoxTO?.cardSelection?.cardOptions.TrueForAll(option => cases.CanGetMoreCardsOfType(option.card)) != false;

    /// <summary>Whether a box of this kind could be filled now.</summary>
    public bool CalculateCanDropAnyCard(GachaBoxTemplate? gachaBox)
    {
        if (gachaBox?.DropCards is not { } dropCards) return true;
        return dropCards.fixedCards.Length > 0
            ? dropCards.fixedCards.All(fixedCard => cases.CanGetMoreCardsOfType(fixedCard.card))
            : GetAvailableCases().Exists(available => dropCards.fixedOptions.Length > 0 || !available.card!.GiveLikedSong);
    }

    void Drop(GachaBoxTemplate box, CardGachaBoxOptions dropCards, CardSelectionTO selection, MorvicRandom random, bool isLiveOpsBundle)
    {
        var available = GetAvailableCases();
        if (PickRandomCase(available, random) is not { } drawn)
        {
            Logger.ErrorCh(
                Channel, ErrorCodes.CardGachaBoxInvalidCardSelection, "We were not able to find any card boxes to give", box.idLabel);
            return;
        }
        if (PickRandomPicker(dropCards, random, available.Count, drawn) is not { } picker)
        {
            Logger.ErrorCh(Channel, ErrorCodes.CardGachaBoxInvalidCardSelection, "We were not able to find any picker to use. Gacha box:",
                box.idLabel);
            return;
        }

        selection.cardPicker = picker;
        var count = CalculateCardCount(random, picker);
        for (var type = 1; ; type++)
        {
            AddCards(selection, drawn.card, GetModifiedCardCount(drawn, count), isLiveOpsBundle);
            available.Remove(drawn);
            if (type >= picker.numCardTypes || PickRandomCase(available, random) is not { } next) break;
            drawn = next;
        }
        selection.needsToChoose = picker.allowChoice && selection.cardOptions.Count > 1;
    }

    /// <summary>Returns the cases in the configuration's order, since the draw depends on it.</summary>
    List<CaseTemplate> GetAvailableCases() => [.. CaseSettings.allCardBoxes.Where(box =>
        box?.card != null && (box.pickWeight > 0 || box.fixedPickProbability > 0) && cases.CanGetMoreCasesOfType(box))];

    /// <summary>Draws a case: by fixed probabilities first, and for the remaining probability by weight.</summary>
    static CaseTemplate? PickRandomCase(List<CaseTemplate> availableCases, MorvicRandom random)
    {
        if (availableCases.Count == 0) return null;
        var roll = random.GetFloat();
        var sum = 0f;
        foreach (var available in availableCases)
        {
            sum += available.fixedPickProbability;
            if (roll < sum) return available;
        }
        return WeightedRandoms.ChooseFromWeight(availableCases, available => Math.Max(MinCaseWeight, available.pickWeight), random);
    }

    CardPickerTemplate? PickRandomPicker(CardGachaBoxOptions dropCards, MorvicRandom random, int variety, CaseTemplate firstCase)
    {
        if (dropCards.fixedOptions.FirstOrDefault(IsUsable) is { } fixedOption) return fixedOption;
        var weighted = Array.FindAll(CaseSettings.cardPickers, picker => picker.pickWeight > 0);
        var candidates = Array.FindAll(weighted, IsUsable);
        // If no picker finds enough cases, the picker that needs the fewest kinds of cards is used.
        if (candidates.Length == 0) return dropCards.fixedOptions.Concat(weighted).MinBy(picker => picker.numCardTypes);
        if (variety > 1 && firstCase.forceOtherOptionsOnDrop && candidates.Any(HasOtherOptions))
            candidates = Array.FindAll(candidates, HasOtherOptions);
        return WeightedRandoms.ChooseFromWeight(candidates, picker => picker.pickWeight, random);

        bool IsUsable(CardPickerTemplate picker) =>
            variety >= picker.numCardTypes
                && variety >= picker.numCardTypes + (long)Math.Max(-1, CaseSettings.minCardVarietyRequiredToOfferChoices - 2);
        static bool HasOtherOptions(CardPickerTemplate picker) => picker.numCardTypes > 1;
    }

    void AddCards(CardSelectionTO selection, CardTemplate? card, int count, bool isLiveOpsBundle)
    {
        if (card == null) return;
        var canAdd = isLiveOpsBundle && featureFlags.GiveLiveOpsCardsEvenIfNoSong
            ? CanGiveAllCards(card, count) : cases.CanGetMoreCardsOfType(card);
        if (canAdd) selection.cardOptions.Add(new(selection.Root) { card = card, count = CalculateUsefulCount(card, count) ?? count });
    }

    /// <summary>
    /// Returns how many of <paramref name="count"/> cards the player can use: enough for every possible opening of their case, and a few
    /// more that don't suffice for another one. Null means no limit.
    /// </summary>
    int? CalculateUsefulCount(CardTemplate card, int count)
    {
        // Cards that give currency are useful in any number.
        if (count < 1 || card.currency != null || cases.GetCaseForCard(card) is not { } box || cases.GetAllUnlockData(box) is not { } data)
            return null;
        if (Debug_IgnoreBoxCountChecking) return count;
        var boxesPossible = card.GiveLikedSong ? 1 : data.AvailableSongsWithAllocatedRemoved.Count;
        var firstRequired = userCases.GetCardCountRequiredToOpenCase(box);
        var held = userCases.GetCardCountForCase(box);
        var remaining = count;
        var total = 0;
        var opened = 0;
        while (opened < boxesPossible && remaining > 0)
        {
            var need = GetNeed(opened);
            if (need <= 0) Logger.WarnCh(Channel, "Requirement for Card Case", card.idLabel, "should be positive but it's", need);
            var used = Math.Clamp(need, 0, remaining);
            remaining -= used;
            total += used;
            opened++;
        }
        return total + Math.Min(remaining, Math.Max(0, GetNeed(opened) - 1));

        int GetNeed(int opening) => userCases.GetCardCountRequiredToOpenCase(box, firstRequired, opening) - (opening == 0 ? held : 0);
    }

    static int Multiply(CaseTemplate caseTemplate, int count) =>
        Math.Max(caseTemplate.dropCountAdjMin, Math.Max(1, MorvicMath.CeilToInt(caseTemplate.dropCountMultiplier * count)));
}

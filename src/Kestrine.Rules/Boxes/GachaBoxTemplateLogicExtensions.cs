namespace Kestrine.Rules.Boxes;

/// <summary>Queries for the kind of a box, and for the choices that the player has to make when it is opened.</summary>
public static class GachaBoxTemplateLogicExtensions
{
    public static bool TestIsCardBox(this GachaBoxTemplate? box) => box?.DropCards != null;
    /// <summary>Whether the box may hold cards for a collection. Currency comes as cards, too, but isn't collected.</summary>
    public static bool TestMayHoldCardsToCollect(this GachaBoxTemplate? box) =>
        box?.DropCards is { fixedCards: var cards }
            && (cards.Length == 0 || cards.Any(static fixedCard => fixedCard.card?.currency == null));
    /// <summary>Whether the box gives songs that the player has liked.</summary>
    public static bool TestIsWishlistBox(this GachaBoxTemplate? box) => box.AnyGroup(group => group.LikedSongs);
    public static bool TestIsDeluxeBox(this GachaBoxTemplate? box) => box.AnyGroup(group => group.DeluxeSongs);
    public static bool TestIsVenueBox(this GachaBoxTemplate? box) => box.AnyGroup(group => group.RecordBoxesInfo.Count > 0);
    public static bool TestPicksFromCurrentVenue(this GachaBoxTemplate? box) => box.AnyGroup(group => group.CurrentVenueSongs);
    /// <summary>Whether the box's possible songs change when the player reaches another venue.</summary>
    public static bool TestDependsOnVenue(this GachaBoxTemplate? box) =>
        box.AnyGroup(group => group.AvailableSongs || group.LockedSongs || group.CurrentVenueSongs);

    public static bool IsRewardsPopulated(this GachaBoxTO? gachaBox) =>
        gachaBox?.box?.BeatmapPicker != null ? gachaBox.beatmapSelection?.beatmaps.Count > 0 : gachaBox.IsCardRewards();

    /// <summary>Whether the box's contents are still to be drawn, since it is only filled when it is opened.</summary>
    public static bool IsToFill(this GachaBoxTO? gachaBox) =>
        gachaBox?.box?.PopulationSetting == GachaBoxPopulationSettingType.WhenOpened && !gachaBox.IsRewardsPopulated();

    public static bool IsCardRewards(this GachaBoxTO? gachaBox) => gachaBox?.cardSelection?.cardOptions.Count > 0;

    public static bool PopulatedRewardHasOptions(this GachaBoxTO? gachaBox) =>
        gachaBox?.cardSelection is { needsToChoose: true, cardOptions.Count: > 1 };

    public static bool PopulatedRewardHasWishlistCard(this GachaBoxTO? gachaBox) =>
        gachaBox?.cardSelection?.cardOptions.Exists(option => option.card is { GiveLikedSong: true }) == true;

    /// <summary>Whether the box holds a wild card, which becomes a card of a case that the player chooses.</summary>
    public static bool PopulatedRewardHasWildCards(this GachaBoxTO? gachaBox) => gachaBox.PopulatedRewardChoiceIsWildCard(0);

    public static bool PopulatedRewardHasUserInteraction(this GachaBoxTO? gachaBox) =>
        gachaBox.PopulatedRewardHasOptions() || gachaBox.PopulatedRewardHasWishlistCard() || gachaBox.PopulatedRewardHasWildCards();

    public static CardAndCountTO? GetCardAndCountAtIndex(this GachaBoxTO? gachaBox, int choiceIndex) =>
        choiceIndex >= 0 && choiceIndex < gachaBox?.cardSelection?.cardOptions.Count
            ? gachaBox.cardSelection.cardOptions[choiceIndex] : null;

    public static bool PopulatedRewardChoiceIsWishlistCard(this GachaBoxTO? gachaBox, int choiceIndex) =>
        gachaBox.GetCardAndCountAtIndex(choiceIndex)?.card is { GiveLikedSong: true };

    public static CaseTemplate[]? GetWildCardChoicesForOption(this GachaBoxTO? gachaBox, int choiceIndex) =>
        gachaBox.GetCardAndCountAtIndex(choiceIndex)?.card?.CaseChoices;

    public static bool PopulatedRewardChoiceIsWildCard(this GachaBoxTO? gachaBox, int choiceIndex) =>
        gachaBox.GetWildCardChoicesForOption(choiceIndex) is { Length: > 0 };

    static bool AnyGroup(this GachaBoxTemplate? box, Predicate<BeatmapPickerSelectionGroupTemplate> test) =>
        box?.BeatmapPicker?.SelectionGroups.Exists(test) == true;
}

public static class GachaBoxTOLogicExtensions
{
    public static bool TestIsWishlistBox(this GachaBoxTO? boxTO) => boxTO?.box.TestIsWishlistBox() == true;
    public static bool TestIsDeluxeBox(this GachaBoxTO? boxTO) => boxTO?.box.TestIsDeluxeBox() == true;

    /// <summary>Empty if the box's songs are options, of which the player chooses one later.</summary>
    public static List<BeatmapTemplate> GetSongsToGive(this GachaBoxTO box) =>
        box.beatmapSelection is { beatmapsAreOptions: false } selection ? selection.beatmaps : [];
}

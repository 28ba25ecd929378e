namespace Kestrine.Rules.Boxes;

// How many songs are left to win, and what boxes give if there are none.
public sealed partial class GachaBoxSystem
{
    public int GetNumCampaignSongsLeft() => CountUnowned(campaignSongs.AllBeatmapsInUserCampaign);

    /// <summary>Counts the campaign's songs left to win, without those that wait in boxes or are reserved by purchases.</summary>
    public int GetNumCampaignSongsLeftUsingSongsInBoxes()
    {
        CalculateCampaignSongsAndAllocatedSongs(out var campaignBeatmaps, out _);
        return CountUnowned(campaignBeatmaps);
    }

    /// <summary>
    /// Counts the campaign's songs that are left to win and aren't reserved. Subtracts those needed for boxes that are only filled when
    /// they are opened.
    /// </summary>
    public int GetNumCampaignSongsLeftMinusAllocated(CampaignGachaBoxSlotTemplate? slotToIgnore = null) =>
        Math.Max(0, GetNumCampaignSongsLeftUsingSongsInBoxes() - campaignGachaBoxes.GetNumBeatmapsFromPopulateOnOpenBoxes(slotToIgnore));

    public bool HaveEnoughSongsLeftInCampaign() =>
        GetNumCampaignSongsLeftMinusAllocated() + deluxeBeatmaps.GetNumDeluxeSongsLeftToUnlock() > 0;

    /// <summary>Whether opening the slot's box would give anything.</summary>
    public bool HasSongToGiveFrom(GachaBoxTO? gachaBoxTO, CampaignGachaBoxSlotTemplate? slotUsed) =>
        gachaBoxTO?.box is { } box && (!box.TestIsCardBox() && !IsFilledLater(box) || CanFill(box, slotUsed));

    /// <summary>
    /// Whether the box has something to give. It needn't be in a slot. Songs that were drawn for it must still be winnable.
    /// </summary>
    public bool HasSongToGiveFromGachaBoxTO(GachaBoxTO? gachaBoxTO, CampaignGachaBoxSlotTemplate? slotToIgnore = null)
    {
        if (gachaBoxTO.IsCardRewards()) return cardGachaBoxes.CalculateIsValid(gachaBoxTO);
        if (gachaBoxTO?.box is { } box && IsFilledLater(box)) return CanFill(box, slotToIgnore);
        return gachaBoxTO?.beatmapSelection is { beatmaps.Count: > 0 } selection && selection.beatmaps.TrueForAll(CanBeWon);
    }

    /// <summary>Whether a box that isn't generated yet would have something to give.</summary>
    public bool HasSongToGiveFromGachaBox(GachaBoxTemplate? gachaBox) =>
        gachaBox != null
            && (IsFilledLater(gachaBox) || gachaBox.TestIsCardBox() ? CanFill(gachaBox, null) : HasPool(gachaBox.BeatmapPicker));

    public bool IsGachaBoxRewardValid(GachaBoxRewardTemplate? rewardTemplate) =>
        Ask(rewardTemplate?.GachaBox?.BeatmapPicker)?.IsValid() == true;

    public bool CanGiveReplacementReward(GachaBoxRewardTemplate? gachaBoxRewardTemplate) =>
        TryCreateReplacementRewardTemplate(gachaBoxRewardTemplate) != null;

    /// <summary>Returns the reward that replaces a box of songs: the configuration's own template, not a copy.</summary>
    public BaseRewardTemplate? TryCreateReplacementRewardTemplate(GachaBoxRewardTemplate? gachaBoxRewardTemplate) =>
        gachaBoxRewardTemplate?.GachaBox?.BeatmapPicker == null ? null : TryFindSongReplacementReward();

    public BaseRewardTemplate? TryFindSongReplacementReward() =>
        gameConfig.CaseSettings.songRewardReplacements.FirstOrDefault(rewardSystem.HasContentToBeRewarded);

    internal bool CanBeWon(BeatmapTemplate beatmap) => campaignSongs.IsUserPlayable(beatmap) && !userBeatmaps.IsOwned(beatmap);

    bool CanFill(GachaBoxTemplate box, CampaignGachaBoxSlotTemplate? slot)
    {
        if (box.TestIsCardBox()) return cardGachaBoxes.CalculateCanDropAnyCard(box);
        return box.TestIsWishlistBox() ? GetNumCampaignSongsLeftMinusAllocated(slot) > 0 : HasPool(box.BeatmapPicker);
    }

    bool HasPool(BeatmapPickerTemplate? picker) => Ask(picker)?.beatmapPool.Count > 0;

    /// <summary>Draws songs with a fixed seed, only to check what could be drawn.</summary>
    BeatmapSelectionTO? Ask(BeatmapPickerTemplate? picker) =>
        picker == null ? null : beatmapPicker.Evaluate(picker, new MorvicRandom(0), null);

    int CountUnowned(IEnumerable<BeatmapTemplate> beatmaps) => beatmaps.Count(beatmap => !userBeatmaps.IsOwned(beatmap));
}

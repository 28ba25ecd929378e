/*
 * Decides conditions about songs: those the player owns, has played, has graded or has selected,
 * those left to unlock, and the campaign they come from. The counting handles go through the owned
 * songs, filter each by the item's criteria, and compare the resulting number with the item's
 * target. A criterion that isn't set lets all songs through. The other handles compare a single
 * value or state.
 */
namespace Kestrine.Rules.Checks;

sealed class RequireBeatmapsOwnedCountHandle(UserBeatmaps userBeatmaps) : PredicateHandle<RequireBeatmapsOwnedCount>
{
    protected override bool IsMet(RequireBeatmapsOwnedCount item) =>
        ComparisonUtils.Compare(item.comparer, userBeatmaps.Songs.Count(owned => Counts(item, owned)), item.count);

    /// <summary>
    /// All criteria must hold for a song to count. With both grades set, it counts songs that have
    /// reached minGrade but not yet belowGrade.
    /// </summary>
    static bool Counts(RequireBeatmapsOwnedCount item, BeatmapTO owned) =>
        IsAmong(item.difficulties, owned.template.GetDifficulty())
        && ComparisonUtils.Matches(item.isDeluxe, owned.template.GetBeatmapType() == BeatmapVariantType.Promode)
        && (item.minGrade == null || owned.HasAlreadyAchievedGrade(item.minGrade))
        && (item.belowGrade == null || !owned.HasAlreadyAchievedGrade(item.belowGrade))
        && (item.rewardSource == BeatmapRewardSource.NA || owned.RewardedSource == item.rewardSource);
}

sealed class RequireBeatmapsPlayedCountHandle(UserBeatmaps userBeatmaps) : PredicateHandle<RequireBeatmapsPlayedCount>
{
    protected override bool IsMet(RequireBeatmapsPlayedCount item) =>
        ComparisonUtils.Compare(item.numPlaysComparer, userBeatmaps.Songs.Sum(owned => GetPlays(item, owned)), item.numPlays);

    /// <summary>
    /// Returns what one song adds to the sum. The cases are tried in order: reachedEndOnly comes
    /// before countUniquePerSong, and the genre matters only if neither is set. A song played 7
    /// times adds 7, or 1 if songs are counted once.
    /// </summary>
    static int GetPlays(RequireBeatmapsPlayedCount item, BeatmapTO owned)
    {
        if (!IsAmong(item.requiredDifficulty, owned.template.GetDifficulty())) return 0;
        if (item.ignoreTutorialSongs && owned.RewardedSource == BeatmapRewardSource.FTUETempSong) return 0;
        if (item.reachedEndOnly) return owned.HasReachedEndBefore() ? 1 : 0;
        if (item.countUniquePerSong) return owned.PlayedCount > 0 ? 1 : 0;
        // If the item's genre has no tag, no song can match it, and each adds 0.
        return item.genre == null || item.genre.GenreTag is { } tag && owned.template?.Song?.GenreTags_id.Contains(tag.id) == true
            ? owned.PlayedCount : 0;
    }
}

sealed class RequireGradesCountHandle(UserBeatmaps userBeatmaps) : PredicateHandle<RequireGradesCount>
{
    /// <summary>
    /// A song counts once, however many of the listed grades it has achieved. With no grades
    /// listed, the count is 0.
    /// </summary>
    protected override bool IsMet(RequireGradesCount item) =>
        ComparisonUtils.Compare(item.ComparisonOperator, userBeatmaps.Songs.Count(owned =>
        IsAmong(item.RequiredBeatmapDifficulties, owned.template.GetDifficulty()) && item.Grades.Exists(owned.HasAlreadyAchievedGrade)),
        item.Count);
}

/// <summary>Checks the song that the player has selected to play.</summary>
sealed class RequireSelectedBeatmapHandle(
    FrontendStateData frontendState, UserBeatmaps userBeatmaps) : PredicateHandle<RequireSelectedBeatmap>
{
    protected override bool IsMet(RequireSelectedBeatmap item)
    {
        var selected = frontendState.SelectedBeatmap;
        // Null if the player doesn't own the selected song. It then has 0 plays, counts as not
        // deluxe whatever its type, and fails any specific reward source.
        var owned = userBeatmaps.GetOwnedBeatmap(selected);
        return (item.isBeatmap == null || item.isBeatmap == selected)
            && ComparisonUtils.Compare(item.numPlaysComparer, owned?.PlayedCount ?? 0, item.numPlays)
            && (item.isDifficulty == null || item.isDifficulty == selected.GetDifficulty())
            && ComparisonUtils.Matches(item.isDeluxe, owned != null && selected.GetBeatmapType() == BeatmapVariantType.Promode)
            && (item.rewardSource == BeatmapRewardSource.NA || owned?.RewardedSource == item.rewardSource);
    }
}

sealed class RequireSelectedFtueSongIsHandle(UserBeatmaps userBeatmaps) : PredicateHandle<RequireSelectedFtueSongIs>
{
    protected override bool IsMet(RequireSelectedFtueSongIs item) => item.Beatmap == userBeatmaps.Data.selectedFtueBeatmap;
}

sealed class RequireOwnedDisabledSongsHandle(UserBeatmaps userBeatmaps) : AbstractRequirementItemHandleT<RequireOwnedDisabledSongs>
{
    /// <summary>
    /// Both limits are inclusive, and a limit of zero or less is off. With a minimum of 2 and a
    /// maximum of 5, counts from 2 to 5 pass. Each limit has its own text, so the player's side of
    /// the range can be told from the failure.
    /// </summary>
    protected override void ProcessRequirement(RequirementContext context, RequireOwnedDisabledSongs requirement)
    {
        var count = userBeatmaps.GetDisabledBeatmapCount();
        if (requirement.minDisabledSongsOwned > 0 && count < requirement.minDisabledSongsOwned)
            context.MarkFailed(requirement, "Not enough disabled songs owned");
        if (requirement.maxDisabledSongsOwned > 0 && count > requirement.maxDisabledSongsOwned)
            context.MarkFailed(requirement, "Too many disabled songs owned");
    }
}

sealed class RequireWishlistCountHandle(LikedBeatmapsSystem likedBeatmaps) : PredicateHandle<RequireWishlistCount>
{
    /// <summary>
    /// The liked songs system decides how many are enough, so the item only says which answer it
    /// wants.
    /// </summary>
    protected override bool IsMet(RequireWishlistCount item) =>
        ComparisonUtils.Matches(item.selectedEnough, likedBeatmaps.HasEnoughLikedSongsToOpen());
}

sealed class RequireDeluxeAvailabilityHandle(DeluxeBeatmaps deluxeBeatmaps) : PredicateHandle<RequireDeluxeAvailability>
{
    protected override bool IsMet(RequireDeluxeAvailability item) =>
        ComparisonUtils.Compare(item.unlockableCountComparer, deluxeBeatmaps.UnlockableDeluxeBeatmaps.Count, item.unlockableCount);
}

/// <summary>Checks whether the player has stated what music they like, and whether the songs' tags are still the same.</summary>
sealed class RequireUserWeightingTagsHandle(UserCampaignSongsProfile campaignSongsProfile) : PredicateHandle<RequireUserWeightingTags>
{
    /// <summary>
    /// The two answers are separate: a player can have scores stored that belong to earlier tags.
    /// Asking for both finds players whose stated taste is still usable.
    /// </summary>
    protected override bool IsMet(RequireUserWeightingTags item) =>
        ComparisonUtils.Matches(item.hasAnyTagsStored, campaignSongsProfile.HasAnyWeightingScores)
        && ComparisonUtils.Matches(item.onLatestTaggingVersion, campaignSongsProfile.IsOnLatestTaggingVersion());
}

sealed class RequireSongsLeftToUnlockHandle(GachaBoxSystem gachaBoxSystem) : PredicateHandle<RequireSongsLeftToUnlock>
{
    protected override bool IsMet(RequireSongsLeftToUnlock item)
    {
        var left = gachaBoxSystem.GetNumCampaignSongsLeftMinusAllocated();
        // A number below 1 asks whether any songs are left, and the comparer is then ignored. With
        // 3 songs left, an item with 0 is met, while an item with 5 depends on its comparer.
        return item.numSongsLeft < 1 ? left > 0 : ComparisonUtils.Compare(item.numSongsLeftComparer, left, item.numSongsLeft);
    }
}

sealed class RequireLocalisedCampaignHandle(UserLocalisedCampaigns localisedCampaigns) : PredicateHandle<RequireLocalisedCampaign>
{
    /// <summary>
    /// The current campaign is looked up only if the item names one. Passing null otherwise does no
    /// harm, because CheckRequirement then ignores it.
    /// </summary>
    protected override bool IsMet(RequireLocalisedCampaign item) =>
        CheckRequirement(item, item.Campaign == null ? null : localisedCampaigns.GetCurrentCampaign(),
            localisedCampaigns.GetBaseLocation(), localisedCampaigns.GetActiveLocation());

    /// <summary>
    /// Works from its arguments alone, so it can also be called for a campaign and locations other
    /// than the player's current ones. The campaign and both locations must all fit, and one
    /// mismatch is enough to fail.
    /// </summary>
    public static bool CheckRequirement(
        RequireLocalisedCampaign item, LocalisedCampaignTemplate? currentCampaign, string baseLocation, string activeLocation) =>
        (item.Campaign == null || item.Campaign == currentCampaign)
        && (item.BaseLocation == "" || item.BaseLocation == baseLocation)
        && (item.ActiveLocation == "" || item.ActiveLocation == activeLocation);
}

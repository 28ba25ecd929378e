namespace Kestrine.Rules.Boxes;

/// <summary>
/// Chooses songs for boxes, cards and offers, with the same result on every machine. Groups collect candidates, some of which are then
/// drawn. The songs of a box are stored with their seed, so that they can be drawn again if the player wins one of them elsewhere.
/// </summary>
public sealed partial class BeatmapPickerSystem
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly BeatmapFilterSystem beatmapFilterSystem = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly UserRandoms userRandoms = null!;
    [Inject] readonly UserLikedBeatmaps userLikedBeatmaps = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly IPromisedSongs userPurchasingV2 = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;

    /// <param name="evaluator">Rates the songs. Null if all of them are equally good.</param>
    public BeatmapSelectionTO Evaluate(BeatmapPickerTemplate template, IBeatmapRatingEvaluator? evaluator = null) =>
        Evaluate(template, new MorvicRandom(userRandoms.GetNextRandomGachaSeed()), evaluator);

    public BeatmapSelectionTO Evaluate(BeatmapPickerTemplate template, MorvicRandom random, IBeatmapRatingEvaluator? evaluator) =>
        Evaluate(template, evaluator, gachaBoxSystem.GenerateCampaignGachaBoxSetupProfileInfo(random));

    public BeatmapSelectionTO Evaluate(
        BeatmapPickerTemplate template, IBeatmapRatingEvaluator? evaluator, CampaignGachaBoxSetupProfileInfo profileInfo)
    {
        var random = profileInfo.gachaRandom;
        BeatmapSelectionTO selection = new(gameConfig.Root) { seed = random.Seed1 };
        IReadOnlyCollection<BeatmapTemplate> pool = template.pool switch
        {
            BeatmapPoolType.AllCampaign => [.. campaignSongs.GetAllUserPlayableCampaignBeatmapsEnumerable()],
            BeatmapPoolType.Everything => campaignSongs.AllUserPlayableBeatmaps.Beatmaps,
            _ => profileInfo.campaignBeatmaps,
        };

        List<BeatmapTemplate> candidates = [];
        var holdsAllOpen = false;
        foreach (var group in template.SelectionGroups)
        {
            // When all unlocked songs are candidates, locked ones are only added if there are too few candidates.
            if (group.LockedSongs && holdsAllOpen && template.PullCount != All
                && candidates.Count(beatmap => !IsOwnedOrDisabledOrPendingIAP(beatmap)) >= template.PullCount) continue;
            candidates.AddRange(DrawCandidates(group, pool, profileInfo.currentlyAllocatedBeatmaps, random, evaluator).Except(candidates));
            holdsAllOpen |= group is { AvailableSongs: true, BeatmapCount: All };
            // Deluxe charts are offered for the player to choose from, with nothing else among them.
            selection.beatmapsAreOptions = group.DeluxeSongs;
            if (group.DeluxeSongs) break;
        }

        selection.beatmapPool = candidates.FindAll(beatmap => !IsOwnedOrDisabledOrPendingIAP(beatmap));
        selection.beatmaps = SelectBeatmaps(candidates, template.PullCount, random, evaluator);
        return selection;
    }

    /// <summary>Draws songs again if one of the selected songs can't be given any more.</summary>
    public void ReEvaluate(
        BeatmapSelectionTO selection, BeatmapPickerTemplate template, IBeatmapRatingEvaluator? evaluator,
        bool reEvaluateIfEmptyBeatmapList) =>
        ReEvaluateWithFixedPullCount(selection, template.PullCount, evaluator, reEvaluateIfEmptyBeatmapList, forceReEvaluate: false);

    public void ReEvaluateWithFixedPullCount(
        BeatmapSelectionTO selection, int pullCount, IBeatmapRatingEvaluator? evaluator, bool reEvaluateIfEmptyBeatmapList,
        bool forceReEvaluate)
    {
        if (selection.beatmapPool.Exists(IsOwnedOrDisabledOrPendingIAP))
            selection.beatmapPool = selection.beatmapPool.FindAll(beatmap => !IsOwnedOrDisabledOrPendingIAP(beatmap));
        var isOutdated = selection.beatmaps.Exists(IsOwnedOrDisabledOrPendingIAP)
            || reEvaluateIfEmptyBeatmapList && selection.beatmaps.Count == 0;
        if (isOutdated || forceReEvaluate)
            selection.beatmaps = SelectBeatmaps(selection.beatmapPool, pullCount, new MorvicRandom(selection.seed), evaluator);
    }

    /// <summary>
    /// Whether a song can't be given: it is owned, not playable, or reserved by an unfinished purchase. Deluxe charts are never reserved.
    /// </summary>
    public bool IsOwnedOrDisabledOrPendingIAP(BeatmapTemplate? beatmap) =>
        !campaignSongs.IsUserPlayable(beatmap) || userBeatmaps.IsOwned(beatmap)
        || beatmap.GetBeatmapType() != BeatmapVariantType.Promode
            && userPurchasingV2.HasAnyPendingPurchasingRewards() && userPurchasingV2.IsTrackingBeatmap(beatmap);
}

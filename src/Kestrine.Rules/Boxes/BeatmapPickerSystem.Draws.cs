namespace Kestrine.Rules.Boxes;

// The draws themselves. Songs with a better rating are drawn first. Each draw uses the random generator once: this must not change, since
// draws are repeated from their seeds.
public sealed partial class BeatmapPickerSystem
{
    const int All = -1;

    /// <summary>Every song that the group could give, sorted by id, followed by its curated songs.</summary>
    public List<BeatmapTemplate> CalculateFullBeatmapPool(
        BeatmapPickerSelectionGroupTemplate group, IReadOnlyCollection<BeatmapTemplate> pool,
        IReadOnlyCollection<BeatmapTemplate> allocatedBeatmaps)
    {
        if (group.RecordBoxesInfo.Count > 0) throw new NotSupportedException("Not supported. we have content tests to catch this.");
        HashSet<BeatmapTemplate> found = [];
        if (group.LikedSongs)
            found.UnionWith(userLikedBeatmaps.GetLikedBeatmaps().Where(beatmap => HasDifficulty(beatmap) && pool.Contains(beatmap)));
        if (group.AvailableSongs)
            found.UnionWith(pool.Where(beatmap => HasDifficulty(beatmap) && campaignSongs.IsSongAvailableInUserRank(beatmap)));
        if (group.LockedSongs)
            found.UnionWith(pool.Where(beatmap => HasDifficulty(beatmap) && !campaignSongs.IsSongAvailableInUserRank(beatmap)));
        if (group is { CurrentVenueSongs: true, AvailableSongs: false })
            found.UnionWith(campaignSongs.GetCurrentRankOnlyCampaignBeatmapsEnumerable().Where(HasDifficulty));
        if (group.DeluxeSongs) found.UnionWith(deluxeBeatmaps.UnlockableDeluxeBeatmaps);
        IEnumerable<BeatmapTemplate> beatmaps = found.OrderBy(beatmap => beatmap.id);
        if (group.GenreTags.Count > 0)
            beatmaps = beatmaps.Where(beatmap => beatmap.Song?.GenreTags_id.Any(group.GenreTags_id.Contains) == true);
        if (group.Filters.Length > 0) beatmaps = beatmapFilterSystem.Where(beatmaps, group.Filters);
        return [.. beatmaps, .. GetCurated(group, allocatedBeatmaps)];

        bool HasDifficulty(BeatmapTemplate? beatmap) =>
            beatmap != null && (group.DifficultyModes.Length == 0
                || beatmap.GetDifficulty() is { } difficulty && group.DifficultyModes_id.Contains(difficulty.id));
    }

    /// <summary>
    /// Returns the group's curated songs, except those promised elsewhere. These are replaced by random songs, not by further curated ones.
    /// </summary>
    static IEnumerable<BeatmapTemplate> GetCurated(
        BeatmapPickerSelectionGroupTemplate group, IReadOnlyCollection<BeatmapTemplate> allocatedBeatmaps) =>
        group.CuratedSongs.Take(group.BeatmapCount == All ? int.MaxValue : group.BeatmapCount)
            .Where(beatmap => beatmap != null && !allocatedBeatmaps.Contains(beatmap));

    List<BeatmapTemplate> DrawCandidates(
        BeatmapPickerSelectionGroupTemplate group, IReadOnlyCollection<BeatmapTemplate> pool,
        IReadOnlyCollection<BeatmapTemplate> allocatedBeatmaps, MorvicRandom random, IBeatmapRatingEvaluator? evaluator)
    {
        List<BeatmapTemplate> drawn = [.. GetCurated(group, allocatedBeatmaps)];
        var others = CalculateFullBeatmapPool(group, pool, allocatedBeatmaps).Where(beatmap => !drawn.Contains(beatmap));
        foreach (var tier in GetTiers([.. others], evaluator))
        {
            var left = group.BeatmapCount == All ? tier.Count : Math.Min(group.BeatmapCount - drawn.Count, tier.Count);
            for (; left > 0; left--)
            {
                var index = random.Range(0, tier.Count);
                drawn.Add(tier[index]);
                tier.RemoveAt(index);
            }
            if (drawn.Count == group.BeatmapCount) break;
        }
        return drawn;
    }

    List<BeatmapTemplate> SelectBeatmaps(
        List<BeatmapTemplate> candidates, int pullCount, MorvicRandom random, IBeatmapRatingEvaluator? evaluator)
    {
        List<BeatmapTemplate> pulled = [];
        if (pullCount == All) pullCount = candidates.Count;
        foreach (var tier in GetTiers(candidates.Where(beatmap => !IsOwnedOrDisabledOrPendingIAP(beatmap)), evaluator))
        {
            for (var left = Math.Min(pullCount - pulled.Count, tier.Count); left > 0; left--)
            {
                // Null if none of the songs left with this rating has a weight. Songs with the next rating are then drawn.
                var beatmap = SongSelectionWeightingUtils.ChooseWeightedTemplate(
                    tier, SongSelectionWeightingUtils.WeightedSelectionType.gacha, random);
                if (beatmap == null) break;
                pulled.Add(beatmap);
                tier.Remove(beatmap);
            }
            if (pulled.Count == pullCount) break;
        }
        return pulled;
    }

    /// <summary>
    /// Groups songs by their rating. The group with the lowest rating is the best and comes first. Songs with a negative rating are left
    /// out.
    /// </summary>
    static IEnumerable<List<BeatmapTemplate>> GetTiers(IEnumerable<BeatmapTemplate> beatmaps, IBeatmapRatingEvaluator? evaluator) =>
        beatmaps.GroupBy(beatmap => evaluator?.GetBeatmapRating(beatmap) ?? 0)
            .Where(tier => tier.Key >= 0).OrderBy(tier => tier.Key).Select(tier => tier.ToList());
}

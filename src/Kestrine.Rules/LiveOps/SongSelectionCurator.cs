namespace Kestrine.Rules.LiveOps;

/// <summary>
/// Chooses songs for events among those that the player owns: of the genres and difficulties that the event asks for, weighted by the
/// player's grades, and without those that were chosen too often lately. If this leaves too few, some conditions are dropped.
/// </summary>
public sealed class SongSelectionCurator
{
    const int DefaultSongsForUi = 10;

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserRandoms userRandoms = null!;

    /// <param name="beatmapsToExclude">Songs that are only chosen if nothing else is left.</param>
    /// <param name="numToSelect">-1 for as many as the criteria say.</param>
    /// <param name="neverSelect">Songs that aren't chosen even if nothing else is left.</param>
    public List<BeatmapTemplate> Cmd_SelectBeatmaps(
        EventSongSelectionCriteria? criteria, IReadOnlyCollection<BeatmapTemplate>? beatmapsToExclude, int numToSelect,
        IReadOnlyCollection<BeatmapTemplate>? neverSelect = null)
    {
        if (criteria == null) return [];
        var selected = Select(criteria, beatmapsToExclude, numToSelect, neverSelect, new(userRandoms.GetNextRandomSongSeed()));
        userBeatmaps.Data.recentlyChosenBeatmaps =
            [.. userBeatmaps.Data.recentlyChosenBeatmaps.Concat(selected)
                .TakeLast(Math.Max(0, gameConfig.SongCurationSettings.historyLength))];
        return selected;
    }

    /// <summary>
    /// Returns the songs that <see cref="Cmd_SelectBeatmaps"/> would choose now. This keeps players from paying for other songs when there
    /// are none.
    /// </summary>
    public List<BeatmapTemplate> PreviewBeatmaps(
        EventSongSelectionCriteria? criteria, IReadOnlyCollection<BeatmapTemplate>? beatmapsToExclude, int numToSelect,
        IReadOnlyCollection<BeatmapTemplate>? neverSelect = null) =>
        criteria == null ? [] : Select(criteria, beatmapsToExclude, numToSelect, neverSelect,
            new(unchecked(userRandoms.GetCurrentRandomSongSelectorSeed() + 1)));

    /// <summary>Returns examples of the songs that an event may offer.</summary>
    public List<BeatmapTemplate> SelectBeatmapsForUi(EventSongSelectionCriteria? criteria) =>
        [.. campaignSongs.AllUserPlayableBeatmaps.Beatmaps.Where(
            beatmap => beatmap.IsInCampaign() && MatchesGenre(beatmap, criteria?.genres))
            .Take(Math.Max(1, criteria?.numSongs ?? DefaultSongsForUi))];

    // If no genres, tags or difficulty are given, every song matches.

    public bool MatchesGenre(BeatmapTemplate? beatmap, IReadOnlyCollection<SongGenreTemplate>? genres) =>
        genres is not { Count: > 0 } || genres.Any(genre => HasTag(beatmap, genre.GenreTag));
    public bool MatchesGenre(BeatmapTO? owned, IReadOnlyCollection<SongGenreTemplate>? genres) => MatchesGenre(owned?.template, genres);
    public bool MatchesGenreTags(BeatmapTemplate? beatmap, IReadOnlyCollection<SongTag>? genreTags) =>
        genreTags is not { Count: > 0 } || genreTags.Any(tag => HasTag(beatmap, tag));
    public bool MatchesDifficulty(BeatmapTO? owned, SongDifficulty? difficulty) =>
        difficulty == null || owned?.template.GetDifficulty() == difficulty;

    static bool HasTag(BeatmapTemplate? beatmap, SongTag? tag) => tag != null && beatmap?.Song?.GenreTags.Contains(tag) == true;

    List<BeatmapTemplate> Select(
        EventSongSelectionCriteria criteria, IReadOnlyCollection<BeatmapTemplate>? beatmapsToExclude, int numToSelect,
        IReadOnlyCollection<BeatmapTemplate>? neverSelect, MorvicRandom random)
    {
        if (numToSelect == -1) numToSelect = criteria.numSongs;
        HashSet<BeatmapTemplate> never = [.. neverSelect ?? []], unwanted = [.. never, .. beatmapsToExclude ?? []],
            unwantedOrRecent = [.. unwanted, .. GetRepeatBeatmapsToExclude()];
        List<BeatmapTemplate> selected = [];
        // An attempt may fail by chance, so the first pass makes as many attempts as songs are wanted. Each later pass ends with its first
        // failed attempt.
        for (var attempts = numToSelect; attempts > 0 && selected.Count < numToSelect; attempts--)
            AddWeighedBeatmap(criteria, selected, criteria.genres, unwantedOrRecent, random);
        Fill(null, unwantedOrRecent);
        Fill(criteria.genres, unwanted);
        Fill(criteria.genres, never);
        Fill(null, never);
        return selected;

        void Fill(SongGenreTemplate[]? genres, HashSet<BeatmapTemplate> excluded)
        {
            while (selected.Count < numToSelect && AddWeighedBeatmap(criteria, selected, genres, excluded, random)) { }
        }
    }

    /// <summary>Tries to add a song to the selected ones. Returns false if no group has a suitable song.</summary>
    bool AddWeighedBeatmap(EventSongSelectionCriteria criteria, List<BeatmapTemplate> selected, SongGenreTemplate[]? genres,
        HashSet<BeatmapTemplate> excluded, MorvicRandom random)
    {
        foreach (var grouping in GetWeightedGroups(criteria, random))
        {
            if (AddBeatmapForGrouping(selected, grouping, genres, excluded, random)) return true;
        }
        return false;
    }

    /// <summary>
    /// Returns the groups in the order in which they are tried: from a randomly drawn group back to the first one, and then from the last
    /// one back.
    /// </summary>
    static IEnumerable<EventSongSelectionGrouping> GetWeightedGroups(EventSongSelectionCriteria criteria, MorvicRandom random)
    {
        if (criteria.selectionGroupSet?.selections is not { Length: > 0 } groupings) return [];
        var drawn = Array.IndexOf(groupings, Draw(groupings, grouping => grouping.weighting, random));
        return groupings[..(drawn + 1)].Reverse().Concat(groupings[(drawn + 1)..].Reverse());
    }

    bool AddBeatmapForGrouping(List<BeatmapTemplate> selected, EventSongSelectionGrouping grouping, SongGenreTemplate[]? genres,
        HashSet<BeatmapTemplate> excluded, MorvicRandom random)
    {
        if (grouping.selectionGroup is not { } group) return false;
        var candidates = userBeatmaps.Songs.FindAll(owned => owned.template is { } beatmap && !excluded.Contains(beatmap)
            && !selected.Contains(beatmap)
            && MatchesGenre(beatmap, genres) && MatchesDifficulty(owned, group.difficulty)
            && group.deluxe == (beatmap.GetBeatmapType() == BeatmapVariantType.Promode));

        var usable = Array.FindAll(group.weightings, weighting => candidates.Exists(owned => owned.HighestGrade == weighting.grade));
        if (usable.Sum(weighting => weighting.weighting) > 0)
        {
            var grade = Draw(usable, weighting => weighting.weighting, random).grade;
            candidates.RemoveAll(owned => owned.HighestGrade != grade);
        }

        if (SongSelectionWeightingUtils.ChooseWeightedTemplate(
            candidates, SongSelectionWeightingUtils.WeightedSelectionType.totaliser, random)?.template is not { } chosen) return false;
        selected.Add(chosen);
        return true;
    }

    static T Draw<T>(T[] items, Func<T, float> getWeight, MorvicRandom random)
    {
        var roll = random.Range(0f, items.Sum(getWeight));
        var total = 0f;
        foreach (var item in items)
        {
            total += getWeight(item);
            if (total >= roll) return item;
        }
        return items[^1];
    }

    /// <summary>Returns the songs that were chosen too often lately.</summary>
    IEnumerable<BeatmapTemplate> GetRepeatBeatmapsToExclude() =>
        gameConfig.SongCurationSettings.repeatsAllowed < 1 ? [] : userBeatmaps.Data.recentlyChosenBeatmaps
        .Where(beatmap => beatmap != null).GroupBy(beatmap => beatmap)
        .Where(repeats => repeats.Count() >= Math.Max(2, gameConfig.SongCurationSettings.repeatsAllowed)).Select(repeats => repeats.Key);
}

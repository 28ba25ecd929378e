/*
 * Scores beatmaps against a weighting profile and sorts them by the result. CreateWeightingProfile
 * first gathers tag weights from the player's preferences, the configuration and the localised
 * campaign. FindAllBeatmapsOrdered then scores each beatmap by its song's tags and genres, drops
 * those below the cut-off, sorts the rest and hands the list to
 * EnsureMaxDifficultyCountsAreMetPerVenue, which rearranges it. The constructor fills the genre
 * lookup and the venue list that these steps read, so later configuration changes to either need a
 * new processor.
 */
using static System.FormattableString;

namespace Kestrine.Rules.Songs;

/// <summary>
/// Orders songs for one player. Songs that match the player's taste and country come first, and each venue gets a limited number of songs
/// of each difficulty. Weights are whole numbers, where 1000 stands for 1.
/// </summary>
public sealed partial class BeatmapWeightingProcessor
{
    /// <summary>The weights of the tags that matter to the player. A tag that is listed twice counts twice.</summary>
    public sealed record Profile(List<SongWeightingScore> WeightingScores);

    readonly CampaignSongsConfig campaignSongsConfig;
    readonly IReadOnlyList<VenueTemplate> sortedVenues;
    /// <summary>
    /// Holds only genres that have a tag. If two genres share a tag, the later one in the
    /// configuration wins.
    /// </summary>
    readonly Dictionary<uint, SongGenreTemplate> genresByTagId = [];

    public BeatmapWeightingProcessor(GameConfig gameConfig, IReadOnlyList<VenueTemplate>? sortedVenues = null)
    {
        campaignSongsConfig = gameConfig.CampaignSongsConfig;
        this.sortedVenues = sortedVenues ?? FindAllVenuesOrdered(gameConfig);
        foreach (var genre in gameConfig.SongGenres)
            if (genre.GenreTag_id is { } tag) genresByTagId[tag] = genre;
    }

    /// <summary>
    /// Keeps the order of the milestones and skips those without a venue. The venue limits rely on
    /// this order.
    /// </summary>
    public static VenueTemplate[] FindAllVenuesOrdered(GameConfig gameConfig)
    {
        var milestones = GameConfigMetaLogicExtensions.GetStarMilestoneTemplatesForABGroups(
            gameConfig.StarMilestoneConfig.activeAbGroups, gameConfig.StarMilestones);
        return [.. milestones.Select(milestone => milestone.GetVenue()).OfType<VenueTemplate>()];
    }

    /// <summary>
    /// The first enabled set that fits wins, and an empty country list fits every country. A
    /// general set must therefore stand after the sets for single countries, or they are never
    /// reached.
    /// </summary>
    public static CampaignSongsBehaviourSet? GetBehaviourSet(GameConfig gameConfig, string countryCode) =>
        Array.Find(
            gameConfig.CampaignSongsConfig.behaviourSets,
            set => set.enabled && (set.countries.Length == 0 || set.countries.Contains(countryCode)));

    /// <summary>Players without preferences of their own get the fallback weights instead of the global ones.</summary>
    public static Profile CreateWeightingProfile(
        GameConfig gameConfig, IEnumerable<SongWeightingScore> profileWeightingScores, LocalisedCampaignTemplate? localCampaign,
        string baseLocation)
    {
        var config = gameConfig.CampaignSongsConfig;
        Profile profile = new([]);
        // The pattern also holds if no behaviour set applies, so preferences are ignored only when
        // a set explicitly forces the fallback.
        if (GetBehaviourSet(gameConfig, baseLocation) is not { forceUseFallbackTags: true })
            foreach (var score in profileWeightingScores)
                if (FixedNumberUtils.Multiply3dps(score.weight3dp, config.profileTagWeightsMultiplier3dp) is var weight and not 0)
                    profile.WeightingScores.Add(new(gameConfig.Root) { tag = score.tag, weight3dp = weight });
        // Must be decided before other weights are added, since it tests whether any preference
        // was kept. If no fallback is configured, the global weights are used here too.
        var isFallback = profile.WeightingScores.Count == 0 && config.fallbackProfileTagWeights.Length > 0;
        profile.WeightingScores.AddRange(isFallback ? config.fallbackProfileTagWeights : config.globalTagWeights);
        if (localCampaign != null) AddWeightsForLocalisedCampaign(gameConfig, profile, localCampaign);
        return profile;
    }

    /// <summary>Adds the tags of the player's campaign. The tags of all other campaigns are added with a common default weight.</summary>
    public static void AddWeightsForLocalisedCampaign(GameConfig gameConfig, Profile profile, LocalisedCampaignTemplate campaignTemplate)
    {
        profile.WeightingScores.AddRange(campaignTemplate.songWeightingTags);
        var weight = gameConfig.CampaignSongsConfig.defaultLocaleWeight3dp;
        if (weight == 0) return;
        // Starts with the tags of the player's own campaign, so they don't get the default weight
        // on top. Since Add returns false for a known tag, a tag that several other campaigns
        // share is added once.
        var known = campaignTemplate.songWeightingTags.Select(score => score.tag_id).ToHashSet();
        var others = gameConfig.LocalisedCampaigns.Where(other => other.id != campaignTemplate.id);
        foreach (var score in others.SelectMany(other => other.songWeightingTags))
            if (known.Add(score.tag_id)) profile.WeightingScores.Add(new(gameConfig.Root) { tag = score.tag, weight3dp = weight });
    }

    /// <summary>
    /// Takes the first entry for the tag, so a repeated tag in this list doesn't add up. A missing
    /// tag weighs 0.
    /// </summary>
    public static int GetWeight3dp(uint tagId, IEnumerable<SongWeightingScore> weightingScores) =>
        weightingScores.FirstOrDefault(score => score.tag_id == tagId)?.weight3dp ?? 0;

    /// <summary>
    /// Goes through the profile and looks up each tag in the given weights, which is why repeats in
    /// the profile add up. For example, a profile weight of 1500 and a song weight of 2000 give
    /// 3000, which stands for 1.5 * 2 = 3.
    /// </summary>
    public static int GetScore3dp(Profile profile, IReadOnlyCollection<SongWeightingScore> weightingScores)
    {
        if (weightingScores.Count == 0) return 0;
        return profile.WeightingScores.Sum(score =>
            score.tag_id is { } tag ? FixedNumberUtils.Multiply3dps(score.weight3dp, GetWeight3dp(tag, weightingScores)) : 0);
    }

    /// <summary>
    /// Each known genre adds its own score or the default, so a song with more genres can collect
    /// more. A beatmap without a song scores 0 and may still pass the cut-off.
    /// </summary>
    public int GetScore3dp(Profile profile, BeatmapTemplate beatmap) =>
        beatmap.Song is { } song ? GetScore3dp(profile, song.weightingTags) + GetGenres(song).Sum(genre => GetScore3dp(profile, genre)) : 0;

    /// <param name="scoreMapping">Receives the score of each returned song.</param>
    public List<BeatmapTemplate> FindAllBeatmapsOrdered(
        IEnumerable<BeatmapTemplate> srcBeatmaps, Profile profile, Dictionary<BeatmapTemplate, int>? scoreMapping = null)
    {
        // A score equal to the cut-off is kept. Equal scores are ordered by id, so the result
        // doesn't depend on the order of the source. The list is built once because it is read
        // twice below.
        var scored = srcBeatmaps.Select(beatmap => (Beatmap: beatmap, Score: GetScore3dp(profile, beatmap)))
            .Where(entry => entry.Score >= campaignSongsConfig.scoreCutOff3dp)
            .OrderByDescending(entry => entry.Score).ThenBy(entry => entry.Beatmap.id).ToList();
        // Add throws on a key that is already there, so scores from an earlier call must go first.
        scoreMapping?.Clear();
        foreach ((var beatmap, var score) in scored) scoreMapping?.Add(beatmap, score);
        List<BeatmapTemplate> ordered = [.. scored.Select(entry => entry.Beatmap)];
        // Works on the list in place and expects it sorted, since it moves surplus songs back from
        // their position by score.
        EnsureMaxDifficultyCountsAreMetPerVenue(ordered);
        return ordered;
    }

    /// <summary>Returns the songs in the order for a player whose preferences and country are unknown.</summary>
    public static List<BeatmapTemplate> FindAllBeatmapsOrderedForFallbackPlayer(
        GameConfig gameConfig, SongConfig songConfig, BeatmapAvailability beatmapAvailability)
    {
        var beatmaps = TesselModelGameConfigExtensions.GetAllBeatmapsInGameEnumerable(gameConfig, songConfig)
            .Where(beatmap => beatmap.availability == beatmapAvailability);
        // The empty preferences lead to the fallback weights, or to the global ones if there are
        // none. The null campaign adds no locale tags.
        return new BeatmapWeightingProcessor(gameConfig).FindAllBeatmapsOrdered(beatmaps, CreateWeightingProfile(gameConfig, [], null, ""));
    }

    /// <summary>
    /// Entries without a tag are dropped, and a tag that several campaigns use is returned once.
    /// </summary>
    public static IEnumerable<SongWeightingTag> GetLocaleTagsEnumerable(GameConfig gameConfig) =>
        gameConfig.LocalisedCampaigns.SelectMany(campaign => campaign.songWeightingTags).Select(score => score.tag)
            .OfType<SongWeightingTag>().Distinct();

    /// <summary>Explains a song's score, for developers who tune the weights.</summary>
    public string GetDebugScoreBreakdown(Profile profile, BeatmapTemplate beatmap)
    {
        var total = GetScore3dp(profile, beatmap);
        var genres = beatmap.Song == null ? [] : GetGenres(beatmap.Song).Select(Describe);
        var songTags = GetLines(profile, beatmap.Song?.weightingTags ?? []);
        return $"Song Tags:{songTags}\nGenre Tags:{string.Concat(genres)}\nTotal: {Format(total)} => {total}";

        // Tests the raw score, because the final one no longer shows whether the default replaced
        // a 0.
        string Describe(SongGenreTemplate genre) => GetRawScore(profile, genre) == 0
            ? $"\n   (default) {Format(campaignSongsConfig.defaultGenreWeight3dp)}"
            : GetLines(profile, genre.weightingTags);
    }

    static string GetLines(Profile profile, SongWeightingScore[] tags) => string.Concat(tags.Select(tag =>
    {
        var weight = tag.tag_id is { } id ? GetWeight3dp(id, profile.WeightingScores) : 0;
        var score = FixedNumberUtils.Multiply3dps(tag.weight3dp, weight);
        return $"\n   {tag.tag?.idLabel}: {Format(tag.weight3dp)} * {Format(weight)} = {Format(score)}";
    }));

    /// <summary>
    /// Uses the invariant culture, so the decimal sign is a point on all devices. It shows one to
    /// three decimals after a leading space: 1000 becomes 1.0 and 1234 becomes 1.234.
    /// </summary>
    static string Format(int number3dp) => Invariant($"{number3dp / 1000f: 0.0##}");

    /// <summary>The genre's score for the player, or the configured default if the score is 0.</summary>
    int GetScore3dp(Profile profile, SongGenreTemplate genre) =>
        GetRawScore(profile, genre) is var score and not 0 ? score : campaignSongsConfig.defaultGenreWeight3dp;

    static int GetRawScore(Profile profile, SongGenreTemplate genre) => GetScore3dp(profile, genre.weightingTags);

    /// <summary>
    /// Genre tags that no configured genre has are skipped, so they don't earn the default weight
    /// either.
    /// </summary>
    IEnumerable<SongGenreTemplate> GetGenres(SongTemplate song) =>
        song.GenreTags_id.Select(tag => genresByTagId.GetValueOrDefault(tag)).OfType<SongGenreTemplate>();
}

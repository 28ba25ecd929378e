/*
 * Pairs Promode beatmaps from outside the campaign with the Regular beatmap of the same song.
 * Create goes through the list and calls GetDeluxeData for each deluxe beatmap, which returns
 * either the one match or an error code with a message. Add then stores a valid pair in the two
 * lists and the companion map, and records the outcome in Data whether or not it succeeded.
 * Problems don't throw: they stay in Data until LogIssues writes them out.
 */
namespace Kestrine.Rules.Songs;

/// <summary>The result of the search for the campaign song that a deluxe chart belongs to.</summary>
public sealed record DeluxeBeatmapData(int ErrorCode, string? ErrorMessage, BeatmapTemplate? CampaignBeatmap)
{
    public const int ErrorCodeValid = 0;

    public bool IsValid => ErrorCode == ErrorCodeValid;
}

/// <summary>Finds the campaign chart for each deluxe chart. Both are charts of the same song.</summary>
public sealed class DeluxeBeatmapDataUsage
{
    /// <summary>
    /// Maps both ways: the id of a deluxe beatmap leads to its campaign beatmap, and the other way
    /// round. The id alone doesn't tell which kind the value is.
    /// </summary>
    readonly Dictionary<uint, BeatmapTemplate> companions = [];

    public List<BeatmapTemplate> DeluxeBeatmaps { get; } = [];
    /// <summary>The campaign chart for each of the deluxe charts, in the same order.</summary>
    public List<BeatmapTemplate> CampaignBeatmaps { get; } = [];
    public IReadOnlyDictionary<uint, BeatmapTemplate> DeluxeBeatmapsByCampaignVersion => companions;
    /// <summary>
    /// Has an entry for each deluxe beatmap that Create found, including failures, so its indexes
    /// don't match those of the two lists above.
    /// </summary>
    public List<DeluxeBeatmapData> Data { get; } = [];

    public static DeluxeBeatmapDataUsage Create(IReadOnlyList<BeatmapTemplate> beatmapList)
    {
        DeluxeBeatmapDataUsage usage = new();
        foreach (var beatmap in beatmapList)
            if (beatmap.IsOutsideCampaign() && beatmap.GetBeatmapType() == BeatmapVariantType.Promode)
                usage.Add(beatmap, GetDeluxeData(beatmapList, beatmap));
        return usage;
    }

    public BeatmapTemplate? GetCompanion(BeatmapTemplate? beatmap) => beatmap == null ? null : companions.GetValueOrDefault(beatmap.id);

    /// <summary>
    /// Doesn't check whether the campaign beatmap is already paired with another deluxe one. Add
    /// does that, since it needs the pairs made so far.
    /// </summary>
    public static DeluxeBeatmapData GetDeluxeData(IEnumerable<BeatmapTemplate> beatmapList, BeatmapTemplate? deluxeBeatmap)
    {
        if (deluxeBeatmap == null) return Fail(ErrorCodes.DeluxeModeBeatmapIsNull, "Trying to get deluxe mode data for a null beatmap");
        var name = $"{deluxeBeatmap.idLabel} ({deluxeBeatmap.id})";
        if (deluxeBeatmap.Song is not { } song)
            return Fail(ErrorCodes.DeluxeModeBeatmapHasNoSong, "Got a deluxe beatmap that has a null song. beatmap: " + name);
        if (deluxeBeatmap.GetBeatmapType() != BeatmapVariantType.Promode)
            return Fail(ErrorCodes.DeluxeModeBeatmapIsNotPromodeType,
                "Trying to get deluxe data about a beatmap that isn't 'Promode' type.");
        if (song.SongMeta == null)
            return Fail(ErrorCodes.DeluxeModeSongHasNoSongMeta, "Got a deluxe beatmap that has a null song meta. beatmap: " + name);

        // Songs are compared by their meta, so two different song entries with the same meta
        // match. The variant is tested directly because GetBeatmapType would report Regular for a
        // beatmap without one. The deluxe beatmap can't find itself, as it is Promode.
        BeatmapTemplate[] candidates =
        [
            .. beatmapList.Where(
                beatmap => beatmap.Song?.SongMeta_id == song.SongMeta_id && (beatmap.IsInCampaign() || beatmap.IsOutsideCampaign())
                && beatmap.GetBeatmapVariant() is { BeatmapType: BeatmapVariantType.Regular }),
        ];

        // A song may have a chart for each difficulty. The deluxe chart belongs to the one with the same difficulty.
        var difficulty = deluxeBeatmap.GetDifficulty();
        // A single candidate is accepted even if its difficulty differs. If several exist and none
        // has the same difficulty, all are kept, so the result is the error for multiple songs and
        // not the one for a missing song.
        if (candidates.Length > 1)
            candidates = Array.FindAll(candidates, beatmap => beatmap.GetDifficulty() == difficulty) is { Length: > 0 } alike
                ? alike : candidates;

        return candidates.Length switch
        {
            0 => Fail(ErrorCodes.DeluxeModeSongWithNoAssociatedCampaignSong,
                "Got a deluxe beatmap but couldn't find the associated campaign beatmap. beatmap: " + name),
            1 => new(DeluxeBeatmapData.ErrorCodeValid, null, candidates[0]),
            _ => Fail(ErrorCodes.DeluxeModeMultipleSongsAssignedToSameBeatmap,
                "Got a deluxe beatmap but there were multiple campaign songs associated with it. "
                + $"beatmap: {name}, others: {OutputList(candidates)}"),
        };
    }

    /// <summary>
    /// Each id is followed by a comma, the last one too: 5 and 7 give "5,7,".
    /// </summary>
    public static string OutputList(IEnumerable<BeatmapTemplate> beatmaps) => string.Concat(beatmaps.Select(beatmap => beatmap.id + ","));

    public void LogIssues()
    {
        foreach (var data in Data)
            if (!data.IsValid) Logger.LogCh("DeluxeMode", "Issue:", data.ErrorMessage, " ( error code:", data.ErrorCode, ")");
    }

    void Add(BeatmapTemplate deluxe, DeluxeBeatmapData data)
    {
        if (data.CampaignBeatmap is { } campaign)
        {
            // The first pair in list order stays, and a later deluxe beatmap that finds the same
            // campaign beatmap gets an error. Overwriting the entry would leave the earlier deluxe
            // beatmap with a one-way link.
            if (companions.ContainsKey(deluxe.id) || companions.ContainsKey(campaign.id))
                data = Fail(ErrorCodes.DeluxeModeMultipleSongsAssignedToSameBeatmapAlreadyAdded,
                    "Got a deluxe beatmap but there were multiple campaign songs associated with it (already added it). "
                    + "beatmap:" + deluxe.id);
            else
            {
                // Both lists must grow together, since the same index stands for a pair.
                DeluxeBeatmaps.Add(deluxe);
                CampaignBeatmaps.Add(campaign);
                companions[deluxe.id] = campaign;
                companions[campaign.id] = deluxe;
            }
        }
        Data.Add(data);
    }

    static DeluxeBeatmapData Fail(int errorCode, string message) => new(errorCode, message, null);
}

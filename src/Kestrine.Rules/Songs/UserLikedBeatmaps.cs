using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Songs;

/// <summary>
/// The songs that the player likes, in the order in which they were added. Those that the player doesn't own are the wishlist.
/// </summary>
public sealed class UserLikedBeatmaps(MyProfileTO profileTO)
{
    public enum AddResult { Success, NullBeatmap, AlreadyInList }

    public enum RemoveResult { Success, NullBeatmap, WasNotRemoved }

    const string Channel = "LikedBeatmaps";

    [Inject] readonly IMorvicAnalytics analytics = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;

    /// <summary>Cached, since every row of a song list asks whether its song is liked.</summary>
    HashSet<uint>? likedIds;

    public LikedBeatmapsTO Data { get; } = profileTO.likedBeatmaps ??= new(profileTO.Root);

    HashSet<uint> LikedIds => likedIds ??= [.. GetLikedBeatmaps().Where(BeatmapValidForLikedList).Select(beatmap => beatmap.id)];

    public List<BeatmapTemplate> GetLikedBeatmapList() => Data.likedBeatmaps;
    public List<BeatmapTemplate> GetLikedBeatmaps() => Data.likedBeatmaps;

    public bool IsLikedBeatmap(BeatmapTemplate? beatmap) => beatmap != null && LikedIds.Contains(beatmap.id);
    public bool BeatmapValidForLikedList(BeatmapTemplate? beatmap) => campaignSongs.IsUserPlayable(beatmap);
    public bool BeatmapOwnershipTest(BeatmapTemplate? beatmap) => userBeatmaps.IsOwned(beatmap);

    public int GetTotalLikedBeatmaps() => GetLikedBeatmaps().Count;
    public int GetTotalLikedBeatmapsForAnalytics() => GetTotalLikedBeatmaps();
    public int GetTotalLikedBeatmapsWithOwnedRemoved() => GetLikedBeatmaps().Count(beatmap => !BeatmapOwnershipTest(beatmap));
    public List<BeatmapTemplate> GetOwnedLikedBeatmaps() => GetLikedBeatmaps().FindAll(BeatmapOwnershipTest);

    /// <summary>
    /// Adds songs to the liked ones, in order. Stops at the first that is null or already liked; those before it stay added.
    /// </summary>
    public AddResult Cmd_AddBeatmaps(IEnumerable<BeatmapTemplate?> beatmaps)
    {
        foreach (var beatmap in beatmaps)
        {
            if (beatmap == null)
            {
                Logger.WarnCh(Channel, "Went to add a beatmap that was null.");
                return AddResult.NullBeatmap;
            }
            if (GetLikedBeatmaps().Exists(liked => liked?.id == beatmap.id))
            {
                Logger.WarnCh(Channel, "Went to add a liked beatmap that was already in the list. Beatmap id:", beatmap.id,
                    beatmap.idLabel);
                return AddResult.AlreadyInList;
            }

            LikedIds.Add(beatmap.id);
            Data.likedBeatmaps = [.. GetLikedBeatmaps(), beatmap];
            Track(BeatmapLikeEvent, beatmap);
        }
        return AddResult.Success;
    }

    /// <summary>
    /// Removes songs from the liked ones, in order. Stops at the first that is null or wasn't liked; those before it stay removed.
    /// </summary>
    public RemoveResult Cmd_RemoveBeatmaps(IEnumerable<BeatmapTemplate?> beatmaps)
    {
        foreach (var beatmap in beatmaps)
        {
            if (beatmap == null)
            {
                Logger.WarnCh(Channel, "Went to remove a beatmap that was null.");
                return RemoveResult.NullBeatmap;
            }

            LikedIds.Remove(beatmap.id);
            var index = GetLikedBeatmaps().FindIndex(liked => liked?.id == beatmap.id);
            Data.likedBeatmaps = [.. GetLikedBeatmaps().Where((_, i) => i != index)];
            Track(BeatmapUnlikeEvent, beatmap);
            if (index >= 0) continue;
            Logger.WarnCh(Channel, "Went to remove a beatmap that wasn't in the list. Beatmap id:", beatmap.id, beatmap.idLabel);
            return RemoveResult.WasNotRemoved;
        }
        return RemoveResult.Success;
    }

    /// <summary>
    /// Removes songs from the liked ones if they can't be played any more, or if the player neither owns them nor can win them from a box.
    /// </summary>
    public void Cmd_ClearAnyRemovedBeatmaps(BeatmapUsageData? playableSongs, BeatmapTemplate[] allSongsInRecordBoxes)
    {
        var kept = GetLikedBeatmaps().FindAll(beatmap =>
            (playableSongs?.HasBeatmap(beatmap) ?? campaignSongs.IsUserPlayable(beatmap))
            && (userBeatmaps.IsOwned(beatmap) || allSongsInRecordBoxes.Contains(beatmap)));
        var removed = GetLikedBeatmaps().Count - kept.Count;
        if (removed == 0) return;
        Logger.LogCh(Channel, "Removed", removed, "beatmaps from UserLikedBeatmaps because they were null.");
        Data.likedBeatmaps = kept;
        UpdateCache();
    }

    public void UpdateCache() => likedIds = null;

    void Track(string eventType, BeatmapTemplate beatmap)
    {
        if (!analytics.Enabled) return;
        analytics.Track(new MorvicAnalyticEvent(eventType).Add(BeatmapId, beatmap.id)
            .Add(BeatmapUnlocked, BeatmapOwnershipTest(beatmap))
            .Add(WishlistBeatmapTotal, GetTotalLikedBeatmapsForAnalytics()));
    }
}

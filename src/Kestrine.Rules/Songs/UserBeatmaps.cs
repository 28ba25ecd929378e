namespace Kestrine.Rules.Songs;

/// <summary>The player's songs with their results: those that the player owns, and those that were removed and may return.</summary>
public sealed partial class UserBeatmaps(MyProfileTO profileTO)
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongConfig songConfig = null!;
    [Inject] readonly UserRoosters userRoosters = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly UserTransactions userTransactions = null!;

    public BeatmapsTO Data { get; } = profileTO.beatmaps ??= new(profileTO.Root);

    /// <summary>The player's songs, in the order in which they were won.</summary>
    public List<BeatmapTO> Songs => Data.beatmaps;
    public List<BeatmapTO> RemovedSongs => Data.removedBeatmaps;
    public List<BeatmapTO> DisabledSongs => Data.disabledBeatmaps;

    public int NumUnlockedSongs => Songs.Count;
    public int NumUnlockedSongsWithoutFtueSongs => Songs.Count(owned => !owned.template.IsTutorial());
    /// <summary>The player's songs without tutorials. A song with several charts is listed once.</summary>
    public IEnumerable<SongTemplate?> UnlockedSongsWithoutFtueSongs =>
        Songs.Where(static owned => !owned.template.IsTutorial()).Select(static owned => owned.template?.Song).Distinct();

    public bool IsOwned(BeatmapTemplate? beatmap) => GetOwnedBeatmap(beatmap) != null;
    public BeatmapTO? GetOwnedBeatmap(BeatmapTemplate? beatmap) => Find(Songs, beatmap);
    /// <summary>
    /// Whether the player had another chart of the same song before this one: another difficulty, or the regular chart of a deluxe song.
    /// </summary>
    public bool IsNewVersion(BeatmapTemplate beatmap) => beatmap.Song != null && Songs
        .TakeWhile(owned => owned.template_id != beatmap.id)
        .Any(owned => owned.template?.Song == beatmap.Song && !owned.template.IsTutorial());
    public BeatmapTO? GetDisabledBeatmap(BeatmapTemplate? beatmap) => Find(DisabledSongs, beatmap);
    public int GetDisabledBeatmapCount() => DisabledSongs.Count;
    public int GetScoredBeatmapCount() => Songs.Count(owned => owned.HighestScore?.normalizedScore > 0);
    public static bool WasInStartingRewards(BeatmapTO owned) => owned.RewardedSource == BeatmapRewardSource.FTUEStartingRewards;

    public static RoosterQuery GetRoosterQueryFor(BeatmapTemplate beatmap) => new(UserRoosters.NewSongs_Prefix + beatmap.id, false);
    public static RoosterQuery GetRoosterQueryForAllSongs() => new(UserRoosters.NewSongs_Prefix, true);

    /// <summary>Whether the song is marked as new when the player gets it. The songs that a player starts with aren't marked.</summary>
    public static bool DoesBeatmapWithRewardSourceCreateNewRooster(BeatmapTemplate beatmap, BeatmapRewardSource source) =>
        !beatmap.IsTutorial() && source is not (BeatmapRewardSource.FTUEStartingRewards or BeatmapRewardSource.FTUETempSong);

    /// <summary>
    /// Adds a song to the collection. Callers use IUnlockSongProcess instead, which also updates everything that depends on it.
    /// </summary>
    public void SubCmd_UnlockSong(
        BeatmapTemplate? song, BeatmapRewardSource rewardSource, Transaction? transaction, TransactionStep? parentStep)
    {
        if (song == null || IsOwned(song)) return;
        Cmd_CreateBeatmapTO(song, rewardSource);
        if (DoesBeatmapWithRewardSourceCreateNewRooster(song, rewardSource)) userRoosters.Cmd_Add(GetRoosterQueryFor(song));
        transaction?.AddStep(new SongAddedTransactionStep(song), parentStep);
    }

    public BeatmapTO Cmd_CreateBeatmapTO(BeatmapTemplate beatmap, BeatmapRewardSource rewardSource)
    {
        if (GetOwnedBeatmap(beatmap) is { } owned) return owned;
        BeatmapTO created = new(Data.Root)
        {
            template = beatmap, BragState = new(Data.Root), HighestScore = new(Data.Root), RewardedSource = rewardSource,
            Version = beatmap.GetVersion(),
        };
        Songs.Add(created);
        return created;
    }

    public void SubCmd_LockSong(uint beatmapId) => SubCmd_LockSong(songConfig.GetBeatmapById(beatmapId));

    /// <summary>Removes the song and the player's results.</summary>
    public void SubCmd_LockSong(BeatmapTemplate? beatmap)
    {
        if (beatmap == null) return;
        Songs.RemoveAll(owned => owned.template_id == beatmap.id);
        RemovedSongs.RemoveAll(owned => owned.template_id == beatmap.id);
    }

    /// <summary>Removes the tutorial's songs if the player has played a song of their own.</summary>
    public void SubCmd_RemoveFTUETempSongs()
    {
        if (Songs.Exists(owned => owned.PlayedCount > 0 && !owned.template.IsTutorial())) SubCmd_ForceRemoveFTUETempSongs();
    }

    public void SubCmd_ForceRemoveFTUETempSongs()
    {
        if (Songs.RemoveAll(owned => owned.template.IsTutorial()) > 0) events.Dispatch(new TutorialBeatmapRemovedEvent());
    }

    public void SubCmd_RemoveSongAt(int index) =>
        RemoveAt(Songs, index, "Trying to remove a song from UserBeatmaps with an invalid index:");
    public void SubCmd_RemoveDisabledSongAt(int index) =>
        RemoveAt(DisabledSongs, index, "Trying to remove a disabled song from UserBeatmaps with an invalid index:");

    static BeatmapTO? Find(List<BeatmapTO> ownedBeatmaps, BeatmapTemplate? beatmap)
    {
        if (beatmap == null) return null;
        for (var i = ownedBeatmaps.Count - 1; i >= 0; i--)
            if (ownedBeatmaps[i].template_id == beatmap.id) return ownedBeatmaps[i];
        return null;
    }

    static void RemoveAt(List<BeatmapTO> ownedBeatmaps, int index, string complaint)
    {
        if (index >= 0 && index < ownedBeatmaps.Count) ownedBeatmaps.RemoveAt(index);
        else Logger.WarnCh("BeatMap", complaint, index, ", length = ", ownedBeatmaps.Count, ". Aborting.");
    }
}

namespace Kestrine.Rules.Songs;

/// <summary>The player's songs with their results: those they own, and those that were taken away and may come back.</summary>
public sealed partial class UserBeatmaps(MyProfileTO profileTO)
{
    public BeatmapsTO Data { get; } = profileTO.beatmaps ??= new(profileTO.Root);

    public List<BeatmapTO> Songs => Data.beatmaps;
    public List<BeatmapTO> RemovedSongs => Data.removedBeatmaps;
    public List<BeatmapTO> DisabledSongs => Data.disabledBeatmaps;

    public bool IsOwned(BeatmapTemplate? beatmap) => GetOwnedBeatmap(beatmap) != null;
    public BeatmapTO? GetOwnedBeatmap(BeatmapTemplate? beatmap) => Find(Songs, beatmap);
    public BeatmapTO? GetDisabledBeatmap(BeatmapTemplate? beatmap) => Find(DisabledSongs, beatmap);

    // empty yet: all from here on
    public int NumUnlockedSongs => Songs.Count;
    public int NumUnlockedSongsWithoutFtueSongs => Songs.Count;
    public int GetDisabledBeatmapCount() => DisabledSongs.Count;
    public int GetScoredBeatmapCount() => 0;
    public static bool WasInStartingRewards(BeatmapTO beatmapTO) => beatmapTO.RewardedSource == BeatmapRewardSource.FTUEStartingRewards;
    public static RoosterQuery GetRoosterQueryFor(BeatmapTemplate beatmap) => new(UserRoosters.NewSongs_Prefix + beatmap.id, false);
    public static RoosterQuery GetRoosterQueryForAllSongs() => new(UserRoosters.NewSongs_Prefix, true);
    public BeatmapScore CalculateTotalSongsScore(BeatmapVariantType type) => new();
    public static BeatmapScore CalculateTotalSongsScoreFromProfile(MyProfileTO profile, BeatmapVariantType type) => new();
    public void PopulateValidationNumbers(out int numOwnedSongs, out double totalSongScore, out BeatmapTemplate? lastSong) =>
        (numOwnedSongs, totalSongScore, lastSong) = (0, 0, null);
    public void SubCmd_UnlockSong(BeatmapTemplate? song, BeatmapRewardSource rewardSource, Transaction? transaction, TransactionStep? parentStep) { }
    public void SubCmd_LockSong(uint beatmapId) { }
    public void SubCmd_LockSong(BeatmapTemplate? beatmap) { }
    public void SubCmd_RemoveFTUETempSongs() { }
    public void SubCmd_ForceRemoveFTUETempSongs() { }
    public void SubCmd_RemoveSongAt(int index) { }
    public void SubCmd_RemoveDisabledSongAt(int index) { }
    public void ResetAllScoring(BeatmapTO beatmapTO) { }
    public static bool HandleBeatmapVersionChange(BeatmapTO? beatmapTO) => false;
    public RemovalResolveComplete ResolveBeatmapAndSongRemoval(BeatmapUsageData playableSongs, BeatmapUsageData disabledSongs) => new();
    public Transaction? CreateSongRemovedTransaction(uint beatmapId) => null;
    public TransactionStep? AddSongRemovedTransactionStep(uint beatmapId, Transaction? transaction, TransactionStep? parentStep) => null;

    static BeatmapTO? Find(List<BeatmapTO> songs, BeatmapTemplate? beatmap) => beatmap == null ? null : songs.FindLast(song => song.template_id == beatmap.id);
}

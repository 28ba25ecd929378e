namespace Kestrine.Rules.Session;

/// <summary>The leaderboards of all songs together. A host sends what is announced here.</summary>
sealed class GlobalLeaderboards(UserBeatmaps userBeatmaps, LeaderboardNaming leaderboardNaming, IMorvicEventDispatcher events)
{
    public void Upload(BeatmapVariantType type) => Upload(type, userBeatmaps.CalculateTotalSongsScore(type));

    /// <summary>Most players have no deluxe songs, and no place among those who do.</summary>
    public void UploadAll()
    {
        Upload(BeatmapVariantType.Regular);
        if (userBeatmaps.CalculateTotalSongsScore(BeatmapVariantType.Promode) is { absoluteScore: > 0 } deluxe)
            Upload(BeatmapVariantType.Promode, deluxe);
        events.Dispatch(new BasicProfileInfoChangedEvent());
    }

    void Upload(BeatmapVariantType type, BeatmapScore score) => events.Dispatch(
        new HighScoreChangedEvent(
            null, leaderboardNaming.GetGlobalLeaderboardName(type), leaderboardNaming.GetGlobalFriendLeaderboardName(type), score));
}

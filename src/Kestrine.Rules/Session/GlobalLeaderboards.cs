namespace Kestrine.Rules.Session;

/// <summary>The leaderboards for the total score of all songs. The rules only dispatch events; the host uploads the scores.</summary>
sealed class GlobalLeaderboards(UserBeatmaps userBeatmaps, LeaderboardNaming leaderboardNaming, IMorvicEventDispatcher events)
{
    public void Upload(BeatmapVariantType type) => Upload(type, userBeatmaps.CalculateTotalSongsScore(type));

    /// <summary>Uploads the total scores. Players without a deluxe score aren't ranked among deluxe players.</summary>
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

namespace Kestrine.Rules.Giving;

sealed partial class AnswerQuestionnaire_MorvicAuditCmd
{
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly UserFeaturedSongProfile featuredSongProfile = null!;
    [Inject] readonly UnlockSongProcess unlockSongProcess = null!;
    [Inject] readonly FrontendStateData frontendState = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;

    /// <summary>Gives a new player the first songs of their campaign, and the tutorial's songs to play before them.</summary>
    void AddStarterBeatmapsIfRequired()
    {
        if (userBeatmaps.Songs.Exists(owned => !owned.template.IsTutorial() && campaignSongs.IsUserPlayable(owned.template))) return;
        var transaction = rewardSystem.CreateTransaction(RewardSource.ProfileStart);
        foreach (var beatmap in FindFirstSongs().Take(campaignSongsConfig.startingBeatmapsCount).ToArray())
            if (!userBeatmaps.IsOwned(beatmap))
                rewardSystem.AddRewardFromTemplate(new BeatmapRewardTemplate(gameConfig.Root) { Beatmap = beatmap }, transaction, null);

        userBeatmaps.SubCmd_ForceRemoveFTUETempSongs();
        foreach (var beatmap in campaignSongs.CalculateUserTempTutorialBeatmaps())
        {
            if (userBeatmaps.IsOwned(beatmap)) continue;
            unlockSongProcess.Cmd_UnlockSong(beatmap, BeatmapRewardSource.FTUETempSong, transaction, null);
            frontendState.SelectedBeatmap = beatmap;
        }
        frontendState.SelectedBeatmap ??= userBeatmaps.Songs.FirstOrDefault()?.template;

        // The song on special offer is drawn again, since it may be one of the songs that the player has just got.
        featuredSongProfile.Data.cycle = 0;
        transaction.Complete();
        userTransactions.MarkAllTransactionStepsSeen(transaction);
    }
    /// <summary>Returns the campaign's songs in order. Of a song with several charts, new players get the easiest.</summary>
    IEnumerable<BeatmapTemplate> FindFirstSongs() => campaignSongs.AllBeatmapsInUserCampaign
        .GroupBy(static beatmap => (object?)beatmap.Song ?? beatmap).Select(
            static beatmaps => beatmaps.MinBy(static beatmap => beatmap.GetDifficulty()?.difficulty ?? 0)!);
}

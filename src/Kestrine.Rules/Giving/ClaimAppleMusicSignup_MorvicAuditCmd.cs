/*
 * Pays out the one-time reward for linking a music library. Execute checks the whole list of
 * matched songs before it creates a transaction, so a refused claim gives nothing. Matched songs
 * come first, then songs drawn from the fallback pickers up to the configured number, and fallback
 * rewards stand in for songs that can't be found. All of it goes into a single transaction, and
 * the claim is then recorded in the player's music data.
 */
namespace Kestrine.Rules.Giving;

/// <summary>
/// Gives the songs that were found in the player's music library when they linked it. If there are too few, other songs are added.
/// </summary>
sealed class ClaimAppleMusicSignup_MorvicAuditCmd : AuditCommand<ClaimAppleMusicSignup_MorvicAudit>
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly UserMusicKit musicKit = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly BeatmapPickerSystem beatmapPickerSystem = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly IMorvicEventDispatcher events = null!;

    public override MorvicResult Execute(ClaimAppleMusicSignup_MorvicAudit audit)
    {
        // Cmd_SetSyncRewardGiven at the end of this method sets the mark that is tested here.
        if (musicKit.HasReceivedSyncReward)
            return MorvicResult.CreateFail(ErrorCodes.AppleMusicRewardAlreadyClaimed, "Already claimed apple music sync reward");
        // Also refuses a list that names a song twice, since Distinct then returns fewer songs
        // than were sent.
        if (audit.matchedBeatmaps.Any(userBeatmaps.IsOwned) || audit.matchedBeatmaps.Distinct().Count() < audit.matchedBeatmaps.Length)
            return MorvicResult.CreateFail(ErrorCodes.AppleMusicRewardAlreadyOwned, "Matched beatmap already owned");
        if (!audit.matchedBeatmaps.All(campaignSongs.AllUserPlayableBeatmaps.HasBeatmap))
            return MorvicResult.CreateFail(ErrorCodes.AppleMusicRewardNotInCampaign, "Matched beatmap not in game");

        // The device sends the matched songs, and could name any number of them.
        var settings = gameConfig.AppleMusicSettings;
        if (audit.matchedBeatmaps.Length > settings.NumberOfSongRewards)
            return MorvicResult.CreateFail(ErrorCodes.AppleMusicRewardNotInCampaign, "More songs matched than are given");
        var transaction = rewardSystem.CreateTransaction(RewardSource.AppleMusicSyncReward);
        foreach (var beatmap in audit.matchedBeatmaps) Give(beatmap, "apple_music_matched_beatmap");
        // Counts down over both loops below. With 5 songs to give, 2 matched and 1 drawn, it goes
        // from 3 to 2, and the fallback rewards are given twice.
        var missing = settings.NumberOfSongRewards - audit.matchedBeatmaps.Length;
        // Each song is given before the next one is drawn, so that no song is drawn twice.
        for (; missing > 0 && DrawSong() is { } beatmap; missing--) Give(beatmap, "apple_music_fallback_beatmap");

        rewardSystem.AddRewardsFromTemplate(settings.AdditionalRewards, transaction, null);
        // Collects the balance changes before the fallback rewards are added, so that those are
        // left to their own event.
        var changes = AuditHelpers.GetBalanceChangesSince(transaction, null);
        if (changes.BalanceChanges.Count > 0) events.Dispatch(new AppleMusicRewardEvent(changes.BalanceChanges));
        for (; missing > 0; missing--)
        {
            transaction.Analytics_RewardSourceString = "apple_music_fallback_reward";
            rewardSystem.AddRewardsFromTemplate(settings.FallbackRewards, transaction, null);
            var fallback = AuditHelpers.GetBalanceChangesSince(transaction, changes.LastSeenStep);
            if (fallback.BalanceChanges.Count > 0) events.Dispatch(new AppleMusicFallbackRewardEvent(fallback.BalanceChanges));
        }
        transaction.Complete();
        // Set even if fewer songs were found than configured, since the fallback rewards have made
        // up for the rest.
        musicKit.Cmd_SetSyncRewardGiven(true);
        return MorvicResult.SuccessfulResult;

        // Sets the analytics source before adding the steps, and passes the featured song step
        // along as the parent of the song's reward.
        void Give(BeatmapTemplate beatmap, string source)
        {
            transaction.Analytics_RewardSourceString = source;
            FeaturedSongTransactionStep step = new([beatmap]);
            transaction.AddStep(step);
            rewardSystem.AddRewardFromTemplate(new BeatmapRewardTemplate(gameConfig.Root) { Beatmap = beatmap }, transaction, step);
        }
    }

    /// <summary>
    /// The pickers are evaluated lazily and in their configured order, so those after the first
    /// valid selection don't run. The result is null if no picker finds a song, which ends the
    /// drawing loop.
    /// </summary>
    BeatmapTemplate? DrawSong() =>
        gameConfig.AppleMusicSettings.FalbackBeatmapPickers.Select(picker => beatmapPickerSystem.Evaluate(picker))
            .FirstOrDefault(selection => selection.IsValid())?.beatmaps[0];
}

namespace Kestrine.Rules.Session;

/// <summary>Only profiles that have finished the first tutorial can be migrated.</summary>
sealed class MigrationFromVersion1_0_To2_0(UserBasicInfo userBasicInfo, UserCurrencies userCurrencies, UserFtueFlags userFtueFlags)
{
    public MorvicResult Migrate() =>
        !string.IsNullOrEmpty(userBasicInfo.Name) && (userCurrencies.NumGoldDiscBoxesOpened > 2 || userFtueFlags.IsSkipTutorialFlagSet())
            ? MorvicResult.SuccessfulResult
            : MorvicResult.CreateFail(
                ErrorCodes.FailedToMigrateToVersion2, "This account has not finished the old tutorial and requires migrating from server.");
}

/// <summary>Sends the best scores to the songs' leaderboards, which exist since this version.</summary>
sealed class MigrationFromVersion10_0_To11_0(UserBeatmaps userBeatmaps, LeaderboardNaming leaderboardNaming, IMorvicEventDispatcher events)
{
    public MorvicResult Migrate()
    {
        foreach (var owned in userBeatmaps.Songs)
        {
            if (owned is not { template: { } template, HighestScore: { normalizedScore: > 0 } score }) continue;
            var name = leaderboardNaming.GetBeatmapLeaderboardName(template);
            events.Dispatch(new HighScoreChangedEvent(template, name, name, score));
        }
        return MorvicResult.SuccessfulResult;
    }
}

/// <summary>
/// Counts the plays, and sends the total score of all songs to its leaderboard. The count and this leaderboard exist since this version.
/// </summary>
sealed class MigrationFromVersion11_0_To12_0(
    UserBeatmaps userBeatmaps, GlobalLeaderboards leaderboards, UserLocalisedCampaigns userLocalisedCampaigns)
{
    public MorvicResult Migrate()
    {
        var total = userBeatmaps.Songs.Concat(userBeatmaps.RemovedSongs).Sum(owned => owned.PlayedCount);
        // The tutorial's temporary song has been removed, but its play counts.
        if (!userBeatmaps.Songs.Exists(owned => owned.RewardedSource == BeatmapRewardSource.FTUETempSong)) total++;
        userBeatmaps.Data.totalPlayedCount = total;
        userBeatmaps.Data.totalStartedCount = total;
        if (userLocalisedCampaigns.Data.activeLocalisedCampaignData != null) leaderboards.Upload(BeatmapVariantType.Regular);
        return MorvicResult.SuccessfulResult;
    }
}

/// <summary>Announces platform and home location, which other players can see since this version.</summary>
sealed class MigrationFromVersion17_0_To18_0(
    IMorvicEventDispatcher events, IMorvicPlayerData playerData, UserLocalisedCampaigns userLocalisedCampaigns)
{
    public MorvicResult Migrate()
    {
        events.Dispatch(new SessionStartProfileDataChangedEvent(0, playerData.Platform, "", userLocalisedCampaigns.GetBaseLocation()));
        return MorvicResult.SuccessfulResult;
    }
}

/// <summary>Clears the list of owned profile icons.</summary>
sealed class MigrationFromVersion27_0_To28_0(UserProfileIcons userProfileIcons)
{
    public MorvicResult Migrate()
    {
        userProfileIcons.Data.owned = [];
        return MorvicResult.SuccessfulResult;
    }
}

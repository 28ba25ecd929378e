namespace Kestrine.Rules.Seasons;

/// <summary>
/// Starts the current season for the player. Unclaimed rewards of the levels reached in the last season are given automatically.
/// </summary>
sealed class Season_UpdateSeason_MorvicAuditCmd(
    UserSeasons userSeasons, Season_SeasonCmds seasonCmds, SeasonSettingsTemplate seasonSettings, UserCurrencies currencies,
    UserFtueFlags ftueFlags, FeatureFlags featureFlags, KestrineTime time, IRewardSystem rewardSystem, ShopSystem shopSystem,
    IMorvicEventDispatcher events)
    : AuditCommand<Season_UpdateSeason_MorvicAudit>
{
    public override MorvicResult Execute(Season_UpdateSeason_MorvicAudit audit)
    {
        LiveOpsSeasonTemplate? next = userSeasons.FindSeasonNow(), last = userSeasons.ActiveSeason;
        // If seasons are switched off on the server, a running client keeps them until it is closed, and may still send this command. The
        // server then accepts it without changing anything.
        if (next == last && !featureFlags.SeasonsEnabled) return MorvicResult.SuccessfulResult;
        if (next == last)
            return MorvicResult.CreateFail(ErrorCodes.Season_InvalidSeasonChange,
                $"Not expecting to change season at this time. {time.Timestamp} activeSeason: {last?.idLabel ?? "NULL"}");

        GiveUnclaimedRewards();
        var data = userSeasons.Data;
        data.levelIndex = 0;
        data.claimedFreeLevels.Clear();
        data.claimedPremiumLevels.Clear();
        seasonCmds.SetPremiumPassActive(false);
        data.season = next;
        userSeasons.ClearCache();
        if (next != null)
        {
            data.levelIndex = userSeasons.FindLevelIndexForPoints(0);
            currencies.Set(userSeasons.SeasonPointsCurrency, 0, null);
            foreach (var flag in seasonSettings.ftueFlagsToResetOnSeasonStart) ftueFlags.ClearFlag(flag);
        }
        shopSystem.Cmd_RefreshShop(time.TimestampWithoutCheatTime);
        events.Dispatch(new Season_SeasonChangedEvent(last, next));
        return MorvicResult.SuccessfulResult;
    }

    void GiveUnclaimedRewards()
    {
        var transaction = rewardSystem.CreateTransaction(RewardSource.SeasonChangeReward);
        foreach (var pointer in userSeasons.GetAllClaimableRewards())
            if (userSeasons.FindRewardToGive(pointer) is { } reward)
                seasonCmds.Cmd_GiveLevelReward(pointer, reward, transaction);
        if (transaction.HasTransactionSteps()) transaction.Complete();
    }
}

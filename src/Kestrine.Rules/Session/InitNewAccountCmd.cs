namespace Kestrine.Rules.Session;

/// <summary>Gives a new player their starting items.</summary>
sealed class InitNewAccountCmd(
    FrontendStateData frontendStateData, UserRandoms userRandoms, ShopSystem shopSystem, GameConfig gameConfig, IRewardSystem rewardSystem)
{
    public MorvicResult PopulateAsNew(StartMorvicSessionRequest request)
    {
        // The shop isn't initialised yet, so the first coins must not refresh it.
        shopSystem.disableShopRefreshForInitialisation = true;
        frontendStateData.ResumePoint = GameResumePoint.CreateProfileView;
        userRandoms.RandomizeAll(MorvicRandom.CreateFromDate(request.timestamp));

        // Left incomplete, so that a new player isn't shown the starting items as rewards.
        var transaction = rewardSystem.CreateTransaction(RewardSource.ProfileStart);
        foreach (var reward in gameConfig.FtueConfig.StartingCurrencyRewards?.Rewards ?? [])
            if (reward != null)
                rewardSystem.AddRewardFromTemplate(reward, transaction, null, RewardSystemOptions.Create(false, false), null);
        shopSystem.disableShopRefreshForInitialisation = false;
        return MorvicResult.SuccessfulResult;
    }
}

namespace Kestrine.Rules.Session;

/// <summary>
/// Handles ads during which the game was closed. If the player had watched for long enough, the reward is given at the next start.
/// </summary>
sealed class InterruptedVideoAd(
    GameConfig gameConfig, UserVideoAds videoAds, KestrineTime time, HardGates hardGates, ShopSystem shop,
    UserTransactions transactions, IRewardSystem rewards, IMorvicAnalytics analytics, IMorvicDiContainer container)
{
    public void Recover()
    {
        if (videoAds.IsAdInProgress) RecoverReward();
        videoAds.Cmd_SetAdNotProgress();
        if (videoAds.ActiveVideoAdsProfile?.shopSettings?.freeGemAdCancelOnSessionStart == true
            && videoAds.IsAllowedToCollectFreeGemsThisSession && videoAds.HasTimePassedToCancelFreeGemsCollection)
            videoAds.Cmd_SetIsAllowedToCollectFreeGemsThisSession(false);
    }

    void RecoverReward()
    {
        MorvicAnalyticEvent report = new(KestrineAnalyticsConstants.AdRewardRecoveryEvent);
        videoAds.PopulateInProgressAnalyticParams(report);
        var success = videoAds.HasEnoughTimePassedToProcessAdInProgress && GiveReward(videoAds.Data.VideoAdInProgress!);
        if (gameConfig.VideoAdsSettings.SendRecoveryAnalytics)
            analytics.Track(report.Add(KestrineAnalyticsConstants.Reward_Success, success));
        if (videoAds.WatchTypeInProgress == VideoAdInProgressType.BonusCards) videoAds.Cmd_ExpireBonusCardsSystem();
    }

    bool GiveReward(VideoAdInProgressTO ad) => ad.WatchType switch
    {
        VideoAdInProgressType.DailyFreeGems => GiveFreeGems(ad.FreeGemsShopItemTemplate),
        VideoAdInProgressType.SpeedupBoxUnlock =>
            ad.CampaignBoxSpeedupSlot != null && videoAds.ActiveVideoAdsProfile?.boxSpeedupSettings?.enabled == true
            && videoAds.CanShowCampaignBoxSpeedupAd && videoAds.Cmd_CampaignBoxSpeedupAdWatched(),
        VideoAdInProgressType.BonusCards => videoAds.CanRewardGiveBonusCardsRewards()
            && container.CreateInstance<OpenBonusCardsRewardGachaBox_MorvicAuditCmd>()
                .OpenBonusCardsReward(ad.BonusCardsSelectionIndex).IsSuccessful,
        VideoAdInProgressType.HardGateUnblock => hardGates.Cmd_RecoveryAtStartUp_WatchedAdToUnblock(),
        VideoAdInProgressType.SongLeaderboardEventAttempt or VideoAdInProgressType.SongLeaderboardEventBuyPrizeTokens
            or VideoAdInProgressType.TotaliserEventSongReroll => GiveEventReward(ad),
        _ => true,
    };

    /// <summary>Gives an event's reward and marks it as seen, since the screen that would show it is gone.</summary>
    bool GiveEventReward(VideoAdInProgressTO ad)
    {
        if (container.CreateInstance<EndAdWatch_MorvicAuditCmd>().GetEventHandler(ad) is not { } handler) return false;
        if (ad.WatchType == VideoAdInProgressType.SongLeaderboardEventAttempt)
            return handler is LiveOpsLeaderboardEventHandler showdown && showdown.Cmd_VideoAdWatchedForExtraTurn();
        if (handler.Cmd_VideoAdWatched(ad) is { } transaction) transactions.MarkAllTransactionStepsSeen(transaction);
        return true;
    }

    bool GiveFreeGems(ShopItemTemplate? template)
    {
        var transaction = rewards.CreateTransaction(RewardSource.VideoAdFreeGems);
        var bought = container.CreateInstance<BuyShopItem_MorvicAuditCmd>().BuyShopItem(
            template, null, time.TimestampWithoutCheatTime, RewardSource.VideoAdFreeGems, transaction);
        if (bought.IsSuccessful || template == null) return bought.IsSuccessful;

        // If the item has left the shop since, it is given anyway. If it is still there but can't be bought, it isn't given.
        if (shop.GetShopItemForTemplate(template) != null) return false;
        if (template.PurchasableTemplate is not InGameCurrencyPurchasableTemplate { Rewards.Rewards: { Length: > 0 } contents })
        {
            Logger.LogCh(
                "Transactions",
                $"Pending purchasable for video ad:{template.idLabel} didn't have InGameCurrencyPurchasableTemplate"
                    + " or contents were invalid so ignoring");
            return false;
        }
        rewards.AddRewardsFromTemplate(contents, transaction, null, RewardSystemOptions.Create(true, true), null);
        transaction.Complete();
        return true;
    }
}

using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Rules.Shop;

// The rewards of the shop's items. They are drawn when an item appears, replaced if the player gets them elsewhere, and given when the item
// is bought.
public sealed partial class ShopSystem
{
    /// <summary>Since this version of the rules, a wishlist box is offered only while there are songs left to win.</summary>
    const int WishlistNeedsSongsVersion = 19;

    /// <param name="random">Not used: rewards are drawn with the random numbers of <see cref="UserRandoms"/>.</param>
    public BaseRewardCollectionTO PreCalculateRewards(ShopItemTemplate template, MorvicRandom random)
    {
        BaseRewardCollectionTO rewards = new(gameConfig.Root);
        if (PurchasableFactory.FromShopItemTemplate(template) is not { } purchasable)
            Logger.WarnWithCode(
                Channel, ErrorCodes.UserShopItemsNoPurchasableData, "No purchasable data from shop item: ", template.idLabel);
        else if (purchasable.GetRewards() is not { Rewards.Length: > 0 } templates)
            Logger.WarnWithCode(Channel, ErrorCodes.UserShopItemsNoRewardsInPurchasable, "No rewards in shop item:", template.idLabel);
        else rewards.Rewards = [.. templates.Rewards.Select(reward => PreCalculateReward(reward, random)).OfType<BaseRewardTO>()];
        return rewards;
    }

    public BaseRewardTO? PreCalculateReward(BaseRewardTemplate reward, MorvicRandom random) =>
        rewardSystem.CalculateRewardTOFromTemplate(reward);

    /// <summary>Whether all of the item's rewards can still be given.</summary>
    public bool TestRewardsValid(ShopItemTO? record)
    {
        if (record?.PreCalculatedRewards is not { } rewards || !rewards.Rewards.TrueForAll(IsValid)) return false;
        // Boxes of cards contain no songs that could run out.
        return !featureFlags.ShowBundlesIfOwnOverPercentLeft
            || rewards.Rewards.OfType<GachaBoxRewardTO>().All(
                reward => reward.GachaBox?.box?.BeatmapPicker == null || CheckGachaboxForValidAmountOwned(reward));
    }

    bool IsValid(BaseRewardTO reward) => reward switch
    {
        GachaBoxRewardTO { GachaBox: { } box } =>
            (IsFilledLater(box) || box.beatmapSelection.IsValid() || box.IsCardRewards()) && !IsWishlistBoxWithoutSongs(box),
        GachaBoxRewardTO => false,
        FeaturedSongRewardTO songs => songs.BeatmapSelection.IsValid(),
        _ => true,
    };

    bool IsWishlistBoxWithoutSongs(GachaBoxTO box) => playerData.GameLogicVersion >= WishlistNeedsSongsVersion
        && IsFilledLater(box) && box.TestIsWishlistBox() && gachaBoxSystem.GetNumCampaignSongsLeftMinusAllocated() < 1;

    /// <summary>Whether enough of the box's songs are left to win.</summary>
    public bool CheckGachaboxForValidAmountOwned(GachaBoxRewardTO reward)
    {
        var percent = Settings.ShowBundlesIfOwnOverPercentLeftAmount;
        if (percent is not (> 0 and <= 100)
            || reward.GachaBox is not { box.BeatmapPicker: { } picker, beatmapSelection: { } selection } box)
            return false;
        if (picker.PullCount == 0)
        {
            Logger.WarnWithCode(Channel, ErrorCodes.BuyShopItemCheckPercentZeroPullCount,
                "Trying to check if a gacha box is valid but the pull count is 0. Aborting.");
            return false;
        }
        var left = IsFilledLater(box) && box.TestIsWishlistBox()
            ? gachaBoxSystem.GetNumCampaignSongsLeftMinusAllocated() : selection.beatmaps.Count;
        return (float)left / picker.PullCount >= percent / 100;
    }

    public bool ShouldBeRemovedDueToLegalStatus(ShopItemTO? record) =>
        record == null || record.PreCalculatedRewards?.Rewards.Exists(reward => reward switch
    {
        GachaBoxRewardTO { GachaBox: { } box } => !CheckBeatmapSelectionAllIsEnabled(box.beatmapSelection),
        FeaturedSongRewardTO { BeatmapSelection: { } selection } => !CheckBeatmapSelectionAllIsEnabled(selection),
        _ => false,
    }) == true;

    public bool CheckBeatmapSelectionAllIsEnabled(BeatmapSelectionTO? selection) =>
        selection?.beatmaps.TrueForAll(campaignSongs.IsUserPlayable) == true;

    public void Cmd_RefreshShopItemsIfRequired(DateTime timeNow)
    {
        foreach (var item in GetCurrentShopItems())
        {
            Cmd_RefreshItemIfRequired(item.ItemTO);
            if (!item.GetIsContentAlreadyOwned()) continue;
            Cmd_RefreshShop(timeNow);
            return;
        }
    }

    /// <summary>Draws new songs for the item in place of those that the player has won elsewhere.</summary>
    public void Cmd_RefreshItemIfRequired(ShopItemTO? record)
    {
        foreach (var reward in record?.PreCalculatedRewards?.Rewards ?? [])
        {
            if (reward is GachaBoxRewardTO boxReward)
            {
                if (boxReward.GachaBox is not { } box) record!.ContentAlreadyOwned = true;
                else if (!IsFilledLater(box)) DrawAgain(boxReward, record!, evenIfEmpty: false);
            }
            else if (reward is FeaturedSongRewardTO { BeatmapPicker: { } picker } featured)
            {
                if (featured.BeatmapSelection?.beatmaps.Exists(campaignSongs.IsUserPlayable) != true)
                    featured.BeatmapSelection = beatmapPickerSystem.Evaluate(picker);
                record!.ContentAlreadyOwned = featured.BeatmapSelection.beatmaps.TrueForAll(userBeatmaps.IsOwned);
            }
        }
    }

    /// <summary>Draws songs again for items that had none left to give, since a payment may have released its reserved songs.</summary>
    public void Cmd_OnPendingIAPStateChanged()
    {
        foreach (var record in userShopItems.GetItems())
            foreach (var reward in record.PreCalculatedRewards?.Rewards.OfType<GachaBoxRewardTO>() ?? [])
                if (record is { Template: not null, ContentAlreadyOwned: true } && reward.GachaBox is { } box && !IsFilledLater(box))
                    DrawAgain(reward, record, evenIfEmpty: true);
    }

    void DrawAgain(GachaBoxRewardTO reward, ShopItemTO record, bool evenIfEmpty)
    {
        if (reward.GachaBox is not { beatmapSelection: { } selection } box) return;
        if (box.box?.BeatmapPicker is { } picker)
        {
            beatmapPickerSystem.ReEvaluate(selection, picker, null, evenIfEmpty);
            // The player has won all songs that were available when the item appeared. Others may have been added since.
            if (!selection.IsValid())
                box.beatmapSelection = selection = beatmapPickerSystem.Evaluate(picker, new MorvicRandom(selection.seed), null);
        }
        Cmd_RefreshContentAlreadyOwned(reward, selection, record);
    }

    public void Cmd_RefreshContentAlreadyOwned(GachaBoxRewardTO? reward, BeatmapSelectionTO? selection, ShopItemTO? record)
    {
        if (reward == null || selection == null || record == null) return;
        record.ContentAlreadyOwned = selection.beatmaps.TrueForAll(userBeatmaps.IsOwned)
            || featureFlags.ShowBundlesIfOwnOverPercentLeft && !CheckGachaboxForValidAmountOwned(reward);
    }

    /// <summary>
    /// Whether the player already owns what the item gives: all of its songs or, if it has none, everything else that can be owned only
    /// once.
    /// </summary>
    public bool OwnsContentOf(LegacyShopItem item)
    {
        if (item.GetIsContentAlreadyOwned()) return true;
        List<BeatmapTemplate> beatmaps = [];
        PurchasingUtils.GetBeatmapsFromRewardCollection(item.GetPrecalculatedRewards(), beatmaps);
        if (beatmaps.Count > 0) return beatmaps.TrueForAll(userBeatmaps.IsOwned);
        return item.GetPurchasable()?.GetRewards() is { Rewards: { Length: > 0 } rewards }
            && Array.TrueForAll(rewards, reward => reward is not GachaBoxRewardTemplate && !rewardSystem.HasContentToBeRewarded(reward));
    }

    /// <summary>Some boxes are filled only after the purchase. Returns whether all such boxes of the item can be filled now.</summary>
    public bool CanFillBoxes(LegacyShopItem item) => item.GetPrecalculatedRewards()?.Rewards.OfType<GachaBoxRewardTO>().All(reward =>
        reward.GachaBox is not { } box || !box.IsToFill()
        || gachaBoxSystem.HasSongToGiveFromGachaBox(box.box)
        && (!box.TestIsWishlistBox() || likedBeatmapsSystem.HasEnoughLikedSongsToOpen())) != false;

    /// <summary>Counts the purchase and gives the rewards. The caller has checked that they can be given.</summary>
    public bool Cmd_PurchaseItem(LegacyShopItem item, Transaction transaction, DateTime timeOfPurchase, bool isIAPExpiredOrRemoved)
    {
        if (!userShopItems.Cmd_PurchasedItem(item, timeOfPurchase, isIAPExpiredOrRemoved))
        {
            Logger.WarnWithCode(Channel, ErrorCodes.ShopPurchaseFailed, "Purchase failed:", item.GetTemplate()?.idLabel);
            return false;
        }
        var template = item.GetTemplate();
        transaction.AddShopItemData(template, item.GetTitleForAudit(), item.GetSubtitleForAudit());
        var rewards = userShopIAPState.HasDataForShopItemTemplate(template) ? userShopIAPState.GetPendingPurchaseRewards(template)
            : item.GetPrecalculatedRewards();
        // Copied, since the shop replaces songs in its items each time that the player wins one.
        if (rewards?.DeepCopy() is BaseRewardCollectionTO given) rewardSystem.AddRewardsFromTO(given.Rewards, transaction, null);
        if (template is { HideInShopListWhenAtMaxPurchases: true } && !item.WithinMaxPurchases()) SendShopBundleEndedAnalytic(item.ItemTO);
        return true;
    }

    static bool IsFilledLater(GachaBoxTO box) => box.box?.PopulationSetting == GachaBoxPopulationSettingType.WhenOpened;

    /// <summary>Creates the analytics event for a box that is sold for money. Null for other items.</summary>
    public MorvicAnalyticEvent? TryPopulateAnalytics(ShopItemTO record, string name)
    {
        if (!analytics.Enabled || record.Template is not { PurchasableTemplate: IAPPurchasableTemplate purchasable } template) return null;
        if (record.PreCalculatedRewards?.Rewards.FirstOrDefault() is not GachaBoxRewardTO { GachaBox: { } box }) return null;
        var evt = new MorvicAnalyticEvent(name).Add(iap_game_product_id, purchasable.GetIAPGameProductId())
            .Add(iap_bundle_end_time, GetShowEndTime(template).ToUnixMs());
        return box.TestIsWishlistBox() ? evt.Add(WishlistBeatmapTotal, likedBeatmapsSystem.GetTotalNumLikedAndUnownedBeatmaps()) : evt;
    }

    public void SendShopBundleStartedAnalytic(ShopItemTO record) => Send(TryPopulateAnalytics(record, IAPBundleStartEvent));
    public void SendShopBundleEndedAnalytic(ShopItemTO record) => Send(TryPopulateAnalytics(record, IAPBundleEndEvent));

    void Send(MorvicAnalyticEvent? evt)
    {
        if (evt != null) analytics.Track(evt);
    }
}

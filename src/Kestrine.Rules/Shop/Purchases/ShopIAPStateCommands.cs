/*
 * Records and clears the rewards promised for a shop item while a store payment is pending. The
 * update command validates the item, copies its precalculated rewards, draws the songs of certain
 * boxes early and saves the copy in UserShopIAPState. It then refreshes the other sources of
 * songs. The clear command removes the saved state for the item.
 */
namespace Kestrine.Rules.Shop.Purchases;

/// <summary>Stores the rewards of a shop item before a store charges for it, so that the player gets what they saw.</summary>
sealed class UpdateShopIAPState_MorvicAuditCmd(
    UserShopIAPState userShopIAPState, UserShopItems userShopItems, GachaBoxSystem gachaBoxSystem,
    CampaignGachaBoxesSystem campaignGachaBoxesSystem, StarMilestoneGachaBoxSystem starMilestoneGachaBoxSystem, CasesSystem casesSystem)
    : AuditCommand<UpdateShopIAPState_MorvicAudit>
{
    public override MorvicResult Execute(UpdateShopIAPState_MorvicAudit audit)
    {
        if (audit.ForShopItem is not { } template) return MorvicResult.CreateFail(ErrorCodes.NullObject, "No 'for shop item'.");
        if (userShopItems.GetItem(template) is not { } item)
            return MorvicResult.CreateFail(ErrorCodes.NullObject, "No shop item found for id:" + template.id);
        // A second request is refused instead of overwriting, so the rewards saved first remain
        // the promised ones.
        if (userShopIAPState.HasDataForShopItemTemplate(template))
            return MorvicResult.CreateFail(ErrorCodes.BuyShopItemShopSystemUpdatingWhenAlreadyExists,
                "Already have saved data for shop item id:" + template.id);
        if (template.PurchasableTemplate is not IAPPurchasableTemplate purchasable)
            return MorvicResult.CreateFail(ErrorCodes.BuyShopItemShopSystemNotIAPToSaveState,
                "Trying to save IAP state when the item isn't IAP:" + template.id);
        if (item.PreCalculatedRewards is not { Rewards.Count: > 0 } rewards)
            return MorvicResult.CreateFail(ErrorCodes.NullObject, "No rewards.");
        if (purchasable.IAPTemplate == null)
            return MorvicResult.CreateFail(ErrorCodes.IAPPendingStateCouldNotUpdate, "Couldn't update internal IAP state.");

        // The changes below, removing rewards and drawing songs, are made on a deep copy and so
        // leave the shop item's own rewards alone.
        var promised = (BaseRewardCollectionTO)rewards.DeepCopy();
        // Rewards without a box have to go first, because the loop below reads each box without a
        // null check.
        promised.Rewards.RemoveAll(reward => reward is GachaBoxRewardTO { GachaBox: null });
        foreach (var box in promised.Rewards.OfType<GachaBoxRewardTO>().Select(reward => reward.GachaBox!))
        {
            // Only wishlist boxes that are normally filled on opening are drawn now. The others
            // keep the selection they were copied with.
            if (box.box?.PopulationSetting != GachaBoxPopulationSettingType.WhenOpened || !box.TestIsWishlistBox()) continue;
            gachaBoxSystem.EvaluateGachaBoxBeatmaps(box);
            // Returning here happens before Cmd_UpdateState, so no promise is saved for a box
            // without valid songs.
            if (!box.beatmapSelection.IsValid())
                return MorvicResult.CreateFail(ErrorCodes.BuyShopItemFailedToGenerateWishlistBox, "Failed to generate valid wishlist box");
        }
        // The promise is saved before the four refreshes, so they run when it is already on
        // record.
        userShopIAPState.Cmd_UpdateState(template, promised);
        gachaBoxSystem.Cmd_RefreshNextGachaBox();
        campaignGachaBoxesSystem.Cmd_EnsureGachaBoxesAreValid();
        starMilestoneGachaBoxSystem.Cmd_RefreshOnSongUnlocked();
        casesSystem.Cmd_SongUnlocked();
        return MorvicResult.SuccessfulResult;
    }
}

/// <summary>Removes a payment that was cancelled or has failed.</summary>
sealed class ClearShopIAPState_MorvicAuditCmd(UserShopIAPState userShopIAPState) : AuditCommand<ClearShopIAPState_MorvicAudit>
{
    public override MorvicResult Execute(ClearShopIAPState_MorvicAudit audit)
    {
        userShopIAPState.Cmd_ClearState(audit.ForShopItem);
        return MorvicResult.SuccessfulResult;
    }
}

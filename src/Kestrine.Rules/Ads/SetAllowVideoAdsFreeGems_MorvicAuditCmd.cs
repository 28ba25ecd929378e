namespace Kestrine.Rules.Ads;

/// <summary>Sets whether the player may take free gems from the shop in this session, after watching an ad for them.</summary>
sealed class SetAllowVideoAdsFreeGems_MorvicAuditCmd(UserVideoAds userVideoAds, UserShopItems userShopItems)
    : AuditCommand<SetAllowVideoAdsFreeGems_MorvicAudit>
{
    public override MorvicResult Execute(SetAllowVideoAdsFreeGems_MorvicAudit audit)
    {
        if (audit.allowVideoAdsFreeGems)
        {
            if (audit.shopItemTemplate == null)
                return MorvicResult.CreateFail(ErrorCodes.FreeGemsForAdInvalidShopItemTemplate, "Null ShopItemTemplate.");
            if (userShopItems.GetItem(audit.shopItemTemplate) == null)
                return MorvicResult.CreateFail(ErrorCodes.FreeGemsForAdShopItemNotActive, "ShopItemTemplate not in UserShopItems");
        }
        userVideoAds.Cmd_SetIsAllowedToCollectFreeGemsThisSession(audit.allowVideoAdsFreeGems);
        return MorvicResult.SuccessfulResult;
    }
}

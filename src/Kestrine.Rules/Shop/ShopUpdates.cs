namespace Kestrine.Rules.Shop;

/// <summary>Refreshes the shop when it is time for items to come or go.</summary>
sealed class ShopSystemRefresh_MorvicAuditCmd(ShopSystem shopSystem) : AuditCommand<ShopSystemRefresh_MorvicAudit>
{
    public override MorvicResult Execute(ShopSystemRefresh_MorvicAudit audit)
    {
        shopSystem.Cmd_RefreshShop(audit.timestamp);
        return MorvicResult.SuccessfulResult;
    }
}

/// <summary>The home screen has pointed at an item.</summary>
sealed class SetShopItemAlertShownDate_MorvicAuditCmd(FrontendStateData frontendStateData)
    : AuditCommand<SetShopItemAlertShownDate_MorvicAudit>
{
    public override MorvicResult Execute(SetShopItemAlertShownDate_MorvicAudit audit)
    {
        frontendStateData.Cmd_SetAlertShownTime(audit.shopItemId, audit.time);
        return MorvicResult.SuccessfulResult;
    }
}

/// <summary>Offers that the rules make up have changed.</summary>
sealed class UpdateShopSystems_MorvicAuditCmd(ShopSubSystems shopSubSystems) : AuditCommand<UpdateShopSystems_MorvicAudit>
{
    public override MorvicResult Execute(UpdateShopSystems_MorvicAudit audit)
    {
        shopSubSystems.Cmd_UpdateSystemsIfNecessary();
        return MorvicResult.SuccessfulResult;
    }
}

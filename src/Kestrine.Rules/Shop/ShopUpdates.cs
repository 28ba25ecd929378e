namespace Kestrine.Rules.Shop;

/// <summary>Refreshes the shop when items must appear or disappear.</summary>
sealed class ShopSystemRefresh_MorvicAuditCmd(ShopSystem shopSystem) : AuditCommand<ShopSystemRefresh_MorvicAudit>
{
    public override MorvicResult Execute(ShopSystemRefresh_MorvicAudit audit)
    {
        shopSystem.Cmd_RefreshShop(audit.timestamp);
        return MorvicResult.SuccessfulResult;
    }
}

/// <summary>Stores when the home screen last announced an item.</summary>
sealed class SetShopItemAlertShownDate_MorvicAuditCmd(FrontendStateData frontendStateData)
    : AuditCommand<SetShopItemAlertShownDate_MorvicAudit>
{
    public override MorvicResult Execute(SetShopItemAlertShownDate_MorvicAudit audit)
    {
        frontendStateData.Cmd_SetAlertShownTime(audit.shopItemId, audit.time);
        return MorvicResult.SuccessfulResult;
    }
}

/// <summary>Updates the offers that the rules create.</summary>
sealed class UpdateShopSystems_MorvicAuditCmd(ShopSubSystems shopSubSystems) : AuditCommand<UpdateShopSystems_MorvicAudit>
{
    public override MorvicResult Execute(UpdateShopSystems_MorvicAudit audit)
    {
        shopSubSystems.Cmd_UpdateSystemsIfNecessary();
        return MorvicResult.SuccessfulResult;
    }
}

namespace Kestrine.Game.Commands;

/// <summary>Finds the shop's items for players who can't play on because their boxes are full.</summary>
public sealed class HardGatesClient(HardGates hardGates, ShopSystem shopSystem, IMorvicClient morvicClient)
{
    /// <summary>Returns the passes on sale that let the player continue. Null if there are none.</summary>
    public List<LegacyShopItem>? FindEligibleHardGatePassShopItems()
    {
        if (!hardGates.HardGatePassShopBundleEnabled) return null;
        List<LegacyShopItem> onSale = [.. hardGates.HardGatePassShopItemList.Select(shopSystem.GetShopItemForTemplate)
            .OfType<LegacyShopItem>()];
        return onSale.Count > 0 ? onSale : null;
    }

    public List<LegacyShopItem>? FindEligibleHardGatePassShopItemsOrRefreshShop()
    {
        if (FindEligibleHardGatePassShopItems() is { } onSale) return onSale;
        if (!hardGates.HardGatePassShopBundleEnabled || hardGates.HasActiveHardGatePassNow()) return null;
        morvicClient.Execute(new ShopSystemRefresh_MorvicAudit(Config.Root));
        return FindEligibleHardGatePassShopItems();
    }
}

namespace Kestrine.Rules.Shop;

/// <summary>One part of the shop, and what stands there.</summary>
public sealed class ShopItemList(ShopItemCollection collectionInfo, List<IShopItem> legacyItems)
{
    public List<IShopItem> LegacyItems { get; } = legacyItems;
    /// <summary>Items of the configured shop, then the offers that the rules create. Filled by the shop's screen.</summary>
    public List<IShopItem> Items { get; } = [];
    public bool HasItems => LegacyItems.Count > 0 || Items.Count > 0;
    public ShopCategoryTemplate[] Categories => collectionInfo.ShopCategories;

    public ShopItemCollectionInfo? GetCollectionInfo() => collectionInfo.CollectionInfo;
}

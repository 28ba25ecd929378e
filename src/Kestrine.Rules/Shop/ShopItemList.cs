namespace Kestrine.Rules.Shop;

/// <summary>A section of the shop with its items.</summary>
public sealed class ShopItemList(ShopItemCollection collectionInfo, List<IShopItem> legacyItems)
{
    public List<IShopItem> LegacyItems { get; } = legacyItems;
    /// <summary>Items of the configured shop, then the offers that the rules create. Filled by the shop's screen.</summary>
    public List<IShopItem> Items { get; } = [];
    public bool HasItems => LegacyItems.Count > 0 || Items.Count > 0;
    public ShopCategoryTemplate[] Categories => collectionInfo.ShopCategories;

    public ShopItemCollectionInfo? GetCollectionInfo() => collectionInfo.CollectionInfo;
}

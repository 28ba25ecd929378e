namespace Kestrine.Rules.Shop;

/// <summary>The configured items that stand in some part of the shop, each once.</summary>
public sealed class ShopItemIterator
{
    readonly Dictionary<uint, ShopItemTemplate> shopItemsById = [];

    public List<ShopItemTemplate> ShopItems { get; } = [];

    public static ShopItemIterator CreateShopItemIterator(GameConfig config, ShopItemInclusionType? inclusionType = null)
    {
        ShopItemIterator items = new();
        HashSet<uint?> categories =
            [.. config.ShopSettings.ShopItemCollections.SelectMany(collection => collection.ShopCategories).Select(category => category?.id)];
        foreach (var item in config.ShopItems)
            if ((inclusionType == null || item.InclusionType == inclusionType) && item.ShopCategory is { } category
                && categories.Contains(category.id))
                items.AddShopItem(item);
        return items;
    }

    public void AddShopItem(ShopItemTemplate? item)
    {
        if (item != null && shopItemsById.TryAdd(item.id, item)) ShopItems.Add(item);
    }

    public bool HasShopItem(ShopItemTemplate? item) => item != null && shopItemsById.ContainsKey(item.id);
}

/// <summary>One part of the shop, and what stands there.</summary>
public sealed class ShopItemList(ShopItemCollection collectionInfo, List<IShopItem> legacyItems)
{
    public List<IShopItem> LegacyItems { get; } = legacyItems;
    /// <summary>Those of the configured shop, then the offers that the rules make up. The shop's screen fills it.</summary>
    public List<IShopItem> Items { get; } = [];
    public bool HasItems => LegacyItems.Count > 0 || Items.Count > 0;
    public ShopCategoryTemplate[] Categories => collectionInfo.ShopCategories;

    public ShopItemCollectionInfo? GetCollectionInfo() => collectionInfo.CollectionInfo;
}

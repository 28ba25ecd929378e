using Kestrine.Rules.Shop;

namespace Kestrine.Baker.Checks;

/// <summary>Finds goods that are never on sale, whose sale ends one day, or that cost real money, which nobody can pay here.</summary>
sealed class ShopCheck : ContentCheck
{
    const int LastYear = 2100;

    public override void Run(ContentSet content)
    {
        var game = content.Game;
        foreach (var item in game.ShopItems)
            CheckItem(content, item);
        foreach (var price in content.Records.Where(record => record is SkuMappingIAP or IAPPurchasableTemplate))
            content.Error(price, "Nothing is sold for money: use SkuMappingGameCurrency or InGameCurrencyPurchasableTemplate");

        foreach (var category in game.ShopSettings.ShopItemCollections.SelectMany(static section => section.ShopCategories)
            .GroupBy(static category => category).Where(static sections => sections.Count() > 1))
            content.Error(
                category.Key, $"{category.Key.idLabel} stands in several sections of the shop: only the first one shows its items");

        if (game.ShopThemedBoxes.Length > 0 && game.ShopSettings.ThemeBoxSettings is not { cycleSettings.durationMsecs: > 0 })
            content.Error(game.ShopSettings, "Themed boxes never show: ThemeBoxSettings needs cycleSettings with a duration above 0");
        if (game.ShopSettings.FeaturedSongSettings is { cycleSettings: not { durationMsecs: > 0 } } featured)
            content.Error(featured, "There would be one featured song for ever: its cycleSettings need a duration above 0");

        foreach (var group in content.Get<LiveOpsBundleConfig>().LiveOpsBundleGroups)
            CheckBundles(content, group);
        foreach (var bundle in game.ReactivationBundles.Where(bundle => bundle.cooldown <= TimeSpan.Zero))
            content.Error(bundle, $"{bundle.idLabel} could be had again and again: it needs a cooldown");
    }

    static void CheckItem(ContentSet content, ShopItemTemplate item)
    {
        if (!item.repeatsDaily && item.ShowEndTimeMsecs <= item.ShowBeginTimeMsecs)
            content.Error(item, $"{item.idLabel} never shows: ShowEndTime must lie after ShowBeginTime");
        else if (item.ShowEndTime.Year < LastYear)
            content.Error(item, $"{item.idLabel} runs out: its ShowEndTime must be {LastYear}-01-01 or later");
        if (item is { MaximumPurchaseCount: 0, PurchasableTemplate: InGameCurrencyPurchasableTemplate { Cost: null } gift }
            && !content.IsUnread(gift, nameof(gift.Cost)))
            content.Error(item, $"{item.idLabel} could be taken again and again: a gift, which has no Cost, needs a MaximumPurchaseCount");
        var sections = content.Game.ShopSettings.ShopItemCollections.Where(section => section.CollectionInfo?.ContainerAsset is not null);
        if (!item.HideInShop && (item.ShopCategory is null || !sections.Any(section => section.ShopCategories.Contains(item.ShopCategory))))
            content.Error(item, $"{item.idLabel} never shows: no section of the shop with a ContainerAsset lists its ShopCategory");
    }

    static void CheckBundles(ContentSet content, LiveOpsBundleGroupTemplate group)
    {
        if (group.bundles.Length < 2)
            content.Error(
                group, $"{group.idLabel} needs two bundles or more: one that was bought comes back when another has had its turn");
        foreach (var turn in group.bundles)
            if (turn.bundle is { } bundle && LiveOpsBundleShopItem.FindTile(bundle, content.Game.LiveOpsBundleSettings) is null)
                content.Error(turn, $"{bundle.idLabel} would have no tile in the shop during its turn in {group.idLabel}: write it as a"
                    + " GenericLiveOpsBundleTemplate, whose tile is the genericBundlePrefab of LiveOpsBundleSettings");
            else if (turn.duration <= TimeSpan.Zero || turn.bundle is not { allowInBundleGroup: true, pricePoint: not null })
                content.Error(
                    turn, $"A turn in {group.idLabel} would be empty:"
                        + " it needs a duration, and a bundle with a pricePoint and allowInBundleGroup");
    }
}

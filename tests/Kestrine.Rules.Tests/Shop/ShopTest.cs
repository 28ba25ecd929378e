/*
 * Builds the shop configuration that the derived tests start from. The constructor runs after that
 * of `BoxesTest`, whose boxes and currencies it sells, and puts offers, themed boxes, a featured
 * song and bundles into the configuration. The fields hold the same templates, so a test can
 * change an offer through its field, as the tests do before `Begin`. `Give` sets a balance at
 * once, while both versions of `Buy` only create a command that the test must run.
 */
using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.Shop;

/// <summary>
/// A small shop around the boxes: a daily gift, a one-time offer, boxes of each kind, and the offers that the rules create.
/// </summary>
public abstract class ShopTest : BoxesTest
{
    /// <summary>
    /// The default end of an offer, so late that offers stay on sale unless a test sets an earlier
    /// end.
    /// </summary>
    static readonly DateTime always = new(2100, 1, 1, 0, 0, 0, DateTimeKind.Utc);
    /// <summary>The start of a day in the shop. Its days begin at 08:00.</summary>
    protected static readonly DateTime Anchor = new(2026, 12, 1, 8, 0, 0, DateTimeKind.Utc);

    protected readonly ShopItemTemplate DailyGift, OnceOnly, SongPack, LatePack, WishlistPack;
    protected readonly ShopThemedBoxTemplate[] ThemedBoxes;
    protected readonly GenericLiveOpsBundleTemplate FirstBundle, SecondBundle;

    readonly ShopCategoryTemplate category;

    protected ShopTest(int songCount = 8) : base(songCount)
    {
        // This must be set before the first call of `CreateItem`, which puts the category into
        // each item.
        category = new(Root) { id = 1, idLabel = "offers" };
        Config.ShopCategories = [category];
        // With these two flags, items of the category count for the shop's alerts, which the test
        // of appearing and disappearing offers checks.
        ShopItemCollectionInfo marked = new(Root) { ContributesToShopRooster = true, UnClaimedContributesToShopRooster = true };
        Config.ShopSettings.ShopItemCollections = [new(Root) { ShopCategories = [category], CollectionInfo = marked }];
        DailyGift = CreateItem(1, "gift", 0, new CurrencyRewardTemplate(Root) { Currency = Hard, Amount = 20 });
        DailyGift.repeatsDaily = true;
        OnceOnly = CreateItem(2, "once", 50, new CurrencyRewardTemplate(Root) { Currency = Soft, Amount = 500 });
        SongPack = CreateItem(3, "song", 90, new GachaBoxRewardTemplate(Root) { GachaBox = SongBox });
        LatePack = CreateItem(4, "late", 40, new GachaBoxRewardTemplate(Root) { GachaBox = LateBox });
        WishlistPack = CreateItem(5, "wishlist", 40, new GachaBoxRewardTemplate(Root) { GachaBox = WishlistBox });
        // Zero removes the limit of one purchase that `CreateItem` sets, so these packs can be
        // bought repeatedly.
        SongPack.MaximumPurchaseCount = LatePack.MaximumPurchaseCount = WishlistPack.MaximumPurchaseCount = 0;
        Config.ShopItems = [DailyGift, OnceOnly, SongPack, LatePack, WishlistPack];
        // This list is taken from the items as they are now. A test that gives an item another
        // purchasable later has to add that one to `Purchasables` itself.
        Config.Purchasables = [.. Config.ShopItems.Select(item => item.PurchasableTemplate!)];

        // Themed boxes and the featured song change together once a day at 08:00, the time of day
        // that `Anchor` has.
        var day = new TimeCycleTemplate(Root) { duration = TimeSpan.FromDays(1), timeOfDay = TimeSpan.FromHours(8) };
        Config.ShopThemedBoxes = ThemedBoxes = [.. Enumerable.Range(1, 3).Select(id => new ShopThemedBoxTemplate(Root)
        {
            id = (uint)id, idLabel = $"theme{id}", pickCount = 2, songPool = BeatmapPoolType.UserCampaign,
            cost = CurrencyAmounts.Create(Hard, 60),
        })];
        Config.ShopSettings.ThemeBoxSettings = new(Root) { pickCount = 1, cycleSettings = day };

        // The featured song costs 90 and each bundle 30. The two ids are taken, so a test that
        // adds a price needs another one.
        SkuMappingGameCurrency songPrice = new(Root) { id = 1, currency = CurrencyAmounts.Create(Hard, 90) },
            bundlePrice = new(Root) { id = 2, currency = CurrencyAmounts.Create(Hard, 30) };
        Config.SkuMapping = [songPrice, bundlePrice];
        Config.ShopSettings.FeaturedSongSettings = new(Root)
        {
            cycleSettings = day, pricePoint = songPrice,
            beatmapPicker = new(Root) { PullCount = 1, SelectionGroups = [new(Root) { AvailableSongs = true, BeatmapCount = -1 }] },
        };

        // Bundles have a configuration object of their own, which is reached through `Root` and
        // not through `Config`.
        var bundles = Root.GetDb<LiveOpsBundleConfig>()!;
        FirstBundle = CreateBundle(1, bundlePrice);
        SecondBundle = CreateBundle(2, bundlePrice);
        bundles.LiveOpsBundles = [FirstBundle, SecondBundle];
        // The turns are counted from `Anchor`: one day for the first bundle, then two for the
        // second, three days together.
        LiveOpsBundleGroupTemplate turns = new(Root)
        {
            id = 1, startTime = Anchor,
            bundles =
            [
                new(Root) { bundle = FirstBundle, duration = TimeSpan.FromDays(1) },
                new(Root) { bundle = SecondBundle, duration = TimeSpan.FromDays(2) },
            ],
        };
        bundles.LiveOpsBundleGroups = [turns];
        bundles.settings = new(Root) { bundleGroupsToUse = [turns] };

        // The four features share one flag value, whose single match names no conditions and so
        // turns them on. A test can set one of the flags to null without turning off the others.
        Config.FeatureFlags.ThemedBoxesEnabled = Config.FeatureFlags.FeaturedSongEnabled = Config.FeatureFlags.LiveOpsBundlesEnabled =
            Config.FeatureFlags.TrackLiveOpsBundlesInProfile = new(Root) { matches = [new(Root)] };
    }

    /// <summary>
    /// The amount replaces the balance, so `Give(Soft, 0)` takes all coins away.
    /// </summary>
    protected void Give(CurrencyDefinition currency, int amount) => Get<UserCurrencies>().Set(currency, amount, null);

    protected BuyShopItem_MorvicAudit Buy(ShopItemTemplate item) => new(Root) { ToBuy = item, RewardSource = RewardSource.ShopItemList };

    /// <summary>Creates the command that the shop's screen sends to buy an offer.</summary>
    protected MakeGameCurrencyPurchase_MorvicAudit Buy(IShopItem offer) =>
        new(Root) { purchaseData = offer.PurchaseDataWrapper!.GameCurrencyPurchaseData };

    /// <summary>
    /// The item and its purchasable share the id, so ids must differ between calls; 1 to 5 are used
    /// above. A cost of zero becomes null, which makes the item free. Unless the caller changes it,
    /// the item can be bought once, from `Anchor` on.
    /// </summary>
    protected ShopItemTemplate CreateItem(uint id, string label, int cost, params BaseRewardTemplate[] rewards) => new(Root)
    {
        id = id, idLabel = label, ShopCategory = category, ShowBeginTime = Anchor, ShowEndTime = always, MaximumPurchaseCount = 1,
        PurchasableTemplate = new InGameCurrencyPurchasableTemplate(Root)
        {
            id = id, idLabel = label, Cost = cost == 0
                ? null : CurrencyAmounts.Create(Hard, cost), Rewards = new(Root) { Rewards = rewards },
        },
    };

    GenericLiveOpsBundleTemplate CreateBundle(uint id, BaseSkuMapping price) => new(Root)
    {
        id = id, idLabel = $"bundle{id}", allowInBundleGroup = true, pricePoint = price,
        rewards = [new CurrencyRewardTemplate(Root) { Currency = Soft, Amount = 300 }],
    };
}

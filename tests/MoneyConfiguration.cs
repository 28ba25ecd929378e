using Quillon.Serialisation;
using Databases = Kestrine.Game.Configuration.Config;

namespace Kestrine.Tests;

/// <summary>
/// The configuration of a game with stores, ads and other people: the shipped databases, with changes that must never be made in content/
/// itself. The test server sends it to its players, and tests apply it to their own process.
/// </summary>
public static partial class MoneyConfiguration
{
    /// <summary>The store's products, with their prices in cents.</summary>
    static readonly (string Sku, int Cents)[] prices =
    [
        ("gems_pocket", 199), ("gems_case", 499), ("gems_truck", 999), ("bundle_big", 599), ("featured_song", 149),
    ];

    static readonly (string Name, int Gems)[] gemPacks = [("pocket", 80), ("case", 240), ("truck", 600)];

    /// <summary>Replaces the shipped databases by changed ones, until the result is disposed.</summary>
    public static IDisposable Apply()
    {
        // The first use of Databases also sets ConfigFiles.ReadBaked, which is needed below.
        Databases.ResetConfigs();
        var shipped = ConfigFiles.ReadBaked;
        Dictionary<string, byte[]> changed = [];
        Change<GameConfig>(AddPayments);
        Change<GameConfig>(AddAds);
        Change<GameConfig>(AddAnalytics);
        Change<GameConfig>(AddMusic);
        Change<MusicKitConfig>(AddRecordings);
        Change<SongConfig>(static songs => NameRecordings(songs));
        Change<LiveOpsEventConfig>(MakeRoomForPeople);
        ConfigFiles.ReadBaked = name => changed.GetValueOrDefault(name) ?? shipped(name);
        Databases.ResetConfigs();
        return new Undo(() =>
        {
            ConfigFiles.ReadBaked = shipped;
            Databases.ResetConfigs();
        });

        void Change<T>(Action<T> change) where T : TesselDatabase, new()
        {
            var name = typeof(T).Name;
            TesselRoot root = new();
            // References to rows of other databases lead to the shipped ones.
            root.LazyLoadCallback = type =>
                root.Register(Databases.AllConfigHandles.First(one => one.GetDataType() == type).GetBakedData(), true);
            var database = ProtoItem.FromBytes<T>(changed.GetValueOrDefault(name) ?? shipped(name) ?? [], root);
            database.RegisterToRoot(root, true);
            change(database);
            changed[name] = database.ToBytes();
        }
    }

    /// <summary>Reduces the number of simulated players in showdowns, to leave places for real ones.</summary>
    static void MakeRoomForPeople(LiveOpsEventConfig events)
    {
        foreach (var showdown in events.LiveOpsEvents.OfType<LiveOpsLeaderboardEventTemplate>()) showdown.numAiPlayers -= 4;
    }

    static void AddPayments(GameConfig game)
    {
        var root = game.Root;
        DeviceFilter[] everywhere = [new(root)];
        game.Config.PaymentsSystemEnabled = game.Config.ShowRestorePurchasesButtonInSupport = everywhere;
        game.ShopSettings.ShopIAPsEnabled = everywhere;
        game.Config.restartAfterPausedExtraTimeForIAP = TimeSpan.FromMinutes(10);
        // The game remembers this many payments, to recognise one that is reported again.
        game.IAPSettings.recentIAPHistorySize = 20;
        var on = game.FeatureFlagGroups.First(static group => group.id == "on");
        var flags = game.FeatureFlags;
        flags.HandlePaymentSystemErrors = flags.PendingIAPRepurchaseAttemptShowsPopup = flags.PendingIAPClaimDialogClosesAllOthers = on;
        flags.StorePendingIAPOnDeviceLegacy = flags.StorePendingIAPOnDeviceV2 = flags.NotEnoughGemsShowIAPPopup = on;
        flags.CanPurchaseMoreGemsFromContinue = flags.CanPurchaseMoreGemsFromBundlesPopup = on;
        game.IAPSkus =
        [
            .. prices.Select(price => new IAPSkuTemplate(root)
            {
                id = price.Sku, AppStoreSkuId = "kestrine." + price.Sku, PlayStoreSkuId = "kestrine." + price.Sku,
                skuType = SkuType.InAppPurchase, usdReportingCents = price.Cents,
            }),
        ];
        foreach (var (name, gems) in gemPacks) AddGemPack(game, name, gems);
        game.ShopSettings.shopItemsToConsiderAsGemProviders = [.. game.ShopItems.TakeLast(gemPacks.Length)];
        game.ShopSettings.defaultContinueGemsPurchaseItem = game.ShopItems[^gemPacks.Length];
        SellForMoney(game, "big-bundle", "bundle_big");
        SellForMoney(game, "featured-song", "featured_song");
    }

    static void AddGemPack(GameConfig game, string name, int gems)
    {
        var root = game.Root;
        IAPTemplate product = new(root)
        {
            id = "gems-" + name, iapSku = FindSku(game, "gems_" + name),
            rewards = new(root)
            {
                Rewards =
                [
                    new CurrencyRewardTemplate(root)
                    {
                        Currency = game.Currencies.First(static one => one.idLabel == "gems"),
                        Amount = gems,
                    },
                ],
            },
        };
        IAPPurchasableTemplate price = new(root)
        {
            id = game.Purchasables.Max(static one => one.id) + 1, idLabel = "gems-" + name, IAPTemplate = product,
        };
        var example = game.ShopItems.First(static item => item.idLabel == "daily-gift");
        ShopItemTemplate offer = new(root)
        {
            id = game.ShopItems.Max(static one => one.id) + 1, idLabel = "gems-" + name, PurchasableTemplate = price,
            ItemVisual = game.ShopItemVisuals.First(static visual => visual.idLabel == "offer"), ShopCategory = example.ShopCategory,
            CategoryOrdering = 100 + gems, ShowBeginTime = example.ShowBeginTime, ShowEndTime = example.ShowEndTime,
            TitleLoc = root.GetDb<LangConfig>()!.GetTranslationById("shop-gems-" + name),
        };
        game.IAPTemplates = [.. game.IAPTemplates, product];
        game.Purchasables = [.. game.Purchasables, price];
        game.ShopItems = [.. game.ShopItems, offer];
    }

    /// <summary>Makes all offers with this price cost money instead.</summary>
    static void SellForMoney(GameConfig game, string price, string sku)
    {
        var at = Array.FindIndex(game.SkuMapping, mapping => mapping.idLabel == price);
        game.SkuMapping[at] = new SkuMappingIAP(game.Root)
        {
            id = game.SkuMapping[at].id, idLabel = price, defaultIAPSku = FindSku(game, sku),
        };
    }

    static IAPSkuTemplate FindSku(GameConfig game, string id) => game.IAPSkus.First(sku => sku.id == id);

    static void AddAnalytics(GameConfig game)
    {
        game.Analytics.enabled = true;
        // Sends events almost at once, for developers who watch the server.
        game.Analytics.sendInterval = TimeSpan.FromSeconds(1);
        game.Config.SendSongPreviewAnalyticsEvent = game.Config.SendSongCollectionFilterAnalyticsEvent = [new(game.Root)];
        game.FeatureFlags.FrontendPerformanceAnalytics = game.FeatureFlagGroups.First(static group => group.id == "on");
    }

    sealed class Undo(Action action) : IDisposable
    {
        public void Dispose() => action();
    }
}

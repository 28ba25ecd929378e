namespace Kestrine.Rules.Tests.Shop;

public class EventOfferTests : ShopTest
{
    readonly SkuMappingGameCurrency price, cheaperPrice;

    public EventOfferTests()
    {
        price = new(Root) { id = 11, currency = CurrencyAmounts.Create(Hard, 30) };
        cheaperPrice = new(Root) { id = 12, currency = CurrencyAmounts.Create(Hard, 1) };
        Config.SkuMapping = [.. Config.SkuMapping, price, cheaperPrice];
        Config.FeatureFlags.LiveOpsEventsEnabled = Config.FeatureFlags.LeaderboardEventsShop = Config.FeatureFlags.SeasonsEnabled =
            Config.FeatureFlags.PlayerNameChangesAllowed = new(Root) { matches = [new(Root)] };
    }

    CurrencyRewardTemplate Coins(int amount) => new(Root) { Currency = Soft, Amount = amount };

    /// <summary>Earlier, the rewards and price of an event's offer were taken from the request, and its limit only hid the offer.</summary>
    [Fact]
    public void An_event_determines_what_its_offer_costs_and_contains_and_how_often_it_is_sold()
    {
        LiveOpsTotaliserEventTemplate totaliser = new(Root)
        {
            id = 1, startTime = Anchor, endTime = Now.AddHours(2), boosterShopPricePoint = price, boosterShopRewards = [Coins(100)],
            boosterShopMaxPurchases = 1,
        };
        LiveOpsLeaderboardEventTemplate showdown = new(Root)
        {
            id = 2, startTime = Anchor, endTime = Now.AddHours(1), eventEndedCooloffDuration = TimeSpan.FromHours(1), shopEnabled = true,
            shopPricePoint = price,
            shopRewards = [Coins(200)], shopMaxPurchases = 1,
        };
        Config.LiveOpsLeaderboardEventSettings.shopExpiryTimeAdjustment = TimeSpan.FromMinutes(15);
        Root.GetDb<LiveOpsEventConfig>()!.LiveOpsEvents = [totaliser, showdown];
        Begin();
        Give(Hard, 100);
        Assert.Empty(Get<TotaliserEvtBoosterShopSystem>().GetActiveItems());
        Refuses(ErrorCodes.GamePurchase_CanNotPurchase, Buy(Get<TotaliserEvtBoosterShopSystem>().AllItems.Single()));

        var events = Get<UserLiveOpsEvents>();
        events.Data.activeEvents =
        [
            new LiveOpsTotaliserEventTO(Root) { game = totaliser, startTime = Anchor, endTime = totaliser.endTime },
            new LiveOpsLeaderboardEventTO(Root) { game = showdown, startTime = Anchor, endTime = showdown.endTime },
        ];
        events.InvalidateCache();
        var booster = Get<TotaliserEvtBoosterShopSystem>().GetActiveItems().Single();
        var offer = Get<LeaderboardEventShopSystem>().GetActiveItems().Single();
        Assert.Equal(showdown.endTime.AddMinutes(45), offer.ExpiryTime);

        var forged = Copy(Buy(booster));
        var payload = (TotaliserEventBoosterPurchaseDataPayload)forged.purchaseData!.data!;
        (payload.rewards, payload.pricePoint, forged.purchaseData.cost) = ([Coins(9999)], cheaperPrice, cheaperPrice.currency);
        Refuses(ErrorCodes.GamePurchase_FailedCostAmountDidNotMatch, forged);
        forged.purchaseData.cost = price.currency;
        Do(forged);
        Assert.Equal((70, 100), (Balance(Hard), Balance(Soft)));
        Refuses(ErrorCodes.GamePurchase_CanNotPurchase, Buy(booster));

        Do(Buy(offer));
        Refuses(ErrorCodes.GamePurchase_CanNotPurchase, Buy(offer));
        Assert.Equal((40, 300), (Balance(Hard), Balance(Soft)));
    }

    [Fact]
    public void The_season_pass_can_be_bought_only_once()
    {
        LiveOpsSeasonTemplate season =
            new(Root)
            {
                id = 1, seasonNumber = 4, enabled = true, startTime = Anchor, endTime = Anchor.AddDays(28), premiumPassPricePoint = price,
            };
        LiveOpsSeasonTemplate last = new(Root) { id = 2, seasonNumber = 3, enabled = true, premiumPassPricePoint = cheaperPrice };
        Root.GetDb<LiveOpsSeasonConfig>()!.Seasons = [last, season];
        Begin();
        Profile.seasons!.season = season;
        Give(Hard, 100);
        // The offer from last season can't be used to buy this season's pass.
        Refuses(ErrorCodes.GamePurchase_CanNotPurchase, Buy(Get<PremiumSeasonPassShopSystem>().AllItems[0]));
        var pass = Get<PremiumSeasonPassShopSystem>().GetActiveShopItem()!;
        Assert.Equal("shop-season-pass-4", pass.UniqueShopId);
        Do(Buy(pass));
        Assert.True(Get<UserSeasons>().PremiumPassActive);
        Assert.Null(Get<PremiumSeasonPassShopSystem>().GetActiveShopItem());
        Refuses(ErrorCodes.GamePurchase_CanNotPurchase, Buy(pass));
        Assert.Equal(70, Balance(Hard));
    }

    [Fact]
    public void A_purchased_name_change_is_stored_as_one_unit_of_its_own_currency()
    {
        CurrencyDefinition right = new(Root) { id = 9, idLabel = "name" };
        Config.Currencies = [.. Config.Currencies, right];
        Config.ShopSettings.PlayerNameChangeSettings = new(Root) { pricePoint = price, currency = right, amount = 1 };
        Begin();
        Give(Hard, 30);
        Do(Buy(Get<PlayerNameChangeShopSystem>().GetActiveShopItem()!));
        Assert.True(Get<PlayerNameChangeSystem>().HasNameChangeCurrency());
        Assert.Equal((0, 1), (Balance(Hard), Balance(right)));
    }

    MakeGameCurrencyPurchase_MorvicAudit Copy(MakeGameCurrencyPurchase_MorvicAudit audit) =>
        new(Root) { purchaseData = (GameCurrencyPurchaseData)audit.purchaseData!.DeepCopy() };
}

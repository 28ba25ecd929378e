namespace Kestrine.Rules.Tests.Shop;

/// <summary>The offers that the rules create by themselves.</summary>
public class OfferTests : ShopTest
{
    FeaturedSongShopItem FeaturedSong => Get<FeaturedSongSystem>().GetActiveShopItem()!;

    [Fact]
    public void The_featured_song_is_sold_once_for_its_own_price()
    {
        Begin();
        var song = FeaturedSong.Beatmap;
        Give(Hard, 200);
        var cheap = Buy(FeaturedSong);
        cheap.purchaseData = (GameCurrencyPurchaseData)cheap.purchaseData!.DeepCopy();
        cheap.purchaseData.cost!.amount = 1;
        Refuses(ErrorCodes.GamePurchase_FailedCostAmountDidNotMatch, cheap);
        Do(Buy(FeaturedSong));
        Assert.True(Owns(song));
        Assert.Equal(110, Balance(Hard));
        Refuses(ErrorCodes.GamePurchase_CanNotPurchase, Buy(FeaturedSong));

        Reload();
        Assert.Equal(song, FeaturedSong.Beatmap);
        Now = Now.AddDays(1);
        Do(new UpdateShopSystems_MorvicAudit(Root));
        Assert.NotEqual(song, FeaturedSong.Beatmap);
    }

    [Fact]
    public void An_offer_that_the_player_cannot_afford_costs_nothing()
    {
        Begin();
        Give(Hard, 29);
        Refuses(ErrorCodes.PurchasingFailedCouldNotAffordGameCurrency, Buy(FeaturedSong));
        Refuses(ErrorCodes.ShopThemedBoxes_CanNotAfford,
            new BuyShopThemedBox_MorvicAudit(Root) { themeBox = Get<ThemedBoxesShopSystem>().GetShopItemsNow()[0].Template });
        Reload();
        Assert.Equal(29, Balance(Hard));
    }

    /// <summary>Earlier, the stored themed box was dropped before it was read, so the next start could draw another one.</summary>
    [Fact]
    public void A_themed_box_stays_on_offer_all_day_even_if_the_configuration_changes()
    {
        Begin();
        var offered = Get<ThemedBoxesShopSystem>().GetShopItemsNow().Single().Template;
        // With the boxes in another order, a new draw could give another box.
        Config.ShopThemedBoxes = [.. Config.ShopThemedBoxes.Reverse()];
        foreach (var _ in Config.ShopThemedBoxes)
        {
            Config.ShopThemedBoxes = [.. Config.ShopThemedBoxes.Skip(1), Config.ShopThemedBoxes[0]];
            Reload();
            Begin();
            Assert.Equal(offered, Get<ThemedBoxesShopSystem>().GetShopItemsNow().Single().Template);
        }
    }

    [Fact]
    public void A_themed_box_is_sold_until_too_few_songs_are_left_for_it()
    {
        Begin();
        Give(Hard, 1000);
        for (var owned = 2; owned <= Beatmaps.Length; owned += 2)
        {
            Do(new BuyShopThemedBox_MorvicAudit(Root) { themeBox = Get<ThemedBoxesShopSystem>().GetShopItemsNow().Single().Template });
            Assert.Equal(owned, Beatmaps.Count(Owns));
        }
        Assert.Empty(Get<ThemedBoxesShopSystem>().GetShopItemsNow());
        Refuses(ErrorCodes.ShopThemedBoxes_NotEligible, new BuyShopThemedBox_MorvicAudit(Root) { themeBox = ThemedBoxes[0] });
        Assert.Equal(1000 - 4 * 60, Balance(Hard));
    }

    /// <summary>Earlier, songs with a weight of 0 were never drawn from a themed box, and its purchase failed.</summary>
    [Fact]
    public void A_themed_box_gives_even_songs_with_a_weight_of_zero()
    {
        foreach (var beatmap in Beatmaps.Skip(1)) beatmap.Song!.SelectionWeighting = new(Root) { box = 0 };
        Begin();
        Give(Hard, 60);
        Do(new BuyShopThemedBox_MorvicAudit(Root) { themeBox = Get<ThemedBoxesShopSystem>().GetShopItemsNow().Single().Template });
        Assert.True(Owns(Beatmaps[0]));
        Assert.Equal(2, Beatmaps.Count(Owns));
    }

    [Fact]
    public void The_price_of_a_bundle_comes_from_the_shop_and_not_from_the_request()
    {
        Now = Anchor.AddDays(3).AddHours(1);
        Begin();
        Give(Hard, 100);
        SkuMappingGameCurrency bargain = new(Root) { id = 9, currency = CurrencyAmounts.Create(Hard, 1) };
        Config.SkuMapping = [.. Config.SkuMapping, bargain];
        var wish = (MakeGameCurrencyPurchase_MorvicAudit)Buy(Get<LiveOpsBundlesSystem>().ShopItemsList.Single()).DeepCopy();
        wish.purchaseData!.cost = CurrencyAmounts.Create(Hard, 1);
        ((LiveOpsBundlePurchaseDataPayload)wish.purchaseData.data!).liveOpsDynamicGachaBundleDataSet = new(Root) { price = bargain };
        Refuses(ErrorCodes.GamePurchase_FailedCostAmountDidNotMatch, wish);
    }

    /// <summary>
    /// Two bundles are on sale alternately, for one day and for two. Earlier, after the player had bought the first, the second wasn't
    /// shown during its two days.
    /// </summary>
    [Fact]
    public void The_next_bundle_goes_on_sale_on_schedule_after_the_previous_one_was_bought()
    {
        Now = Anchor.AddDays(3).AddHours(1);
        Begin();
        var bundles = Get<LiveOpsBundlesSystem>();
        Give(Hard, 100);
        Do(Buy(bundles.ShopItemsList.Single()));
        Assert.Equal((70, 300), (Balance(Hard), Balance(Soft)));
        Assert.Empty(bundles.ShopItemsList);
        Assert.Equal(Anchor.AddDays(4), bundles.GetTimeToRefreshShopItemList());

        Now = Anchor.AddDays(4).AddMinutes(2);
        Begin();
        Assert.Equal(SecondBundle, bundles.ShopItemsList.Single().Template);
        Now = Anchor.AddDays(6).AddMinutes(2);
        Do(new UpdateShopSystems_MorvicAudit(Root));
        Assert.Equal(FirstBundle, bundles.ShopItemsList.Single().Template);
        Do(Buy(bundles.ShopItemsList.Single()));
    }

    /// <summary>
    /// A bundle stays for a minute after its end, so that a player who pays at the last moment can still finish. Earlier, an open shop was
    /// refreshed every second during this minute.
    /// </summary>
    [Fact]
    public void A_bundle_with_its_own_dates_stays_in_the_shop_for_a_minute_after_its_end()
    {
        (FirstBundle.allowInBundleGroup, FirstBundle.startTime, FirstBundle.endTime) = (false, Anchor, Anchor.AddHours(2));
        Get<LiveOpsBundleConfig>().settings!.bundleGroupsToUse = [];
        Now = Anchor.AddHours(1);
        Begin();
        var bundles = Get<LiveOpsBundlesSystem>();
        Assert.Equal(Anchor.AddHours(2), bundles.GetTimeToRefreshShopItemList());
        Now = Anchor.AddHours(2).AddSeconds(1);
        Do(new UpdateShopSystems_MorvicAudit(Root));
        Assert.Equal(FirstBundle, bundles.ShopItemsList.Single().Template);
        Assert.Equal(Anchor.AddHours(2).AddMinutes(1), bundles.GetTimeToRefreshShopItemList());
        Now = Anchor.AddHours(2).AddMinutes(1);
        Do(new UpdateShopSystems_MorvicAudit(Root));
        Assert.Empty(bundles.ShopItemsList);
    }

    [Fact]
    public void A_bought_bundle_can_be_bought_again_in_the_next_cycle_even_after_an_absence()
    {
        for (var round = 1; round <= 3; round++)
        {
            Now = Anchor.AddDays(3 * round).AddHours(1);
            Reload();
            Begin();
            Give(Hard, 30);
            Do(Buy(Get<LiveOpsBundlesSystem>().ShopItemsList.Single()));
            Reload();
            Begin();
            Assert.Empty(Get<LiveOpsBundlesSystem>().ShopItemsList);
        }
    }

    [Theory]
    [InlineData(0, 1, 0, 1)]
    [InlineData(24, 1, 0, 1)]
    [InlineData(25, 2, 1, 3)]
    [InlineData(72, 1, 3, 4)]
    [InlineData(-12, 2, -2, 0)]
    public void The_bundle_on_sale_changes_in_a_fixed_cycle_that_never_ends(int hours, uint bundle, int startDay, int endDay)
    {
        Now = Anchor.AddHours(hours);
        var config = Root.GetDb<LiveOpsBundleConfig>()!;
        var current = LiveOpsBundleUtils.GetCurrentBundlesFromBundleGroup(config, Now).Single()!;
        Assert.Equal(bundle, current.id);
        Assert.Equal(Anchor.AddDays(endDay), LiveOpsBundleUtils.GetSoonestBundleGroupChange(config, Now));
        // At the exact end of a bundle's sale, GetStartTime already returns the start of its next sale.
        if (hours != 24) Assert.Equal(Anchor.AddDays(startDay), LiveOpsBundleUtils.GetStartTime(current, config, Get<KestrineTime>()));
    }

    /// <summary>Earlier, bundles whose content depends on the songs left could only be sold for money.</summary>
    [Fact]
    public void A_bundle_whose_content_depends_on_the_remaining_songs_can_be_sold_for_gems()
    {
        var box = SongBox;
        DynamicGachaLiveOpsBundleTemplate bundle = new(Root)
        {
            id = 7, idLabel = "rest", title = "The rest", gachaBoxTemplate = box, startTime = Anchor, endTime = Now.AddDays(9),
            shopImage = Image,
            shopPreviewImage = Image, openingVisual = CreateVisual(), dataSets = new(Root) { id = 1, dataSets = [Set(8, 3), Set(5, 2)] },
        };
        Config.LiveOpsDynamicGachaBundleDataSetCollections = [bundle.dataSets];
        Root.GetDb<LiveOpsBundleConfig>()!.LiveOpsBundles = [bundle];
        Begin();
        Give(Hard, 100);
        var offer = Get<LiveOpsBundlesSystem>().ShopItemsList.Single();
        Assert.Equal(3, offer.DynamicGachaBundleDataSet!.boxesToGive);
        Do(Buy(offer));
        Assert.Equal(3, Beatmaps.Count(Owns));
        Assert.Equal(70, Balance(Hard));

        LiveOpsDynamicGachaBundleDataSet Set(int left, int give) =>
            new(Root) { remainingSongsInBox = left, boxesToGive = give, price = FirstBundle.pricePoint };
    }

    /// <summary>
    /// If a bundle's box is filled only when opened, the offer contains the box without songs. Earlier, the box stayed empty when the
    /// player got it.
    /// </summary>
    [Fact]
    public void A_bundle_can_contain_boxes_that_are_filled_only_when_opened()
    {
        Config.FeatureFlags.RewardSystemDontAddEmptyGachaStepsFixEnabled = new(Root) { matches = [new(Root)] };
        Config.CaseSettings.allCardBoxes = [GenreCase];
        GachaBoxRewardTemplate cards = new(Root) { GachaBox = CardBox };
        FirstBundle.rewards = SecondBundle.rewards = [cards, new GachaBoxRewardTemplate(Root) { GachaBox = LateBox }];
        Begin();
        Give(Hard, 100);
        Do(Buy(Get<LiveOpsBundlesSystem>().ShopItemsList.Single()));
        Assert.Equal(3, Get<UserCases>().GetCardCountForCase(GenreCase));
        Assert.Single(Beatmaps, Owns);
    }

    [Fact]
    public void A_bundle_whose_box_would_be_empty_is_not_on_sale()
    {
        CurrencyRewardTemplate coins = new(Root) { Currency = Soft, Amount = 300 };
        FirstBundle.rewards = SecondBundle.rewards = [new GachaBoxRewardTemplate(Root) { GachaBox = SongBox }, coins];
        Begin();
        Give(Hard, 100);
        var offer = Get<LiveOpsBundlesSystem>().ShopItemsList.Single();
        Win(Beatmaps);
        Now = Now.AddMinutes(1);
        Do(new UpdateShopSystems_MorvicAudit(Root));
        Assert.Empty(Get<LiveOpsBundlesSystem>().ShopItemsList);
        Refuses(ErrorCodes.GamePurchase_CanNotPurchase, Buy(offer));
        Assert.Equal(100, Balance(Hard));
    }

    static StreamableImage Image => new() { url = "https://example.org/a.png", width = 10, height = 10 };

    BoxOpeningVisual CreateVisual()
    {
        BoxOpeningVisual visual = new(Root)
        {
            asset = new(Root) { id = 1 }, Decal = new StreamableImageImageAsset(Root) { StreamableImage = Image },
        };
        Config.GachaBoxVisualAssets = [visual.asset];
        return visual;
    }

    [Fact]
    public void Owned_songs_in_a_bundle_are_replaced_by_currency()
    {
        Config.ShopSettings.ownedSongCurrencyRefund = CurrencyAmounts.Create(Soft, 50);
        Begin();
        Win([Beatmaps[0], Beatmaps[2]]);
        List<BaseRewardTO> rewards =
            [.. Beatmaps.Take(3).Select(beatmap => new BeatmapRewardTO(Root) { Beatmap = beatmap, Source = RewardSource.LiveOpsBundle })];
        Get<ShopOwnedSongRefundsSystem>().Cmd_ProcessRewardsForRefund(rewards);
        Assert.Equal(Beatmaps[1], ((BeatmapRewardTO)rewards[0]).Beatmap);
        Assert.Equal((100, RewardSource.LiveOpsBundle), (((CurrencyRewardTO)rewards[1]).Currency!.amount, rewards[1].Source));
    }

    /// <summary>A bundle that can't be shown or sold never gets to the shop.</summary>
    [Theory]
    [InlineData("", true)]
    [InlineData("two lots of gems", false)]
    [InlineData("a relative address", false)]
    [InlineData("no song", false)]
    [InlineData("no price", false)]
    [InlineData("ends before it starts", false)]
    public void A_faulty_bundle_is_not_on_sale(string fault, bool isOnSale)
    {
        CurrencyRewardTemplate gems = new(Root) { Currency = Hard, Amount = 10 };
        CuratedLiveOpsBundleTemplate bundle = new(Root)
        {
            id = 8, idLabel = "curated", title = "Songs", startTime = Anchor, shopImage = Image, shopPreviewImage = Image,
            endTime = fault == "ends before it starts" ? Anchor : Now.AddDays(9),
            openingVisual = CreateVisual(), pricePoint = fault == "no price" ? null : FirstBundle.pricePoint,
            rewards = [new BeatmapRewardTemplate(Root) { Beatmap = Beatmaps[0] }, gems],
        };
        if (fault == "two lots of gems") bundle.rewards = [.. bundle.rewards, gems];
        if (fault == "no song") bundle.rewards = [gems];
        if (fault == "a relative address") bundle.shopImage!.url = "a.png";
        Root.GetDb<LiveOpsBundleConfig>()!.LiveOpsBundles = [bundle];
        Begin();
        Assert.Equal(isOnSale, Get<LiveOpsBundlesSystem>().ShopItemsList.Count == 1);
    }

    /// <summary>
    /// Cards are useless to a player who has won all songs. If that happens after the payment for a bundle of cards, the bundle is refused,
    /// but a bundle of a group is given in any case.
    /// </summary>
    [Theory]
    [InlineData(false, false), InlineData(true, true)]
    public void A_paid_bundle_of_useless_cards_is_refused_unless_it_is_part_of_a_bundle_group(bool isInGroup, bool isGiven)
    {
        Config.FeatureFlags.ExtraFinalPurchaseCheck = new(Root) { matches = [new(Root)] };
        CardsLiveOpsBundleTemplate bundle = new(Root)
        {
            id = 9, idLabel = "cards", title = "Cards", startTime = Anchor, endTime = Now.AddDays(9), shopImage = Image,
            shopPreviewImage = Image, openingVisual = CreateVisual(), pricePoint = FirstBundle.pricePoint, allowInBundleGroup = isInGroup,
            rewards = [new CardRewardTemplate(Root) { card = GenreCard, amount = 3 }],
        };
        Root.GetDb<LiveOpsBundleConfig>()!.LiveOpsBundles = [bundle];
        Begin();
        var paid = Get<LiveOpsBundlesSystem>().AllValidatedBundles.Single().PurchaseDataWrapper;
        Assert.True(Get<PurchasingSystemV2>().PassesFinalCheck(paid));
        Win(Beatmaps);
        Assert.Equal(isGiven, Get<PurchasingSystemV2>().PassesFinalCheck(paid));
    }

    /// <summary>An alert that was seen is shown a second time on the last day of its offer.</summary>
    [Theory]
    [InlineData(-50, -30, true)]
    [InlineData(-50, -10, false)]
    [InlineData(-20, -10, true)]
    public void An_alert_about_an_offer_is_shown_again_on_the_offers_last_day(int seenAt, int now, bool isSeen)
    {
        Config.ShopSettings.TimeBeforeItemEndToShowOnHomescreen = TimeSpan.FromDays(1);
        Now = Anchor.AddDays(1).AddHours(now);
        ThemedBoxShopItem offer = new(ThemedBoxes[0], Config.ShopSettings.ThemeBoxSettings!) { ExpiryTime = Anchor.AddDays(1) };
        var alert = ShopSubSystemRoosters.GetRoosterStringFor(offer, ShopAlertType.Bubble);
        Get<UserRoosters>().Cmd_MarkSeenDated(alert, Anchor.AddDays(1).AddHours(seenAt));
        Assert.Equal(isSeen, Get<ShopSubSystemRoosters>().HaveSeenAlert(offer, ShopAlertType.Bubble));
        Assert.False(Get<ShopSubSystemRoosters>().HaveSeenAlert(offer, ShopAlertType.FullScreen));
    }
}

/*
 * Follows payments made in a store from the offer to the reward, when the game restarts or the
 * shop changes in between. The constructor gives the featured song a store price; other tests
 * replace the purchasable of `SongPack` with a store product. `StartIAPPurchase_MorvicAudit` or
 * `UpdateShopIAPState_MorvicAudit` records what was promised, and a later command brings the
 * payment and gives the reward. The record must come first if the offer may change before the
 * payment arrives.
 */
namespace Kestrine.Rules.Tests.Shop;

public class StorePaymentTests : ShopTest
{
    /// <summary>
    /// Repeated completions send the same `purchaseId`, by which a payment can be recognised as one
    /// that was already handled.
    /// </summary>
    readonly PurchasedProductTO payment = new() { purchaseId = "payment 1", productId = FeaturedSongSystem.ShopPurchaseId };

    public StorePaymentTests()
    {
        IAPSkuTemplate sku = new(Root) { id = "song_sku" };
        Config.IAPSkus = [sku];
        SkuMappingIAP price = new(Root) { id = 3, defaultIAPSku = sku };
        // The price is appended because the bundles still use a mapping from the base class.
        Config.SkuMapping = [.. Config.SkuMapping, price];
        Config.ShopSettings.FeaturedSongSettings!.pricePoint = price;
        // The coins show how often the rewards were given: a balance of 200 would mean twice.
        Config.ShopSettings.FeaturedSongSettings.extraRewards = [new CurrencyRewardTO(
            Root) { Currency = CurrencyAmounts.Create(Soft, 100) }];
        Config.IAPSettings.recentIAPHistorySize = 3;
    }

    [Fact]
    public void A_payment_gives_the_promised_rewards_only_once()
    {
        Begin();
        var offer = Get<FeaturedSongSystem>().GetActiveShopItem()!;
        var purchase = offer.PurchaseDataWrapper.IAPPurchaseData!;
        Do(new StartIAPPurchase_MorvicAudit(Root) { purchaseData = purchase });
        // A purchase that is already tracked can't be started a second time.
        Refuses(ErrorCodes.IAPPurchase_AlreadyTrackingPurchase, new StartIAPPurchase_MorvicAudit(Root) { purchaseData = purchase });
        // The song is reserved until the purchase is completed, even after the day of its offer.
        Assert.True(Get<UserPurchasingV2>().IsTrackingBeatmap(offer.Beatmap));
        Assert.DoesNotContain(offer.Beatmap, Get<BeatmapFilterSystem>().WhereNotOwnedNorReserved(Beatmaps));
        // A new day normally brings another featured song. The completion below must still give
        // the song in `offer`, which was read before the change.
        Now = Now.AddDays(1);
        Reload();
        Begin();

        CompleteIAPPurchase_MorvicAudit complete = new(Root) { purchaseData = purchase, purchasedProduct = payment };
        // The same completion runs twice. The second run must also report success, but the balance
        // stays at 100 and the song is still owned.
        for (var time = 0; time < 2; time++)
        {
            // Without this, `Single` would find the events of both runs and throw.
            Events.Clear();
            Do(complete);
            Assert.True(Events.OfType<CompleteIAPPurchaseEvent>().Single().IsSuccessful);
            Assert.True(Owns(offer.Beatmap));
            Assert.Equal(100, Balance(Soft));
        }
        Assert.False(Get<UserPurchasingV2>().HasAnyPendingPurchasingRewards());
        // The time of the completion counts, not that of the start a day earlier.
        Assert.Equal(Now, Get<UserIAPs>().LastPurchaseTime);
    }

    /// <summary>The purchase wasn't recorded, and its offer is gone: the player is told that the reward comes later.</summary>
    [Fact]
    public void A_payment_stays_open_while_its_rewards_cannot_be_determined()
    {
        Begin();
        // The purchase isn't started with a command, so nothing about its rewards is recorded and
        // only the current offer could tell them.
        var purchase = Get<FeaturedSongSystem>().GetActiveShopItem()!.PurchaseDataWrapper.IAPPurchaseData!;
        CompleteIAPPurchase_MorvicAudit complete = new(Root) { purchaseData = purchase, purchasedProduct = payment };
        var offers = Config.FeatureFlags.FeaturedSongEnabled;
        // Without the flag there is no featured song after the restart, so the rewards can't be
        // found. The old value is kept in `offers` to bring the feature back later.
        Config.FeatureFlags.FeaturedSongEnabled = null;
        Reload();
        Begin();
        // The command itself succeeds although no reward can be given; the status in its event
        // tells the difference. As no claim is made, the same command can finish the payment
        // later.
        Do(complete);
        Assert.Equal(CompleteIAPPurchaseStatus.FailedCouldNotDetermineRewards, Events.OfType<CompleteIAPPurchaseEvent>().Single().Status);
        Assert.Empty(Events.OfType<ClaimIAPEvent>());
        Config.FeatureFlags.FeaturedSongEnabled = offers;
        Reload();
        Begin();
        Do(complete);
        Assert.Single(Events.OfType<ClaimIAPEvent>());
        Assert.Equal(100, Balance(Soft));
    }

    /// <summary>The player gets the song that they saw, even if the shop has changed since. A store may report the payment again.</summary>
    [Fact]
    public void A_shop_item_paid_in_a_store_gives_the_song_that_it_showed()
    {
        IAPTemplate product = new(Root)
        {
            id = "pack", rewards = new(Root) { Rewards = [new GachaBoxRewardTemplate(Root) { GachaBox = SongBox }] },
        };
        Config.IAPTemplates = [product];
        IAPPurchasableTemplate purchasable = new(Root) { id = 9, idLabel = "pack", IAPTemplate = product };
        // The id 9 doesn't collide with the purchasables 1 to 5 of the base class.
        Config.Purchasables = [.. Config.Purchasables, purchasable];
        SongPack.PurchasableTemplate = purchasable;
        Begin();
        // The song is read before anything changes, because it is what the player must get in the
        // end.
        var seen = Get<ShopSystem>().GetShopItemForTemplate(SongPack)!.GetFirstBeatmapSelection()!.beatmaps.Single();
        // This saves the rewards that the item shows now, so it must run before the item is
        // hidden.
        Do(new UpdateShopIAPState_MorvicAudit(Root) { ForShopItem = SongPack });
        // The refresh runs while the item is hidden, so the shop drops the item whose song was
        // seen. The purchase then has to take the song from the saved state.
        SongPack.HideInShop = true;
        Do(new ShopSystemRefresh_MorvicAudit(Root));
        SongPack.HideInShop = false;
        var buy = Buy(SongPack);
        // `productId` must equal the id of the product template, which links the payment to its
        // rewards.
        buy.IAPPurchasesProduct = new() { purchaseId = "payment 2", productId = "pack" };
        Do(buy);
        Assert.Equal(seen, Assert.Single(Beatmaps, Owns));
        // The payment is reported twice more, once by the same purchase and once as a bare claim.
        // Both must succeed without giving another song.
        Do(buy);
        Do(new ClaimIAP_MorvicAudit(Root) { IAPTemplate = product, PurchasesProduct = buy.IAPPurchasesProduct });
        Assert.Single(Beatmaps, Owns);
        // The saved state is removed once its payment has been handled.
        Assert.Empty(Profile.iapState!.stateItems);
    }

    [Fact]
    public void The_shop_is_updated_when_a_payment_makes_a_bundle_unavailable()
    {
        IAPTemplate product = new(Root)
        {
            id = "coins", rewards = new(Root) { Rewards = [new CurrencyRewardTemplate(Root) { Currency = Soft, Amount = 10 }] },
        };
        Config.IAPTemplates = [product];
        IAPPurchasableTemplate purchasable = new(Root) { id = 9, idLabel = "coins", IAPTemplate = product };
        Config.Purchasables = [.. Config.Purchasables, purchasable];
        SongPack.PurchasableTemplate = purchasable;
        // The condition holds only until the player's first purchase in a store.
        RequirementTemplate forNewcomers = new(Root)
        {
            id = "newcomers", requirements = [new RequireIAP(Root) { hasMadePurchase = YesNoAny.No }],
        };
        Config.SharedRequirements = [.. Config.SharedRequirements, forNewcomers];
        // Both bundles get the condition, so the test doesn't depend on whose turn it is.
        FirstBundle.sharedRequirements = SecondBundle.sharedRequirements = [forNewcomers];
        Begin();
        var bundles = Get<LiveOpsBundlesSystem>();
        Assert.Single(bundles.ShopItemsList);
        Now = Now.AddMinutes(1);
        Events.Clear();
        var buy = Buy(SongPack);
        buy.IAPPurchasesProduct = new() { purchaseId = "payment 2", productId = "coins" };
        // No refresh command follows, so the purchase itself has to remove the bundle from the
        // list and report the change.
        Do(buy);
        Assert.Empty(bundles.ShopItemsList);
        // `Contains` finds a newly created event only because these events are compared by value.
        // The expected one has null for both arguments.
        Assert.Contains(new ShopSystemItemsUpdatedEvent(null, null), Events.OfType<ShopSystemItemsUpdatedEvent>());
    }

    /// <summary>
    /// A payment for a box of cards is found again after a restart. The box must be given even though its cards aren't drawn yet.
    /// </summary>
    [Fact]
    public void Paid_cards_are_given_even_if_the_payment_is_found_after_a_restart()
    {
        Config.FeatureFlags.RewardSystemDontAddEmptyGachaStepsFixEnabled = new(Root) { matches = [new(Root)] };
        Config.CaseSettings.allCardBoxes = [GenreCase];
        IAPTemplate product = new(Root)
        {
            id = "cards", rewards = new(Root) { Rewards = [new GachaBoxRewardTemplate(Root) { GachaBox = CardBox }] },
        };
        Config.IAPTemplates = [product];
        IAPPurchasableTemplate purchasable = new(Root) { id = 9, idLabel = "cards", IAPTemplate = product };
        Config.Purchasables = [.. Config.Purchasables, purchasable];
        SongPack.PurchasableTemplate = purchasable;
        Begin();
        // The state is saved while the box is still undrawn, and then has to survive the restart.
        Do(new UpdateShopIAPState_MorvicAudit(Root) { ForShopItem = SongPack });
        Reload();
        Begin();
        // The claim names only the product, not the shop item, so the box has to be found through
        // the product.
        Do(new ClaimIAP_MorvicAudit(Root) { IAPTemplate = product, PurchasesProduct = new() { purchaseId = "late", productId = "cards" } });
        Assert.Equal(3, Get<UserCases>().GetCardCountForCase(GenreCase));
    }

    /// <summary>A payment's currencies can be calculated again later, but its songs can't.</summary>
    [Fact]
    public void The_oldest_payment_that_gives_only_currency_is_dropped_if_too_many_are_open()
    {
        // Three payments are recorded below, one more than this limit allows.
        Config.ShopSettings.ShopIAPStateItemMaximumCount = 2;
        Config.IAPTemplates = [.. new[] { "songs", "coins", "more" }.Select(id => new IAPTemplate(Root) { id = id })];
        Config.Purchasables =
            [.. Config.IAPTemplates.Select((product, i) => new IAPPurchasableTemplate(Root) { id = (uint)i + 20, IAPTemplate = product })];
        BaseRewardTO song = new BeatmapRewardTO(Root) { Beatmap = Beatmaps[0] }, coins = new CurrencyRewardTO(Root);
        var state = Get<UserShopIAPState>();
        // The order matters: "songs" is the oldest but contains a song, so "coins", the oldest
        // with only currency, has to go when "more" is added.
        for (var i = 0; i < 3; i++)
        {
            Config.ShopItems[i].PurchasableTemplate = Config.Purchasables[i];
            Assert.True(state.Cmd_UpdateState(Config.ShopItems[i], new(Root) { Rewards = [i == 1 ? coins : song] }));
        }
        Assert.Equal(["songs", "more"], state.Items.Select(item => item.IAPProductId));
        // Both remaining payments contain the same song, but it is listed once.
        Assert.Equal([Beatmaps[0]], Get<UserPurchasingV2>().GetAllTrackedBeatmaps());
    }
}

using Gallery.Play;
using Kestrine.Game.Commands;
using Kestrine.Online.Payments;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Loading;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Shop.Purchases;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Ads;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Continue;
using Kestrine.Screens.HardGates;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Play;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Season;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Shop;
using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

/// <summary>Purchases for real money: of a bundle, of gems, and of other offers.</summary>
public sealed class PurchaseTests : ShopTest, IDisposable
{
    const string Bundle = "headliner";

    // Both must exist before the base constructor starts the game.
    readonly PaymentsDouble payments;
    readonly AttributionTests.Sdk sdk;

    public PurchaseTests() : this(new()) { }

    PurchaseTests(AttributionTests.Sdk sdk) : this(sdk, new(sdk)) { }

    PurchaseTests(AttributionTests.Sdk sdk, PaymentsDouble payments)
    {
        (this.sdk, this.payments) = (sdk, payments);
        // Replaces the bundle's random cards: they would sometimes give coins, which these tests count.
        var game = Config.GameConfig;
        game.GachaBoxTemplates.First(static box => box.idLabel == "cards").DropCards = new(game.Root)
        {
            fixedCards = [new(game.Root) { card = game.Cards.First(static card => card.idLabel == "gems"), count = 5 }],
            fixedOptions = [game.CardPickers.First(static picker => picker.numCardTypes == 1)],
        };
    }

    public new void Dispose()
    {
        try { base.Dispose(); }
        finally { payments.Dispose(); }
    }

    static int CoinsInBundle => CountIn(Config.LiveOpsBundleConfig.LiveOpsBundles.OfType<GenericLiveOpsBundleTemplate>()
        .Single(static bundle => bundle.idLabel == Bundle).rewards, Config.GameConfig.CommonCurrencies.SoftCurrency);

    int Coins => Session<UserCurrencies>().GetActualValue(Config.GameConfig.CommonCurrencies.SoftCurrency);

    [Fact]
    public void A_bought_bundle_is_given_and_reported_once()
    {
        var bundle = WaitFor(Bundle);
        Assert.NotNull(bundle.Offer!.Product);
        var before = Coins;
        Press(bundle.Object, "Price");
        Until(() => Coins > before);
        Assert.Equal(before + CoinsInBundle, Coins);
        Assert.Contains(
            Session<UserTransactions>().GetAllSteps(), static step => step is GachaBoxTransactionStep box && box.HasCardRewards());
        AssertNothingOpen();
        Assert.Equal("af_purchase purchase_id=checked af_quantity=1 af_currency=USD af_revenue=5.99", sdk.Told[0]);
        Assert.Single(sdk.Told, static told => told.StartsWith("af_purchase", StringComparison.Ordinal));
    }

    [Fact]
    public void An_offer_without_a_price_stays_hidden_until_the_store_is_ready()
    {
        var (bundle, settings) = (WaitFor(Bundle), Config.GameConfig.ShopSettings);
        var (everywhere, item) = (settings.ShopIAPsEnabled, bundle.Item!);
        settings.ShopIAPsEnabled = [];
        bundle.Setup(Offer("daily-cards").Item!);
        Session<IMorvicClient>().Execute(new MarkSeenRooster_MorvicAudit(Config.GameConfig.Root) { query = "sr_", openEnded = true });
        bundle.Setup(item);
        // A hidden offer doesn't count as seen.
        Assert.Equal((false, true), (bundle.Object.Active, Menus<ShopScreenRoosters>().IsNew(item)));
        settings.ShopIAPsEnabled = everywhere;
        Session<Signal<IAPSystemInitialisedEvent>>().Dispatch(default);
        Assert.Equal((true, false), (bundle.Object.Active, Menus<ShopScreenRoosters>().IsNew(item)));
        Assert.NotNull(bundle.Offer!.Product);
    }

    [Fact]
    public void An_offer_is_announced_at_home_only_while_the_store_sells_it()
    {
        WaitFor(Bundle);
        SetFlag("events-explained");
        Session<IMorvicClient>().Execute(new MarkSeenRooster_MorvicAudit(Config.GameConfig.Root) { query = "sf_", openEnded = true });
        var (alerts, settings) = (Menus<VantorFactory>().Instantiate<ShopAlerts>(), Config.GameConfig.ShopSettings);
        var everywhere = settings.ShopIAPsEnabled;
        settings.ShopIAPsEnabled = [];
        Assert.Null(alerts.TryShow());
        settings.ShopIAPsEnabled = everywhere;
        Assert.NotNull(alerts.TryShow());
    }

    [Fact]
    public void An_unaffordable_offer_is_announced_at_home_only_if_gems_can_be_bought()
    {
        WaitFor(Bundle);
        SetFlag("events-explained");
        SetGems(0);
        var (alerts, flags) = (Menus<VantorFactory>().Instantiate<ShopAlerts>(), Config.GameConfig.FeatureFlags);
        // Shows all alerts that are due before the tested one, including the bundle's.
        while (Session<ShopSubSystems>().FindAlertToShowNow().Exists()) Assert.NotNull(alerts.TryShow());
        ((LegacyShopItem)Offer("daily-cards").Item!).GetTemplate()!.showOnHomescreenDialog = true;
        var areForSale = flags.NotEnoughGemsShowIAPPopup;
        flags.NotEnoughGemsShowIAPPopup = null;
        Assert.Null(alerts.TryShow());
        flags.NotEnoughGemsShowIAPPopup = areForSale;
        Assert.NotNull(alerts.TryShow());
    }

    [Fact]
    public void The_open_details_of_an_offer_show_its_songs_as_soon_as_the_store_is_ready()
    {
        var (bundle, settings) = (WaitFor(Bundle).Item!, Config.GameConfig.ShopSettings);
        var everywhere = settings.ShopIAPsEnabled;
        settings.ShopIAPsEnabled = [];
        Menus<ShopItemDialogs>().Open(bundle);
        Until(IsOpen<ShopItemDetailsDialog>);
        var songs = Find<ShopItemDetailsDialog>().GetInChildren<ShopSongListElement>(includeInactive: true)!;
        Assert.False(songs.Object.Active);
        settings.ShopIAPsEnabled = everywhere;
        Session<Signal<IAPSystemInitialisedEvent>>().Dispatch(default);
        Assert.True(songs.Object.Active);
    }

    [Fact]
    public void Boosters_of_a_tour_that_has_ended_cannot_be_bought()
    {
        var bundle = WaitFor(Bundle);
        TotaliserEvtBoosterShopItem boosters = new(
            Config.LiveOpsEventConfig.LiveOpsEvents.OfType<LiveOpsTotaliserEventTemplate>().First(),
            Config.GameConfig.LiveOpsTotaliserEventSettings, Session<UserPurchasingV2>(), Session<KestrineTime>())
        {
            SafeExpiryTime = Session<KestrineTime>().Timestamp.AddMinutes(-1),
        };
        Menus<ShopItemPurchaseHandlerV2>().Buy(bundle.Offer! with { Item = boosters }, source: null);
        Until(static () => FindOpen<PopupScreen>());
        Assert.Equal("", payments.ProductId);
        AssertNothingOpen();
    }

    [Theory]
    [InlineData("gems-pocket", typeof(GenericRewardScreen))]
    [InlineData("daily-cards", typeof(OpenCaseFlow))]
    [InlineData(nameof(PremiumSeasonPassShopItem), typeof(SeasonDialog))]
    public void A_popup_thanks_the_player_for_a_purchase_in_an_announcement_before_the_reward_is_shown(string name, Type show)
    {
        WaitFor(nameof(PremiumSeasonPassShopItem));
        SetGems(5000);
        Open(MainMenuModel.Tab.Main);
        Until(() =>
        {
            CloseHomePopup();
            return IsHome();
        });
        var cards = Config.GameConfig.ShopItems.First(static item => item.idLabel == "daily-cards");
        var group = Config.GameConfig.VideoAdsSettings.shopItemGroups[0];
        group.items = [.. group.items, new DisableInterstitialAds_LegacyShopItemTemplate(cards.Root) { shopItemTemplate = cards }];
        var announcement = Config.GameConfig.PromoInterstitialTemplates.First(static template => template.idLabel == "quiet");
        Routine.Start(Menus<VantorFactory>().ShowUIDialog<DisableInterstitialAdsDialog>(
            announcement.prefab, shown => shown.Setup(announcement, static _ => { })));
        Until(() => Dialogs is [DisableInterstitialAdsDialog { State: ScreenState.Active }] && !Session<InteractionLocker>().Locked);
        Press(Dialogs[0].Object.GetAllInChildren<ShopItemElement>().First(element => IsCalled(element.Offer!, name)).Object, "Price");
        Until(() => Dialogs is [not DisableInterstitialAdsDialog and { State: ScreenState.Active }]);
        Frames(60);
        Assert.IsType<PopupScreen>(Assert.Single(Dialogs));
        PressBack();
        Until(() => Dialogs is [not PopupScreen and { State: ScreenState.Active }]);
        Assert.IsType(show, Dialogs[0]);
    }

    List<UIDialog> Dialogs =>
        [.. Session<GameCanvas>().Screens.OfType<UIDialog>().Where(static dialog => dialog.State != ScreenState.Inactive)];

    /// <summary>The player chose to pay later, but never paid.</summary>
    [Fact]
    public void A_purchase_that_was_never_paid_can_be_repeated()
    {
        var bundle = WaitFor(Bundle);
        var before = Coins;
        Session<IMorvicClient>().Execute(new StartIAPPurchase_MorvicAudit(Config.GameConfig.Root) { purchaseData = bundle.Offer!.Product });
        Press(bundle.Object, "Price");
        Until(() => Coins == before + CoinsInBundle);
        AssertNothingOpen();
    }

    [Fact]
    public void A_payment_for_a_removed_product_refers_the_player_to_support_and_blocks_no_other_payment()
    {
        var before = Gems;
        var system = Session<IPaymentSystem<IAPPurchaseData>>();
        Until(() => system.OnAsyncPurchaseUpdate != null);
        payments.Unclaimed.AddRange(
            [new() { productId = "gone", purchaseId = "1" }, new() { productId = "gems-pocket", purchaseId = "2" }]);
        system.OnAsyncPurchaseUpdate!();
        Until(() => Gems == before + 80);
        Open(MainMenuModel.Tab.Main);
        static bool SaysWhereHelpIs() => FindOpen<PopupScreen>() is { } popup && popup.Object.GetAllInChildren<TamberText>().Any(
            static text => text.Text.Contains($"“{Lang.Tran("options-support")}” in the settings"));
        Until(() =>
        {
            if (SaysWhereHelpIs()) return true;
            CloseHomePopup();
            return false;
        });
        FindOpen<PopupScreen>()!.Close();
        system.OnAsyncPurchaseUpdate!();
        Until(() => system.IsQueryingPurchases);
        Until(() => !system.IsQueryingPurchases);
        Frames(2);
        Assert.False(Session<RestoredIAPQueue>().HasQueuedIAPErrors);
        Assert.Equal(before + 80, Gems);
        // If the player restores purchases by hand, the popup that refers to support is shown again.
        Session<KestrinePaymentsLifecycle>().StartRestorePurchasesManually();
        Until(SaysWhereHelpIs);
    }

    /// <summary>If the game ends during the payment, the server needs its record of the purchase to know what was bought.</summary>
    [Fact]
    public void A_payment_starts_only_after_the_server_has_recorded_the_purchase()
    {
        var bundle = WaitFor(Bundle);
        var before = Coins;
        payments.AnswersCommands = false;
        Press(bundle.Object, "Price");
        PopupScreen? popup = null;
        Until(() => popup = FindOpen<PopupScreen>());
        Assert.Equal("", payments.ProductId);
        AssertNothingOpen();
        payments.AnswersCommands = true;
        popup!.Close();
        Until(() => popup.State == ScreenState.Inactive);
        Frames(2);
        Press(bundle.Object, "Price");
        Until(() => Coins == before + CoinsInBundle);
    }

    /// <summary>If the game ended before it had cancelled a refused purchase, the server would still expect that purchase.</summary>
    [Fact]
    public void A_refused_purchase_is_cancelled_before_the_loading_screen_closes()
    {
        var bundle = WaitFor(Bundle);
        payments.AnswerToStart = StartPurchaseResultType.Blocked;
        Press(bundle.Object, "Price");
        var loading = AppContext.Instance.Container.Resolve<LoadingScreenController>()!;
        Until(() => loading.Covers);
        Until(() => !loading.Covers);
        AssertNothingOpen();
    }

    [Fact]
    public void A_paid_bundle_is_given_before_the_loading_screen_closes()
    {
        var bundle = WaitFor(Bundle);
        var before = Coins;
        Press(bundle.Object, "Price");
        Until(() => Coins > before);
        Assert.True(AppContext.Instance.Container.Resolve<LoadingScreenController>()!.Showing);
    }

    [Fact]
    public void The_details_of_an_offer_stay_open_after_a_refused_purchase()
    {
        var bundle = WaitFor(Bundle);
        var before = Coins;
        Press(bundle.Object, bundle.Name);
        Until(() => Find<ShopItemDetailsDialog>() is { State: ScreenState.Active });
        var dialog = Find<ShopItemDetailsDialog>();
        payments.AnswerToStart = StartPurchaseResultType.Blocked;
        Press(dialog.Object, "Buy");
        PopupScreen? popup = null;
        Until(() => popup = FindOpen<PopupScreen>());
        popup!.Close();
        Until(() => popup.State == ScreenState.Inactive);
        Frames(10);
        Assert.Equal(ScreenState.Active, dialog.State);
        payments.AnswerToStart = StartPurchaseResultType.Ok;
        Press(dialog.Object, "Buy");
        Until(() => Coins == before + CoinsInBundle && dialog.State == ScreenState.Inactive);
    }

    [Fact]
    public void An_offer_that_ends_during_its_payment_is_still_delivered_and_no_popup_reports_its_end()
    {
        var bundle = WaitFor(Bundle);
        var (before, apologies) = (Coins, 0);
        Session<Signal<ShowPopupWithButtonsEvent>>().Add(_ => apologies++);
        Press(bundle.Object, bundle.Name);
        Until(() => Find<ShopItemDetailsDialog>() is { State: ScreenState.Active });
        Press(Find<ShopItemDetailsDialog>().Object, "Buy");
        Until(() => payments.ProductId != "");
        Time.UtcNow += bundle.Offer!.End!.Value - Session<KestrineTime>().Timestamp;
        Until(() => Coins == before + CoinsInBundle && Find<ShopItemDetailsDialog>().State == ScreenState.Inactive);
        Assert.Equal(0, apologies);
    }

    [Fact]
    public void The_popup_for_a_failed_payment_can_be_configured()
    {
        var bundle = WaitFor(Bundle);
        payments.AnswerToStart = StartPurchaseResultType.Blocked;
        Config.GameConfig.UIConfig.Screens.PopupBoxScreen = new() { id = "screens/popups/error_popup_screen" };
        Press(bundle.Object, "Price");
        Until(static () => SceneObject.FindAll<ErrorPopupScreen>().Any());
    }

    [Fact]
    public void The_message_about_a_pending_payment_appears_in_the_usual_popup()
    {
        var bundle = WaitFor(Bundle);
        Config.GameConfig.UIConfig.Screens.PopupBoxScreen = new() { id = "screens/popups/error_popup_screen" };
        var system = (PaymentSystem<IAPPurchaseData>)Session<IPaymentSystem<IAPPurchaseData>>();
        system.OnAsyncPurchaseUpdate = null;
        system.AsyncPurchasesUpdated([new VantorPurchase { State = Online.Payments.PurchaseState.Pending }]);
        Until(() => system.IsPurchasePending);
        Press(bundle.Object, "Price");
        Until(() => SceneObject.FindAll<PopupScreen>().Any(static popup => popup.State == ScreenState.Active));
        Assert.Empty(SceneObject.FindAll<ErrorPopupScreen>());
    }

    /// <summary>The store reported a pending purchase, and then forgot it without an answer.</summary>
    [Fact]
    public void A_payment_that_never_arrives_does_not_prevent_new_purchases()
    {
        var bundle = WaitFor(Bundle);
        var before = Coins;
        var system = (PaymentSystem<IAPPurchaseData>)Session<IPaymentSystem<IAPPurchaseData>>();
        (var look, system.OnAsyncPurchaseUpdate) = (system.OnAsyncPurchaseUpdate, null);
        system.AsyncPurchasesUpdated([new VantorPurchase { State = Online.Payments.PurchaseState.Pending }]);
        Until(() => system.IsPurchasePending);
        system.OnAsyncPurchaseUpdate = look;
        Press(bundle.Object, "Price");
        PopupScreen? popup = null;
        Until(() => popup = FindOpen<PopupScreen>());
        Until(() => !system.IsPurchasePending);
        popup!.Close();
        Until(() => popup.State == ScreenState.Inactive);
        Frames(2);
        Press(bundle.Object, "Price");
        Until(() => Coins == before + CoinsInBundle);
        AssertNothingOpen();
    }

    [Fact]
    public void An_offer_shows_that_its_payment_is_still_pending()
    {
        var bundle = WaitFor(Bundle);
        var sign = bundle.Object.Find("Paid")!;
        Assert.False(sign.Active);
        Session<IMorvicClient>().Execute(new StartIAPPurchase_MorvicAudit(Config.GameConfig.Root) { purchaseData = bundle.Offer!.Product });
        var system = (PaymentSystem<IAPPurchaseData>)Session<IPaymentSystem<IAPPurchaseData>>();
        system.OnAsyncPurchaseUpdate = null;
        system.AsyncPurchasesUpdated([new VantorPurchase { State = Online.Payments.PurchaseState.Pending }]);
        Until(() => system.IsPurchasePending);
        bundle.Setup(bundle.Item!);
        Assert.True(sign.Active);
    }

    [Fact]
    public void A_name_change_is_offered_for_free_to_players_who_still_own_one()
    {
        var offer = WaitFor(Bundle);
        var (product, settings) = (offer.Offer!.Product!, Config.GameConfig.ShopSettings.PlayerNameChangeSettings!);
        settings.pricePoint = Config.GameConfig.SkuMapping.First(static price => price.idLabel == "big-bundle");
        settings.cooldown = default;
        PlayerNameChangeShopItem name = new(settings, Session<UserPurchasingV2>());
        name.PurchaseDataWrapper.IAPPurchaseData!.SkuDetails = product.SkuDetails;
        offer.Setup(name);
        var price = offer.Object.Find("Price")!.GetInChildren<TamberText>()!;
        Assert.Equal(product.GetLocalisedPrice(), price.Text);
        Set(settings.currency, 1);
        offer.Setup(name);
        Assert.Equal(Lang.Tran("price-free"), price.Text);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Gems_bought_for_an_offer_are_spent_only_when_the_player_presses_its_price_again(bool inDetails)
    {
        var offer = WaitFor("starter-pack");
        var cost = offer.Offer!.Cost!.amount;
        SetGems(cost - 1);
        offer.Setup(offer.Item!);
        if (inDetails)
        {
            Menus<ShopItemDialogs>().Open(offer.Item!);
            Until(static () => FindOpen<ShopItemDetailsDialog>());
        }
        var (place, button) = inDetails ? (FindOpen<ShopItemDetailsDialog>()!.Object, "Buy") : (offer.Object, "Price");
        var price = place.GetAllInChildren<UIButton>().First(found => found.Name == button).GetInChildren<TamberText>()!;
        var tooDear = price.Color;
        Press(place, button);
        BuyGemsAndComeBack();
        Assert.Equal((cost - 1 + 80, cost - 1 + 80), (Gems, ShownGems));
        Assert.All(place.GetAllInChildren<CurrencyTotalizerElement>().Where(static counter => counter.Currency == GemCurrency),
            counter => Assert.Equal(Gems, counter.Value));
        Assert.NotEqual(tooDear, price.Color);
        Press(place, button);
        Until(() => Gems == 80 - 1);
    }

    [Fact]
    public void Gems_bought_for_a_hard_gate_pass_are_spent_only_when_the_player_presses_its_price_again()
    {
        WaitFor(Bundle);
        Open(MainMenuModel.Tab.Main);
        HardGateConfig.Close(Session<DiContainer>());
        var game = Config.GameConfig;
        game.CampaignGachaBoxesSettings.hardGatePassShopItemList = [game.ShopItems.First(static item => item.idLabel == "play-on")];
        SetGems(0);
        var playsOn = false;
        Menus<ScreenManager>().RequestDialog<CampaignBoxesFullHardGateDialog>(dialog => dialog.Setup(() => playsOn = true));
        Until(IsOpen<CampaignBoxesFullHardGateDialog>);
        var dialog = Find<CampaignBoxesFullHardGateDialog>().Object;
        Press(dialog, "Buy");
        BuyGemsAndComeBack();
        Assert.Equal((80, 80, false), (Gems, ShownGems, playsOn));
        Assert.Contains("80", dialog.GetAllInChildren<TamberText>().First(static text => text.Name == "Balance").Text);
        Press(dialog, "Buy");
        Until(() => playsOn);
        Assert.InRange(Gems, 0, 79);
    }

    /// <summary>If no warning appeared, pressing the price would have no visible effect.</summary>
    [Fact]
    public void A_warning_reports_missing_gems_if_no_dialog_can_sell_them()
    {
        var offer = WaitFor("starter-pack");
        SetGems(offer.Offer!.Cost!.amount - 1);
        Session<ScreenManager>().RemoveScreenConfig(typeof(BuyGemsFrontendDialog));
        Press(offer.Object, "Price");
        Until(IsOpen<WarningPopup>);
    }

    [Fact]
    public void Gems_are_not_sold_anywhere_while_the_shop_is_disabled()
    {
        WaitFor(Bundle);
        var game = Config.GameConfig;
        var buyingHelper = DiSceneContext.Current!.Container.Resolve<BuyingHelper>()!;
        Assert.True(buyingHelper.CanOffer(game.CommonCurrencies.HardCurrency));
        game.ShopSettings.ShopEnabled = [];
        Assert.False(buyingHelper.CanOffer(game.CommonCurrencies.HardCurrency));
    }

    [Fact]
    public void Offers_cannot_be_paid_for_while_the_shop_is_disabled()
    {
        var bundle = WaitFor(Bundle);
        Config.GameConfig.ShopSettings.ShopEnabled = [];
        Press(bundle.Object, "Price");
        Until(static () => FindOpen<PopupScreen>());
        Assert.Equal("", payments.ProductId);
        AssertNothingOpen();
    }

    [Fact]
    public void Players_who_want_to_continue_a_song_are_offered_the_configured_gem_pack()
    {
        WaitFor(Bundle);
        var settings = Config.GameConfig.ShopSettings;
        var chosen = settings.defaultContinueGemsPurchaseItem;
        settings.shopItemsToConsiderAsGemProviders = [.. settings.shopItemsToConsiderAsGemProviders.Where(item => item != chosen)];
        var providers = DiSceneContext.Current!.Container.Resolve<GemProviders>()!;
        Assert.Equal(chosen, providers.FindBest(1, isForContinue: true)!.GetTemplate());
        Assert.NotEqual(chosen, providers.FindBest(1, isForContinue: false)!.GetTemplate());
        Assert.NotEqual(chosen, providers.FindBest(100_000, isForContinue: true)!.GetTemplate());
    }

    [Fact]
    public void A_hard_gate_pass_can_be_sold_for_real_money()
    {
        WaitFor(Bundle);
        HardGateConfig.Close(Session<DiContainer>());
        var game = Config.GameConfig;
        var pass = game.ShopItems.First(static item => item.idLabel == "play-on");
        var price = (IAPPurchasableTemplate)game.ShopSettings.defaultContinueGemsPurchaseItem!.PurchasableTemplate!;
        price.IAPTemplate!.rewards = ((InGameCurrencyPurchasableTemplate)pass.PurchasableTemplate!).Rewards;
        pass.PurchasableTemplate = price;
        game.CampaignGachaBoxesSettings.hardGatePassShopItemList = [pass];
        var playsOn = false;
        Menus<ScreenManager>().RequestDialog<CampaignBoxesFullHardGateDialog>(dialog => dialog.Setup(() => playsOn = true));
        Until(IsOpen<CampaignBoxesFullHardGateDialog>);
        Press(Find<CampaignBoxesFullHardGateDialog>().Object, "Buy");
        Until(() => playsOn);
        Assert.True(Session<Rules.Boxes.HardGates>().HasActiveHardGatePassNow());
        AssertNothingOpen();
    }

    [Fact]
    public void The_dialog_about_full_boxes_has_an_OK_button_instead_of_Back_if_it_offers_no_pass()
    {
        WaitFor(Bundle);
        HardGateConfig.Close(Session<DiContainer>());
        HardGateConfig.SellPass(Session<DiContainer>());
        Assert.NotEmpty(Session<HardGatesClient>().FindEligibleHardGatePassShopItemsOrRefreshShop()!);
        var dialog = Menus<VantorFactory>().InstantiateUIScreen<CampaignBoxesFullHardGateDialog>(Template.Parse("gate", """
            <Template id="gate" extends="screens/dialog">
              <CampaignBoxesFullHardGateDialog watchAdButton="#Watch" backButton="#Back" onlyButton="#Ok" boxes="#Boxes"/>
              <Use template="controls/text_button" name="Watch"/><Use template="controls/text_button" name="Back"/>
              <Use template="controls/text_button" name="Ok"/><Object name="Boxes"/>
            </Template>
            """).Original, Menus<GameCanvas>().DialogLayer)!;
        dialog.Setup(static () => { });
        Assert.Equal((true, false), (dialog.Object.Find("Ok")!.Active, dialog.Object.Find("Back")!.Active));
    }

    [Fact]
    public void Players_who_lack_gems_see_all_gem_packs_even_if_there_are_more_than_three()
    {
        WaitFor(Bundle);
        var game = Config.GameConfig;
        var fourth = game.ShopItems.First(static item => item.idLabel == "wishlist-box");
        fourth.PurchasableTemplate = game.ShopSettings.defaultContinueGemsPurchaseItem!.PurchasableTemplate;
        game.ShopSettings.shopItemsToConsiderAsGemProviders = [.. game.ShopSettings.shopItemsToConsiderAsGemProviders, fourth];
        Menus<BuyingHelper>().CanAffordOrShowDialog(GemCurrency, 100_000, IAPTrafficSource.Shop);
        Until(IsOpen<BuyGemsFrontendDialog>);
        var packs = Find<BuyGemsFrontendDialog>().Object.GetAllInChildren<GemPackElement>().ToList();
        Assert.Equal(4, packs.Count);
        Assert.Same(packs[^1], Assert.Single(packs, static pack => pack.Object.Find("Lit")!.Active));
        Press(packs[^1].Object, "Price");
        Until(() => Find<BuyGemsFrontendDialog>().State == ScreenState.Inactive);
    }

    void BuyGemsAndComeBack()
    {
        BuyGems();
        Until(static () => !FindOpen<BuyGemsDialog>());
        // Waits long enough for anything that might still happen by itself.
        Frames(30 * 8);
        Assert.False(Session<InteractionLocker>().Locked);
    }

    void BuyGems()
    {
        BuyGemsDialog? dialog = null;
        Until(() => dialog = FindOpen<BuyGemsDialog>());
        Until(() => !Session<InteractionLocker>().Locked);
        Press(dialog!.Object.GetAllInChildren<GemPackElement>()[0].Object, "Price");
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Players_who_fail_a_song_can_buy_gems_to_continue(bool areOfferedInMenus)
    {
        if (!areOfferedInMenus) Config.GameConfig.FeatureFlags.NotEnoughGemsShowIAPPopup = null;
        SetGems(0);
        var song = Session<UserBeatmaps>().Songs[0].template!;
        var isLoaded = false;
        Session<EventBus>().AddListener<GameControllerStateChangedEvent>(_ => isLoaded = true);
        Session<Signal<GotoRhythmGame_Event>>().Dispatch(new(Session<PlaySetups>().Create(song)));
        Until(() => isLoaded);
        var story = "";
        DiSceneContext.Current!.Container.Resolve<Func<IRhythmGameFlowListener>>()!()
            .ShowGameFailed(() => story += "on", () => story += "end", 4);
        RhythmGameContinueScreen? screen = null;
        Until(() => screen = FindOpen<RhythmGameContinueScreen>());
        Press(screen!.Object, "Continue");
        // Waits longer than the countdown takes: it must stand still while the player buys gems.
        Frames(30 * 20);
        Assert.Equal("", story);
        var counter = FindOpen<BuyGemsDialog>()!.Object.GetAllInChildren<CurrencyTotalizerElement>()
            .First(shown => shown.Currency == GemCurrency);
        BuyGems();
        Until(() => counter.Value == 80);
        Assert.Equal("", story);
        Until(() => story != "");
        Assert.Equal("on", story);
        Assert.InRange(Gems, 1, 79);
    }

    /// <summary>The game ended after the store had received the money, but before the player got the bundle.</summary>
    [Fact]
    public void A_paid_bundle_is_given_once_even_if_its_offer_has_ended()
    {
        var offer = WaitFor(Bundle).Offer!;
        var product = offer.Product!;
        var before = Coins;
        Session<IMorvicClient>().Execute(new StartIAPPurchase_MorvicAudit(Config.GameConfig.Root) { purchaseData = product });
        payments.ProductId = product.id;
        VantorPaymentsPlatform.UnconsumedPurchases.Add(new(product.SkuDetails!.StoreSkuId, "paid"));
        VantorPaymentsPlatform.SaveUnconsumed();
        SkipTime(TimeSpan.FromDays(60));
        Assert.True(offer.End < Session<KestrineTime>().Timestamp);

        for (var start = 0; start < 2; start++)
        {
            var last = SessionContext.Current;
            AppContext.Instance.Container.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
            Until(() => SessionContext.Current is { } next && next && next != last);
            Until(() => Session<IPaymentSystem<IAPPurchaseData>>() is { IsReady: true, IsQueryingPurchases: false } && Coins > before);
            Frames(10);
            Assert.Equal(before + CoinsInBundle, Coins);
            AssertNothingOpen();
        }
        Assert.Single(sdk.Told, static told => told.StartsWith("af_purchase", StringComparison.Ordinal));
    }

    [Fact]
    public void The_popup_with_the_result_of_restoring_purchases_can_be_configured()
    {
        var screens = Config.GameConfig.UIConfig.Screens;
        screens.PopupBoxScreen = screens.PopupScreen;
        List<VantorAsset?> popups = [];
        Session<Signal<ShowPopupWithButtonsEvent>>().Add(popup => popups.Add(popup.PrefabAsset));
        Session<KestrinePaymentsLifecycle>().StartRestorePurchasesManually();
        Until(() => popups.Count > 0);
        Assert.NotNull(popups[0]);
        Assert.Same(screens.PopupBoxScreen, popups[0]);
    }

    [Fact]
    public void The_support_dialog_checks_at_each_opening_whether_purchases_can_be_restored()
    {
        bool IsOffered()
        {
            Session<ScreenManager>().RequestDialog<Settings.SupportDialog>();
            Until(IsOpen<Settings.SupportDialog>);
            var dialog = Find<Settings.SupportDialog>();
            var isOffered = dialog.GetAllInChildren<UIButton>().Any(static button => button.Object.Name == "Restore");
            dialog.Close();
            Until(dialog.CanEnter);
            return isOffered;
        }

        Until(() => Session<KestrinePaymentsLifecycle>().IsReady);
        var settings = Config.GameConfig.Config;
        var everywhere = settings.ShowRestorePurchasesButtonInSupport;
        settings.ShowRestorePurchasesButtonInSupport = [];
        Assert.False(IsOffered());
        settings.ShowRestorePurchasesButtonInSupport = everywhere;
        Assert.True(IsOffered());
    }

    void AssertNothingOpen()
    {
        Until(() => VantorPaymentsPlatform.UnconsumedPurchases.Count == 0);
        Assert.DoesNotContain(Session<UserPurchasingV2>().GetItems(), static tracked => tracked.Purchase != null);
    }
}

/// <summary>Payments while the server is slow to answer.</summary>
public sealed class LatePaymentTests() : PeerTest(withMoney: true)
{
    [Fact]
    public void A_payment_that_is_accepted_late_is_processed_only_after_earlier_requests_were_answered()
    {
        var (payments, currencies) = (Session.Resolve<IPaymentSystem<IAPPurchaseData>>()!, Session.Resolve<UserCurrencies>()!);
        Until(() => payments is { IsReady: true, OnAsyncPurchaseUpdate: not null });
        var before = currencies.ActualHardCurrencyAmount;
        Peer.Tell("reject-payments 1");
        Response<PurchaseResult<IAPPurchaseData>> refused = new();
        payments.Purchase(Session.Resolve<KestrineGamePayments>()!.GetPurchaseData("gems-pocket")!, "", refused);
        Until(() => refused.Finished);
        Peer.Tell("delay 100");
        payments.OnAsyncPurchaseUpdate!();
        var client = Session.Resolve<IMorvicClient>()!;
        Until(() =>
        {
            Assert.Null(AppContext.Instance.Container.Resolve<ErrorHandling>()!.QueuedIncident);
            if (payments.IsQueryingPurchases && !client.WaitingForRpcResult)
                client.Request(new GetPublicProfile_MorvicRpcReq(Config.GameConfig.Root) { clide = "" }, null);
            return currencies.ActualHardCurrencyAmount == before + 80;
        });
    }
}

using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Tutorials;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Giving;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Shop.Purchases;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.Home;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.PlayerName;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Season;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Shop;
using Kestrine.Screens.SongCarousels;
using Kestrine.Screens.Tutorials;
using Quillon.UI.Flow;

namespace Kestrine.Screens.Tests;

/// <summary>The shipped game's shop, without a window.</summary>
public sealed class ShopTests : ShopTest
{
    [Fact]
    public void Home_announces_the_next_daily_gift_as_soon_as_its_day_begins()
    {
        Press(Offer("daily-gift").Object, "Take");
        Until(() => Offer("daily-gift").Offer!.IsSoldOut);
        Open(MainMenuModel.Tab.Main);
        Until(IsHome);
        var call = Find<MainMenu>().FindTab(MainMenuModel.Tab.Shop)!.Object.Find("Face/Claim")!;
        Assert.False(call.Active);
        Time.UtcNow = Time.UtcNow.Date.AddDays(1);
        Frames(60);
        Assert.True(call.Active);
    }

    [Fact]
    public void Two_consecutive_cycles_of_the_shop_seldom_offer_the_same_themed_boxes()
    {
        var shop = Session<ThemedBoxesShopSystem>();
        var cycles = Enumerable.Range(1, 60).Select(cycle => shop.GenerateShopItemsForRotationCycle(shop.GetRotationCycleNow() + cycle)
            .Select(static offer => offer.Template).ToHashSet()).ToList();
        Assert.All(cycles, static boxes => Assert.Equal(2, boxes.Count));
        Assert.InRange(cycles.Zip(cycles.Skip(1)).Count(static pair => pair.First.SetEquals(pair.Second)), 0, 12);
    }

    [Fact]
    public void The_texts_of_an_offer_name_the_song_and_the_coins_in_it()
    {
        var offer = WaitFor("starter-pack").Offer!;
        var item = (LegacyShopItem)offer.Item;
        var box = item.GetFirstGachaBoxReward()!.GachaBox!;
        var song = box.beatmapSelection!.beatmaps[0].Song!;
        var left = box.beatmapSelection.beatmapPool.Count(song => !Session<UserBeatmaps>().IsOwned(song));
        var texts = Menus<ShopItemLocHelper>();
        Assert.Equal(
            $"In the box: {Lang.Tran(song.SongTitleLoc)} by {Lang.Tran(song.SongArtistLoc)}", texts.GetSubtitleLoc(item)!.ToString());
        Translation all = new() { id = "[selectionCount] [songText] of [amount], [currencyAmount] [currencyType]" };
        var coins = CountIn(offer.Rewards, Config.GameConfig.CommonCurrencies.SoftCurrency);
        Assert.Equal($"1 song of {left}, {coins} Coins", texts.DoReplacements(all, item)!.ToString());
        Assert.Equal(Lang.Tran("shop-starter-pack-footer"), texts.GetFooterLoc(item)!.ToString());
        Assert.Null(texts.GetFooterLoc(Offers.Select(element => element.Item).OfType<LegacyShopItem>().First(other => other != item)));
    }

    public static readonly TheoryData<string> Kinds =
    [
        "money-changer", "daily-cards", "starter-pack", "wishlist-box", "skin-stardust", nameof(FeaturedSongShopItem),
        nameof(ThemedBoxShopItem), nameof(LiveOpsBundleShopItem), nameof(PremiumSeasonPassShopItem), nameof(TotaliserEvtBoosterShopItem),
        nameof(LeaderboardEventBundleShopItem), nameof(PlayerNameChangeShopItem),
    ];

    [Theory, MemberData(nameof(Kinds))]
    public void A_price_that_is_pressed_twice_is_paid_once_even_in_the_last_second_of_the_offer(string name)
    {
        var element = WaitFor(name);
        var cost = element.Offer!.Cost!;
        Set(cost.currency, cost.amount - 1);
        Press(element.Object, "Price");
        Until(IsOpen<WarningPopup>);
        Until(() => Find<WarningPopup>().State == ScreenState.Inactive);
        Assert.Equal(cost.amount - 1, Session<UserCurrencies>().GetActualValue(cost.currency));

        Set(cost.currency, 2 * cost.amount);
        if (element.Offer.Item.ExpiryTime - Session<KestrineTime>().Timestamp is { TotalDays: > 0 and < 30 } left)
            Session<UserDebugData>().Cmd_Cheat_AddSkipTime(left - TimeSpan.FromSeconds(1));
        // The offer itself may contain some of the currency that it costs.
        var gainedBefore = CountGained();
        Press(element.Object, "Price");
        Press(element.Object, "Price");
        Assert.Equal(cost.amount + CountGained() - gainedBefore, Session<UserCurrencies>().GetActualValue(cost.currency));
        Until(() => !Session<InteractionLocker>().Locked);
        // Boosters are announced in a short message, since nothing else in the shop shows them.
        if (name == nameof(TotaliserEvtBoosterShopItem)) Until(IsOpen<ToasterScreen>);

        int CountGained() => Session<UserTransactions>().GetUnseenSteps<CurrencyTransactionStep>()
            .Where(step => step.Currency == cost.currency && step.AmountGained > 0).Sum(step => step.AmountGained);
    }

    [Fact]
    public void The_details_of_an_offer_close_when_the_offer_is_bought_elsewhere()
    {
        var (shown, other) = (WaitFor("money-changer").Offer!, Offer("daily-gift").Offer!);
        Set(shown.Cost!.currency, shown.Cost.amount);
        Menus<ScreenManager>().RequestDialog<ShopItemDetailsDialog>(dialog => dialog.Setup(shown.Item));
        Until(() => Find<ShopItemDetailsDialog>() is { State: ScreenState.Active });
        Session<IMorvicClient>().Execute(other.Purchase);
        Assert.Equal(ScreenState.Active, Find<ShopItemDetailsDialog>().State);
        Session<IMorvicClient>().Execute(shown.Purchase);
        Assert.NotEqual(ScreenState.Active, Find<ShopItemDetailsDialog>().State);
    }

    [Fact]
    public void The_daily_gift_is_given_once_and_flies_to_the_counter()
    {
        var before = Gems;
        var gift = Offer("daily-gift");
        var after = before + CountIn(gift.Offer!.Rewards, GemCurrency);
        var otherGifts = Session<LegacyShopSystemRoosters>().GetRoosterCountForNewItemClaimable() - 1;
        var apologies = 0;
        Session<Signal<ShowPopupWithButtonsEvent>>().Add(_ => apologies++);
        List<string?> bought = [];
        Menus<Signal<BuyShopItemHelperEvent>>().Add(purchase => bought.Add(purchase.ShopItem?.UniqueShopId));
        Press(gift.Object, "Take");
        Press(gift.Object, "Take");
        Until(() => ShownGems == after && gift.Offer.IsSoldOut);
        Press(gift.Object, "Take");
        Frames(10);
        Assert.Equal((after, 0), (Gems, apologies));
        Assert.Equal([gift.Offer.Item.UniqueShopId], bought);
        Assert.Equal(otherGifts, Session<LegacyShopSystemRoosters>().GetRoosterCountForNewItemClaimable());
        Assert.False(Session<InteractionLocker>().Locked);

        var badge = Menus<ShopScreenRoosters>();
        Assert.Equal(otherGifts, badge.Count);
        SkipTime(TimeSpan.FromDays(1));
        Until(() => Offer("daily-gift").Offer!.IsSoldOut == false);
        Assert.Equal(1, badge.Count);

        // While an offer still has to be announced in a bubble, the badge doesn't count the gift.
        ((LegacyShopItem)Offer("daily-gift").Offer!.Item).GetTemplate()!.showOnHomescreenBubble = true;
        Assert.Equal(0, badge.Count);
        while (Menus<ShopItemAlerts>().FindForBubble() is { } due) Menus<ShopItemAlerts>().MarkShown(due);
        Assert.Equal(1, badge.Count);
    }

    [Fact]
    public void The_gem_counter_subtracts_a_purchase_that_is_made_while_gems_are_flying()
    {
        var card = Offer("card-aurora");
        SetGems(card.Offer!.Cost!.amount);
        GiveUnseen(GemCurrency, 50);
        var before = ShownGems;
        var gift = Offer("daily-gift");
        var given = CountIn(gift.Offer!.Rewards, GemCurrency);
        Press(gift.Object, "Take");
        Until(() => ShownGems > before);
        Until(() =>
        {
            Press(card.Object, "Price");
            return Gems == 50 + given;
        });
        Assert.True(Find<CurrencyHUD>().AnimatingCurrency);
        Until(() => !Find<CurrencyHUD>().AnimatingCurrency);
        Assert.Equal(given, ShownGems);
    }

    [Theory]
    [InlineData(false), InlineData(true)]
    public void An_offer_bubble_appears_at_home_after_a_tutorial_unless_the_tutorial_cancels_the_normal_flow(bool leadsElsewhere)
    {
        // A box that waits to be opened doesn't prevent the offer's bubble.
        ForceBox("cards");
        ((LegacyShopItem)Offer("daily-gift").Offer!.Item).GetTemplate()!.showOnHomescreenBubble = true;
        var lessons = Session<FtueTriggersSystem>();
        foreach (var shipped in Config.GameConfig.FtueTriggers) shipped.continueTriggeringOthers = true;
        lessons.Enabled = true;
        lessons.RegisterTrigger(new()
        {
            trigger = FtueTriggerEventType.OnMainMenuActive, cancelNormalFlow = leadsElsewhere, ignoreSkipFTUE = true, idLabel = "lesson",
            actions = [new ShowTutorialPopupAction(Config.Root) { prefab = new() { id = "screens/tutorials/bubble" }, text_id = "play" }],
        });
        bool IsAnnounced() => Menus<ShopItemAlerts>().FindForBubble() == null;

        Open(MainMenuModel.Tab.Main);
        Until(() => SceneObject.FindAll<TutorialPopupBubbleUi>() is [{ State: ScreenState.Active }]);
        Assert.False(IsAnnounced());
        SceneObject.FindAll<TutorialPopupBubbleUi>()[0].Close();
        Frames(60);
        Assert.Equal(!leadsElsewhere, IsAnnounced());
    }

    [Fact]
    public void An_offer_bubble_loses_no_display_time_while_something_covers_it()
    {
        ((LegacyShopItem)Offer("daily-gift").Offer!.Item).GetTemplate()!.showOnHomescreenBubble = true;
        Open(MainMenuModel.Tab.Main);
        var place = Find<MainMenu>().FindTab(MainMenuModel.Tab.Shop)!.TabIcon.Object.Parent!;
        bool IsOut() => place.Find("Bubble") is { Active: true };
        Until(IsOut);

        Session<ActionsSystem>().Run(ActionRequest.FromActions(
            [new ShowTutorialPopupAction(Config.Root) { prefab = new() { id = "screens/tutorials/bubble" }, text_id = "play" }]));
        Until(() => FindOpen<TutorialPopupBubbleUi>() != null);
        Frames(300);
        FindOpen<TutorialPopupBubbleUi>()!.Close();
        Session<ScreenManager>().RequestDialog<OptionsDialog>();
        Until(IsOpen<OptionsDialog>);
        Frames(300);
        Find<OptionsDialog>().Close();
        Frames(150);
        Assert.True(IsOut());
        Frames(120);
        Assert.False(IsOut());
    }

    [Fact]
    public void A_template_can_show_five_songs_per_row()
    {
        var list = Menus<VantorFactory>().InstantiateFromPrefab<ShopSongListElement>(Template.Parse("wide", """
            <Template id="wide" extends="screens/shop/songs"><Set on="." ShopSongListElement.songsPerRow="5"/></Template>
            """).Original, Find<ShopScreen>().Object)!;
        BeatmapTemplate[] songs = [.. Config.SongConfig.Beatmaps.Where(song => !Session<UserBeatmaps>().IsOwned(song)).Take(5)];
        list.Setup(songs);
        Frames(3);
        var tiles = list.Object.GetAllInChildren<ShopSongListSongElement>().ToList();
        Assert.Equal(songs, tiles.Select(static tile => tile.Song));
        tiles[^1].Get<UIButton>()!.OnTapped();
        Assert.Equal(songs[^1], list.CurrentlyPlaying);
    }

    /// <summary>In the second case, a new day begins while the shop opens, so the page is rebuilt with other offers.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void A_tutorial_scrolls_to_its_offer_only_after_the_shop_has_opened(bool changesItsOffers)
    {
        var last = Offers.Select(static element => element.Offer!.Item).OfType<LegacyShopItem>().Last().GetTemplate()!.idLabel;
        Open(MainMenuModel.Tab.Main);
        var isOver = false;
        var request = ActionRequest.FromActions([new ScrollToShopItemAction(Config.Root) { itemNameBeginsWith = last }]);
        request.OnComplete = () => isOver = true;
        Session<ActionsSystem>().Run(request);
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Shop);
        Until(() => Find<ShopScreen>().State == ScreenState.Active);
        if (changesItsOffers) SkipTime(TimeSpan.FromDays(1));
        Until(() => isOver && IsOpen<ShopScreen>());
        Assert.InRange(Find<ShopScreen>().GetInChildren<ScrollView>()!.NormalizedPosition.Y, 0, 0.9f);
    }

    [Fact]
    public void A_daily_offer_shows_a_countdown_only_if_its_end_time_is_not_hidden()
    {
        var gift = Offer("daily-gift");
        var countdown = gift.Object.GetInChildren<TimeLeftElement>(true)!.Object;
        Assert.False(countdown.Active);
        ((LegacyShopItem)gift.Item!).GetTemplate()!.HideEndTime = false;
        gift.Setup(gift.Item);
        Assert.True(countdown.Active);
    }

    /// <summary>The template of one offer is missing. All other offers must still appear.</summary>
    [Fact]
    public void The_sections_of_the_shop_keep_their_order_even_if_they_load_in_another_order()
    {
        Array.Find(Config.GameConfig.ShopItemVisuals, static visual => visual.idLabel == "gift")!.PrefabAsset = new()
        {
            id = "screens/shop/nowhere", name = "nowhere",
        };
        SkipTime(TimeSpan.FromDays(1));
        Until(() => Find<ShopScreen>().Content.IsFinishedInitialising
            && !Offers.Any(static element => IsCalled(element.Offer!, "daily-gift")));
        var categories = Config.GameConfig.ShopSettings.ShopItemCollections.SelectMany(static collection => collection.ShopCategories)
            .ToList();
        int[] order = [.. Offers.Select(element => categories.IndexOf(
            element.Offer!.Item is LegacyShopItem item ? item.GetTemplate()!.ShopCategory! : element.Offer.Item.Category!))];
        Assert.True(order.Length > 10 && order.Distinct().Count() > 1);
        Assert.Equal(order.Order(), order);
    }

    [Fact]
    public void Setting_the_clock_back_does_not_prevent_a_purchase()
    {
        SetGems(300);
        Press(Offer("card-aurora").Object, "Price");
        Until(IsOpen<CallingCardUnlockedDialog>);
        PressBack();
        Until(() => IsOpen<ShopScreen>() && !IsOpen<CallingCardUnlockedDialog>());
        Time.UtcNow -= TimeSpan.FromHours(1);
        Frames(20);
        var next = Offer("emoji-sleepy");
        Set(next.Offer!.Cost!.currency, next.Offer.Cost.amount);
        Press(next.Object, "Price");
        Until(IsOpen<EmoteUnlockedDialog>);
    }

    [Fact]
    public void A_player_with_one_gem_too_few_gets_a_warning_instead_of_the_offer()
    {
        // The bought box could contain gems by chance.
        Config.GameConfig.CardBoxes.First(static box => box.idLabel == "gems").pickWeight = 0;
        var price = Offer("daily-cards").Offer!.Cost!.amount;
        SetGems(price - 1);
        Press(Offer("daily-cards").Object, "Price");
        Until(() => Find<WarningPopup>() is { State: not ScreenState.Inactive });
        Assert.Equal(price - 1, Gems);
        Until(() => Find<WarningPopup>().State == ScreenState.Inactive && !Session<InteractionLocker>().Locked);

        SetGems(price);
        Press(Offer("daily-cards").Object, "Price");
        Press(Offer("daily-cards").Object, "Price");
        Until(() => Find<Boxes.OpenCaseFlow>() is { State: ScreenState.Active });
        Assert.Equal((0, 0), (ShownGems, Gems));
    }

    [Theory]
    [InlineData(nameof(FeaturedSongShopItem)), InlineData(nameof(ThemedBoxShopItem)), InlineData(nameof(LiveOpsBundleShopItem)),
        InlineData("starter-pack")]
    [InlineData(nameof(PremiumSeasonPassShopItem)), InlineData(nameof(LeaderboardEventBundleShopItem))]
    public void An_offer_that_ends_while_its_details_are_open_costs_nothing(string name)
    {
        var element = WaitFor(name);
        SetGems(2000);
        Press(element.Object, element.Name);
        Until(() => IsOpen<ShopItemDetailsDialog>() || IsOpen<SeasonPurchasePremiumPassDialog>());
        UIDialog dialog = IsOpen<ShopItemDetailsDialog>() ? Find<ShopItemDetailsDialog>() : Find<SeasonPurchasePremiumPassDialog>();
        SkipTime(TimeSpan.FromDays(60));
        Press(dialog.Object, "Buy");
        Until(() => dialog.State == ScreenState.Inactive && IsOpen<ShopScreen>());
        Assert.Equal(2000, Gems);
    }

    /// <summary>The offer's box can be bought again, so its details stay open after the purchase.</summary>
    [Fact]
    public void No_popup_reports_the_end_of_an_offer_that_the_player_has_just_bought()
    {
        var box = WaitFor(nameof(LeaderboardEventBundleShopItem));
        SetGems(2 * box.Offer!.Cost!.amount);
        var apologies = 0;
        Session<Signal<ShowPopupWithButtonsEvent>>().Add(_ => apologies++);
        Press(box.Object, box.Name);
        Until(IsOpen<ShopItemDetailsDialog>);
        var details = Find<ShopItemDetailsDialog>();
        Press(details.Object, "Buy");
        Until(IsOpen<Boxes.OpenCaseFlow>);
        Time.UtcNow += box.Offer.End!.Value - Session<KestrineTime>().Timestamp;
        Until(() =>
        {
            AcceptFromBox();
            return details.State == ScreenState.Inactive;
        });
        Frames(10);
        Assert.Equal((box.Offer.Cost.amount, 0), (Gems, apologies));
    }

    /// <summary>The player's venue also has hard songs that could be won.</summary>
    [Fact]
    public void The_starter_song_box_gives_no_hard_songs()
    {
        var box = Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "starter-song");
        var (boxes, songs) = (Session<GachaBoxSystem>(), new HashSet<string>());
        for (var seed = 1; seed <= 20; seed++)
        {
            GachaBoxTO drawn = new(Config.Root) { box = box };
            boxes.EvaluateGachaBoxBeatmaps(drawn, new MorvicRandom(seed));
            songs.UnionWith(drawn.beatmapSelection!.beatmaps.Select(static song => song.GetDifficulty()!.idLabel));
        }
        Assert.Equal(["easy", "medium"], songs.Order());
    }

    /// <summary>Players may be saving for an offer that promises to stay until a certain time.</summary>
    [Theory, InlineData("starter-pack"), InlineData("headliner")]
    public void An_offer_with_an_end_time_stays_in_the_shop_even_if_the_player_has_won_all_songs_of_the_venue(string name)
    {
        WaitFor(name);
        foreach (var song in Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserRankEnumerable().ToList())
            Session<UnlockSongProcess>().Cmd_UnlockSong(song, BeatmapRewardSource.NA, null, null);
        Session<IMorvicClient>().Execute(new ShopSystemRefresh_MorvicAudit(Config.GameConfig.Root));
        Menus<Signal<ShopContentsRequiresRefreshEvent>>().Dispatch(default);
        Frames(5);
        Until(() => Find<ShopScreen>().Content.IsFinishedInitialising);
        Assert.Contains(Offers, element => IsCalled(element.Offer!, name));
    }

    /// <summary>Many songs can come from several of the boxes.</summary>
    [Fact]
    public void Song_boxes_side_by_side_show_different_covers()
    {
        var boxes = Session<ThemedBoxesShopSystem>();
        var offered = Session<UserThemedBoxProfile>().Data;
        var all = Config.GameConfig.ShopThemedBoxes;
        foreach (var (left, right) in all.SelectMany(left => all.Where(right => right != left).Select(right => (left, right))))
        {
            (offered.cycle, offered.Boxes) = (boxes.GetRotationCycleNow(), [left, right]);
            boxes.InvalidateCache();
            var covers = boxes.GetShopItemsNow().SelectMany(box =>
                Menus<ShopOffers>().Describe(box)!.Songs.Select(static song => song.Song!.idLabel).Distinct().Take(3)).ToList();
            Assert.True(covers.Distinct().Count() == 6, $"{left.idLabel}, {right.idLabel}: {string.Join(' ', covers)}");
        }
    }

    /// <summary>Without the word "random", players would expect exactly the songs on the box's covers.</summary>
    [Fact]
    public void A_box_calls_its_songs_random_only_if_it_contains_more_than_it_gives()
    {
        var offer = Offer<ThemedBoxShopItem>();
        string Count() => offer.Object.FindInChildren("Count")!.Get<TamberText>()!.Text;
        Assert.StartsWith("3 random ", Count());
        foreach (var song in offer.Offer!.Songs.Where(song => !Session<UserBeatmaps>().IsOwned(song)).Skip(3).ToList())
            Session<UnlockSongProcess>().Cmd_UnlockSong(song, BeatmapRewardSource.NA, null, null);
        offer.Setup(offer.Item!);
        Assert.DoesNotContain("random", Count());
    }

    /// <summary>A box may give versions of one song in several difficulties. They mustn't be counted as several songs.</summary>
    [Fact]
    public void The_contents_of_a_box_are_called_versions_instead_of_songs_if_all_are_of_one_song()
    {
        var songs = Session<ThemedBoxesShopSystem>()
            .GetAllBeatmapsInBundle(new(Config.GameConfig.Root) { songPool = BeatmapPoolType.UserCampaign })
            .GroupBy(static chart => chart.Song).Where(charts => charts.Count() == 3 && !charts.Any(Session<UserBeatmaps>().IsNewVersion)
                && !charts.Any(Session<UserBeatmaps>().IsOwned)).Select(static charts => charts.ToArray()).ToList();
        var element = Offer<ThemedBoxShopItem>();
        Assert.Equal("2 random songs", Count([songs[0][0], songs[1][0], songs[2][0]]));
        Assert.Equal("2 random versions", Count(songs[0]));

        string Count(BeatmapTemplate[] charts)
        {
            ShopThemedBoxTemplate box = new(Config.GameConfig.Root)
            {
                id = 99, pickCount = 2, songPool = BeatmapPoolType.UserCampaign,
                filters = [new CuratedBeatmapsFilter(Config.GameConfig.Root) { beatmaps = charts }],
            };
            element.Setup(new ThemedBoxShopItem(box, Config.GameConfig.ShopSettings.ThemeBoxSettings!));
            return element.Object.FindInChildren("Count")!.Get<TamberText>()!.Text;
        }
    }

    [Fact]
    public void The_details_of_a_surprise_offer_list_every_cosmetic_that_it_may_still_contain()
    {
        var surprise = Offer("golden-banner");
        var banners = Session<CosmeticRewardsSystem>()
            .GetContentToBeRewarded((CosmeticGachaBoxRewardTemplate)surprise.Offer!.Rewards[0]).ToList();
        Menus<ScreenManager>().RequestDialog<ShopItemDetailsDialog>(dialog => dialog.Setup(surprise.Item!));
        Until(IsOpen<ShopItemDetailsDialog>);
        Assert.Equal(banners.Count, CountIn(surprise.Item!));
        Session<CosmeticRewardsSystem>().Cmd_Unlock(banners[0], null, null, RewardSource.Cheat);
        Assert.Equal(banners.Count - 1, CountIn(surprise.Item!));
        Assert.Equal(0, CountIn(Offer("money-changer").Item!));

        int CountIn(IShopItem item)
        {
            Find<ShopItemDetailsDialog>().Setup(item);
            return Find<ShopItemDetailsDialog>().Object.FindInChildren("Surprises")!.GetAllInChildren<RewardElement>()
                .Count(static prize => prize.Object.ActiveInHierarchy);
        }
    }

    [Fact]
    public void Currency_bought_in_the_details_of_an_offer_flies_to_a_counter_that_stays_visible()
    {
        var element = WaitFor("money-changer");
        Set(element.Offer!.Cost!.currency, 5000);
        Menus<ScreenManager>().RequestDialog<ShopItemDetailsDialog>(dialog => dialog.Setup(element.Item!));
        Until(IsOpen<ShopItemDetailsDialog>);
        var bar = Find<CurrencyHUD>();
        UIScreen? Destination() => bar.GetAnimateToTotalizer(Config.GameConfig.CommonCurrencies.HardCurrency)!.GetInParents<UIScreen>();
        Assert.IsType<ShopItemDetailsDialog>(Destination());
        Press(Find<ShopItemDetailsDialog>().Object, "Buy");
        Until(() => Find<ShopItemDetailsDialog>().State == ScreenState.TransitioningOut);
        Assert.Same(bar, Destination());
    }

    [Fact]
    public void A_song_added_to_an_offer_while_the_shop_is_open_is_played()
    {
        Until(() => Find<ShopScreen>() is { State: ScreenState.Active, IsFinishedInitialising: true });
        var (offer, music) = (Offer("daily-cards"), Menus<AppMusicSelector>());
        var song = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable()
            .First(beatmap => beatmap.Song != music.SongTemplate && !Offers.Any(other => other.Offer?.Songs.Contains(beatmap) == true));
        ((LegacyShopItem)offer.Item!).GetPrecalculatedRewards()!.Rewards.Add(
            new FeaturedSongRewardTO(song.Root) { BeatmapSelection = new(song.Root) { beatmaps = [song] } });
        Menus<Signal<ShopContentsRequiresRefreshEvent>>().Dispatch(default);
        Until(() => music.SongTemplate == song.Song);
        Assert.Same(offer, Offer("daily-cards"));
    }

    [Fact]
    public void Resizing_the_window_does_not_change_which_offers_are_heard_in_the_shop()
    {
        Until(() => Find<ShopScreen>() is { State: ScreenState.Active, IsFinishedInitialising: true });
        var focus = Find<ShopScreen>().Object.GetAllInChildren<AudioFocusAreaController>()[0];
        List<ShopItemElement> Heard() => [.. Offers.Where(offer => focus.IsRectInFocusArea(offer.AudioFocusArea!.ScreenArea))];
        Frames(10);
        var before = Heard();
        Assert.NotEmpty(before);
        ((Vantor.Platforms.HeadlessPlatform)Engine.Platform).Resize(540, 960);
        Frames(10);
        Assert.Equal(before, Heard());
    }

    /// <summary>On a slow machine, a single frame may last longer than the popup is shown.</summary>
    [Fact]
    public void A_warning_popup_disappears_by_itself_however_long_a_frame_takes()
    {
        Time.Step = 5;
        for (var time = 0; time < 2; time++)
        {
            var came = false;
            Menus<ScreenManager>().RequestDialog<WarningPopup>(notice =>
            {
                came = true;
                notice.Setup(TamberLang.GetTranslator("ok"));
            });
            Until(() => came && Find<WarningPopup>().State == ScreenState.Inactive && !Session<InteractionLocker>().Locked);
        }
    }

    [Theory]
    [InlineData("daily-cards"), InlineData("daily-gift")]
    public void The_shop_plays_the_featured_song_of_a_pack(string name)
    {
        var offer = Offer(name);
        Assert.False(offer.HasMusic);
        var pack = (LegacyShopItem)offer.Item!;
        var song = Session<UserBeatmaps>().Songs[0].template!;
        pack.GetPrecalculatedRewards()!.Rewards.Add(
            new FeaturedSongRewardTO(song.Root) { BeatmapSelection = new(song.Root) { beatmaps = [song] } });
        offer.Setup(pack);
        Assert.True(offer is { HasMusic: true, TakesDefaultAudioFocus: true });
        offer.HandleAudioFocusStart();
        Assert.Equal(song.Song, Menus<AppMusicSelector>().SongTemplate);
        // The featured song's cover is in front.
        var covers = CreateOffer("""<Template id="offer" extends="screens/shop/box_offer"/>""", pack).Object;
        Assert.Equal(song.Song, covers.Find("Light/Row/Covers/Front")!.GetInChildren<SongInfoElement>()!.DrawnSong);
    }

    [Fact]
    public void The_cover_of_a_box_shows_songs_that_the_box_can_still_give()
    {
        var offer = WaitFor(nameof(LeaderboardEventBundleShopItem));
        var box = CreateOffer("""<Template id="offer" extends="screens/shop/box_offer"/>""", offer.Item!);
        var songs = offer.Offer!.Songs.Where(song => !Session<UserBeatmaps>().IsOwned(song)).ToList();
        foreach (var song in songs.Skip(2)) Session<UnlockSongProcess>().Cmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
        Assert.Equal(songs.Take(2).Select(static song => song.Song).ToHashSet(), [.. GetCovers()]);
        // The remaining two covers are centred.
        Assert.Equal(box.Object.Find("Light/Row/Covers/Front")!.Position.X, box.Object.Find("Light/Row/Covers")!
            .GetAllInChildren<SongInfoElement>().Average(static cover => cover.Object.Position.X), 3);
        Session<UnlockSongProcess>().Cmd_UnlockSong(songs[1], BeatmapRewardSource.Cheat, null, null);
        Assert.Equal([songs[0].Song], GetCovers());
        Session<UnlockSongProcess>().Cmd_UnlockSong(songs[0], BeatmapRewardSource.Cheat, null, null);
        Assert.NotEmpty(GetCovers());

        IEnumerable<SongTemplate?> GetCovers()
        {
            box.Setup(offer.Item!);
            return box.Object.Find("Light/Row/Covers")!.GetAllInChildren<SongInfoElement>().Select(static cover => cover.DrawnSong);
        }
    }

    /// <summary>Songs of a showdown's past days can still be in its pack, but no longer help in the showdown.</summary>
    [Fact]
    public void The_pack_of_a_showdown_marks_songs_that_no_longer_help_in_the_showdown()
    {
        var pack = (LeaderboardEventBundleShopItem)WaitFor(nameof(LeaderboardEventBundleShopItem)).Item!;
        var showdown = Session<UserLiveOpsEvents>().FindTyped<LiveOpsLeaderboardEvent>(pack.Template)!;
        var late = showdown.GetSegmentNow()!.beatmaps.Select(static set => set.beatmap!)
            .First(song => !Session<UserBeatmaps>().IsOwned(song));
        SkipTo(showdown.GetCurrentSegmentEndTime().AddMinutes(1));
        var offer = CreateOffer("""<Template id="offer" extends="screens/shop/box_offer"/>""", pack);
        var songs = offer.Offer!.Songs.Where(song => !Session<UserBeatmaps>().IsOwned(song)).Distinct().ToList();
        Assert.Contains(late, offer.Offer.LateSongs);
        Assert.DoesNotContain(songs[0], offer.Offer.LateSongs);
        Assert.Equal(songs[0].Song, offer.Object.Find("Light/Row/Covers/Front")!.GetInChildren<SongInfoElement>()!.DrawnSong);

        Menus<ScreenManager>().RequestDialog<ShopItemDetailsDialog>(dialog => dialog.Setup(pack));
        Until(IsOpen<ShopItemDetailsDialog>);
        var tiles = Find<ShopItemDetailsDialog>().Object.GetAllInChildren<ShopSongListSongElement>()
            .Where(static tile => tile.Object.ActiveInHierarchy).ToDictionary(
                static tile => tile.Song!, static tile => tile.Object.Find("Song/Face/Late")!.Active);
        Assert.True(tiles.Count >= 3);
        Assert.All(tiles, tile => Assert.Equal(songs.Contains(tile.Key) && offer.Offer.LateSongs.Contains(tile.Key), tile.Value));

        // If all songs are too late, the offer says so once, next to its end time, and marks no single song.
        Assert.False(SaysTooLate(offer));
        foreach (var song in songs.Except(offer.Offer.LateSongs))
            Session<UnlockSongProcess>().Cmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
        offer = CreateOffer("""<Template id="offer" extends="screens/shop/box_offer"/>""", pack);
        Assert.True(SaysTooLate(offer));
        Assert.Empty(offer.Offer!.LateSongs);

        static bool SaysTooLate(ShopItemElement offer) => offer.Object.GetAllInChildren<TamberText>()
            .Any(static text => text.Object.ActiveInHierarchy
                && text.Text.StartsWith(Lang.Tran("shop-pack-too-late").Split('[')[0], StringComparison.Ordinal));
    }

    /// <summary>A player's first pack is free, and only gives a song with which the player can still take part in the showdown.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void A_pack_announces_new_versions_of_owned_songs_only_if_it_can_still_give_one(bool isFirst)
    {
        var pack = (LeaderboardEventBundleShopItem)WaitFor(nameof(LeaderboardEventBundleShopItem)).Item!;
        var showdown = Session<UserLiveOpsEvents>().FindTyped<LiveOpsLeaderboardEvent>(pack.Template)!;
        SkipTo(showdown.GetCurrentSegmentEndTime().AddMinutes(1));
        if (isFirst) Session<UserFtueFlags>().ClearFlag(Config.GameConfig.LiveOpsLeaderboardEventSettings.ftureFirstFreeSongGivenFlag);
        var songs = Session<UserBeatmaps>();
        var late = Describe().LateSongs.First(song => !songs.IsOwned(song));
        // Afterwards, the late song is the only one in the pack that would be a new version of a song that the player already owns.
        foreach (var version in Describe().Songs.Where(song => song != late && !songs.IsOwned(song) && songs.IsNewVersion(song)).ToList())
            Win(version);
        if (!songs.IsNewVersion(late))
            Win(Config.SongConfig.Beatmaps
                .First(song => song != late && song.Song == late.Song && song.availability == BeatmapAvailability.InCampaign));
        var offer = CreateOffer("""<Template id="offer" extends="screens/shop/shop_bundle_fullscreen_dialog"/>""", pack);
        Assert.Equal(
            !isFirst, offer.Object.GetAllInChildren<TamberText>().Any(static text => text.Object is { Name: "Versions", Active: true }));

        ShopOffer Describe() => Menus<ShopOffers>().Describe(pack)!;
        void Win(BeatmapTemplate song) => Session<UnlockSongProcess>().Cmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
    }

    [Theory, InlineData("starter-pack"), InlineData(nameof(ThemedBoxShopItem))]
    public void The_details_of_an_offer_play_its_songs_instead_of_those_of_the_shop(string name)
    {
        var looked = WaitFor(name);
        var other = Offer("daily-cards");
        var pack = (LegacyShopItem)other.Item!;
        var song = Config.SongConfig.Beatmaps.First(song => !Session<UserBeatmaps>().IsOwned(song) && !looked.Offer!.Songs.Contains(song));
        pack.GetPrecalculatedRewards()!.Rewards.Add(
            new FeaturedSongRewardTO(song.Root) { BeatmapSelection = new(song.Root) { beatmaps = [song] } });
        other.Setup(pack);
        Find<ShopScreen>().Object.GetAllInChildren<AudioFocusAreaController>()[0].Setup([other]);
        var music = Menus<AppMusicSelector>();
        Until(() => music.SongTemplate == song.Song);
        // The second time, the dialog is already loaded.
        for (var time = 0; time < 2; time++)
        {
            Press(looked.Object, looked.Name);
            Until(IsOpen<ShopItemDetailsDialog>);
            Assert.Contains(music.SongTemplate, looked.Offer!.Songs.Select(static heard => heard.Song));
            PressBack();
            Until(() => IsOpen<ShopScreen>() && !IsOpen<ShopItemDetailsDialog>() && music.SongTemplate == song.Song);
        }
    }

    /// <summary>Any offer may have a song carousel, but in the shipped templates, only that of the season's pass has one.</summary>
    [Fact]
    public void An_offer_with_a_song_carousel_plays_songs_only_while_it_has_the_focus()
    {
        var music = Menus<AppMusicSelector>();
        var home = music.SongTemplate;
        var template = Template.Parse("offer", """
            <Template id="offer" extends="screens/shop/offer"><Set on="." ShopItemSongs.songCarousel="#Band"/>
              <Use template="songs/carousel_band" name="Band"/>
            </Template>
            """);
        var offer = Menus<VantorFactory>().InstantiateFromPrefab<ShopItemElement>(
            template.Original, Find<ShopScreen>().Content.Object.Parent!)!;
        offer.Setup(Offer<ThemedBoxShopItem>().Item!);
        Frames(3);
        Assert.Equal((true, home), (offer.HasMusic, music.SongTemplate));
        offer.HandleAudioFocusStart();
        Assert.Contains(music.SongTemplate, offer.Offer!.Songs.Select(static song => song.Song));
        offer.HandleAudioFocusEnd();
        Frames(3);
        Assert.Equal(home, music.SongTemplate);

        // The songs don't change while the offer's details cover them.
        var band = offer.Object.GetInChildren<SongCarouselView>()!;
        Press(offer.Object, offer.Name);
        Until(IsOpen<ShopItemDetailsDialog>);
        var left = band.CurrentBeatmap;
        Frames(60 * 20);
        Assert.Equal(left, band.CurrentBeatmap);
        PressBack();
        Until(() => band.CurrentBeatmap != left);
    }

    [Fact]
    public void A_pack_with_a_picture_still_shows_its_contents()
    {
        var element = WaitFor(nameof(LiveOpsBundleShopItem));
        var pack = (LiveOpsBundleShopItem)element.Item!;
        int Count(string place) => element.Object.Find(place)!.GetAllInChildren<RewardElement>().Length;
        var rewards = Count("Rewards");
        Assert.True(rewards > 0);
        try
        {
            pack.Template.shopImage = Config.LiveOpsSeasonConfigHandle.Data.Seasons[0].panelMotifImage;
            element.Setup(pack);
            Assert.Equal((0, rewards), (Count("Rewards"), Count("Beside")));
        }
        finally { pack.Template.shopImage = null; }
        element.Setup(pack);
        Assert.Equal((rewards, 0), (Count("Rewards"), Count("Beside")));
    }

    [Fact]
    public void An_offer_takes_on_the_colours_of_the_current_song_in_its_carousel()
    {
        var offer = CreateOffer("""
            <Template id="offer" extends="screens/shop/offer"><Set on="." ShopItemSongs.songCarousel="#Band" ShopItemElement.look="#Own"/>
              <Use template="songs/carousel_band" name="Band"/>
              <Object name="Own"><ShopItemLook background="#Tone"/>
                <Object name="Tone" at="fill"><FlowImage><GradientCore/></FlowImage></Object>
              </Object>
            </Template>
            """, Offer<ThemedBoxShopItem>().Item!);
        var (band, tone) = (offer.Object.GetInChildren<SongCarouselView>()!, offer.Object.Find("Own/Tone")!.Get<GradientCore>()!);
        var first = band.CurrentBeatmap;
        Until(() => band.CurrentBeatmap != first);
        Frames(40);
        Assert.Equal(band.CurrentBeatmap!.Song!.ColorGradient!.ToGradient().Evaluate(0), tone.Gradient!.Evaluate(0));
        // The colours stay when the shop refreshes its offers.
        offer.Setup(offer.Item!);
        Frames(1);
        Assert.True(tone.Object.Active);
    }

    [Fact]
    public void The_template_of_a_pack_is_shown_in_the_colours_that_the_pack_defines()
    {
        var pack = (LegacyShopItem)WaitFor("money-changer").Item!;
        var visuals = pack.GetVisuals()!;
        visuals.BundleGradient = new() { ColorKeys = [new() { Color = "FF0000" }], AlphaKeys = [new() { Alpha = 1 }] };
        try
        {
            var offer = CreateOffer("""
                <Template id="offer"><ShopItemElement look="#Own"/>
                  <Object name="Own"><ShopItemLook songColours="#."/><FlowImage><GradientCore/></FlowImage></Object>
                </Template>
                """, pack);
            Assert.Equal(new Color(1, 0, 0, 1), offer.Object.Find("Own")!.Get<GradientCore>()!.Gradient!.Evaluate(0));
        }
        finally { visuals.BundleGradient = null; }
    }

    [Fact]
    public void The_offer_of_the_season_pass_plays_the_songs_of_the_season()
    {
        var pass = WaitFor(nameof(PremiumSeasonPassShopItem));
        Assert.True(pass.HasMusic);
        pass.HandleAudioFocusStart();
        // The pass's template may still be loading.
        Until(() => Session<UserSeasons>().ActiveSeason!.beatmaps.Any(song => song.Song == Menus<AppMusicSelector>().SongTemplate));
    }

    [Fact]
    public void A_wishlist_box_can_be_bought_as_soon_as_songs_are_liked()
    {
        var (client, root) = (Session<IMorvicClient>(), Config.GameConfig.Root);
        var state = WaitFor("wishlist-box").Object.GetInChildren<ShopItemElementState>()!;
        client.Execute(new UpdateLikedBeatmaps_MorvicAudit(root) { toRemove = [.. Session<UserLikedBeatmaps>().GetLikedBeatmaps()] });
        Assert.False(state[ShopItemElementState.State.CanBuy]);
        client.Execute(new UpdateLikedBeatmaps_MorvicAudit(root)
        {
            toAdd = [.. Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(10)],
        });
        Assert.True(state[ShopItemElementState.State.CanBuy]);
    }

    [Fact]
    public void A_wishlist_box_asks_for_wishes_before_it_asks_for_gems()
    {
        var box = WaitFor("wishlist-box");
        Session<IMorvicClient>().Execute(
            new UpdateLikedBeatmaps_MorvicAudit(Config.Root) { toRemove = [.. Session<UserLikedBeatmaps>().GetLikedBeatmaps()] });
        Set(box.Offer!.Cost!.currency, 0);
        Press(box.Object, "Price");
        Until(IsOpen<NotEnoughLikesForWishlistBoxDialog>);
        Assert.False(IsOpen<WarningPopup>());
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_full_screen_offer_closes_after_it_was_bought_in_its_details(bool isBought)
    {
        var item = WaitFor("starter-pack").Item!;
        Menus<ScreenManager>().RequestDialog<ShopItemDetailsDialog>(dialog => dialog.Setup(item, isFullScreen: true));
        Until(IsOpen<ShopItemDetailsDialog>);
        Menus<Signal<ShopItemDetailsDialogEvent>>().Dispatch(new(Opened: false, FromBuying: isBought));
        Frames(2);
        Assert.Equal(!isBought, IsOpen<ShopItemDetailsDialog>());
    }

    [Fact]
    public void A_new_offer_counts_as_seen_even_if_its_template_has_no_mark_for_new_offers()
    {
        var pack = WaitFor(nameof(LiveOpsBundleShopItem)).Item!;
        Session<IMorvicClient>().Execute(new MarkSeenRooster_MorvicAudit(Config.GameConfig.Root) { query = "sr_", openEnded = true });
        Assert.True(Menus<ShopScreenRoosters>().IsNew(pack));
        var state = CreateOffer("""<Template id="offer" extends="screens/shop/offer"/>""", pack).GetInChildren<ShopItemElementState>()!;
        Until(() => state[ShopItemElementState.State.Setup]);
        Assert.True(state[ShopItemElementState.State.New]);
        Assert.False(Menus<ShopScreenRoosters>().IsNew(pack));
    }

    [Fact]
    public void An_offer_is_marked_as_new_on_only_one_visit()
    {
        var pack = WaitFor(nameof(LiveOpsBundleShopItem)).Item!;
        Session<IMorvicClient>().Execute(new MarkSeenRooster_MorvicAudit(Config.GameConfig.Root) { query = "sr_", openEnded = true });
        var offer = CreateOffer("""<Template id="offer" extends="screens/shop/offer"/>""", pack);
        var state = offer.GetInChildren<ShopItemElementState>()!;
        Until(() => state[ShopItemElementState.State.New]);
        offer.Object.Active = false;
        offer.Object.Active = true;
        offer.Setup(pack);
        Assert.False(state[ShopItemElementState.State.New]);
    }

    [Fact]
    public void An_offer_whose_template_has_no_picture_names_its_currency_instead()
    {
        var item = (LegacyShopItem)WaitFor("money-changer").Item!;
        var visuals = item.GetVisuals()!;
        // The image is never loaded, so any asset will do.
        visuals.DefaultImage = Config.GameConfig.UIConfig.Screens.ShopScreen;
        try
        {
            var state = CreateOffer("""<Template id="offer"><ShopItemElement itemState="#."/><ShopItemElementState/></Template>""", item)
                .Get<ShopItemElementState>()!;
            Assert.False(state[ShopItemElementState.State.ShowDefault]);
            Assert.True(state[ShopItemElementState.State.ShowExtraCurrencyRewardInformation]);
        }
        finally { visuals.DefaultImage = null; }
    }

    [Fact]
    public void An_offer_shown_outside_the_shop_is_sold_out_as_soon_as_it_is_bought_in_the_shop()
    {
        var gift = Offer("daily-gift");
        var twin = CreateOffer("""<Template id="offer" extends="screens/shop/offer"/>""", gift.Item!);
        Press(gift.Object, "Take");
        Until(() => twin.Offer!.IsSoldOut);
    }

    [Fact]
    public void A_wishlist_box_lists_a_new_wish_at_once()
    {
        var offer = CreateOffer("""
            <Template id="offer" extends="screens/shop/offer"><Set on="." ShopItemSongs.songListElement="#Songs"/>
              <Use template="screens/shop/songs" name="Songs"/>
            </Template>
            """, WaitFor("wishlist-box").Item!);
        var list = offer.GetInChildren<ShopSongListElement>()!;
        var wish = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().First(song => !IsListed(song));
        list.LikeToggleClicked(wish);
        Assert.True(IsListed(wish));

        bool IsListed(BeatmapTemplate song) => list.Configs.Any(row => row.Songs.Contains(song));
    }

    [Fact]
    public void The_shop_state_element_shows_that_the_shop_is_enabled()
    {
        var state = Menus<VantorFactory>().InstantiateFromPrefab<ShopStateElement>(
            Template.Parse("state", """<Template id="state"><ShopStateElement/></Template>""").Original, Find<ShopScreen>().Object)!;
        Frames(2);
        Assert.True(state[ShopStateElement.State.ShopEnabled]);
    }

    [Fact]
    public void A_pack_shown_outside_the_shop_is_sold_out_as_soon_as_the_player_owns_all_its_songs()
    {
        var offer = CreateOffer("""<Template id="offer" extends="screens/shop/offer"/>""", WaitFor("starter-pack").Item!);
        var state = offer.Object.GetInChildren<ShopItemElementState>()!;
        Assert.False(state[ShopItemElementState.State.MaxPurchaseLimitReached]);
        foreach (var song in offer.Offer!.Songs) Session<UserBeatmaps>().SubCmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
        Session<Signal<SongCollectionDataChanged>>().Dispatch(new(OwnedListChanged: true, SongDetailChanged: false));
        Assert.True(state[ShopItemElementState.State.MaxPurchaseLimitReached]);
    }

    [Fact]
    public void A_small_offer_shows_two_rewards_side_by_side()
    {
        var offer = CreateOffer("""<Template id="offer" extends="screens/shop/offer"/>""", WaitFor("starter-pack").Item!);
        Frames(2);
        var tile = offer.Rect.ScreenArea;
        var rewards = offer.Object.GetAllInChildren<RewardElement>().Select(static reward => reward.Rect.ScreenArea)
            .OrderBy(static area => area.Min.X).ToList();
        Assert.Equal(2, rewards.Count);
        Assert.True(tile.Min.X <= rewards[0].Min.X && rewards[0].Max.X <= rewards[1].Min.X + 1 && rewards[1].Max.X <= tile.Max.X);
    }

    [Fact]
    public void An_offer_can_have_a_second_button_that_shows_its_price_and_buys_it()
    {
        var songs = Session<UserBeatmaps>().Songs.Count;
        var offer = CreateOffer("""
            <Template id="offer" extends="screens/shop/offer"><Set on="." ShopItemPrice.extraBuyButtons="#Second"/>
              <Use template="screens/shop/price" name="Second"/>
            </Template>
            """, Offer<ThemedBoxShopItem>().Item!);
        Assert.Equal(Read("Price"), Read("Second"));
        SetGems(offer.Offer!.Cost!.amount);
        Press(offer.Object, "Second");
        Until(() => Session<UserBeatmaps>().Songs.Count > songs);

        string Read(string button) => offer.Object.Find(button)!.GetInChildren<TamberText>()!.Text;
    }

    [Fact]
    public void The_template_of_an_offer_can_show_the_amount_of_the_first_currency_in_two_places()
    {
        var offer = CreateOffer("""
            <Template id="offer" extends="screens/shop/offer"><Set on="." ShopItemRewards.extraFirstCurrencyRewards="#Again"/>
              <Object name="Again" size="200 60"><TamberText font="@fonts/title"/><CostElement currencyText="#Again"/></Object>
            </Template>
            """, WaitFor("starter-pack").Item!);
        var again = offer.Object.Find("Again")!;
        Assert.Equal($"{offer.Offer!.Rewards.OfType<CurrencyRewardTemplate>().First().Amount}", again.Get<TamberText>()!.Text);
        offer.Setup(Offer<FeaturedSongShopItem>().Item!);
        Assert.False(again.Active);
    }

    ShopItemElement CreateOffer(string template, IShopItem item)
    {
        var offer = Menus<VantorFactory>().InstantiateFromPrefab<ShopItemElement>(
            Template.Parse("offer", template).Original, Find<ShopScreen>().Content.Object.Parent!)!;
        offer.Setup(item);
        return offer;
    }

    [Fact]
    public void The_songs_of_the_season_resume_when_the_player_returns_from_the_pass_dialog()
    {
        var pass = WaitFor(nameof(PremiumSeasonPassShopItem));
        Until(() => pass.Object.GetInChildren<SongCarouselView>());
        var band = pass.Object.GetInChildren<SongCarouselView>()!;
        pass.Get<UIButton>()!.OnTapped();
        Until(IsOpen<SeasonPurchasePremiumPassDialog>);
        var left = band.CurrentBeatmap;
        PressBack();
        Until(() => band.CurrentBeatmap != left);
    }

    [Fact]
    public void The_details_of_an_offer_can_consist_only_of_its_element_from_the_shop()
    {
        var gift = Offer("daily-gift").Item!;
        var dialog = CreateDetailsWithTile();
        dialog.Setup(gift);
        dialog.Enter();
        Until(() => dialog.State == ScreenState.Active);
        Assert.EndsWith("-preview", dialog.AnalayticsTrackingName);
        var gems = Gems;
        Press(dialog.Object, "Take");
        Until(() => Gems > gems && dialog.State == ScreenState.Inactive);
    }

    [Fact]
    public void The_details_show_the_offer_that_was_chosen_last()
    {
        const string slow = "screens/shop/shop_bundle_fullscreen_dialog";
        var (first, gift) = ((LegacyShopItem)WaitFor("starter-pack").Item!, Offer("daily-gift").Item!);
        VantorAsset tile = new() { id = slow, name = slow };
        first.GetVisuals()!.PrefabAsset = tile;
        var dialog = CreateDetailsWithTile();
        dialog.Setup(first);
        dialog.Setup(gift);
        var hasCome = false;
        Menus<VantorFactory>().LoadAsync<Template>(tile, _ => hasCome = true);
        Assert.False(hasCome);
        Until(() => hasCome);
        Until(() => dialog.Object.GetAllInChildren<ShopItemElement>(true).Length == 1);
        Assert.Equal(gift, dialog.Object.GetInChildren<ShopItemElement>(true)!.Item);
    }

    ShopItemDetailsDialog CreateDetailsWithTile() => Menus<VantorFactory>().InstantiateUIScreen<ShopItemDetailsDialog>(
        Template.Parse("details", """
            <Template id="details" extends="screens/dialog"><ShopItemDetailsDialog shopItemSpawnTarget="#Panel"/></Template>
            """).Original, Menus<GameCanvas>().DialogLayer)!;

    [Fact]
    public void A_full_screen_offer_plays_its_songs_even_if_it_does_not_list_them()
    {
        var template = Template.Parse("large", """
            <Template id="large" extends="screens/dialog"><ShopItemDetailsDialog itemElement="#."/><ShopItemElement><ShopItemSongs songCarousel="#Band"/></ShopItemElement>
              <Use template="songs/carousel_band" name="Band"/>
            </Template>
            """);
        var (box, music) = (Offer<ThemedBoxShopItem>().Offer!, Menus<AppMusicSelector>());
        Open(MainMenuModel.Tab.Main);
        var home = music.SongTemplate;
        var dialog = Menus<VantorFactory>().InstantiateUIScreen<ShopItemDetailsDialog>(template.Original, Menus<GameCanvas>().DialogLayer)!;
        dialog.Setup(box.Item, isFullScreen: true);
        dialog.Enter();
        Until(() => music.SongTemplate != home);
        Assert.Contains(music.SongTemplate, box.Songs.Select(static song => song.Song));
        var details = Menus<Signal<ShopItemDetailsDialogEvent>>();
        details.Dispatch(new(Opened: true, FromBuying: false));
        Until(() => music.SongTemplate == home);
        details.Dispatch(new(Opened: false, FromBuying: false));
        Until(() => music.SongTemplate != home);
        dialog.Close();
        Until(() => music.SongTemplate == home);
    }

    [Fact]
    public void The_dialog_that_the_song_collection_opens_for_a_pack_can_be_configured()
    {
        const string own = "screens/shop/shop_bundle_fullscreen_dialog";
        var pack = WaitFor(nameof(LiveOpsBundleShopItem)).Item!;
        var settings = Config.GameConfig.LiveOpsBundleSettings;
        settings.curatedBundleFullScreenDialogPrefab = new() { id = own, name = own };
        settings.curatedBundleDetailsPrefab = settings.dynamicGachaBundleDetailsPrefab = null;
        Menus<SongCollectionController>().ShowOffer(pack);
        ShopItemDetailsDialog? shown = null;
        Until(() => shown = SceneObject.FindAll<ShopItemDetailsDialog>().FirstOrDefault(static one => one.State == ScreenState.Active));
        Assert.NotSame(Session<UIContainer>().GetScreen<ShopItemDetailsDialog>(), shown);
        Assert.StartsWith($"Shop_{pack.UniqueShopId}-preview", shown!.AnalayticsTrackingName);
    }

    /// <summary>Other popups are also waiting at home. They must not close the collection after a declined offer.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void The_song_collection_closes_after_a_purchase_but_not_after_a_declined_offer(bool buys)
    {
        var box = Offer<ThemedBoxShopItem>().Offer!;
        SetGems(box.Cost!.amount);
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Main);
        Until(IsOpen<PlaySongScreen>);
        Menus<SongCollectionController>().Show();
        Until(IsOpen<SongCollectionScreen>);
        Menus<SongCollectionController>().ShowOffer(box.Item);
        Until(() => FindOpen<ShopItemDetailsDialog>() && !Session<InteractionLocker>().Locked);
        var offer = FindOpen<ShopItemDetailsDialog>()!;
        if (buys) Press(offer.Object, "Buy");
        else offer.Close();
        Until(() => !FindOpen<ShopItemDetailsDialog>());
        Frames(60);
        Assert.Equal(buys, Find<SongCollectionScreen>().State == ScreenState.Inactive);
    }

    [Fact]
    public void The_song_count_of_a_wishlist_box_is_known_before_its_songs_are_chosen() =>
        Assert.Equal(1, WaitFor("wishlist-box").Offer!.SongCount);

    [Fact]
    public void A_song_that_was_bought_is_shown_at_home()
    {
        var songs = Session<UserBeatmaps>().Songs.Count;
        var offer = Offer<ThemedBoxShopItem>();
        SetGems(offer.Offer!.Cost!.amount);
        Press(offer.Object, "Price");
        Until(() => Find<Boxes.OpenCaseFlow>() is { State: ScreenState.Active });
        Assert.True(Menus<PlaySongScreenController>().Active);
        Assert.Equal(songs + offer.Offer.SongCount, Session<UserBeatmaps>().Songs.Count);
        Assert.Equal((0, 0), (Gems, ShownGems));
    }

    [Fact]
    public void A_hard_gate_pass_taken_in_the_shop_is_shown_at_home()
    {
        var gift = Offer("daily-gift");
        HardGatePassRewardTemplate pass = new(Config.GameConfig.Root) { duration = TimeSpan.FromHours(1) };
        ((LegacyShopItem)gift.Item!).ItemTO.PreCalculatedRewards = new(pass.Root)
        {
            Rewards = [new BasicTemplateRewardTO(pass.Root) { rewardTemplate = pass }],
        };
        Press(gift.Object, "Take");
        Until(IsOpen<GenericRewardScreen>);
        Assert.True(Menus<PlaySongScreenController>().Active);
    }

    [Fact]
    public void Packs_of_every_kind_list_their_contents()
    {
        var (config, root) = (Config.GameConfig, Config.GameConfig.Root);
        var price = config.SkuMapping.OfType<SkuMappingGameCurrency>().First();
        CurrencyRewardTemplate coins = new(root) { Currency = config.CommonCurrencies.SoftCurrency, Amount = 100 };
        LiveOpsLeaderboardEventTemplate showdown = new(root) { shopPricePoint = price, shopRewards = [coins], shopMaxPurchases = 3 };
        LeaderboardEventShopItem ofShowdown = new(showdown, config.LiveOpsLeaderboardEventSettings, Session<UserPurchasingV2>());
        var ofCards = Session<IMorvicDiContainer>().CreateInstance<LiveOpsBundleShopItem>();
        ofCards.Setup(new CardsLiveOpsBundleTemplate(root) { pricePoint = price, rewards = [coins] });
        var offers = Menus<ShopOffers>();
        Assert.Equal((3, 3), (offers.Describe(ofShowdown)!.PurchasesLeft, offers.Describe(ofShowdown)!.PurchaseLimit));
        Assert.Equal([[coins], [coins]], new[] { offers.Describe(ofShowdown)!.Rewards, offers.Describe(ofCards)!.Rewards });

        // If the showdown has no tickets of its own, the first currency other than gems moves to the front.
        CurrencyRewardTemplate gems = new(root) { Currency = config.CommonCurrencies.HardCurrency, Amount = 5 };
        CurrencyRewardTemplate tickets = new(root) { Currency = config.CommonCurrencies.StarsCurrency, Amount = 1 };
        showdown.shopRewards = [gems, coins, tickets];
        Assert.Equal([coins, gems, tickets], offers.Describe(ofShowdown)!.Rewards);
        // The showdown's tickets move to the front.
        showdown.spinTicketCost = new(root) { currency = tickets.Currency, amount = 1 };
        Assert.Equal([tickets, gems, coins], offers.Describe(ofShowdown)!.Rewards);
    }

    [Fact]
    public void The_details_of_a_pack_show_how_many_purchases_are_left()
    {
        var pack = WaitFor("headliner");
        Press(pack.Object, pack.Name);
        Until(IsOpen<ShopItemDetailsDialog>);
        Assert.Contains(Find<ShopItemDetailsDialog>().Object.GetAllInChildren<TamberText>(),
            static text => text.Text == "Purchases left: 1 of 1");
    }

    /// <summary>
    /// If the player has won all songs of the venues reached so far, the pack lists songs of all later venues. When the player reaches the
    /// next venue, the pack lists only that venue's songs.
    /// </summary>
    [Fact]
    public void A_pack_warns_about_a_later_change_of_its_songs_until_the_player_reaches_the_last_venue()
    {
        var item = WaitFor("headliner").Offer!.Item;
        foreach (var song in Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserRankEnumerable().ToList())
            Session<UnlockSongProcess>().Cmd_UnlockSong(song, BeatmapRewardSource.NA, null, null);
        var before = Describe();
        Reach("harbour");
        Assert.NotEmpty(before.Songs.Except(Describe().Songs));
        Assert.Equal(Lang.Tran("shop-pack-songs-change"), before.Footer);
        Reach(Config.GameConfig.Venues[^1].idLabel);
        Assert.Equal("", Describe().Footer);

        ShopOffer Describe() => Menus<ShopOffers>().Describe(item)!;

        void Reach(string venue)
        {
            Session<UserStarMilestones>().OnVenueReached(Config.GameConfig.Venues.First(other => other.idLabel == venue));
            Session<LiveOpsBundlesSystem>().Cmd_OnNewVenueReached();
        }
    }

    [Fact]
    public void Buying_an_offer_of_an_event_that_has_ended_does_not_open_another_tab()
    {
        var config = Config.GameConfig;
        config.LiveOpsLeaderboardEventSettings.shopPostBuyGoesToEventsTab = true;
        LeaderboardEventShopItem gone = new(
            new(config.Root) { shopPricePoint = config.SkuMapping.OfType<SkuMappingGameCurrency>().First() },
            config.LiveOpsLeaderboardEventSettings, Session<UserPurchasingV2>());
        var offer = Menus<ShopOffers>().Describe(gone)!;
        Set(offer.Cost!.currency, offer.Cost.amount);
        Menus<ShopItemPurchaseHandlerV2>().Buy(offer, source: null);
        Until(() => !Menus<ShopItemPurchaseHandlerV2>().IsBuying);
        Frames(30);
        Assert.Equal(MainMenuModel.Tab.Shop, Menus<MainMenuModel>().ActiveTab);
    }

    [Fact]
    public void The_countdown_of_a_shop_section_ends_at_the_next_change_of_its_offers()
    {
        var category = Offer<ThemedBoxShopItem>().Item!.Category;
        var section = Config.GameConfig.ShopSettings.ShopItemCollections
            .Single(section => section.ShopCategories.Contains(category)).CollectionInfo!;
        section.ShowRefreshDuration = section.RefreshDurationBasedOnSoonestItem = true;
        // Themed boxes now change every half hour, all other offers once a day.
        Session<ShopThemeBoxSettings>().cycleSettings!.durationMsecs = (long)TimeSpan.FromMinutes(30).TotalMilliseconds;
        Menus<Signal<ShopContentsRequiresRefreshEvent>>().Dispatch(default);
        Until(() => Find<ShopScreen>().Content.Object.GetAllInChildren<ShopScreenDynamicSectionElement>().Any(static shown =>
            shown.GetAllInChildren<ShopItemElement>().Any(static offer => offer.Item is ThemedBoxShopItem)
            && shown.Object.Find("Title/Changes") is { Active: true } changes
            && changes.Get<TamberText>()!.Text is var text && text.Any(char.IsDigit) && !text.Contains('h')));
    }

    [Fact]
    public void An_offer_is_sold_out_if_the_player_has_won_its_contents_elsewhere()
    {
        SetGems(500);
        var skin = Offer("skin-stardust");
        Assert.False(skin.Offer!.IsSoldOut);
        Session<UserTrackSkins>().Cmd_AddUnlockedTrackSkin(((TrackSkinRewardTemplate)skin.Offer.Rewards[0]).trackSkin);
        skin.Setup(skin.Offer.Item);
        Press(skin.Object, "Price");
        Frames(10);
        Assert.Equal((true, 500), (skin.Offer.IsSoldOut, Gems));
    }

    [Fact]
    public void A_song_won_while_the_shop_is_open_is_no_longer_sold()
    {
        var offer = Offer<FeaturedSongShopItem>();
        Assert.False(offer.Offer!.IsSoldOut);
        Session<UnlockSongProcess>().Cmd_UnlockSong(offer.Offer.Songs[0], BeatmapRewardSource.Cheat, null, null);
        Until(() => Find<ShopScreen>().Content.IsFinishedInitialising
            && !Offers.Any(static shown => shown.Offer is { Item: FeaturedSongShopItem, IsSoldOut: false }));
    }

    [Fact]
    public void A_song_on_offer_plays_while_its_details_are_open()
    {
        var offer = Offer<FeaturedSongShopItem>();
        var (music, home) = (Session<AppMusicSelector>(), Session<AppMusicSelector>().SongTemplate);
        // First tries to buy the song without enough gems: it must still be heard afterwards.
        SetGems(0);
        Press(offer.Object, "Price");
        Until(IsOpen<WarningPopup>);
        Until(() => Find<WarningPopup>().State == ScreenState.Inactive);
        Press(offer.Object, offer.Name);
        Until(() => Find<ShopItemDetailsDialog>() is { State: ScreenState.Active });
        Assert.Equal(offer.Offer!.Songs[0].Song, music.SongTemplate);
        Find<ShopItemDetailsDialog>().Close();
        Open(MainMenuModel.Tab.Main);
        Assert.Equal(home, music.SongTemplate);
    }

    [Fact]
    public void The_details_of_an_offer_can_explain_the_drop_rates_if_a_page_about_them_is_configured()
    {
        var settings = Config.GameConfig.Config;
        var page = settings.dropRatesInfoUrlLoc;
        var offer = Offer<FeaturedSongShopItem>();
        try
        {
            settings.dropRatesInfoUrlLoc = new() { id = "https://kestrine.example/chances" };
            Press(offer.Object, offer.Name);
            Until(() => Find<ShopItemDetailsDialog>() is { State: ScreenState.Active });
            Press(Find<ShopItemDetailsDialog>().Object, "Chances");
            Until(() => SceneObject.FindAll<PopupScreen>().Any(static popup => popup.State == ScreenState.Active));
            Assert.Contains(SceneObject.FindAll<PopupScreen>().Single().Object.GetAllInChildren<TamberText>(),
                static text => text.Text == Lang.Tran("GachaBox-DropRatesInfo"));
        }
        finally { settings.dropRatesInfoUrlLoc = page; }
    }

    static int PriceOfName =>
        ((SkuMappingGameCurrency)Config.GameConfig.ShopSettings.PlayerNameChangeSettings!.pricePoint!).currency!.amount;

    [Fact]
    public void Buying_a_name_change_opens_the_name_screen_at_once()
    {
        SetStars(StarsOf("rooftop"));
        TakeName();
        SkipTime(TimeSpan.FromDays(8));
        // By now the shop has other offers, so its page is being rebuilt.
        Frames(5);
        Until(() => Find<ShopScreen>().Content.IsFinishedInitialising);
        SetGems(PriceOfName);
        Press(Offer<PlayerNameChangeShopItem>().Object, "Price");
        ThinkItOver();
        // A player who chooses no name keeps the name change that was paid for.
        Until(() => Offers.Any(static element => element.Offer is { IsFree: true, Item: PlayerNameChangeShopItem }));
        Assert.Contains(Offer<PlayerNameChangeShopItem>().GetAllInChildren<TamberText>(), static text => text.Text == "Free");
        Press(Offer<PlayerNameChangeShopItem>().Object, "Price");
        ThinkItOver();
        Assert.Equal(0, Gems);
    }

    [Fact]
    public void A_new_name_can_be_bought_in_the_profile()
    {
        SetStars(StarsOf("rooftop"));
        TakeName();
        SkipTime(TimeSpan.FromDays(8));
        SetGems(PriceOfName);
        Open(MainMenuModel.Tab.Main);
        Until(() =>
        {
            CloseHomePopup();
            return IsHome();
        });
        Menus<ScreenManager>().RequestDialog<ProfileScreen>();
        Until(IsOpen<ProfileScreen>);
        Press(Find<ProfileScreen>().Object, "Rename");
        Until(IsOpen<ShopItemDetailsDialog>);
        Press(Find<ShopItemDetailsDialog>().Object, "Buy");
        ThinkItOver();
        Find<ProfileScreen>().Close();
        Until(IsHome);
        Frames(30);
        Assert.Equal((ScreenState.Inactive, true), (Find<PlayerNameChangeScreen>().State, IsHome()));
    }

    /// <summary>Closes the screen without choosing a name, and checks that the screen doesn't reopen by itself.</summary>
    void ThinkItOver()
    {
        Until(IsOpen<PlayerNameChangeScreen>);
        Find<PlayerNameChangeScreen>().Close();
        Until(() => Find<PlayerNameChangeScreen>().State == ScreenState.Inactive);
        Frames(30);
        Assert.Equal(ScreenState.Inactive, Find<PlayerNameChangeScreen>().State);
    }

    /// <summary>A player who already owns the day's songs gets the usual number of songs.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void The_free_pack_of_a_showdown_gives_as_many_songs_as_it_promises(bool ownsTodaysSongs)
    {
        var pack = WaitFor(nameof(LeaderboardEventBundleShopItem));
        var showdown = ((LeaderboardEventBundleShopItem)pack.Item!).Template;
        if (ownsTodaysSongs)
            foreach (var set in Session<UserLiveOpsEvents>().FindTyped<LiveOpsLeaderboardEvent>(showdown)!.GetSegmentNow()!.beatmaps)
                if (!Session<UserBeatmaps>().IsOwned(set.beatmap))
                    Session<UnlockSongProcess>().Cmd_UnlockSong(set.beatmap!, BeatmapRewardSource.Cheat, null, null);
        Session<UserFtueFlags>().ClearFlag(Config.GameConfig.LiveOpsLeaderboardEventSettings.ftureFirstFreeSongGivenFlag);
        Menus<Signal<ShopContentsRequiresRefreshEvent>>().Dispatch(default);
        Until(() => Offer<LeaderboardEventBundleShopItem>().Offer!.IsFree);
        pack = Offer<LeaderboardEventBundleShopItem>();
        // If the player lacks a song of the showdown's current day, the free pack gives such a song, and lists no others.
        var today = Session<UserLiveOpsEvents>().FindTyped<LiveOpsLeaderboardEvent>(showdown)!.GetSegmentNow()!.beatmaps
            .Select(static set => set.beatmap!).ToList();
        Assert.All(today, song => Assert.Contains(song, pack.Offer!.Songs));
        Assert.Equal(!ownsTodaysSongs, pack.Offer!.Songs.All(song => today.Contains(song) || Session<UserBeatmaps>().IsOwned(song)));
        var (promised, owned) = (pack.Offer.SongCount, Session<UserBeatmaps>().Songs.Count);
        Session<IMorvicClient>().Execute(new BuyLeaderboardEventBundleBox_MorvicAudit(Config.GameConfig.Root)
        {
            eventTemplate = showdown,
        });
        Assert.Equal(owned + promised, Session<UserBeatmaps>().Songs.Count);
    }

    /// <summary>
    /// If the pack didn't mention the free song, players who take that song would be surprised that the pack then costs gems.
    /// </summary>
    [Fact]
    public void The_pack_of_a_showdown_mentions_the_free_song_until_the_player_has_taken_that_song()
    {
        var pack = (LeaderboardEventBundleShopItem)WaitFor(nameof(LeaderboardEventBundleShopItem)).Item!;
        Session<UserFtueFlags>().ClearFlag(Config.GameConfig.LiveOpsLeaderboardEventSettings.ftureFirstFreeSongGivenFlag);
        Assert.Equal("shop-pack-or-song", Menus<ShopOffers>().Describe(pack)!.EndLoc);
        var song = Session<UserLiveOpsEvents>().FindTyped<LiveOpsLeaderboardEvent>(pack.Template)!.GetSegmentNow()!.beatmaps
            .Select(static set => set.beatmap!).First(song => !Session<UserBeatmaps>().IsOwned(song));
        Session<IMorvicClient>().Execute(new BuySongForLeaderboardEvent_MorvicAudit(song.Root) { beatmap = song });
        Assert.Equal("shop-ends-in", Menus<ShopOffers>().Describe(pack)!.EndLoc);
    }

    [Fact]
    public void The_song_collection_offers_the_pack_of_a_showdown_beside_the_last_song_that_the_pack_can_give()
    {
        var pack = WaitFor(nameof(LeaderboardEventBundleShopItem)).Item!;
        var songs = Session<LeaderboardEventBundleBoxSystem>()
            .GetEligibleBeatmapsInBundle(((LeaderboardEventBundleShopItem)pack).Template).Distinct().ToList();
        foreach (var song in songs.Skip(1)) Session<UnlockSongProcess>().Cmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
        Menus<SongCollectionController>().Show();
        Until(() => Session<UIContainer>().GetScreen<SongCollectionScreen>() is { State: ScreenState.Active });
        var list = Find<SongCollectionScreen>().Object.GetInChildren<SongCollection_SongListFiller>()!;
        Assert.Equal(pack.UniqueShopId, list.FindBuyableBundle(songs[0])?.UniqueShopId);
        Assert.NotEqual(pack.UniqueShopId, list.FindBuyableBundle(songs[1])?.UniqueShopId);
    }

    [Fact]
    public void The_open_shop_updates_its_offers_as_time_passes()
    {
        var box = WaitFor(nameof(LeaderboardEventBundleShopItem)).Item!;
        Set(Config.GameConfig.ShopSettings.PlayerNameChangeSettings!.currency, 1);
        Session<IMorvicClient>().Request(new RenamePlayerName_MorvicRpcReq(Config.GameConfig.Root) { name = "Bob" }, null);
        Menus<Signal<ShopContentsRequiresRefreshEvent>>().Dispatch(default);
        Until(() => Offer<PlayerNameChangeShopItem>().Offer!.IsSoldOut);

        SkipTo(box.ExpiryTime!.Value.AddMinutes(-1));
        Assert.Contains(Offers, static element => element.Item is LeaderboardEventBundleShopItem);
        // The page keeps its position if the player has scrolled down.
        var page = Find<ShopScreen>().GetInChildren<ScrollView>()!;
        page.ScrollBy(new(0, 3000));
        SkipTo(box.ExpiryTime.Value.AddMinutes(1));
        Assert.DoesNotContain(Offers, static element => element.Item is LeaderboardEventBundleShopItem);
        Until(() => Math.Abs(page.Content!.AnchoredPosition.Y - 3000) < 1);

        var free = Offer<PlayerNameChangeShopItem>().Offer!.Returns!.Value;
        SkipTo(free.AddMinutes(-1));
        Assert.True(Offer<PlayerNameChangeShopItem>().Offer!.IsSoldOut);
        SkipTo(free.AddMinutes(1));
        Assert.False(Offer<PlayerNameChangeShopItem>().Offer!.IsSoldOut);
    }

    void SkipTo(DateTime time)
    {
        SkipTime(time - Session<KestrineTime>().Timestamp);
        Frames(10);
        Until(() => Find<ShopScreen>().Content.IsFinishedInitialising);
    }

    [Fact]
    public void A_pack_disappears_at_its_end_even_if_it_will_be_offered_again()
    {
        // The packs of this group are offered one after another. This one is the last before the first one is offered again.
        var pack = WaitFor("busker");
        Press(pack.Object, pack.Name);
        Until(IsOpen<ShopItemDetailsDialog>);
        var end = pack.Item!.ExpiryTime!.Value;
        SkipTo(end.AddHours(-13));
        var calm = GetCountdownColour();
        SkipTo(end.AddMinutes(-1));
        Assert.True(IsOpen<ShopItemDetailsDialog>());
        Assert.NotEqual(calm, GetCountdownColour());
        SkipTo(end.AddMinutes(1));
        Until(() => Find<ShopItemDetailsDialog>().State == ScreenState.Inactive);

        Color GetCountdownColour() => Offer("busker").GetAllInChildren<TamberText>().First(static text => text.Name == "Time").Color;
    }

    [Fact]
    public void An_offer_that_has_opened_the_wishlist_shows_the_songs_chosen_there()
    {
        var (client, offer) = (Session<IMorvicClient>(), WaitFor("wishlist-box"));
        List<BeatmapTemplate> wishes = [.. Session<UserLikedBeatmaps>().GetLikedBeatmaps().OfType<BeatmapTemplate>()];
        client.Execute(new UpdateLikedBeatmaps_MorvicAudit(Config.GameConfig.Root) { toRemove = [.. wishes] });
        Set(offer.Offer!.Cost!.currency, offer.Offer.Cost.amount);
        Press(offer.Object, offer.Name);
        Until(IsOpen<ShopItemDetailsDialog>);
        Press(Find<ShopItemDetailsDialog>().Object, "Buy");
        Until(IsOpen<NotEnoughLikesForWishlistBoxDialog>);
        Press(Find<NotEnoughLikesForWishlistBoxDialog>().Object, "Choose");
        Until(IsOpen<SongCollectionScreen>);
        client.Execute(new UpdateLikedBeatmaps_MorvicAudit(Config.GameConfig.Root) { toAdd = [.. wishes] });
        Find<SongCollectionScreen>().Close();
        var list = Find<ShopItemDetailsDialog>().GetInChildren<ShopSongListElement>()!;
        Until(() => wishes.ToHashSet().SetEquals(list.ActiveElements.SelectMany(static row => row.Config!.Songs)));
    }

    /// <summary>No box is waiting for liked songs. Otherwise, the player couldn't leave the wishlist without choosing some.</summary>
    [Fact]
    public void Closing_the_wishlist_without_changes_returns_to_the_offer_that_opened_it()
    {
        var offer = WaitFor("wishlist-box");
        Press(offer.Object, offer.Name);
        Until(IsOpen<ShopItemDetailsDialog>);
        Find<ShopItemDetailsDialog>().GetInChildren<ShopSongListElement>()!.ChooseWishes();
        Until(IsOpen<SongCollectionScreen>);
        PressBack();
        Until(() => Find<SongCollectionScreen>().State == ScreenState.Inactive && IsOpen<ShopItemDetailsDialog>());
    }

    [Fact]
    public void A_song_featured_by_an_offer_is_marked_even_if_the_player_owns_it()
    {
        var offer = WaitFor("wishlist-box");
        Press(offer.Object, offer.Name);
        Until(IsOpen<ShopItemDetailsDialog>);
        var owned = Session<UserBeatmaps>().Songs[0].template!;
        var other = Config.SongConfig.Beatmaps.First(song => !Session<UserBeatmaps>().IsOwned(song));
        var list = Find<ShopItemDetailsDialog>().GetInChildren<ShopSongListElement>()!;
        list.Setup([owned, other], featured: [owned]);
        Until(() => list.GetAllInChildren<ShopSongListSongElement>().Any(tile => tile.Song == owned));
        Assert.All(list.GetAllInChildren<ShopSongListSongElement>(), tile =>
            Assert.Equal(tile.Song == owned, tile.Object.Find("Song/Featured")!.Active));
    }

    [Fact]
    public void The_shop_scrolls_a_requested_offer_to_the_middle()
    {
        Open(MainMenuModel.Tab.Main);
        var item = Session<ShopSystem>().GetCurrentShopItems().First(item => item.GetTemplate()!.idLabel == "icon-mouse");
        Menus<ShopScreenController>().Show(item);
        Until(() => Find<ShopScreen>().State == ScreenState.Active && !Session<InteractionLocker>().Locked
            && Offer("icon-mouse").Rect.ScreenArea is var area && Math.Abs(area.Min.Y + area.Size.Y / 2 - 960) < 100);
        // If the shop opens for an offer that no longer exists, it shows the top of the page.
        var page = Find<ShopScreen>().GetInChildren<ScrollView>()!;
        page.NormalizedPosition = new(0, 0);
        Routine.Start(Find<ShopScreen>().ScrollToItem(static _ => false));
        Until(() => !Session<InteractionLocker>().Locked);
        Assert.Equal(1, page.NormalizedPosition.Y);
    }

    /// <summary>While other gifts are left, the shop opens at the top of the page, where they are.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void The_shop_opens_at_the_free_box_of_the_showdown_if_no_other_gift_is_left(bool isLast)
    {
        WaitFor(nameof(LeaderboardEventBundleShopItem));
        Session<UserFtueFlags>().ClearFlag(Config.GameConfig.LiveOpsLeaderboardEventSettings.ftureFirstFreeSongGivenFlag);
        if (isLast)
        {
            Offer("daily-gift").Object.GetInChildren<UIButtonText>()!.OnTapped();
            Until(() => Offer("daily-gift").Offer!.IsSoldOut && !Session<InteractionLocker>().Locked);
        }
        // Marks all offers that are due for a bubble as announced. Before that, the badge doesn't count gifts.
        while (Menus<ShopItemAlerts>().FindForBubble() is { } due) Menus<ShopItemAlerts>().MarkShown(due);
        Open(MainMenuModel.Tab.Main);
        Assert.Equal(isLast ? 1 : 2, Menus<ShopScreenRoosters>().Count);
        Open(MainMenuModel.Tab.Shop);
        Frames(90);
        Until(() => !Session<InteractionLocker>().Locked);
        var middle = Offer<LeaderboardEventBundleShopItem>().Rect.ScreenArea.Center.Y;
        if (isLast) Assert.InRange(middle, 860, 1060);
        else Assert.Equal(1, Find<ShopScreen>().GetInChildren<ScrollView>()!.NormalizedPosition.Y);
    }

    [Fact]
    public void An_offer_is_announced_at_home_only_once()
    {
        // The pack's box of cards could contain gems by chance.
        Config.GameConfig.CardBoxes.First(static box => box.idLabel == "gems").pickWeight = 0;
        Open(MainMenuModel.Tab.Main);
        SetStars(StarsOf("rooftop"));
        SetGems(90);
        // Skips to a day with an offer that home announces.
        for (var days = 0; days < 8 && !Session<ShopSubSystems>().FindAlertToShowNow().Exists(); days++) SkipTime(TimeSpan.FromDays(1));
        var alerts = Menus<VantorFactory>().Instantiate<ShopAlerts>();
        // The player's new stars also unlock a lesson, which comes first.
        Assert.Null(alerts.TryShow());
        SetFlag("events-explained");
        // Offers that the player can't afford aren't announced.
        SetGems(0);
        Assert.Null(alerts.TryShow());
        SetGems(90);
        Routine.Start(alerts.TryShow()!);
        Until(() => Find<ShopItemDetailsDialog>() is { State: ScreenState.Active });
        Assert.Null(alerts.TryShow());
        // After the purchase, home is still showing its popups, such as the bought rewards.
        SetGems(Find<ShopItemDetailsDialog>().ItemElement!.Offer!.Cost!.amount);
        Press(Find<ShopItemDetailsDialog>().Object, "Buy");
        Until(() => Find<ShopItemDetailsDialog>().State == ScreenState.Inactive);
        Assert.Equal((0, true), (Gems, Menus<HomePopups>().IsShowing));
    }

    [Fact]
    public void Home_becomes_usable_after_the_player_could_not_afford_an_announced_offer()
    {
        Open(MainMenuModel.Tab.Main);
        SetStars(StarsOf("rooftop"));
        SetGems(150);
        SetFlag("events-explained");
        for (var days = 0; days < 8 && !Session<ShopSubSystems>().FindAlertToShowNow().Exists(); days++) SkipTime(TimeSpan.FromDays(1));
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        Until(() =>
        {
            // Home may show other popups first.
            if (!IsOpen<ShopItemDetailsDialog>()) CloseHomePopup();
            return IsOpen<ShopItemDetailsDialog>();
        });
        SetGems(0);
        Press(Find<ShopItemDetailsDialog>().Object, "Buy");
        Until(IsOpen<WarningPopup>);
        Assert.True(Menus<HomePopups>().IsShowing);
        Until(() =>
        {
            CloseHomePopup();
            return IsHome();
        });
        Assert.Equal(0, Gems);
    }
}

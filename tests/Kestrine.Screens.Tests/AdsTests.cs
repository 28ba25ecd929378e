/*
 * Plays through the game's uses of rewarded ads: continuing a song, bonus cards, song swaps, the
 * ad ladder, daily gifts and countdowns. AdsDouble takes the place of the advertisers' library, so
 * a test decides when an ad appears, pays and closes, and then reads the player's data or the open
 * screens. Most tests call StartAds first, because the game requests ads once the library has
 * started. Tests of the continue ad then use Watch and AwaitEnd, which share the log in heard. The
 * game reacts over several frames, so tests wait with Until, and let extra frames pass to show
 * that nothing more happens.
 */
using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Commands;
using Kestrine.Game.UI.Loading;
using Kestrine.Rules.Ads;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Ads;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Events;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shop;
using Kestrine.Screens.Totaliser;

namespace Kestrine.Screens.Tests;

/// <summary>
/// IDisposable is listed again although Dispose hides the inherited method: this makes a call
/// through the interface, which is how xUnit disposes of a test class, reach the Dispose below.
/// </summary>
public sealed class AdsTests : MenusTest, IDisposable
{
    // Must exist before the base constructor starts the game.
    readonly AdsDouble ads = new();

    /// <summary>
    /// A log of the callbacks, each adding its own word. One comparison thus shows which of them
    /// ran, in which order and how often: "failed paid " means a failure followed by a late reward.
    /// </summary>
    string heard = "";

    /// <summary>Starts in the morning, so that the day's offers are still the same an hour later.</summary>
    public AdsTests() : base(new(2026, 12, 23, 9, 0, 0, DateTimeKind.Utc)) { }

    public new void Dispose()
    {
        // The game is shut down while the double is still in place. The finally block puts the
        // normal services back even if that throws, or else the games of later tests would start
        // with this double.
        try { base.Dispose(); }
        finally { ads.Dispose(); }
    }

    UserVideoAds Player => Session<UserVideoAds>();
    VideoAdController Controller => Session<VideoAdController>();

    /// <summary>
    /// Answers the question about age in advance, because InitialiseSDK would otherwise open the
    /// age popup and wait for the player. An answer that is already stored is kept. The double
    /// reports its start at once unless Answers is false.
    /// </summary>
    void StartAds()
    {
        if (Player.AgeProvidedStateType == AgeProvidedStateType.NotDetermined)
            Session<IMorvicClient>().Execute(
                new SetVideoAdsConsentGiven_MorvicAudit(Config.Root) { videoAdsConsentGiven = AgeProvidedStateType.ThirteenOrOver });
        Controller.InitialiseSDK(Session<LumoraVideoAdController>().VideoAdsConsentGiven);
    }

    /// <summary>
    /// Returns when the double was asked to show an ad, or when a callback has already run because
    /// there was no ad to show. The log must be empty before the call, or the wait ends at once.
    /// </summary>
    void Watch()
    {
        Session<VideoAdShowHelper>().ShowVideoAdForContinueGameplay(() => heard += "paid ", () => heard += "failed ");
        Until(() => ads.Rewarded.Shown != null || heard != "");
    }

    /// <summary>
    /// A callback alone isn't the end: input may still be locked or the loading screen still
    /// visible, so all three conditions must hold in the same check.
    /// </summary>
    void AwaitEnd() => Until(() => heard != "" && !Session<InteractionLocker>().Locked && !Session<LoadingScreenController>().Showing);

    [Fact]
    public void The_player_is_asked_for_their_age_before_ads_start_but_only_once()
    {
        Assert.Equal("", ads.Told);
        Controller.SetupForSession("player", Config.GameConfig.UIConfig.Screens!.VideoAdsATTPopupScreen);
        Controller.InitialiseSDK(() => heard += "started ");
        Until(() => SceneObject.FindAll<PopupScreen>().Any(static popup => popup.State == ScreenState.Active));
        // Going back must not count as an answer: the popup stays active and the library has still
        // been told nothing.
        PressBack();
        var popup = SceneObject.FindAll<PopupScreen>().Single();
        Assert.Equal((ScreenState.Active, ""), (popup.State, ads.Told));
        popup.Object.GetAllInChildren<UIButton>().First(static button => button.Name == "ButtonB").OnTapped();
        Until(() => heard != "");
        // The double notes calls in their order, so this also checks that the key and the consent
        // are passed on before the start, and the child flag after it.
        Assert.Equal(("key consent:True start child:True ", AgeProvidedStateType.UnderThirteen), (ads.Told, Player.AgeProvidedStateType));
        // The age is known and the library runs, so the callback is invoked within the call
        // itself. That is why no wait is needed before the next check.
        Controller.InitialiseSDK(() => heard += "again");
        Assert.Equal("started again", heard);
    }

    /// <summary>
    /// A story lists what the ad does, one word per event. In "appear close" the reward event is
    /// missing, so closing the ad ends in "failed " and the free continue isn't granted.
    /// </summary>
    [Theory]
    [InlineData("appear pay close", "paid ", true)]
    [InlineData("appear close", "failed ", false)]
    [InlineData("fail", "failed ", false)]
    public void An_ad_gives_its_reward_once_and_only_if_the_player_has_watched_it(string story, string expected, bool isFree)
    {
        StartAds();
        Watch();
        Assert.True(Session<InteractionLocker>().Locked && Player.IsAdInProgress);
        foreach (var step in story.Split(' '))
            (step switch
            {
                "appear" => ads.Rewarded.Appear, "pay" => ads.Rewarded.Pay, "close" => ads.Rewarded.Close,
                _ => (Action)ads.Rewarded.FailToAppear,
            })();
        AwaitEnd();
        // Gives a second callback time to arrive; it would add another word to the log.
        Frames(30);
        Assert.Equal((expected, isFree, false), (heard, Player.ContinueGameplayForFreeAvailable, Player.IsAdInProgress));
        // One load when ads start and one to replace the ad that was used up, whether that ad was
        // watched, closed early or failed to appear.
        Assert.Equal(2, ads.Rewarded.Loads);
    }

    /// <summary>
    /// Without an appearance, the wait runs out by itself. With one, 1200 frames pass without a
    /// callback while the ad is in front, and the wait can end only after IsInFront is false again.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_game_stops_waiting_for_an_unresponsive_ad_but_the_ad_still_gives_its_reward_later(bool appears)
    {
        StartAds();
        Watch();
        if (appears)
        {
            // There is no time limit for an ad that is on the screen.
            ads.IsInFront = true;
            ads.Rewarded.Appear();
            Frames(30 * 40);
            Assert.Equal("", heard);
            ads.IsInFront = false;
        }
        AwaitEnd();
        // Giving up doesn't end an ad that has appeared: it remains in progress until it closes.
        // An ad that never appeared is no longer in progress.
        Assert.Equal(("failed ", false, appears), (heard, Player.ContinueGameplayForFreeAvailable, Player.IsAdInProgress));
        // The late reward comes on top of the failure that was already reported, so both callbacks
        // have run by the end.
        ads.Rewarded.Pay();
        ads.Rewarded.Close();
        Assert.Equal(("failed paid ", true, false), (heard, Player.ContinueGameplayForFreeAvailable, Player.IsAdInProgress));
    }

    [Fact]
    public void No_ad_is_shown_when_none_could_be_loaded()
    {
        // Has to be set before ads start, because the first load is requested then. A failing load
        // leaves the ad not ready, so Show is never reached and Shown stays null.
        ads.Rewarded.Fails = true;
        StartAds();
        Watch();
        AwaitEnd();
        Assert.Equal(("failed ", null), (heard, ads.Rewarded.Shown));
        // The game tries again to load an ad.
        Until(() => ads.Rewarded.Loads > 2);
    }

    [Fact]
    public void A_request_for_an_ad_is_repeated_if_it_gets_no_answer()
    {
        ads.Rewarded.IsSilent = true;
        StartAds();
        // The first request must have been swallowed before the double answers again. Otherwise
        // that request could succeed and there would be no repetition to check.
        Until(() => ads.Rewarded.Loads == 1);
        ads.Rewarded.IsSilent = false;
        Until(() => Controller.GetAdTracking(VideoAdType.RewardedAd)!.IsAdReady);
        Assert.Equal(2, ads.Rewarded.Loads);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Bonus_cards_are_given_even_if_the_ad_reports_its_success_late(bool appears)
    {
        StartAds();
        Player.Cmd_SetBonusCardState(BonusCardsRewardState.Collectable, resetEverything: false);
        var isOver = false;
        // Runs beside the test, because Show finishes only when the whole offer is over, and the
        // test has to press buttons in the meantime.
        Routine.Start(Offer());
        Until(() => FindOpen<AdChooseRewardDialog>() != null);
        var offer = FindOpen<AdChooseRewardDialog>()!.Object;
        // Some boxes let the player pick a case before the ad can be watched. The first one will
        // do here.
        if (Player.Data.BonusCardsGachaBoxInProgress!.cardSelection!.needsToChoose)
            offer.GetAllInChildren<CardCaseSelectionVisualsElement>()[0].Object.GetInChildren<UIButton>()!.OnTapped();
        Press(offer, "Watch");
        Until(() => ads.Rewarded.Shown != null);
        if (appears) ads.Rewarded.Appear();
        // The offer ends although the ad has neither paid nor closed, so the reward below arrives
        // after the game has stopped waiting.
        Until(() => isOver);
        // The cards aren't offered again while this ad may still give its reward.
        Assert.Null(Menus<BonusCards>().TryShow());
        ads.Rewarded.Pay();
        ads.Rewarded.Close();
        // The cards are looked for in the transaction steps, since the dialog that offered them is
        // already finished.
        Until(() => Session<UserTransactions>().GetAllSteps()
            .Any(static step => step is GachaBoxTransactionStep box && box.HasCardRewards()));
        Assert.False(Player.HasBonusCardsCollectableBoxInProgress || Player.IsAdInProgress);

        IEnumerator Offer()
        {
            yield return Menus<BonusCards>().Show();
            isOver = true;
        }
    }

    /// <summary>Ads load slowly. If none is ready right after a play, the cards are offered on a later visit to home.</summary>
    [Fact]
    public void Home_can_offer_bonus_cards_on_any_visit_and_not_only_after_a_play()
    {
        StartAds();
        Player.Cmd_SetBonusCardState(BonusCardsRewardState.Collectable, resetEverything: false);
        Session<IMorvicClient>().Execute(new GenerateBonusCardsRewardInProgress_MorvicAudit(Config.Root));
        // Home must become inactive first, so that opening it again is a new visit. No play comes
        // before either visit.
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Shop);
        Until(() => Find<PlaySongScreen>().State == ScreenState.Inactive);
        Assert.Null(FindOpen<AdChooseRewardDialog>());
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Main);
        Until(() => FindOpen<AdChooseRewardDialog>() != null);
    }

    [Fact]
    public void The_events_screen_offers_bonus_cards_only_to_players_who_return_from_a_play()
    {
        StartAds();
        var songs = Session<UserBeatmaps>();
        foreach (var beatmap in Config.SongConfig.Beatmaps.Where(beatmap => !beatmap.IsTutorial() && !songs.IsOwned(beatmap)).Take(8))
            songs.SubCmd_UnlockSong(beatmap, BeatmapRewardSource.VinylRecordBox, null, null);
        // The list is copied before the first play, so the loop doesn't depend on changes to the
        // player's songs during a play.
        foreach (var song in songs.Songs.Select(static song => song.template!).ToList()) PlayToEnd(song, 0.97);
        ClimbTo("rooftop");
        Menus<ICoroutineRunner>().StartCoroutine(Menus<LiveOpsEventsFrontEnd>().UpdateEventStartsAndEnds());
        Until(() => Menus<MainMenuController>().Has(MainMenuModel.Tab.Events));
        Player.Cmd_SetBonusCardState(BonusCardsRewardState.Collectable, resetEverything: false);
        // Keeps only cases that always give a new song.
        var settings = Config.GameConfig.CaseSettings;
        settings.allCardBoxes = [.. settings.allCardBoxes.Where(static entry =>
            entry.idLabel is not ("hard" or "deluxe" or "wishlist" or "coins" or "gems"))];
        // Comes after the cases were cut down, so that the box is generated from the remaining
        // ones.
        Session<IMorvicClient>().Execute(new GenerateBonusCardsRewardInProgress_MorvicAudit(Config.Root));

        OpenEvents();
        // Leaves enough time for an offer to open, so that its absence means something.
        Frames(120);
        Assert.Null(FindOpen<AdChooseRewardDialog>());
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Shop);
        Until(() => Find<EventsScreen>().State == ScreenState.Inactive);
        // Pretends that the player comes back from a play.
        Menus<MainMenuModel>().AnimateInFromSongShown = false;
        OpenEvents();
        Until(() => FindOpen<AdChooseRewardDialog>() != null);

        // In each case, only one card is missing. So the card from the ad wins a song, which is shown at home.
        var cases = Session<UserCases>();
        // A case that opens with 4 cards gets 3, for example. Whichever case the ad's card belongs
        // to, that card completes it.
        foreach (var entry in Config.GameConfig.CaseSettings.allCardBoxes)
            cases.Data.cards.Add(new(Config.Root) { caseTemplate = entry, count = cases.GetCardCountRequiredToOpenCase(entry) - 1 });
        var owned = songs.Songs.Count;
        var offer = FindOpen<AdChooseRewardDialog>()!.Object;
        if (Player.Data.BonusCardsGachaBoxInProgress!.cardSelection!.needsToChoose)
            offer.GetAllInChildren<CardCaseSelectionVisualsElement>()[0].Object.GetInChildren<UIButton>()!.OnTapped();
        Press(offer, "Watch");
        Until(() => ads.Rewarded.Shown != null);
        ads.Rewarded.Appear();
        ads.Rewarded.Pay();
        ads.Rewarded.Close();
        Until(IsOpen<OpenCaseFlow>);
        // The new song alone isn't enough: the menu must also have entered its song flow, which
        // brings the player from the events screen to home.
        Assert.Equal((true, true), (songs.Songs.Count > owned, Menus<MainMenuController>().SongFlowActive));

        void OpenEvents()
        {
            Menus<MainMenuController>().Open(MainMenuModel.Tab.Events);
            Until(IsOpen<EventsScreen>);
        }
    }

    [Fact]
    public void A_tour_song_can_be_swapped_by_watching_an_ad_as_soon_as_an_ad_is_loaded()
    {
        var songs = Session<UserBeatmaps>();
        foreach (var beatmap in Config.SongConfig.Beatmaps.Where(beatmap => !beatmap.IsTutorial() && !songs.IsOwned(beatmap)).Take(8))
            songs.SubCmd_UnlockSong(beatmap, BeatmapRewardSource.VinylRecordBox, null, null);
        // Without requirements, the progress of this fresh player can't keep the events closed.
        Config.GameConfig.LiveOpsEventSettings.requirement = Config.GameConfig.LiveOpsTotaliserEventSettings.requirement = null;
        Time.UtcNow = new(2026, 12, 26, 9, 0, 0, DateTimeKind.Utc);
        // Single also checks the date: it throws unless exactly one totaliser event is scheduled
        // at that time.
        var template = Session<LiveOpsEventSchedules>().CalculateGamesAtTime(Time.UtcNow).Select(static run => run.Game)
            .OfType<LiveOpsTotaliserEventTemplate>().Single();
        template.singleSongSwapGemCost = 0;
        Session<IMorvicClient>().Execute(new LiveOpsEvent_Start_MorvicAudit(template.Root) { eventToStart = template });
        Menus<LiveOpsTotaliserEventsFrontEnd>().ShowMainDialog(
            Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsTotaliserEvent>()!, MainMenuState.Events);
        Until(IsOpen<TotaliserEvent_MainDialog>);
        // The dialog is opened before ads start and stays open, so the button has to appear
        // without the screen being opened again.
        Assert.False(CanSwap());
        StartAds();
        Until(CanSwap);

        // A hidden button is still found among the children, so only one that is active in the
        // hierarchy counts.
        bool CanSwap() => Find<TotaliserEvent_MainDialog>().Object.GetAllInChildren<UIButton>()
            .Any(static button => button.Name == "Swap" && button.Object.ActiveInHierarchy);
    }

    [Fact]
    public void Players_who_watch_ads_get_the_rewards_of_the_ad_ladder_and_the_song_at_its_top()
    {
        StartAds();
        var songs = Session<UserBeatmaps>();
        // The ladder is reached by playing here, while the next two tests clear canShowRequirement
        // instead.
        for (var i = 0; i < 5; i++) PlayToEnd(songs.Songs[0].template!, 0.6);
        var ladder = Session<UserAdTotaliser>();
        // The top song and the balance are stored before the first ad, because finishing the
        // ladder changes what they are compared with.
        var top = ladder.TopRewardBeatmap!;
        var gems = Config.GameConfig.Currencies.First(static one => one.idLabel == "gems");
        var before = Session<UserCurrencies>().GetActualValue(gems);
        Session<ScreenManager>().RequestDialog<AdTotaliserDialog>();
        Until(() => FindOpen<AdTotaliserDialog>() != null);

        // An ad that is closed too early doesn't count as a step.
        WatchForStep(isWatched: false);
        Assert.Equal(0, ladder.NumberOfAdsWatchedInCurrentTotaliser);
        // The count is checked before each ad, from 0 before the first to 4 before the fifth. The
        // fifth ad is checked by its effects: 10 gems in total, the song and the cooldown.
        for (var step = 1; step <= 5; step++)
        {
            Assert.Equal(step - 1, ladder.NumberOfAdsWatchedInCurrentTotaliser);
            WatchForStep(isWatched: true);
        }
        Assert.Equal((10, true), (Session<UserCurrencies>().GetActualValue(gems) - before, songs.IsOwned(top)));
        Assert.True(ladder.IsOnCooldown());
        // The ladder's last reward is a song. Songs are played from home, so the ladder's dialog closes.
        Until(() => FindOpen<AdTotaliserDialog>() == null);
    }

    [Fact]
    public void A_long_ad_ladder_scrolls_as_the_player_completes_its_steps()
    {
        StartAds();
        var settings = Player.ActiveVideoAdsProfile!.AdTotaliserSettings!;
        settings.canShowRequirement = null;
        // Both counts become 12, which makes a ladder of twelve steps whose first listed reward is
        // at the very end.
        settings.totalisers[0].totalCountRequired = settings.totalisers[0].rewards[0].countRequired = 12;
        // Moves to a totaliser that is set up after the changes above, so it has to come after
        // them and before the dialog opens.
        Session<AdTotaliserSystem>().Cmd_MoveToNextTotaliser();
        Session<ScreenManager>().RequestDialog<AdTotaliserDialog>();
        Until(() => FindOpen<AdTotaliserDialog>() != null);
        var dialog = FindOpen<AdTotaliserDialog>()!;
        var steps = dialog.Object.GetInChildren<ScrollView>()!;
        Assert.Equal(0, steps.NormalizedPosition.Y, 1e-3f);
        // Each refresh stands for one completed step, and the frames let the scrolling settle. Six
        // of twelve steps are about half of the way, hence a position between 0.3 and 0.6.
        for (var i = 0; i < 6; i++)
        {
            dialog.Debug_RefreshAfterCheat();
            Frames(60);
        }
        Assert.InRange(steps.NormalizedPosition.Y, 0.3f, 0.6f);
    }

    [Fact]
    public void The_ad_ladders_dialog_closes_when_its_song_is_won_even_if_the_ladder_has_more_steps()
    {
        StartAds();
        Player.ActiveVideoAdsProfile!.AdTotaliserSettings!.canShowRequirement = null;
        Session<AdTotaliserSystem>().Cmd_MoveToNextTotaliser();
        Session<ScreenManager>().RequestDialog<AdTotaliserDialog>();
        Until(() => FindOpen<AdTotaliserDialog>() != null);
        var ladder = Session<UserAdTotaliser>();
        // A step that wins no song must leave the dialog open. This shows that the song closes it
        // further down, and not the refresh.
        FindOpen<AdTotaliserDialog>()!.Debug_RefreshAfterCheat();
        Frames(120);
        Assert.NotNull(FindOpen<AdTotaliserDialog>());

        FindOpen<AdTotaliserDialog>()!.Debug_RefreshAfterCheat();
        // Announces the ladder's own top song as newly won, without the ads that would lead to it.
        Menus<Signal<TransactionStepUnseenEvent<SongAddedTransactionStep>>>().Dispatch(new(new(ladder.TopRewardBeatmap!)));
        Until(() => FindOpen<AdTotaliserDialog>() == null);
        // The ladder is still active, so the dialog didn't close because the ladder had ended.
        Assert.True(ladder.IsActive());
    }

    [Fact]
    public void An_ad_offered_for_another_daily_gift_is_counted_once_per_visit_to_the_shop()
    {
        StartAds();
        var template = Config.GameConfig.ShopItems.First(static item => item.idLabel == "daily-gift");
        var item = Session<ShopSystem>().GetShopItemForTemplate(template)!;
        var gift = Session<DailyGiftAd>();
        // Before the first purchase there is no ad to offer for another gift, so tracking has no
        // effect.
        Assert.Equal(0, CountOffers(2));
        gift.OnBuying(item);
        Session<IMorvicClient>().Execute(
            new BuyShopItem_MorvicAudit(Config.Root) { ToBuy = template, RewardSource = RewardSource.ShopItemList });
        Until(() => gift.CanWatch(item));
        Assert.Equal(1, CountOffers(2));
        // Starts a new visit, which allows one more count. The total goes from 1 to 2, whereas the
        // two calls before it were counted as one.
        gift.OnShopOpened();
        Assert.Equal(2, CountOffers(1));

        int CountOffers(int times)
        {
            for (var i = 0; i < times; i++) gift.TrackOffer(item);
            Frames(1);
            return Player.GetAdDataOverPeriod(1, 0).numberOfAdsOffered;
        }
    }

    /// <summary>
    /// One of five purchases is used up, which leaves 4. If the player may not watch ads, the
    /// purchase that needs one drops out and 3 remain.
    /// </summary>
    [Theory, InlineData(true, 4), InlineData(false, 3)]
    public void A_daily_gift_that_requires_an_ad_counts_as_available_only_if_the_player_may_watch_ads(bool isAllowed, int count)
    {
        StartAds();
        var template = Config.GameConfig.ShopItems.First(static item => item.idLabel == "daily-gift");
        var (item, gift) = (Session<ShopSystem>().GetShopItemForTemplate(template)!, Session<DailyGiftAd>());
        var client = Session<IMorvicClient>();
        gift.OnBuying(item);
        client.Execute(new BuyShopItem_MorvicAudit(Config.Root) { ToBuy = template, RewardSource = RewardSource.ShopItemList });
        Until(() => gift.CanWatch(item));
        client.Execute(new SetAllowVideoAdsFreeGems_MorvicAudit(Config.Root)
        {
            allowVideoAdsFreeGems = isAllowed, shopItemTemplate = template,
        });
        template.MaximumPurchaseCount = 5;
        Assert.Equal(count, gift.CountWithinReach(item));
    }

    [Fact]
    public void The_daily_gift_offers_an_ad_only_while_an_ad_can_be_shown()
    {
        StartAds();
        // A cooldown of known length makes the waiting state visible, and skipping the same hour
        // below ends it.
        Player.ActiveVideoAdsProfile!.shopSettings!.freeGemAdCooldown = TimeSpan.FromHours(1);
        Routine.Start(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Shop));
        Until(() => IsOpen<ShopScreen>() && Find<ShopScreen>().Content.Elements.Count > 0);
        var offers = Find<ShopScreen>().Content.Elements;
        var gift = offers.First(static element => element.Item is LegacyShopItem item && item.GetTemplate()!.idLabel == "daily-gift");
        // The gift's own element looks the same in all states that are checked below, so the element of another offer is used.
        var state = offers.Select(static element => element.GetInChildren<ShopItemElementState>()).First(static state => state)!;
        Assert.Equal("CanBuy ShowRooster", Read());
        gift.GetInChildren<UIButtonText>()!.OnTapped();
        Until(() => Read() == "WaitingForVideoCooldownToPurchase");
        SkipTime(TimeSpan.FromHours(1));
        Until(() => Read() == "CanBuy CanWatchVideoAdToPurchase ShowRooster");
        // The only ad that was loaded is now shown elsewhere.
        ads.Rewarded.Show("", "");
        // Show on the double raises no event and only makes the ad unready, so the state has to
        // follow from whether an ad is ready.
        Until(() => Read() == "MaxPurchaseLimitReached");

        // Refreshes the element before reading it, so that each check by Until sees the present
        // state. The names come in the order of this array, which the expected strings must
        // follow.
        string Read()
        {
            state.Refresh(gift.Offer!, canShowPicture: true);
            return string.Join(' ', new[]
            {
                ShopItemElementState.State.MaxPurchaseLimitReached, ShopItemElementState.State.CanBuy,
                ShopItemElementState.State.CanWatchVideoAdToPurchase, ShopItemElementState.State.WaitingForVideoCooldownToPurchase,
                ShopItemElementState.State.ShowRooster,
            }.Where(shown => state[shown]));
        }
    }

    /// <summary>
    /// Tries again on each check, because the dialog may be covered by a reward or its button may
    /// not react yet. It returns only when neither the player's data nor the ladder's client
    /// reports a running ad, so that the next step can start.
    /// </summary>
    void WatchForStep(bool isWatched)
    {
        Until(() =>
        {
            if (FindOpen<AdTotaliserDialog>() is { } dialog) Press(dialog.Object, "Watch");
            // The last step's reward may still be on the screen.
            if (FindOpen<GenericRewardScreen>() != null) PressBack();
            return ads.Rewarded.Shown != null;
        });
        ads.Rewarded.Appear();
        if (isWatched) ads.Rewarded.Pay();
        ads.Rewarded.Close();
        Until(() => !Player.IsAdInProgress && !Menus<AdTotaliserClient>().CurrentlyWatchingAd);
    }

    [Fact]
    public void Each_ad_offered_to_shorten_a_countdown_is_counted_once()
    {
        StartAds();
        ForceBox("cards");
        var slot = Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template!;
        // The countdown is so long that a single ad can't end it.
        Session<CampaignGachaBoxesSystem>().GetGachaBox(slot)!.box!.CampaignBoxCountdownDuration = TimeSpan.FromHours(3);
        Session<IMorvicClient>().Execute(new StartCountdownOnCampaignGachaBox_MorvicAudit(slot.Root) { slotTemplate = slot });
        // Offers are compared with this number, so earlier ones don't matter.
        var before = Offered();
        Menus<ScreenManager>().RequestDialog<CampaignGachaBoxSlotDialog>(dialog => dialog.Setup(slot));
        Until(() => FindOpen<CampaignGachaBoxSlotDialog>() != null && Offered() == before + 1);
        Press(FindOpen<CampaignGachaBoxSlotDialog>()!.Object, "Watch");
        Until(() => ads.Rewarded.Shown != null);
        ads.Rewarded.Appear();
        ads.Rewarded.Pay();
        ads.Rewarded.Close();
        // Opening the dialog counted as the first offer. The ad shortens the countdown but doesn't
        // end it, so another ad is offered and counted: from 0, the count goes to 1 and then 2.
        Until(() => Offered() == before + 2);
        // A few more frames would reveal an offer that is counted again on each refresh.
        Frames(10);
        Assert.Equal(before + 2, Offered());

        int Offered() => Player.GetAdDataOverPeriod(1, 0).numberOfAdsOffered;
    }
}

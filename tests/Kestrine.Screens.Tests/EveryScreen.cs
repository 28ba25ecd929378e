using Kestrine.Game.Commands;
using Kestrine.Game.News;
using Kestrine.Game.Social;
using Kestrine.Game.Tutorials;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.Ads;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Continue;
using Kestrine.Screens.Customisations;
using Kestrine.Screens.Events;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Friends;
using Kestrine.Screens.HardGates;
using Kestrine.Screens.Home;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Leagues;
using Kestrine.Screens.Loading;
using Kestrine.Screens.Menu;
using Kestrine.Screens.News;
using Kestrine.Screens.Payments;
using Kestrine.Screens.PlayerName;
using Kestrine.Screens.Popups;
using Kestrine.Screens.PrizeWheel;
using Kestrine.Screens.Profile;
using Kestrine.Screens.Promotions;
using Kestrine.Screens.Results;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Season;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Shop;
using Kestrine.Screens.Showdown;
using Kestrine.Screens.Totaliser;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Tests;

/// <summary>
/// Opens every screen that an experienced player can reach from home. If this takes only a few buttons, they are pressed. Otherwise, the
/// screen is opened by the call that its button makes.
/// </summary>
public abstract class EveryScreen : MenusTest
{
    /// <summary>The day on which the tests start, since events, seasons and offers follow the calendar.</summary>
    static readonly DateTime monday = new(2026, 12, 21, 10, 0, 0, DateTimeKind.Utc);

    readonly Dictionary<Type, Action> ways = [];

    /// <summary>The actions that open each screen from home. The screen may appear some frames later.</summary>
    protected IReadOnlyDictionary<Type, Action> Ways => ways;

    protected static readonly Type[] Screens =
        [.. typeof(PlaySongScreen).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(UIScreen)) && !type.IsAbstract)];

    /// <summary>All screens that can't be opened from home.</summary>
    protected static readonly Type[] Elsewhere =
    [
        // Home itself, and the screens around it.
        typeof(PlaySongScreen), typeof(CurrencyHUDProfileElement), typeof(MainMenu), typeof(FrontendBackgroundScreen),
        typeof(BaseTutorialPopupUi), typeof(TutorialBlackoutBackground),
        // These close by themselves, and have no button.
        typeof(WarningPopup), typeof(ToasterScreen), typeof(MedalCountAchievedScreen), typeof(DeluxeUnlockedStandaloneDialog),
        // Shown before the player's first visit to home.
        typeof(GDPRPrivacyScreen), typeof(QuestionnaireDialog), typeof(MusicPreferenceOutroLoadingScreen), typeof(FtueSelectSongScreen),
        typeof(InteractionTutorialDialog), typeof(ErrorPopupScreen), typeof(PlayerLoginUI), typeof(CreateProfileScreen),
        // Shown during a play or after it.
        typeof(RhythmGameContinueScreen), typeof(SongResultsScreen), typeof(FriendBragResultsScreen), typeof(ShareConfirmDialog),
        typeof(CampaignBoxesFullHardGateDialogRhythmGame), typeof(BuyGemsRhythmGameDialog),
        // Shown only if the configuration names it.
        typeof(OpenRecordBoxDialog),
        // Can't be closed without an answer.
        typeof(Kestrine.Screens.Reviews.AskForAppReviewDialog),
    ];

    protected EveryScreen() : base(monday)
    {
        BecomeExperienced();
        AddTabs();
        AddSongs();
        AddProfileAndSettings();
        AddBoxesAndRewards();
        AddNotices();
        AddShopAndSeason();
        AddShowdown();
        AddTour();
        AddDialogsThatNeedNoSetup();
    }

    void AddTabs()
    {
        Add<ShopScreen>(() => Choose(MainMenuModel.Tab.Shop));
        Add<CustomisationsScreen>(() => Choose(MainMenuModel.Tab.Customisations));
        Add<EventsScreen>(() =>
        {
            WaitFor<LiveOpsSongShuffleEvent>();
            Choose(MainMenuModel.Tab.Events);
        });
        Add<SocialScreen>(() => Choose(MainMenuModel.Tab.Social));
        Add<LeagueScreen>(() => Choose(MainMenuModel.Tab.Leaderboard));
    }

    void AddSongs()
    {
        Add<SongCollectionScreen>(() => Press<PlaySongScreen>("Collection"));
        Add<SongCollection_FilterPopup>(() => PressOn<SongCollectionScreen>("Filter"));
        Add<BeatmapLeaderboardScreen>(
            () => Session<BeatmapLeaderboardScreenController>().ShowBeatmapFriendLeaderboard(new(Song, static () => { })));
        Add<PlaySongScreenSongTypeSelect>(static dialog => dialog.Setup());
        Add<HowToGetDeluxeBeatmapsDialog>(static dialog => dialog.Setup());
    }

    void AddProfileAndSettings()
    {
        Add<ProfileScreen>(() => Press<CurrencyHUDProfileElement>("Place"));
        Add<PublicViewProfileScreen>(dialog =>
            dialog.Setup(Session<SocialPlayers>().GetOrCreatePlayer("rival-1"), PublicViewProfileScreen.SourceScreen.Leaderboard_Local));
        Add<PlayerNameChangeSuccessScreen>(static dialog => dialog.Setup("Ada"));
        Add<TrackSkinPreviewDialog>(static dialog => dialog.Setup(
            TrackSkinPreviewDialog.PreviewSource.customisationsScreen, null, Config.LiveOpsTrackSkinConfig.LiveOpsTrackSkins[1]));
        Add<StarMilestoneVenueInfoDialog>(static dialog => dialog.Setup(Config.GameConfig.Venues[1], isNew: false));
        Add<OptionsDialog>(() => Press<CurrencyHUD>("Gear"));
        Add<IntroQuestionnaireDialog>(() => PressOn<ChangeMusicPreferenceDialog>("Change"));
    }

    void AddBoxesAndRewards()
    {
        Add<CampaignGachaBoxSlotDialog>(dialog => dialog.Setup(FillSlot()));
        Add<CaseSongInfoDialog>(static dialog => dialog.Setup(Config.GameConfig.CardBoxes[0]));
        Add<CampaignBoxesFullHardGateDialog>(static dialog => dialog.Setup(static () => { }));
        Add<OpenCaseFlow>(() => Win(new GachaBoxRewardTemplate(Root) { GachaBox = Box("song") }));
        Add<GenericRewardScreen>(static dialog => dialog.Setup(Coins));
        Add<CallingCardUnlockedDialog>(static dialog => dialog.Setup(Config.CallingCardsConfigHandle.Data.CallingCards[2]));
        Add<EmoteUnlockedDialog>(static dialog => dialog.Setup(Config.GameConfig.Emojis[0]));
        Add<ReplacementRewardDialog>(static dialog => dialog.Setup(Coins, Coins));
        Add<RemovalDialog>(dialog => dialog.Setup(new SongRemovedTransactionStep(Root, Song.id)));
        Add<NotEnoughLikesForWishlistBoxDialog>(static dialog => dialog.Setup(Box("wishlist")));
    }

    /// <summary>Adds messages, and the dialogs that home shows by itself.</summary>
    void AddNotices()
    {
        var config = Config.GameConfig;
        Add<PromoRewardClaimDialog>(dialog => dialog.Setup(new CurrencyTransactionStep(config.CommonCurrencies.SoftCurrency!, 20, 100)));
        Add<ReactivationBundleDialog>(dialog => dialog.Setup(config.ReactivationBundles[0], null));
        Add<PromoInterstitialDialog>(() => Routine.Start(Menus<VantorFactory>().ShowUIDialog<PromoInterstitialDialog>(
            config.PromoInterstitialSettings.defaultDialogPrefab,
            dialog => dialog.Setup(config.PromoInterstitialTemplates[0], static _ => { }))));
        Add<DisableInterstitialAdsDialog>(() => Routine.Start(Menus<VantorFactory>().ShowUIDialog<DisableInterstitialAdsDialog>(
            config.Root.GetDb<AssetsConfig>()!.assets.First(static asset => asset.id == "screens/ads/disable_interstitial_ads_dialog"),
            dialog => dialog.Setup(config.PromoInterstitialTemplates[0], static _ => { }))));
        Add<HyidSurfaceDialog>(() => Routine.Start(Menus<VantorFactory>().ShowUIDialog<HyidSurfaceDialog>(
            config.PromoInterstitialTemplates[1].prefab, dialog => dialog.Setup(config.PromoInterstitialTemplates[1], static _ => { }))));
        Add<FreeSongChoicePromoScreen>(
            dialog => dialog.Setup(config.FreeSongChoicePromos[0], config.FreeSongChoicePromos[0].beatmapChoices));
        Add<LiveopsNewsFeedDialog>(dialog => dialog.Setup(Session<LiveopsNewsController>().ActiveNewsFeedStories[0]));
        Add<PopupScreen>(PressBack);
        Add<InfoPopupDialog>(static dialog => dialog.Setup(new() { id = "hello" }, new() { id = "ok" }));
        Add<TutorialPopupBubbleUi>(() => Teach("where-to-play"));
        Add<DifficultyScoringExplainedDialog>(() => Teach("first-harder-song"));
    }

    void AddShopAndSeason()
    {
        Add<ShopItemDetailsDialog>(dialog => dialog.Setup(Session<ShopSystem>().GetCurrentShopItems().First()));
        Add<SeasonDialog>(() => Press(Find<PlaySongScreen>().GetInChildren<SeasonHomeScreenElement>()!.Object, "Open"));
        Add<SeasonPurchasePremiumPassDialog>(() => PressOn<SeasonDialog>("Pass"));
        Add<SkipSeasonLevelConfirmationDialog>(
            dialog => dialog.Setup(Session<UserSeasons>().TryGetSkipLevelCost()!, static () => { }));
    }

    /// <summary>Adds the dialogs of the showdown, which runs from Monday to Friday.</summary>
    void AddShowdown()
    {
        AddOfShowdown<SongLeaderboardEvent_InfoDialog>(static (dialog, showdown) => dialog.Setup(showdown, null));
        AddOfShowdown<SongLeaderboardEvent_BuySongDialog>(
            static (dialog, showdown) => dialog.Setup(showdown, showdown.GetSegmentNow()!.beatmaps[0], static () => { }));
        AddOfShowdown<SongLeaderboardEvent_LeaderboardDialog>(static (dialog, showdown) => dialog.Setup(showdown, null));
        Add<SongLeaderboardEvent_OutOfAttemptsDialog>(RunOutOfAttempts);
        AddOfShowdown<SongLeaderboardEvent_LeaderboardEndedDialog>(static (dialog, showdown) => dialog.Setup(showdown, null));
        Add<EmojiSelectorDialog>(
            () => Session<LiveOpsLeaderboardEventsClient>().ShowEmoteSelection(WaitFor<LiveOpsLeaderboardEvent>()));
        Add<SongLeaderboardEvent_ClaimRewardsDialog>(
            () => Menus<LiveOpsLeaderboardEventsFrontEnd>().ShowGachaRewardsDialog(WaitFor<LiveOpsLeaderboardEvent>()));
        AddOfShowdown<SongLeaderboardEvent_RewardsDialog>(static (dialog, showdown) => dialog.Setup(showdown));
        AddOfShowdown<SongLeaderboardEvent_RewardInfoDialog>(
            static (dialog, showdown) => dialog.Setup(showdown, showdown.Template.gachaRewards!.uniqueTier!.rewards[0]));
        AddOfShowdown<SongLeaderboardEvent_BuyGachaTicketsDialog>(static (dialog, showdown) => dialog.Setup(showdown, static _ => { }));
    }

    /// <summary>Joins the showdown first if necessary, since only participants have attempts.</summary>
    void RunOutOfAttempts()
    {
        var showdown = WaitFor<LiveOpsLeaderboardEvent>();
        if (showdown.InAnActiveLeaderboard)
        {
            Ask();
            return;
        }
        var song = showdown.GetSegmentNow()!.beatmaps[0].beatmap!;
        Own(song);
        Session<LiveOpsLeaderboardEventsClient>().JoinLeaderboard(showdown, song, Ask);

        void Ask() => Menus<ScreenManager>()
            .RequestDialog<SongLeaderboardEvent_OutOfAttemptsDialog>(dialog => dialog.Setup(showdown, static () => { }));
    }

    void AddOfShowdown<T>(Action<T, LiveOpsLeaderboardEvent> setup) where T : UIDialog => Add<T>(() =>
    {
        var showdown = WaitFor<LiveOpsLeaderboardEvent>();
        Menus<ScreenManager>().RequestDialog<T>(dialog => setup(dialog, showdown));
    });

    /// <summary>Adds the dialogs of the tour, which runs on weekends.</summary>
    void AddTour()
    {
        Add<TotaliserEvent_MainDialog>(
            () => Menus<LiveOpsTotaliserEventsFrontEnd>().ShowMainDialog(WaitFor<LiveOpsTotaliserEvent>(), MainMenuState.PlaySong));
        Add<TotaliserEvent_InfoDialog>(() => PressOn<TotaliserEvent_MainDialog>("Info"));
        Add<TotaliserEvent_SwapSongDialog>(() => PressOn<TotaliserEvent_MainDialog>("Swap"));
        Add<TotaliserEvent_RefreshSongsConfirmationDlg>(() => PressOn<TotaliserEvent_MainDialog>("Refresh"));
        Add<TotaliserEvent_BoostBundleDialog>(() => PressOn<TotaliserEvent_MainDialog>("Boosters"));
        Add<TotaliserEvent_EndedDialog>(() => Routine.Start(
            Menus<LiveOpsEventsFrontEnd>().ShowEventEndedScreenAndClaimRewards(WaitFor<LiveOpsTotaliserEvent>())));
    }

    /// <summary>Adds all other dialogs. They open without a setup.</summary>
    void AddDialogsThatNeedNoSetup()
    {
        var add = new Action(Add<UIDialog>).Method.GetGenericMethodDefinition();
        foreach (var dialog in Screens.Where(static screen => screen.IsSubclassOf(typeof(UIDialog))))
            if (!ways.ContainsKey(dialog) && !Elsewhere.Contains(dialog)) add.MakeGenericMethod(dialog).Invoke(this, null);
    }

    void Add<T>(Action open) where T : UIScreen => ways.Add(typeof(T), open);
    void Add<T>() where T : UIDialog => Add<T>(static _ => { });
    void Add<T>(Action<T> setup) where T : UIDialog => Add<T>(() => Menus<ScreenManager>().RequestDialog(setup));

    static Quillon.Serialisation.TesselRoot Root => Config.GameConfig.Root;
    static BaseRewardTemplate Coins =>
        new CurrencyRewardTemplate(Root) { Currency = Config.GameConfig.CommonCurrencies.SoftCurrency, Amount = 20 };
    BeatmapTemplate Song => Session<UserBeatmaps>().Songs[0].template!;

    protected void Open(Type screen)
    {
        Ways[screen]();
        Assert.True(Eventually.Comes(() => IsOpen(screen), Engine.Frame), $"{screen.Name} doesn't open over {DescribeOpen()}.");
    }

    protected bool IsOpen(Type screen) =>
        !Session<InteractionLocker>().Locked && OpenScreens.Any(open => open.GetType() == screen && open.State == ScreenState.Active);

    /// <summary>Returns to home with the back key, and closes what waits there.</summary>
    protected void ComeHome()
    {
        Assert.True(Eventually.Comes(() =>
        {
            if (Session<InteractionLocker>().Locked) return false;
            if (IsHomeClear) return IsHome();
            PressBack();
            CloseHomePopup();
            return false;
        }, Engine.Frame), $"There is no way home from {DescribeOpen()}.");
        // A player, too, needs at least a frame before the next tap.
        Engine.Frame();
    }

    /// <summary>Whether home is open with no dialog or tutorial over it.</summary>
    protected bool IsHomeClear => IsOpen<PlaySongScreen>() && !OpenScreens.Any(static screen => screen is UIDialog or BaseTutorialPopupUi);

    protected IEnumerable<UIScreen> OpenScreens =>
        Session<GameCanvas>().Screens.Where(static screen => screen && screen.State != ScreenState.Inactive);

    protected string DescribeOpen() => string.Join(", ", OpenScreens.Select(static screen => screen.GetType().Name)
        .Concat(Session<InteractionLocker>().Debug_GetLockIds.Select(static id => "lock " + id)));

    /// <summary>Lets home show its waiting popups, as it does whenever the player arrives there, and closes them.</summary>
    protected void ShowAndCloseWaitingPopups()
    {
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
        ComeHome();
    }

    void Choose(MainMenuModel.Tab tab) => Find<MainMenu>().FindTab(tab)!.IsOn = true;

    void Press<T>(string button) where T : UIScreen => Press(Find<T>().Object, button);

    /// <summary>Opens the screen, then presses one of its buttons.</summary>
    void PressOn<T>(string button) where T : UIScreen
    {
        Open(typeof(T));
        Press<T>(button);
    }

    void Teach(string lesson) => Session<ActionsSystem>().Run(
        ActionRequest.FromActions([Config.GameConfig.FtueTriggers.First(trigger => trigger.idLabel == lesson).actions[^1]]));

    protected void Win(BaseRewardTemplate reward)
    {
        var rewards = Session<IRewardSystem>();
        rewards.AddRewardFromTemplate(reward, rewards.CreateTransaction(RewardSource.ClaimableReward), null).Complete();
        Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
    }

    /// <summary>
    /// Fills a slot and starts its countdown. Otherwise home would start it within a second, and remove a button while a finger is on it.
    /// </summary>
    CampaignGachaBoxSlotTemplate FillSlot()
    {
        ForceBox("cards");
        var slot = Session<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template!;
        Menus<CampaignGachaBoxesVisualController>().StartCountdownInQueue(slot);
        return slot;
    }

    void BecomeExperienced()
    {
        foreach (var flag in Config.GameConfig.FtueFlags.Where(static flag => !flag.PerSessionClientOnly)) SetFlag(flag.idLabel);
        var songs = Session<UserBeatmaps>();
        foreach (var song in Config.SongConfig.Beatmaps.Where(song => !song.IsTutorial() && !songs.IsOwned(song)).Take(8)) Own(song);
        ClimbTo("theatre");
        ShowAndCloseWaitingPopups();
    }

    void Own(BeatmapTemplate song)
    {
        var songs = Session<UserBeatmaps>();
        if (!songs.IsOwned(song)) songs.SubCmd_UnlockSong(song, BeatmapRewardSource.Cheat, null, null);
    }

    /// <summary>Waits at home, day by day, until an event of this type is running.</summary>
    T WaitFor<T>() where T : class, IBaseLiveOpsEvent
    {
        for (var days = 0; days < 8; days++)
        {
            if (Session<UserLiveOpsEvents>().FindAnyTyped<T>() is { } running && !running.CanEndEventNow()) return running;
            SkipTime(TimeSpan.FromDays(1));
            ShowAndCloseWaitingPopups();
        }
        throw new InvalidOperationException($"No {typeof(T).Name} in a week.");
    }
}

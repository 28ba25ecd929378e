using Kestrine.Game.Sound;
using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Season;
using Kestrine.Screens.SongCarousels;

namespace Kestrine.Screens.Shop;

/// <summary>An offer: what it gives, for how much and how long. Its template shows whatever parts suit that kind of offer.</summary>
public sealed class ShopItemElement : UIElement, IAudioFocusableElement
{
    /// <summary>An offer that stays longer than this needs no countdown.</summary>
    static readonly TimeSpan longestCountdown = TimeSpan.FromDays(30);

    [Inject] readonly ShopOffers shopOffers = null!;
    [Inject] readonly ShopScreenRoosters shopScreenRoosters = null!;
    [Inject] readonly ShopItemPurchaseHandlerV2 purchaseHandler = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly ShopItemDialogs shopItemDialogs = null!;
    [Inject] readonly ShopItemLocHelper shopItemLocHelper = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly DailyGiftAd dailyGiftAd = null!;
    [Inject] readonly MainMenuModel mainMenuModel = null!;
    [Inject] readonly ToasterManager toasterManager = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CosmeticRewardsSystem cosmeticRewards = null!;

    [Authored] TamberText? title = null, subtitle = null, footer = null, songCount = null;
    /// <summary>Say the same once more.</summary>
    [Authored] TamberText[] extraTitles = [], extraSubTitles = [];
    [Authored] CostElement[] extraFirstCurrencyRewards = [];
    /// <summary>There only while the offer gives a currency.</summary>
    [Authored] SceneObject[] firstCurrencyRewardObjects = [];
    /// <summary>Its second currency, its third, and so on.</summary>
    [Authored] CostElement[] otherCurrencyRewards = [];
    /// <summary>The time to play on that it gives.</summary>
    [Authored] TimeElement? hardGatePassTime = null;
    /// <summary>How many songs its box gives, out of how many that the player lacks.</summary>
    [Authored] TamberText? totalSongCountText = null;
    /// <summary>All its songs, for an offer that has room for them.</summary>
    [Authored] ShopSongListElement? songListElement = null;
    /// <summary>Its songs introduce themselves one after another while the offer may be heard.</summary>
    [Authored] SongCarouselView? songCarousel = null;
    /// <summary>What must be seen for that, if not the whole offer.</summary>
    [Authored] UIRect? audioFocusArea = null;
    /// <summary>Where the price flies to and what was bought comes from, if not its first reward.</summary>
    [Authored] UIRect? currencySourceTransform = null;
    /// <summary>For offers that hold fewer songs than they show.</summary>
    [Authored] TamberText? songsOfThese = null;
    /// <summary>For who would take another difficulty of their song for a new song.</summary>
    [Authored] TamberText? newVersions = null;
    [Authored] TimeLeftElement? timeElement = null;
    /// <summary>More of the last one are made where an offer has more rewards.</summary>
    [Authored] RewardElement[] rewards = [];
    /// <summary>Shrinks when it gets crowded.</summary>
    [Authored] UIRect? rewardsRow = null;
    /// <summary>How many fit before it does; as many as the template has, if it doesn't say.</summary>
    [Authored] float roomForRewards = 0;
    /// <summary>All that a surprise may bring, in place of one with a question mark. More are made of the last one.</summary>
    [Authored] RewardElement[] surprises = [];
    /// <summary>Where the rewards go when the offer has a picture. Without it, the picture takes their place.</summary>
    [Authored] SceneObject? rewardsBesidePicture = null;
    /// <summary>Covers, the front one first; they show the offer's songs in that order, after those that it features.</summary>
    [Authored] SongInfoElement[] songs = [];
    [Authored] UIButtonText? buyButton = null;
    /// <summary>Do and say the same.</summary>
    [Authored] UIButtonText[] extraBuyButtons = [];
    [Authored] UIButton? informationButton = null;
    [Authored] ShopItemCurrentVenueElement? currentVenue = null;
    [Authored] SceneObject? soldOut = null;
    /// <summary>How often it can still be bought.</summary>
    [Authored] TamberText? purchasesRemaining = null;
    /// <summary>What that stands on, if the two come and go together.</summary>
    [Authored] SceneObject? purchasesRemainingSign = null;
    /// <summary>In a whole sentence.</summary>
    [Authored] bool showPurchasesRemainingTextInline = false;
    /// <summary>For the number of songs, with "amount", "songText" and "boxText", where the usual words don't fit.</summary>
    [Authored] string totalSongPullsTextLocId = "";
    [Authored] ShopItemElementState? itemState = null;
    [Authored] ShopItemLook? look = null;
    [Authored] Season_PremiumPassElement? seasonPremiumPassElement = null;
    /// <summary>The season, where the template draws it itself.</summary>
    [Authored] SeasonElement[] seasonPassElements = [];
    /// <summary>The player sees it here for the first time.</summary>
    [Authored] SceneObject? newMark = null;
    /// <summary>After boosters were bought, which only their event counts. The text may have "BoostCount".</summary>
    [Authored] string toasterTitleLoc = "shop-booster-bought-title", toasterMessageLoc = "shop-booster-bought-text";
    [Authored] Sprite? toasterImage = null;
    /// <summary>Takes a row of its own.</summary>
    [Authored] bool wide = false;

    SceneObject? rewardsHome;
    BeatmapTemplate? focusSong;
    bool hasAudioFocus, isNew, isLoading;

    public IShopItem? Item { get; private set; }
    /// <summary>Null for what can't be sold here.</summary>
    public ShopOffer? Offer { get; private set; }
    public bool IsWide => wide;
    public UIRect? AudioFocusArea => audioFocusArea ? audioFocusArea : Rect;
    public bool TakesDefaultAudioFocus => Offer?.FeaturedSongs is { Count: > 0 };
    public bool HasMusic => focusSong != null || HasCarousel || seasonPremiumPassElement && seasonPremiumPassElement.HasSongs;
    public UIRect? CurrencySourceTransform =>
        currencySourceTransform ? currencySourceTransform : rewards.Length > 0 ? rewards[0].Object.Rect : Rect;
    UIButtonText[] BuyButtons => buyButton ? [buyButton, .. extraBuyButtons] : extraBuyButtons;
    bool HasCarousel => songCarousel && songCarousel.Object.Active;
    bool CanShowPicture => look && look.CanShowPicture;

    /// <summary>The offer was bought, or is gone: a dialog that shows only this offer can close. False when nothing came of a payment.</summary>
    public event Action<bool>? Decided;
    public Action<ShopItemElement>? BuyButton_BeforeClickedCallback { get; set; }
    public IAPTrafficSource TrafficSource { get; set; } = IAPTrafficSource.Shop;
    /// <summary>Off where the offer is shown alone: it stays new until the player has seen it in the shop.</summary>
    public bool AutoTryShowRooster { get; set; } = true;
    /// <summary>What there is to say after a purchase here, besides what the offer says itself.</summary>
    public Action? Thank { get; set; }

    /// <summary>The player has seen the songs that they won with the offer.</summary>
    public event Action<IReadOnlyList<BeatmapTemplate>>? Won;

    [Inject]
    void Listen(
        Signal<ShopItemDetailsDialogEvent> detailsChanged, Signal<LikedBeatmapsUpdatedEvent> wishesChanged,
        Signal<SongCollectionDataChanged> collectionChanged, Signal<ShopContentsRequiresRefreshEvent> contentsRequiresRefresh,
        Signal<IAPSystemInitialisedEvent> iapSystemInitialised, Signal<PlayerNameChangedEvent> nameChanged)
    {
        // What costs money has waited for the store's price.
        iapSystemInitialised.Add(_ =>
        {
            if (Offer == null && Item != null) Setup(Item);
        }, this);
        // The next change has to wait, and to be paid.
        nameChanged.Add(_ =>
        {
            if (Item is PlayerNameChangeShopItem) Setup(Item);
        }, this);
        // The player may have bought it, here or elsewhere, or the gems that they lacked for it.
        contentsRequiresRefresh.Add(_ =>
        {
            if (Item is LegacyShopItem pack && IsBehindOnPurchases(pack)) Setup(pack);
            else if (Offer is { } offer) ShowPrice(offer);
        }, this);
        // Its song may come from elsewhere. What is bought here stays as it is until it has been shown.
        collectionChanged.Add(change =>
        {
            if (change.OwnedListChanged && !purchaseHandler.IsBuying && Item is LegacyShopItem) RefreshState();
        }, this);
        wishesChanged.Add(_ =>
        {
            if (Offer is { WishlistBox: not null, Item: { } box } && !purchaseHandler.IsBuying) Setup(box);
        }, this);
        detailsChanged.Add(change =>
        {
            if (!change.Opened) PauseCarousel(false);
        }, this);
        if (roomForRewards <= 0) roomForRewards = rewards.Length;
        rewardsHome = rewards.Length > 0 ? rewards[0].Object.Parent : null;
        BuyButtons.TryAddListener(Buy);
        if (informationButton) informationButton.AddListener(OpenDetails);
    }

    /// <summary>Then it comes and goes as screens do, and leaves as it was when it has been bought.</summary>
    bool IsWholeScreen => Get<UIScreen>();

    bool IsBehindOnPurchases(LegacyShopItem pack) => !purchaseHandler.IsBuying && Object.ActiveInHierarchy && !IsWholeScreen
        && shopOffers.Describe(pack)?.PurchasesLeft != Offer?.PurchasesLeft;

    void RefreshState()
    {
        if (itemState && Item != null && shopOffers.Describe(Item) is { } now) itemState.Refresh(now, CanShowPicture);
    }

    void Buy()
    {
        BuyButton_BeforeClickedCallback?.Invoke(this);
        if (Item is LiveOpsBundleShopItem && purchaseHandler.IsBuying)
            Logger.InfoCh("ShopV2", "Skipping ShopItemElemnt_LiveOps purchase as isBuying");
        else if (Offer is { IsSoldOut: false } offer)
            purchaseHandler.Buy(offer, CurrencySourceTransform, isSettled => Decided?.Invoke(isSettled), ShowWon);
    }

    void ShowWon(IReadOnlyList<BeatmapTemplate> won)
    {
        Won?.Invoke(won);
        if (this && songListElement && won.Count > 0 && Object.ActiveInHierarchy) StartRoutine(songListElement.ShowWon(Offer, won));
    }

    public void Setup(IShopItem item)
    {
        if (item.UniqueShopId != Item?.UniqueShopId) isNew = AutoTryShowRooster && (newMark || itemState) && shopScreenRoosters.IsNew(item);
        GameObjectUtils.SetActiveIfExists(newMark, isNew);
        Item = item;
        Offer = shopOffers.Describe(item);
        if (Offer != null) Offer = Offer with { Confirm = (item is TotaliserEvtBoosterShopItem boosters ? () => ConfirmBoosters(boosters) : null) + Thank, TrafficSource = TrafficSource };
        if (!IsWholeScreen) Object.Active = Offer != null;
        if (Offer is not { } offer) return;
        if (isNew) shopScreenRoosters.MarkSeen(item);
        foreach (var label in extraTitles.Prepend(title))
            if (label && Lang.HasTran(offer.Title)) label.SetLoc(offer.Title);
            else if (label) label.SetLocalisedText(offer.Title);
        foreach (var label in extraSubTitles.Prepend(subtitle)) ShowIfAny(label, offer.Subtitle);
        ShowIfAny(footer, offer.Footer);
        ShowSongCount(offer);
        ShowCurrencies(offer);
        ShowTimeToPlayOn(offer);
        if (totalSongCountText) totalSongCountText.SetLoc(shopItemLocHelper.GetSongPoolLoc(item as LegacyShopItem));
        if (songListElement) songListElement.Setup(offer);
        if (songsOfThese)
        {
            // Wishes come and go, so a box of them always says it.
            songsOfThese.Object.Active = offer.WishlistBox != null || IsDrawn(offer);
            songsOfThese.SetLoc(offer.WishlistBox != null
                ? TamberLang.GetTranslator("gacha-box-content-info-wish-list").Bind("pullCount", offer.SongCount)
                : TamberLang.GetTranslator(BringsVersions(offer) ? "shop-versions-of-these" : "shop-songs-of-these")
                    .Bind("amount", offer.SongCount));
        }
        if (newVersions)
        {
            newVersions.Object.Active = HasNewVersions(offer);
            newVersions.SetLoc(offer.Songs.Count == 1 ? "shop-new-version" : "shop-new-versions");
        }
        var hasPicture = look && look.Setup(item);
        var hidesSongs = hasPicture
            || (item as LegacyShopItem)?.GetVisuals() is { CarouselVisibility: ShopItemCarouselOptions.NeverShow };
        ShowRewards(ShowSurprises(offer) || hasPicture && !rewardsBesidePicture ? [] : offer.Rewards);
        if (rewardsBesidePicture)
            foreach (var reward in rewards) reward.Object.SetParent(hasPicture ? rewardsBesidePicture : rewardsHome, false);
        BeatmapTemplate[] covers = hidesSongs ? []
            : [.. LeaveOutOwned([.. (offer.FeaturedSongs ?? []).Concat(offer.Songs)]).DistinctBy(static song => song.Song).Take(songs.Length)];
        // Two lie on both sides of the middle, without one in front.
        var first = covers.Length == 2 && songs.Length > 2 ? 1 : 0;
        for (var i = 0; i < songs.Length; i++)
        {
            var cover = covers.ElementAtOrDefault(i - first);
            songs[i].Object.Active = cover != null;
            if (cover != null) songs[i].Setup(cover);
        }
        focusSong = item switch
        {
            FeaturedSongShopItem => offer.Songs.FirstOrDefault(),
            LegacyShopItem pack => offer.FeaturedSongs?.FirstOrDefault()
                ?? (covers.Length > 0 ? pack.GetFirstGachaBoxReward()?.GachaBox?.box.GetCuratedBeatmaps().FirstOrDefault() : null),
            _ => null,
        };
        ShowCarousel(offer);
        if (currentVenue) currentVenue.Setup(offer);
        if (seasonPremiumPassElement) seasonPremiumPassElement.Refresh();
        foreach (var season in seasonPassElements) season.TryRefresh();
        ShowPrice(offer);
        ShowTime(offer);
        if (itemState) itemState.Refresh(offer, CanShowPicture);
        ShowArrival();
        if (item is LegacyShopItem gift) dailyGiftAd.TellOffer(gift);
    }

    void ShowArrival()
    {
        isLoading = look && look.IsLoading;
        if (itemState) itemState.ShowArrival(!isLoading, isNew);
    }

    /// <summary>A picture promises what may still come. Who has all of it sees what there was.</summary>
    IReadOnlyList<BeatmapTemplate> LeaveOutOwned(IReadOnlyList<BeatmapTemplate> songs) =>
        songs.Where(song => !userBeatmaps.IsOwned(song)).ToList() is { Count: > 0 } others ? others : songs;

    /// <summary>It may give what the player has already in another difficulty.</summary>
    bool HasNewVersions(ShopOffer offer) => (offer.PossibleSongs ?? offer.Songs).Any(song => !userBeatmaps.IsOwned(song) && userBeatmaps.IsNewVersion(song));

    /// <summary>It may give one song in several difficulties, or in another than is owned: fewer songs than it would promise.</summary>
    bool BringsVersions(ShopOffer offer) => HasNewVersions(offer) || offer.SongCount > 1
        && (offer.PossibleSongs ?? offer.Songs).Distinct().Where(song => !userBeatmaps.IsOwned(song))
            .GroupBy(static song => song.Song).Any(static versions => versions.Count() > 1);

    /// <summary>Luck only picks among those that the player hasn't got: if all of these come, there is nothing to say.</summary>
    bool IsDrawn(ShopOffer offer) =>
        offer.SongCount > 0 && offer.SongCount < offer.Songs.Distinct().Count(song => !userBeatmaps.IsOwned(song));

    void ShowSongCount(ShopOffer offer)
    {
        if (!songCount) return;
        var hasVersions = BringsVersions(offer);
        var (isOne, isDeluxe) = (offer.SongCount == 1, offer.IsDeluxe);
        songCount.Object.Active = offer.SongCount > 0;
        songCount.SetLoc(TamberLang
            .GetTranslator(offer.WishlistBox != null ? "shopitem-gachabox-totalwishlist"
                : totalSongPullsTextLocId != "" ? totalSongPullsTextLocId : (isOne, hasVersions, IsDrawn(offer)) switch
                {
                    (true, true, true) => "shop-one-random-version",
                    (true, true, false) => "shop-one-song-version",
                    (true, false, true) => "shop-one-random-song",
                    (true, false, false) => "shop-one-song",
                    // The covers beside it would be taken for those that come.
                    (false, true, true) => "shop-random-versions",
                    (false, true, false) => "shop-song-versions",
                    (false, false, true) => "shop-random-songs",
                    _ => "shop-songs",
                })
            .Bind("amount", offer.SongCount)
            .Bind("songText", Lang.Tran(isOne ? "gacha-box-content-info-cards-songLoc" : "gacha-box-content-info-cards-songsLoc"))
            .Bind("boxText", Lang.Tran((isDeluxe, isOne) switch
            {
                (true, true) => "gacha-box-content-info-cards-deluxeBoxLoc",
                (true, false) => "gacha-box-content-info-cards-deluxeBoxesLoc",
                (false, true) => "gacha-box-content-info-cards-boxLoc",
                _ => "gacha-box-content-info-cards-boxesLoc",
            })));
    }

    void ShowCurrencies(ShopOffer offer)
    {
        List<CurrencyRewardTemplate> currencies = [.. offer.Rewards.OfType<CurrencyRewardTemplate>().Where(IsSomething)];
        foreach (var companion in firstCurrencyRewardObjects) companion.Active = currencies.Count > 0;
        foreach (var element in extraFirstCurrencyRewards) Show(element, 0);
        for (var i = 0; i < otherCurrencyRewards.Length; i++) Show(otherCurrencyRewards[i], i + 1);

        void Show(CostElement element, int index)
        {
            element.Object.Active = index < currencies.Count;
            if (index < currencies.Count) element.Initialise(currencies[index]);
        }
    }

    void ShowTimeToPlayOn(ShopOffer offer)
    {
        if (!hardGatePassTime) return;
        var time = offer.Rewards.OfType<HardGatePassRewardTemplate>().FirstOrDefault()?.duration ?? default;
        hardGatePassTime.Object.Active = time > TimeSpan.Zero;
        if (time > TimeSpan.Zero) hardGatePassTime.SetTimeText(time);
    }

    void ShowCarousel(ShopOffer offer)
    {
        if (!songCarousel) return;
        songCarousel.Object.Active = offer.CarouselSongs.Count > 0;
        songCarousel.PreviewActiveSongs = hasAudioFocus;
        if (offer.CarouselSongs.Count == 0) return;
        songCarousel.Setup(LeaveOutOwned(offer.CarouselSongs), look ? look.HandleSongCarouselSongChanged : null);
        // The look has just gone back to the offer's own colours.
        if (look && songCarousel.CurrentBeatmap is { } current) look.HandleSongCarouselSongChanged(current);
    }

    void ConfirmBoosters(TotaliserEvtBoosterShopItem boosters)
    {
        var count = boosters.BoosterCount > 0 ? boosters.BoosterCount
            : Offer?.Rewards is [CurrencyRewardTemplate main, ..] ? main.Amount : 0;
        // The tour shows them itself, wherever it was opened.
        if (mainMenuModel.ActiveTab == MainMenuModel.Tab.Shop)
            toasterManager.AddToQueue(TamberLang.GetTranslator(toasterTitleLoc).ToString(),
                TamberLang.GetTranslator(toasterMessageLoc).Bind("BoostCount", count).ToString(), customImage: toasterImage);
    }

    static void ShowIfAny(TamberText? label, string text)
    {
        if (!label) return;
        label.Object.Active = text != "";
        label.SetLocalisedText(text);
    }

    static bool IsSomething(BaseRewardTemplate reward) =>
        reward is not CurrencyRewardTemplate money || money is { Currency: not null, Amount: > 0 };

    void ShowRewards(IReadOnlyList<BaseRewardTemplate> contents)
    {
        List<RewardTemplateWrapper> stacks = [];
        foreach (var reward in contents.Where(IsSomething))
            if (!stacks.Exists(stack => stack.TryAddToCount(reward))) stacks.Add(RewardTemplateWrapper.Create(reward));
        if (rewardsRow) rewardsRow.Object.LocalScale = Vector3.One * Math.Min(1, roomForRewards / Math.Max(1, stacks.Count));
        rewards = Fill(rewards, stacks);
    }

    bool ShowSurprises(ShopOffer offer)
    {
        if (surprises.Length == 0) return false;
        List<RewardTemplateWrapper> possible = offer.Rewards is not [CosmeticGachaBoxRewardTemplate surprise] ? []
            : [.. cosmeticRewards.GetContentToBeRewarded(surprise)
                .Select(static prize => RewardTemplateWrapper.Create(TransactionStepRewarderHelper.ToReward(prize)))];
        surprises[0].Object.Parent!.Active = possible.Count > 0;
        surprises = Fill(surprises, possible);
        return possible.Count > 0;
    }

    RewardElement[] Fill(RewardElement[] elements, List<RewardTemplateWrapper> stacks)
    {
        while (elements.Length > 0 && elements.Length < stacks.Count)
            elements = [.. elements, vantorFactory.InstantiateFromPrefab(elements[^1], elements[^1].Object.Parent)!];
        for (var i = 0; i < elements.Length; i++)
        {
            elements[i].Object.Active = i < stacks.Count;
            if (i < stacks.Count) elements[i].Setup(stacks[i]);
        }
        return elements;
    }

    void ShowPrice(ShopOffer offer)
    {
        if (soldOut) soldOut.Active = offer.IsSoldOut;
        if (purchasesRemaining)
        {
            // On a small tile, once goes without saying, but not once a day: what comes back looks as if it never ran out.
            (purchasesRemainingSign ? purchasesRemainingSign : purchasesRemaining.Object).Active =
                !offer.IsSoldOut && offer.PurchaseLimit > (showPurchasesRemainingTextInline || offer.Returns != null ? 0 : 1);
            purchasesRemaining.SetLoc(TamberLang
                .GetTranslator(showPurchasesRemainingTextInline ? "shop-purchases-remaining-long" : "shop-purchases-remaining-short")
                .Bind("remaining", offer.PurchasesLeft ?? 0).Bind("total", offer.PurchaseLimit));
        }
        foreach (var button in BuyButtons) ShowPrice(offer, button);
    }

    static void ShowPrice(ShopOffer offer, UIButtonText button)
    {
        button.Object.Active = !offer.IsSoldOut;
        if (offer.Product is { SkuDetails: { } sku }) button.ShowPrice(sku.LocalisedPrice);
        else button.ShowPrice(offer.Cost?.currency, offer.Cost?.amount ?? 0);
        if (offer is { Cost.amount: > 0 and var cost, UsualCost: { } usual } && cost != usual)
            button.SetLoc(TamberLang.GetTranslator("songleaderboard-discounted-price-cost").Bind("oldcost", usual).Bind("cost", cost));
        if (offer.WatchFirst != null) button.SetLoc("watch-ad");
        // The player has it already: nothing is claimed with it.
        if (offer.Use != null) button.SetLoc("price-free");
    }

    void ShowTime(ShopOffer offer)
    {
        if (!timeElement) return;
        var end = offer.IsSoldOut ? offer.Returns : offer.HidesEnd ? null : offer.End;
        if (end - kestrineTime.Timestamp >= longestCountdown) end = null;
        if (offer.IsSoldOut) timeElement.Show(end, "shop-back-in");
        else timeElement.Show(end, offer.EndLoc, offer.Hurry);
    }

    /// <summary>What comes back can be bought at once.</summary>
    protected override void OnUpdate()
    {
        if (isLoading) ShowArrival();
        if (Offer is { HasChanged: { } hasChanged, Item: { } gift } && hasChanged()) Setup(gift);
        else if (Offer is { IsSoldOut: true, Returns: { } back, Item: { } item } && kestrineTime.Timestamp > back) Setup(item);
    }

    void OpenDetails()
    {
        if (Offer is not ({ Item: PremiumSeasonPassShopItem } or { IsSoldOut: false })) return;
        PauseCarousel(true);
        shopItemDialogs.Open(Offer.Item);
    }

    /// <summary>Who comes back from the details finds the song that they left.</summary>
    void PauseCarousel(bool pause)
    {
        if (songCarousel) songCarousel.PauseBehaviour(pause);
        if (seasonPremiumPassElement) seasonPremiumPassElement.PauseCarouselBehaviour(pause);
    }

    public void HandleAudioFocusStart()
    {
        hasAudioFocus = true;
        if (seasonPremiumPassElement) seasonPremiumPassElement.SetAudioFocus(true);
        if (HasCarousel) songCarousel!.SetAudioFocus(true);
        else if (focusSong?.Song is { } song) appMusicSelector.SelectMusic(song);
    }

    public void HandleAudioFocusEnd()
    {
        hasAudioFocus = false;
        if (seasonPremiumPassElement) seasonPremiumPassElement.SetAudioFocus(false);
        if (songCarousel) songCarousel.SetAudioFocus(false);
        playSongScreenController.PlayCurrentSong();
    }
}

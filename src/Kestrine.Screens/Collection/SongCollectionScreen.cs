using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Tutorials;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;
using Kestrine.Screens.Rewards;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.Collection;

/// <summary>
/// The collection, a sheet over the home screen: the player's songs, those still to be won, the wishlist, and the cases that contain songs.
/// </summary>
public sealed class SongCollectionScreen : UIDialog, IBackButtonHandler
{
    public readonly record struct SongCollectionShown(bool Visible);

    /// <summary>Sent when the collection begins to appear.</summary>
    public readonly record struct SongCollectionWantsToShow;

    /// <summary>A label for the number of the player's songs.</summary>
    public sealed class SongUnlockSetting
    {
        [Authored] public TamberText? text = null;
        /// <summary>Whether the label also shows how many songs there are in all.</summary>
        [Authored] public bool showSongUnlockedOutOf = false;
    }

    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly SongCollectionFilterController filterController = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly UserRoostersClient userRoosters = null!;
    [Inject] readonly FlyingCurrencies flyingCurrencies = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly Signal<FtueTriggerEvent> ftueTriggers = null!;
    [Inject] readonly Signal<SongCollection_ClearSearchEvent> clearSearch = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popup = null!;
    [Inject] readonly Signal<FtueStateInvalidatedEvent> ftueStateInvalidated = null!;
    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject(Optional = true)] readonly Signal<TrackAppViewSessionEvent>? trackAppView = null;

    [Authored] SongCollection_SongListFiller? songListFiller = null;
    [Authored] SongCollection_WishListFiller? wishList = null;
    [Authored] CaseInventoryList? caseInventory = null;
    [Authored] WishlistProgressElement? wishlistProgressElement = null;
    /// <summary>
    /// The pages "SongList", "WishList" and "CaseInventory"; "openingWishlistBox…" while the player is asked for more wishes;
    /// "showingWishlistRelatedOnly" to hide buttons that lead elsewhere; "SongCollectionVisible" from the start of the entrance until the
    /// collection closes.
    /// </summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] UIButton[] showSongListButtons = [];
    [Authored] UIButton[] showWishListButtons = [];
    [Authored] UIButton[] showCasesInventoryButtons = [];
    [Authored] UIButton[] backButtons = [];
    [Authored] UIButton? autoFillWishlistButton = null;
    [Authored] SongUnlockSetting[] songUnlockCountLabels = [];
    [Authored] SongCollection_DeluxeFilterToggle? deluxeFilterToggle = null;
    /// <summary>The id that triggers tutorials on the first wishlist box.</summary>
    [Authored] string openingWishlistBoxTrigger = "";

    string page = "";
    bool isOpeningWishlistBox, showsOnlyWishes;

    public override string AnalayticsTrackingName => "SongCollection";
    /// <summary>
    /// Whether the back button is ignored. On while a wishlist box needs more wishes, so that the player doesn't leave by accident, but
    /// only by a button on the screen.
    /// </summary>
    public bool BackButtonBlocked { get; set; }

    [Inject]
    void Listen(Signal<LikedBeatmapsUpdatedEvent> likedBeatmapsUpdated, Signal<SongCollectionDataChanged> dataChanged)
    {
        foreach (var button in showSongListButtons)
            button.AddListener(() =>
            {
                // While the song list is open, its own button scrolls it to the top.
                if (page == "SongList") ScrollSongCollectionToTop();
                ShowSongList();
            });
        foreach (var button in showWishListButtons) button.AddListener(ShowWishList);
        foreach (var button in showCasesInventoryButtons) button.AddListener(ShowCasesInventory);

        // Each tab's button removes the temporary filter, so that the songs' tab shows all songs that pass the player's own filters.
        foreach (var button in (UIButton[])[.. showSongListButtons, .. showWishListButtons, .. showCasesInventoryButtons])
            button.AddListener(filterController.EndTemporaryFilter);

        AddExits(backButtons);
        autoFillWishlistButton.TryAddListener(OfferToAutoFillWishlist);
        if (songListFiller)
        {
            songListFiller.OnLikeAdded = FlyHeart;
            songListFiller.OnLikeRemoved = ShowWishes;
        }

        likedBeatmapsUpdated.Add(_ => UpdateWishListBoxStates(), this);
        dataChanged.Add(_ => UpdateSongCount(), this);
        eventBus.AddListener<BeatmapPurchasedSequenceEnded>(_ => UpdateSongCount(), Object);
    }

    public void Setup(bool openingWishlistBox, bool onlyShowWishlistRelated = false)
    {
        isOpeningWishlistBox = openingWishlistBox;
        BackButtonBlocked = openingWishlistBox;
        showsOnlyWishes = onlyShowWishlistRelated;
        if (state) state.Setup();
        SetState("openingWishlistBox", openingWishlistBox);
        SetState("showingWishlistRelatedOnly", onlyShowWishlistRelated);
        // A player who has all songs has nothing left to wish for.
        foreach (var button in showWishListButtons) button.Object.Active = likedBeatmapsSystem.CanShowShowWishlistBoxDisplay();
        foreach (var button in showCasesInventoryButtons) button.Object.Active = !onlyShowWishlistRelated;
        // Deluxe songs can't be wished for.
        if (deluxeFilterToggle) deluxeFilterToggle.OverrideDeluxeToggleBarVisibility(!openingWishlistBox);
        ShowSongList();
        UpdateWishListBoxStates();
        UpdateSongCount();
        if (State == ScreenState.Active) TeachWishlistBox();
    }

    /// <summary>
    /// Starts the tutorial on wishlist boxes. Called after the collection's entrance, since any dialog that opens ends a tutorial.
    /// </summary>
    void TeachWishlistBox()
    {
        if (isOpeningWishlistBox && openingWishlistBoxTrigger != "")
            ftueTriggers.Dispatch(new(FtueTriggerEventType.OnTriggerableEntered, openingWishlistBoxTrigger));
    }

    /// <summary>Shows how many songs the player has in all, whatever the filters.</summary>
    public void UpdateSongCount()
    {
        var owned = userBeatmaps.UnlockedSongsWithoutFtueSongs.Count();
        foreach (var label in songUnlockCountLabels)
            ShowSongCount(label.text, owned, label.showSongUnlockedOutOf ? CalculateTotalNumSongs() : null);
    }

    /// <summary>
    /// Returns the number of songs that the player has or can win in the campaign. Songs of a season are counted only if the player has
    /// them.
    /// </summary>
    public int CalculateTotalNumSongs() => userBeatmaps.UnlockedSongsWithoutFtueSongs
        .Union(campaignSongsSystem.GetUnownedBeatmapsInUserCampaignEnumerable().Select(static beatmap => beatmap.Song)).Count();

    /// <summary>Shows a text like "3 of 72 songs", or only the first number if <paramref name="outOf"/> is null.</summary>
    internal static void ShowSongCount(TamberText? label, int owned, int? outOf)
    {
        if (outOf is not { } max) UIUtils.TrySetLoc(label, owned);
        else UIUtils.TrySetLoc(label, TamberLang.GetTranslator("song-collection-total-out-of").Bind("total", owned).Bind("max", max));
    }

    public void ScrollSongCollectionToTop()
    {
        if (songListFiller) songListFiller.ScrollToTop();
    }

    public void ShowSongList() => ShowPage("SongList");

    /// <summary>Reports whether the genres or all songs are shown. Called by templates that have a separate tab for the genres.</summary>
    public void OnSongTagListToggleChanged(UIToggle.ToggleChangedState change) =>
        trackAppView?.Dispatch(new(change.NowOn ? "SongTagsScreen" : "AllSongsScreen"));

    public void ShowWishList()
    {
        // If the page isn't open yet, it refreshes itself when it opens.
        if (page == "WishList" && wishList) wishList.RefreshWishList();
        ShowPage("WishList");
        trackAppView?.Dispatch(new("WishList"));
    }

    public void ShowCasesInventory()
    {
        if (page == "CaseInventory" && caseInventory) caseInventory.Setup();
        ShowPage("CaseInventory");
        trackAppView?.Dispatch(new("CasesInventory"));
        foreach (var entry in gameConfig!.CaseSettings.allCardBoxes)
            if (casesSystem.GetCaseStateForUI(entry) is not CasesSystem.CaseStateUI.CanAdd and var caseState)
                analytics.TrackEvent(analytics.GetEvent(AppViewEvent)
                    .Add(app_funnel_page, $"{LockedCardsPrefix}{entry.card?.idLabel}-{caseState}"));
    }

    void ShowPage(string shown)
    {
        page = shown;
        foreach (var name in (string[])["SongList", "WishList", "CaseInventory"]) SetState(name, name == shown);
    }

    void SetState(string name, bool isOn)
    {
        if (state) state[name] = isOn;
    }

    void UpdateWishListBoxStates()
    {
        var isReady = likedBeatmapsSystem.HasEnoughLikedSongsToOpen();
        SetState("openingWishlistBoxReady", isOpeningWishlistBox && isReady);
        SetState("openingWishlistBoxNeedsMore", isOpeningWishlistBox && !isReady);
    }

    void OfferToAutoFillWishlist() => popup.Dispatch(new()
    {
        TitleLoc = TamberLang.GetTranslator("wishlist-autofill-title"), DescriptionLoc = TamberLang.GetTranslator("wishlist-autofill-desc"),
        ButtonALoc = TamberLang.GetTranslator("wishlist-autofill-cancel"),
        ButtonBLoc = TamberLang.GetTranslator("wishlist-autofill-yes"), ActionB = AutoFillWishlist, ActionBAfterClose = true,
        DisableBlurBackground = true, AnalayticsTrackingName = "wishlist_autofill_dialog",
    });

    /// <summary>
    /// Adds random songs until the wishlist is long enough for the wishlist box. Then closes the collection, so that the box can be opened.
    /// </summary>
    void AutoFillWishlist()
    {
        analytics.TrackEvent(analytics.GetEvent(AppViewEvent).Add(app_funnel_page, "wishlist_autofill_dialog_auto_fill_yes"));
        if (likedBeatmapsSystem.CreateAuditToAutoFillWishlistSongs(MorvicRandom.CreateFromDate(Time.UtcNow)) is not { } audit) return;
        morvicClient.Execute(audit);
        ftueTriggers.Dispatch(new(FtueTriggerEventType.OnWishlistLikeSkipped));
        TryClose();
    }

    void FlyHeart(BeatmapTemplate beatmap, UIRect likeSource)
    {
        if (wishlistProgressElement && gameConfig!.SongCollectionSettings.HeartFlyingCurrency is { } heart && !userBeatmaps.IsOwned(beatmap)
            && requirements.IsRequirementsMet(gameConfig.FtueConfig.showWishlistInSongCollectionReq))
            flyingCurrencies.AnimateCurrency(new()
            {
                FlyingCurrencyDefinition = heart, Source = likeSource, Destination = wishlistProgressElement.HeartFlyToLocation,
                OnComplete = ShowWishes,
            });
        else ShowWishes();
    }

    void ShowWishes()
    {
        if (this && wishlistProgressElement) wishlistProgressElement.UpdateValues(instant: false);
    }

    public bool OnBackButton()
    {
        if (BackButtonBlocked || !CanClose()) return true;
        Close();
        return false;
    }

    protected override AudioTrigger? GetOpenPopupSound() => gameConfig!.Audio.UIOverlayCollectionAppear;
    protected override AudioTrigger? GetClosePopupSound() => gameConfig!.Audio.UIOverlayCollectionDisappear;

    protected override IEnumerator TransitionIn()
    {
        if (gameConfig!.Audio.CollectionTabExpand is { } sound) eventBus.Fire(new PostAudioTrigger(sound));
        eventBus.Fire(new SongCollectionWantsToShow());
        SetState("SongCollectionVisible", true);
        return base.TransitionIn();
    }

    protected override IEnumerator TransitionOut()
    {
        SetState("SongCollectionVisible", false);
        return base.TransitionOut();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (songListFiller && requirements.IsRequirementsMet(gameConfig!.FtueConfig.songCollectionScrollUpAnimationReq))
            songListFiller.StartFtueScrollInAnimation();
        ftueStateInvalidated.Dispatch(default);
        eventBus.Fire(new SongCollectionShown(true));
        ftueTriggers.Dispatch(new(FtueTriggerEventType.OnSongCollectionOpened));
        TeachWishlistBox();
    }

    /// <summary>Resets the collection, however it was closed. The order that the player has chosen is kept.</summary>
    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        if (songListFiller) songListFiller.SetCurrentPreviewingBeatmap(null);
        if (playSongScreenController.Active) playSongScreenController.PlayCurrentSong();
        // A player who came only for the wishlist hasn't seen their own songs.
        if (!showsOnlyWishes) userRoosters.SetSeen(UserBeatmaps.GetRoosterQueryForAllSongs());
        filterController.ClearFilters();
        clearSearch.Dispatch(default);
        ftueStateInvalidated.Dispatch(default);
        eventBus.Fire(new SongCollectionShown(false));
        ftueTriggers.Dispatch(new(FtueTriggerEventType.OnSongCollectionClosed));
    }
}

using System.Collections;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Collection;

/// <summary>
/// Opens the collection: for the player, or for a caller that needs the player to choose songs and is told when the collection has closed.
/// </summary>
public sealed class SongCollectionController : IDiDestroyedHandler
{
    public enum Style { Toggle, WantsShow, WantsHide }

    public readonly record struct ShowSongCollectionEvent(Style style);

    public readonly record struct JumpToSongCollectionEvent
    {
        public SongCollectionFilterType FilterTypeToSet { get; init; }
        /// <summary>Filters that replace the active ones.</summary>
        public IReadOnlyList<SongCollectionFilter>? FiltersToSet { get; init; }
        public BeatmapVariantType? BeatmapVariantTypeToSet { get; init; }
        public Action? OnCloseCustomCallback { get; init; }
        /// <summary>Whether the player is asked to like as many songs as a wishlist box needs.</summary>
        public bool OpeningWishlistBox { get; init; }
        /// <summary>
        /// Whether the collection is already open, and only its list changes. The caller that opened it still waits for the player's
        /// choice.
        /// </summary>
        public bool KeepPreviousSettings { get; init; }
        /// <summary>Whether the player comes only for the wishlist. If so, buttons that lead elsewhere are hidden.</summary>
        public bool OnlyShowWishlistRelated { get; init; }
        /// <summary>The container that holds the collection until it closes. Null for the layer of the dialogs.</summary>
        public UIRect? UiContainer { get; init; }
    }

    /// <summary>
    /// Opens the collection, filtered by the first of the genres that has a filter. If no genre has a filter, all songs are shown.
    /// </summary>
    public readonly record struct JumpToSongTagListEvent(IReadOnlyList<SongTag>? songTags);

    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly ShopItemDialogs shopItemDialogs = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly SongCollectionFilterController filterController = null!;
    [Inject] readonly SongCollectionFilterModel filterModel = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly HomePopups homePopups = null!;
    [Inject] readonly Signal<ShowSongCollectionEvent> showSongCollection = null!;
    [Inject(Optional = true)] readonly Signal<TrackAppViewSessionEvent>? trackAppView = null;

    SongCollectionScreen? screen;
    /// <summary>The request for which the collection opens.</summary>
    JumpToSongCollectionEvent opening;
    /// <summary>Callbacks that run after the collection has closed.</summary>
    Action? closed;

    /// <summary>Whether the collection is loading, visible or closing.</summary>
    public bool IsShowingSongCollection { get; private set; }
    bool hasBought;
    bool IsUnderWay => IsShowingSongCollection && !(screen && screen.CanClose());
    bool IsLeaving => screen && screen.State is ScreenState.TransitioningOut or ScreenState.Inactive;

    [Inject]
    void Listen(Signal<BuyShopItemHelperEvent> bought)
    {
        bought.Add(_ => hasBought = true);
        eventBus.AddListener<JumpToSongCollectionEvent>(OnJumpToSongCollection);
        eventBus.AddListener<SongTagListItemSelectedEvent>(OnSongTagSelected);
        eventBus.AddListener<JumpToSongTagListEvent>(OnJumpToSongTagList);
        showSongCollection.Add(OnHandleShowSongCollectionEvent);
    }

    public void OnDiDestroyed()
    {
        eventBus.RemoveListener<JumpToSongCollectionEvent>(OnJumpToSongCollection);
        eventBus.RemoveListener<SongTagListItemSelectedEvent>(OnSongTagSelected);
        eventBus.RemoveListener<JumpToSongTagListEvent>(OnJumpToSongTagList);
        showSongCollection.Remove(OnHandleShowSongCollectionEvent);
    }

    /// <summary>Opens the collection with the regular or the deluxe songs, whichever the player saw last.</summary>
    public void Show() => OnJumpToSongCollection(new() { BeatmapVariantTypeToSet = filterModel.VariantTypeFilter });

    public void StopShowingSongCollectionScreen() => showSongCollection.Dispatch(new(Style.WantsHide));

    void OnHandleShowSongCollectionEvent(ShowSongCollectionEvent request)
    {
        if (IsUnderWay)
        {
            var comesAnyway = request.style == (IsLeaving ? Style.WantsHide : Style.WantsShow);
            if (!comesAnyway) coroutineRunner.StartCoroutine(Afterwards(() => OnHandleShowSongCollectionEvent(request)));
        }
        else if (screen)
        {
            if (request.style != Style.WantsShow) screen.Close();
        }
        else if (request.style != Style.WantsHide)
        {
            coroutineRunner.StartCoroutine(ShowUntilClosed(opening));
            opening = default;
        }
    }

    /// <summary>Runs a request after the current transition, which can't be reversed midway.</summary>
    IEnumerator Afterwards(Action request)
    {
        while (IsUnderWay) yield return null;
        request();
    }

    void OnSongTagSelected(SongTagListItemSelectedEvent selected) => GoToSongTagFilteredList(selected.SongTag);

    /// <summary>Switches a genre's filter on or off if the collection is open. Otherwise opens the collection with this filter.</summary>
    public void GoToSongTagFilteredList(SongTag? genre)
    {
        Track(genre);
        if (FindFilter(genre) is not { } filter) return;
        if (IsShowingSongCollection) filterController.ToggleFilter(filter, enableMultiFilters: false);
        else OnJumpToSongCollection(new() { FiltersToSet = [filter] });
    }

    void OnJumpToSongTagList(JumpToSongTagListEvent jump)
    {
        if (jump.songTags is not { Count: > 0 } tags) return;
        var first = tags.FirstOrDefault(tag => tag.GetGenreTemplate(gameConfig) is { showInSongCollectionList: true });
        Track(first);
        OnJumpToSongCollection(new() { FiltersToSet = FindFilter(first) is { } genre ? [genre] : [] });
    }

    SongCollectionFilter? FindFilter(SongTag? genre) =>
        genre == null ? null : gameConfig.SongCollectionSettings.Filters.Find(filter => filter.songTag == genre);

    void Track(SongTag? genre)
    {
        if (genre != null) trackAppView?.Dispatch(new($"SongTagScreen_{genre.id}"));
    }

    void OnJumpToSongCollection(JumpToSongCollectionEvent jump)
    {
        if (IsUnderWay)
        {
            coroutineRunner.StartCoroutine(Afterwards(() => OnJumpToSongCollection(jump)));
            return;
        }

        filterController.SetVariantTypeFilter(jump.BeatmapVariantTypeToSet);
        // If the player comes only for the wishlist, the filter isn't temporary: they have no use for other songs, and no button to remove
        // it.
        if (jump.FilterTypeToSet != SongCollectionFilterType.NA)
            filterController.EnableFilter(jump.FilterTypeToSet, isTemporary: !jump.OnlyShowWishlistRelated);
        if (jump.FiltersToSet != null) filterController.ClearFilters();
        foreach (var filter in jump.FiltersToSet ?? []) filterController.EnableFilter(filter, enableMultiFilters: true);
        closed += jump.OnCloseCustomCallback;

        if (!screen)
        {
            opening = jump;
            showSongCollection.Dispatch(new(Style.WantsShow));
            return;
        }

        MoveInto(jump.UiContainer);
        if (jump.KeepPreviousSettings) screen.ShowSongList();
        else screen.Setup(jump.OpeningWishlistBox, jump.OnlyShowWishlistRelated);
    }

    void MoveInto(UIRect? container)
    {
        if (screen && container && screen.Object.Parent != container.Object)
            screen.Object.SetParent(container.Object, keepWorldPlacement: false);
    }

    /// <summary>Shows an offer. After a purchase, the collection closes, since the home screen shows what was bought.</summary>
    public void ShowOffer(IShopItem offer) => coroutineRunner.StartCoroutine(ShowOfferCoroutine(offer));

    IEnumerator ShowOfferCoroutine(IShopItem offer)
    {
        hasBought = false;
        yield return shopItemDialogs.ShowForSong(offer);
        // The home screen may also be showing other popups than the purchase, such as one that waits for the player's wishes.
        if (hasBought && homePopups.IsShowing) StopShowingSongCollectionScreen();
    }

    IEnumerator ShowUntilClosed(JumpToSongCollectionEvent jump)
    {
        IsShowingSongCollection = true;
        yield return screenManager.ShowDialog<SongCollectionScreen>(loaded =>
        {
            screen = loaded;
            MoveInto(jump.UiContainer);
            screen.Setup(jump.OpeningWishlistBox, jump.OnlyShowWishlistRelated);
        });
        MoveInto(gameCanvas.DialogLayer);
        IsShowingSongCollection = false;
        screen = null;
        var waiting = closed;
        closed = null;
        waiting?.Invoke();
    }
}

using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.MusicKit;
using Quillon.UI.Lists;

namespace Kestrine.Screens.Collection;

/// <summary>A row of places for songs. Null for an empty place.</summary>
public sealed class SongCollection_WishListItemData(SongCollection_WishListFiller provider, BeatmapTemplate?[] beatmaps)
{
    public SongCollection_WishListFiller Provider { get; } = provider;
    public BeatmapTemplate?[] Songs { get; } = beatmaps;
}

/// <summary>Lists the songs that the player wishes for. Wishlist boxes give songs from this list.</summary>
public sealed class SongCollection_WishListFiller : TamberListFiller<SongCollection_WishList_SongRowItem, SongCollection_WishListItemData>
{
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;
    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly UserCases userCases = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly SongLikes songLikes = null!;
    [Inject] readonly EventBus eventBus = null!;

    [Authored] TamberText? descriptionTranslation = null;
    /// <summary>Says how many cards the player still needs for the next wishlist box, since wishes alone don't bring a box.</summary>
    [Authored] TamberText? wayToBox = null;
    [Authored] MusicKitButton? musicKitButton = null;

    int SongsPerRow => prefab!.PlaceCount;

    [Inject]
    void Listen(Signal<LikedBeatmapsUpdatedEvent> likedBeatmapsUpdated) => likedBeatmapsUpdated.Add(_ => ShowDescription(), this);

    protected override void OnEnabled() => RefreshWishList();

    /// <summary>
    /// Shows a place for each song that a wishlist box needs. If these are full, adds empty places while there are songs left to wish for.
    /// </summary>
    public void RefreshWishList()
    {
        List<BeatmapTemplate> unowned = [.. campaignSongsSystem.GetUnownedBeatmapsInUserCampaignEnumerable()];
        var liked = unowned.FindAll(likedBeatmapsSystem.IsLikedBeatmap);
        var required = likedBeatmapsSystem.GetTotalRequiredLikedBeatmapsForBoxSlot();
        var places = required > liked.Count ? required : Math.Min(unowned.Count, liked.Count + SongsPerRow - liked.Count % SongsPerRow);
        Setup([.. Enumerable.Range(0, places).Select(liked.ElementAtOrDefault).Chunk(SongsPerRow)
            .Select(row => new SongCollection_WishListItemData(this, row))]);
        SetDirty();
        ShowDescription();
        UIUtils.TrySetLoc(wayToBox, DescribeWayToBox());
        if (musicKitButton) musicKitButton.UpdateState();
    }

    /// <summary>Says how many songs a wishlist box needs, or that all songs on the wishlist are already in other boxes.</summary>
    void ShowDescription()
    {
        var required = likedBeatmapsSystem.GetTotalRequiredLikedBeatmapsForBoxSlot();
        var text = likedBeatmapsSystem.AreAllWishesInBoxes() ? "wishlist-all-in-boxes"
            : required < 2 ? "wishlist-list-description-one"
            : "wishlist-list-description";
        UIUtils.TrySetLoc(descriptionTranslation, TamberLang.GetTranslator(text).Bind("num", required).Bind("s", required < 2 ? "" : "s"));
    }

    TamberLangTranslator? DescribeWayToBox()
    {
        var wishes = Array.Find(gameConfig.CardBoxes, static entry => entry.card is { GiveLikedSong: true });
        return !casesSystem.CanGetMoreCasesOfType(wishes) ? null : TamberLang.GetTranslator("wishlist-cards-left")
            .Bind("count", userCases.GetCardCountRequiredToOpenCase(wishes) - userCases.GetCardCountForCase(wishes));
    }

    public void ScrollToTop()
    {
        if (GetFlowList().Initialized) GetFlowList().GoToStart();
    }

    /// <summary>Handles a tap on a place. An empty place leads to the songs that can fill it.</summary>
    public void WishListElementSelected(WishListElement element)
    {
        if (element.Song == null)
            eventBus.Fire(
                new SongCollectionController.JumpToSongCollectionEvent
                {
                    FilterTypeToSet = SongCollectionFilterType.UnownedSongs, KeepPreviousSettings = true,
                });
    }

    public void WishListElementToggleLiked(WishListElement element) => songLikes.Toggle(element.Song!);
}

public sealed class SongCollection_WishList_SongRowItem : BaseListItem<SongCollection_WishListItemData>
{
    [Authored] WishListElement[] elements = [];

    public int PlaceCount => elements.Length;

    public override void Refresh()
    {
        for (var i = 0; i < elements.Length; i++)
        {
            var isPlace = i < Config?.Songs.Length;
            elements[i].Object.Active = isPlace;
            if (isPlace)
                elements[i].Setup(Config!.Songs[i], Config.Provider.WishListElementSelected, Config.Provider.WishListElementToggleLiked);
        }
    }
}

/// <summary>A place on the wishlist. A song whose heart was removed stays visible, so that an accidental tap can be undone.</summary>
public sealed class WishListElement : UIElement
{
    [Inject] readonly UserLikedBeatmaps userLikedBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;

    [Authored] FlowMultiToggle uiState = null!;
    [Authored] UIButton selectSongButton = null!;
    [Authored] UIButton toggleLikeButton = null!;
    [Authored] SongInfoElement songInfoElement = null!;

    Action<WishListElement>? onSelected, onLikeToggled;

    public BeatmapTemplate? Song { get; private set; }

    [Inject]
    void Listen(Signal<LikedBeatmapsUpdatedEvent> likedBeatmapsUpdated)
    {
        selectSongButton.AddListener(() => onSelected?.Invoke(this));
        toggleLikeButton.AddListener(() => onLikeToggled?.Invoke(this));
        likedBeatmapsUpdated.Add(_ => uiState["IsLiked"] = userLikedBeatmaps.IsLikedBeatmap(Song), this);
    }

    public void Setup(BeatmapTemplate? beatmap, Action<WishListElement> onSelected, Action<WishListElement> onLikeToggled)
    {
        Song = beatmap;
        this.onSelected = onSelected;
        this.onLikeToggled = onLikeToggled;
        uiState.Setup();
        uiState["HasSong"] = campaignSongsSystem.IsUserPlayable(beatmap);
        uiState["IsLiked"] = userLikedBeatmaps.IsLikedBeatmap(beatmap);
        if (beatmap != null) songInfoElement.Setup(beatmap);
    }
}

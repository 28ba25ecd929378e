using System.Collections;
using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.Sound;
using Kestrine.Screens.Home;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Rewards;
using Quillon.UI.Lists;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.Collection;

/// <summary>
/// Lists all songs that the player may see: first their own, then those that record boxes may contain, then those of later venues, and so
/// on.
/// </summary>
public sealed class SongCollection_SongListFiller
    : TamberListFiller<BaseListItem<SongCollection_SongListItemData>, SongCollection_SongListItemData>
{
    const float FtueScrollSecondsPerRow = 0.05f;

    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly SongLikes songLikes = null!;
    [Inject] readonly SongCollectionFilterModel filterModel = null!;
    [Inject] readonly SongCollectionFilterController filterController = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly SongCollectionController songCollectionController = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly UserLikedBeatmaps likedBeatmaps = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly LiveOpsBundlesSystem liveOpsBundlesSystem = null!;
    [Inject] readonly ThemedBoxesShopSystem themedBoxesShopSystem = null!;
    [Inject] readonly FeaturedSongSystem featuredSongSystem = null!;
    [Inject] readonly LeaderboardEventBundleBoxSystem showdownBoxSystem = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly Signal<FtueTriggerEvent> ftueTriggers = null!;
    [Inject] readonly NetworkMonitor networkMonitor = null!;
    [Inject] readonly SongAssetLoader songAssetLoader = null!;
    [Inject] readonly AppAssetBundleQueue appAssetBundleQueue = null!;
    [Inject] readonly ScreenManager screenManager = null!;

    [Authored] SongCollection_SongList_SingleSongItem singleSongItemPrefab = null!;
    /// <summary>Rows for disabled and for announced songs. Null to show them like all others.</summary>
    [Authored] SongCollection_SongList_SingleSongItem? disabledSongItemPrefab = null, comingSoonSongItemPrefab = null;
    [Authored] SongCollection_SongList_RecordBoxItem? lockedRecordBoxItemPrefab = null;
    [Authored] SongCollection_SongList_HeaderItem headerItemPrefab = null!;
    /// <summary>The headers of certain sections. If one is null, the section has the usual header.</summary>
    [Authored] SongCollection_SongList_PrefabItem? yourSongsCountItemPrefab = null, unlockedRecordBoxItemPrefab = null,
        deluxeUnlockedRecordBoxItemPrefab = null, disabledSongHeaderPrefab = null, deluxeStandardNeedsUnlockItemPrefab = null,
        comingSoonSongHeaderPrefab = null;
    /// <summary>The filters as a row of the list, and a copy that is shown at the top while that row is out of view.</summary>
    [Authored] SongCollection_SongList_FilterItem? filterItemPrefab = null, stickyFilter = null;
    [Authored] SongCollection_SongList_DeluxeUnlockItem deluxeUnlockItemPrefab = null!;
    [Authored] SongCollection_SongList_PrefabItem? noSongsItemPrefab = null;
    [Authored] SongCollection_SongList_TotalDownloadItem? totalDownloadProgressItemPrefab = null;
    /// <summary>Takes the place of an empty list of deluxe songs until the player can win some.</summary>
    [Authored] DeluxeModeFeatureUnlocksElement? deluxeNotUnlockedYet = null;
    /// <summary>Replaces the default warning that a song can't be played offline. The object has to hide itself again.</summary>
    [Authored] SceneObject? offlineSongWarning = null;
    /// <summary>The row from which the list scrolls up to the top, to show new players how many songs there are.</summary>
    [Authored] int ftueScrollAniFromItemIndex = 30;
    /// <summary>The longest time to scroll in milliseconds. The list accelerates, so it arrives much earlier.</summary>
    [Authored] float ftueScrollAniDelta = 20000;

    readonly List<SongCollection_SongListItemData> entries = [];
    /// <summary>The songs that the search has found. Null if the player doesn't search.</summary>
    HashSet<BeatmapTemplate>? searchVariants;
    /// <summary>Cached offers that may contain a song, looked up when the song's row becomes visible.</summary>
    readonly Dictionary<BeatmapTemplate, IShopItem?> offers = [];
    bool isDirty;

    /// <summary>Called with a song that the player has liked, and the position of its heart.</summary>
    public Action<BeatmapTemplate, UIRect>? OnLikeAdded { get; set; }
    public Action? OnLikeRemoved { get; set; }
    public BeatmapTemplate? CurrentPreviewingBeatmap { get; private set; }
    public int OwnedSongsInListCount { get; private set; }
    /// <summary>The number of songs in the list, without announced songs, since those can't be won yet.</summary>
    public int TotalSongsInListCount { get; private set; }
    bool IsOnDeluxeTabFilter => filterModel.IsVariantTypeFilterActive(BeatmapVariantType.Promode);

    [Inject]
    void Listen(Signal<SongCollection_SearchEvent> searched, Signal<SongCollectionFilterChangedSignal> filterChanged,
        Signal<SongCollectionDataChanged> dataChanged)
    {
        Component?[] rows =
        [
            singleSongItemPrefab, lockedRecordBoxItemPrefab, headerItemPrefab, deluxeUnlockItemPrefab, noSongsItemPrefab,
            totalDownloadProgressItemPrefab, disabledSongItemPrefab, comingSoonSongItemPrefab, yourSongsCountItemPrefab,
            unlockedRecordBoxItemPrefab, deluxeUnlockedRecordBoxItemPrefab, disabledSongHeaderPrefab,
            deluxeStandardNeedsUnlockItemPrefab, comingSoonSongHeaderPrefab, filterItemPrefab,
        ];
        foreach (var row in rows)
            if (row) row.Object.Active = false;
        GameObjectUtils.SetActiveIfExists(offlineSongWarning, false);

        searched.Add(search =>
        {
            searchVariants = search.beatmapsToShow?.ToHashSet();
            FilterAndSortSongs();
        }, this);
        filterChanged.Add(_ => FilterAndSortSongs(), this);
        dataChanged.Add(_ => isDirty = true, this);
        eventBus.AddListener<BeatmapPurchasedSequenceEnded>(_ => FilterAndSortSongs(), Object);
    }

    /// <summary>Scrolls to the top, and marks the list to be rebuilt.</summary>
    public void FilterAndSortSongs()
    {
        ScrollToTop();
        isDirty = true;
    }

    protected override void OnEnabled() => isDirty = true;

    /// <summary>
    /// Rebuilds the list if anything has changed. However many changes there were, this happens once, and only while the list is visible.
    /// </summary>
    protected override void OnUpdate()
    {
        if (isDirty) RefreshSongs();
        // A dialog above the list may have started another song.
        if (CurrentPreviewingBeatmap?.Song is { } lit && lit.id != appMusicSelector.SongTemplate?.id) SetCurrentPreviewingBeatmap(null);
        if (!stickyFilter) return;
        var scrolling = FindListElement<SongCollection_SongList_FilterItem>();
        stickyFilter.Object.Active = !scrolling || scrolling.Rect.ScreenArea.Max.Y > stickyFilter.Rect.ScreenArea.Max.Y;
    }

    /// <summary>Finds a row of this type among the visible ones.</summary>
    public T? FindListElement<T>() where T : Component => ActiveElements.Find(static row => row is T) as T;

    protected override BaseListItem<SongCollection_SongListItemData> GetItemPrefab(int index) => entries[index] switch
    {
        { Song: { } beatmap } when comingSoonSongItemPrefab && beatmap.IsComingSoon() && !userBeatmaps.IsOwned(beatmap) =>
            comingSoonSongItemPrefab,
        { Song.Song.banGroup: not null } when disabledSongItemPrefab => disabledSongItemPrefab,
        { Song: not null } => singleSongItemPrefab,
        { VenueUnlockInfo: not null } => lockedRecordBoxItemPrefab!,
        { ShowDeluxeUnlockInformation: true } => deluxeUnlockItemPrefab,
        { PrefabElement: var own } when own => own,
        _ => headerItemPrefab,
    };

    public void ScrollToTop()
    {
        if (GetFlowList().Initialized) GetFlowList().GoToStart();
    }

    /// <summary>Scrolls up to the player's own songs, for new players.</summary>
    public void StartFtueScrollInAnimation() => StartRoutine(FtueScrollToTopAni());

    IEnumerator FtueScrollToTopAni()
    {
        using var inputLock = eventBus.LockInteraction("SongCollectionScrollToTopAni");
        yield return null;
        if (!GetFlowList().Initialized || entries.Count == 0) yield break;
        GetFlowList().GoToListItem(Math.Min(entries.Count - 1, ftueScrollAniFromItemIndex));
        yield return new WaitSeconds(0.5f);
        GetFlowList().ScrollToListItem(0, scrollDelta: ftueScrollAniDelta);
        yield return new WaitSeconds(ftueScrollAniFromItemIndex * FtueScrollSecondsPerRow);
    }

    /// <summary>Whether to show the progress of downloads: only on mobile data, since players may pay for each byte.</summary>
    bool ShouldShowDownloadProgress() =>
        appAssetBundleQueue.HasItemsInQueue && networkMonitor.Reachability == NetworkReachability.ReachableViaCarrierDataNetwork;

    public void RefreshSongs()
    {
        isDirty = false;
        entries.Clear();
        offers.Clear();
        List<BeatmapTemplate> ownedBeatmaps = [.. userBeatmaps.Songs.Select(static owned => owned.template).OfType<BeatmapTemplate>()
            .Where(beatmap => !beatmap.IsTutorial() && Passes(beatmap))];
        List<BeatmapTemplate> unlockedButNotOwnedBeatmaps = [], comingSoonBeatmaps = [];
        foreach (var beatmap in campaignSongsSystem.AllUserPlayableBeatmaps.Beatmaps)
        {
            if (userBeatmaps.IsOwned(beatmap) || !Passes(beatmap)) continue;
            if (campaignSongsSystem.IsSongAvailableInUserRank(beatmap)) unlockedButNotOwnedBeatmaps.Add(beatmap);
            else if (beatmap.IsComingSoon()) comingSoonBeatmaps.Add(beatmap);
        }
        unlockedButNotOwnedBeatmaps.AddRange(deluxeBeatmaps.UnlockableDeluxeBeatmaps
            .Where(beatmap => !userBeatmaps.IsOwned(beatmap) && Passes(beatmap)));

        if (ShouldShowDownloadProgress()) AddRow(totalDownloadProgressItemPrefab);
        AddRow(filterItemPrefab);
        if (stickyFilter) stickyFilter.Config = new(this);
        AddSection(ownedBeatmaps, yourSongsCountItemPrefab, "collection-yours");
        var unlockedHeader = IsOnDeluxeTabFilter && deluxeUnlockedRecordBoxItemPrefab
            ? deluxeUnlockedRecordBoxItemPrefab : unlockedRecordBoxItemPrefab;
        AddSection(unlockedButNotOwnedBeatmaps, unlockedHeader, "collection-to-win",
            IsOnDeluxeTabFilter ? "collection-to-win-deluxe-text" : "collection-to-win-text");
        // Disabled songs are only shown by their own filter, and never found by a search.
        AddSection([.. userBeatmaps.DisabledSongs.Select(static disabled => disabled.template).OfType<BeatmapTemplate>()
            .Where(MatchesActiveFilters)], disabledSongHeaderPrefab, "collection-disabled");
        AddSongsOfLaterVenues();
        // A deluxe song is earned by playing its standard version well. Songs whose standard version the player doesn't have are listed
        // separately, and only if the campaign contains that version.
        var deluxe = deluxeBeatmaps.DeluxeBeatmapsUnlockableInFuture.Where(Passes)
            .ToLookup(beatmap => userBeatmaps.IsOwned(deluxeBeatmaps.GetCampaignVersion(beatmap)));
        AddSection([.. deluxe[true]], new SongCollection_SongListItemData(this) { ShowDeluxeUnlockInformation = true });
        AddSection([.. deluxe[false].Where(beatmap => deluxeBeatmaps.GetCampaignVersion(beatmap).IsInCampaign())],
            deluxeStandardNeedsUnlockItemPrefab, "collection-deluxe", "collection-deluxe-without-standard");
        var songs = entries.FindAll(static entry => entry.Song != null);
        for (var i = 0; i < Math.Min(3, songs.Count); i++) songs[i].FtueElementId = $"songCollection-song{i + 1}";
        OwnedSongsInListCount = ownedBeatmaps.Count;
        TotalSongsInListCount = songs.Count;
        AddSection(comingSoonBeatmaps, comingSoonSongHeaderPrefab, "collection-coming-soon");
        var isEmpty = songs.Count + comingSoonBeatmaps.Count == 0;
        var isDeluxeLater = deluxeNotUnlockedYet && isEmpty && !deluxeBeatmaps.IsDeluxeFeatureUnlocked() && IsOnDeluxeTabFilter;
        GameObjectUtils.SetActiveIfExists(deluxeNotUnlockedYet, isDeluxeLater);
        if (isEmpty && !isDeluxeLater)
            AddRow(noSongsItemPrefab, searchVariants is { Count: 0 } ? "song-list-nothing" : "song-list-nothing-filtered");
        Setup(entries);
        SetDirty();
        filterController.SongCollectionSongListRebuilt(OwnedSongsInListCount, TotalSongsInListCount);
    }

    bool Passes(BeatmapTemplate beatmap) => searchVariants?.Contains(beatmap) != false && MatchesActiveFilters(beatmap);

    bool MatchesActiveFilters(BeatmapTemplate beatmap) =>
        filterModel.IsVariantTypeFilterActive(beatmap.GetBeatmapType())
        && filterModel.DoesBeatmapMatchActiveFilters(beatmap, isDisabledSong: !campaignSongsSystem.IsUserPlayable(beatmap));

    void AddRow(SongCollection_SongList_PrefabItem? row, string titleId = "")
    {
        if (row) entries.Add(new(this) { PrefabElement = row, TitleId = titleId });
    }

    void AddSection(
        List<BeatmapTemplate> beatmaps, SongCollection_SongList_PrefabItem? header, string titleId, string explanationId = "") =>
        AddSection(beatmaps, new(this) { PrefabElement = header, TitleId = titleId, ExplanationId = explanationId });

    void AddSection(List<BeatmapTemplate> beatmaps, SongCollection_SongListItemData header)
    {
        if (beatmaps.Count == 0) return;
        if (searchVariants != null || filterModel.HasFilters)
        {
            header.NumSongs = beatmaps.Count;
            header.OnlyFilter = filterModel.OnlyFilter;
        }
        entries.Add(header);
        AddSongs(beatmaps);
    }

    void AddSongs(List<BeatmapTemplate> beatmaps)
    {
        filterModel.Sort(beatmaps);
        foreach (var beatmap in beatmaps) entries.Add(new(this) { Song = beatmap });
    }

    void AddSongsOfLaterVenues()
    {
        var later = campaignSongsSystem.AllBeatmapsInUserCampaign.Skip(campaignSongsSystem.NumCampaignSongsInUserRank)
            .Where(beatmap => !userBeatmaps.IsOwned(beatmap) && Passes(beatmap));
        foreach (var ofVenue in later.GroupBy(campaignSongsSystem.FindUnlockInfoForBeatmap))
        {
            if (ofVenue.Key is not { } venue) continue;
            if (lockedRecordBoxItemPrefab) entries.Add(new(this) { VenueUnlockInfo = venue });
            AddSongs([.. ofVenue]);
        }
    }

    /// <summary>Selects a song on the home screen if the player has it. Otherwise only plays a preview.</summary>
    public void SongItemSelected(bool isUnlocked, BeatmapTemplate beatmap)
    {
        if (!isUnlocked)
        {
            SongItemPreview(beatmap);
            return;
        }
        if (networkMonitor.Reachability == NetworkReachability.NotReachable && !songAssetLoader.HasDownloadedAudioForSong(beatmap.Song))
        {
            if (offlineSongWarning) offlineSongWarning.Active = true;
            else screenManager.ShowWarning(TamberLang.GetTranslator("song-list-offline"));
            return;
        }
        playSongScreenController.SetSong(beatmap, SongSelectSourceType.SongCollection, playAudio: true);
        songCollectionController.StopShowingSongCollectionScreen();
    }

    public void SongItemPreview(BeatmapTemplate beatmap)
    {
        SetCurrentPreviewingBeatmap(beatmap);
        if (analytics.Enabled && featureFlags.SendSongPreviewAnalyticsEvent)
            analytics.TrackEvent(analytics.GetEvent(BeatmapPreviewEvent).Add(BeatmapId, (long)beatmap.id)
                .Add(WishlistBeatmapTotal, likedBeatmaps.GetTotalLikedBeatmapsForAnalytics()));
    }

    public IShopItem? FindBuyableBundle(BeatmapTemplate beatmap)
    {
        if (!offers.TryGetValue(beatmap, out var offer)) offers[beatmap] = offer = FindOffer(beatmap);
        return offer;
    }

    /// <summary>Returns an offer that certainly contains the song. If there is none, returns an offer that may contain it.</summary>
    IShopItem? FindOffer(BeatmapTemplate beatmap)
    {
        if (featuredSongSystem.GetActiveShopItem() is { } featured && featured.Beatmap == beatmap) return featured;
        var showdown = showdownBoxSystem.FindBuyableBox(userLiveOpsEvents.FindAnyTyped<LiveOpsLeaderboardEvent>()?.Template);
        if (showdown != null && !showdownBoxSystem.CanPotentiallyBuyBeatmap(showdown.Template, beatmap)) showdown = null;
        if (showdown != null && showdownBoxSystem.IsSureWhatItGives(showdown.Template)) return showdown;
        return (IShopItem?)liveOpsBundlesSystem.FindBuyableBundleForBeatmap(beatmap)
            ?? themedBoxesShopSystem.FindBuyableBoxForBeatmap(beatmap) ?? (IShopItem?)showdown;
    }

    public void SetCurrentPreviewingBeatmap(BeatmapTemplate? beatmap)
    {
        CurrentPreviewingBeatmap = beatmap;
        foreach (var row in ActiveElements.OfType<ISongCollection_SongPlayingListener>()) row.CurrentPlayingSongChanged(beatmap);
        if (beatmap?.Song is not { } song) return;
        eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.SetMusicPreviewEvent));
        appMusicSelector.SelectMusic(song);
    }

    public void SongItemToggleLiked(SongListSongElement row)
    {
        var isLiked = songLikes.Toggle(row.BeatmapTemplate!);
        ftueTriggers.Dispatch(new(FtueTriggerEventType.OnWishlistCountChanged));
        if (!isLiked)
        {
            OnLikeRemoved?.Invoke();
            return;
        }
        OnLikeAdded?.Invoke(row.BeatmapTemplate!, row.HeartSourceLocation);
        SetCurrentPreviewingBeatmap(row.BeatmapTemplate);
    }
}

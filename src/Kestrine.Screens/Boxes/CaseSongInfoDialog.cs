using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Boxes;

/// <summary>
/// The songs that a case can still give. The first one plays until the player taps another. Songs that become available later on the star
/// road are listed last, and marked as locked.
/// </summary>
public sealed class CaseSongInfoDialog : UIDialog
{
    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserLikedBeatmaps userLikedBeatmaps = null!;
    [Inject] readonly Signal<CaseSongInfoChangedEvent> songChanged = null!;
    [Inject(Optional = true)] readonly AppMusicSelector? appMusicSelector = null;
    [Inject(Optional = true)] readonly PlaySongScreenController? playSongScreenController = null;

    [Authored] UIButton[] closeButtons = [];
    [Authored] CaseElement? caseElement = null;
    [Authored] SceneObject? progress = null, wonLook = null, waitingLook = null;
    [Authored] CaseSongInfoListElement? songElementPrefab = null;
    [Authored] UIRect? available = null;
    /// <summary>Holds the locked songs. If null, these follow the available songs in the same list.</summary>
    [Authored] UIRect? locked = null;
    [Authored] CaseUnlockDetailsElement? divider = null;
    [Authored] ScrollView? scrollRect = null;
    /// <summary>
    /// Shown for a case that gives songs from the wishlist, if the wishlist is empty. Has a button that leads to songs to wish for.
    /// </summary>
    [Authored] SceneObject? withoutWishes = null;
    [Authored] UIButton? chooseSongsButton = null;

    /// <summary>Whether the list is filled after the transition, so that the transition stays smooth on a weak machine.</summary>
    [Authored] bool waitBeforePopulatingSongList = false;
    [Authored] bool removeOwnedSongs = false;

    readonly List<CaseSongInfoListElement> elements = [];
    CaseTemplate? caseTemplate;

    public override string AnalayticsTrackingName => "CaseSongInfoDialog_" + caseTemplate?.card?.idLabel;

    [Inject]
    void Listen()
    {
        GameObjectUtils.SetActiveIfExists(songElementPrefab, false);
        AddExits(closeButtons);
        chooseSongsButton.TryAddListener(() => TryClose(() => eventBus.Fire(new SongCollectionController.JumpToSongCollectionEvent
        {
            FilterTypeToSet = SongCollectionFilterType.UnownedSongs, KeepPreviousSettings = true,
        })));
    }

    public void Setup(CaseTemplate caseTemplate)
    {
        this.caseTemplate = caseTemplate;
        if (caseElement) caseElement.Setup(caseTemplate);
        var data = casesSystem.GetAllUnlockData(caseTemplate);
        var isWon = data != null && CaseInventoryListElement.IsWon(data);
        GameObjectUtils.SetActiveIfExists(progress, !isWon);
        GameObjectUtils.SetActiveIfExists(wonLook, isWon);
        GameObjectUtils.SetActiveIfExists(waitingLook, data != null && CaseInventoryListElement.IsWaiting(data));
        if (divider) divider.Object.Active = false;
        GameObjectUtils.SetActiveIfExists(withoutWishes, false);
        foreach (var element in elements) element.Object.Destroy();
        elements.Clear();
        if (!waitBeforePopulatingSongList) PopulateSongList(caseTemplate);
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (waitBeforePopulatingSongList && elements.Count == 0 && caseTemplate != null) PopulateSongList(caseTemplate);
    }

    void PopulateSongList(CaseTemplate caseTemplate)
    {
        // The list may still be scrolled down from the previous case.
        if (scrollRect)
        {
            scrollRect.StopMoving();
            scrollRect.NormalizedPosition = Vector2.UnitY;
        }

        casesSystem.ClearCacheIfRequiredToView(caseTemplate);
        if (caseTemplate.gachaBoxToGenerate == null || casesSystem.GetAllUnlockData(caseTemplate) is not { } data) return;
        var givesWishes = caseTemplate.gachaBoxToGenerate.TestIsWishlistBox();

        // The wishlist keeps the player's order, and a hand-picked list keeps its own. All other lists are sorted by title.
        Add(givesWishes ? ConvertToBeatmapUnlockData(userLikedBeatmaps.GetLikedBeatmaps())
            : data.DataSortedForUI ? data.AvailableSongs
            : data.AvailableSongs.OrderBy(static song => TitleOrder.Of(song.Beatmap)), areLocked: false);
        var now = elements.Count;
        Add(data.LockedSongsForUI.OrderBy(static song => song.UnlockInfo?.StarsRequired), areLocked: true);
        GameObjectUtils.SetActiveIfExists(locked, elements.Count > now);

        // If the case has no songs left, the songs that the player has won from it are shown.
        if (elements.Count == 0) Add(data.InCurrentRecordBoxAndOwned, areLocked: false, areWon: true);
        GameObjectUtils.SetActiveIfExists(withoutWishes, givesWishes && elements.Count == 0);
        if (elements is [{ Beatmap: { } first }, ..]) Preview(first);

        if (!divider) return;
        divider.Object.Active = elements.Count > now && data.FirstLockedSongAvailableForUI != null;
        divider.Setup(data.FirstLockedSongAvailableForUI);
    }

    IEnumerable<CasesSystem.BeatmapAndUnlockData> ConvertToBeatmapUnlockData(IEnumerable<BeatmapTemplate> beatmaps) =>
        beatmaps.Where(beatmap => !userBeatmaps.IsOwned(beatmap))
            .Select(static beatmap => new CasesSystem.BeatmapAndUnlockData(beatmap, null));

    void Add(IEnumerable<CasesSystem.BeatmapAndUnlockData> songs, bool areLocked, bool areWon = false)
    {
        var parent = areLocked && locked ? locked : available;
        if (!songElementPrefab || !parent) return;
        foreach (var song in songs)
        {
            if (removeOwnedSongs && !areWon && userBeatmaps.IsOwned(song.Beatmap)) continue;
            var element = vantorFactory.InstantiateFromPrefab(songElementPrefab, parent.Object)!;
            element.Object.Active = true;
            element.Setup(song, areLocked, Preview);
            elements.Add(element);
        }
    }

    void Preview(BeatmapTemplate beatmap)
    {
        songChanged.Dispatch(new(beatmap));
        if (beatmap.Song is { } song) appMusicSelector?.SelectMusic(song);
        foreach (var element in elements) element.SetPlaying(element.Beatmap == beatmap);
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        playSongScreenController?.PlayCurrentSong();
    }
}

public sealed class CaseSongInfoListElement : UIElement
{
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly SongAssetLoader songAssetLoader = null!;

    [Authored] SongInfoElement songInfo = null!;
    [Authored] SongDownloadProgressElement? downloadProgress = null;
    [Authored] UIButton previewButton = null!;
    /// <summary>The state "Playing" is on while the song is heard.</summary>
    [Authored] FlowMultiToggle? playingState = null;
    [Authored] SceneObject[] isLockedObjects = [];
    [Authored] CaseUnlockDetailsElement? unlockDetails = null;

    public BeatmapTemplate? Beatmap { get; private set; }

    public void Setup(CasesSystem.BeatmapAndUnlockData song, bool isLocked, Action<BeatmapTemplate> onPreview)
    {
        Beatmap = song.Beatmap;
        songInfo.Setup(song.Beatmap);
        if (downloadProgress) downloadProgress.Setup(song.Beatmap.Song);
        if (featureFlags.CasesSongInfoScreenAutoDownloads) songAssetLoader.FetchSongAudio(song.Beatmap.Song);
        previewButton.AddListener(() => onPreview(song.Beatmap));
        foreach (var veil in isLockedObjects) veil.Active = isLocked;
        if (unlockDetails) unlockDetails.Setup(song.UnlockInfo);
        SetPlaying(false);
    }

    public void SetPlaying(bool isPlaying)
    {
        if (playingState) playingState["Playing"] = isPlaying;
    }
}

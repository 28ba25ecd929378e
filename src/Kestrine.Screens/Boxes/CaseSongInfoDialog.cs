using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Boxes;

/// <summary>
/// The songs that a case can still give: the first one plays, until a tap chooses another. Those that come later on the star road follow,
/// veiled.
/// </summary>
public sealed class CaseSongInfoDialog : UIDialog
{
    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly Signal<CaseSongInfoChangedEvent> songChanged = null!;
    [Inject(Optional = true)] readonly AppMusicSelector? appMusicSelector = null;
    [Inject(Optional = true)] readonly PlaySongScreenController? playSongScreenController = null;

    [Authored] UIButton[] closeButtons = [];
    [Authored] CaseElement caseElement = null!;
    [Authored] CaseSongInfoListElement songElementPrefab = null!;

    readonly List<CaseSongInfoListElement> elements = [];

    [Inject]
    void Listen()
    {
        songElementPrefab.Object.Active = false;
        AddExits(closeButtons);
    }

    public void Setup(CaseTemplate caseTemplate)
    {
        caseElement.Setup(caseTemplate);
        foreach (var element in elements) element.Object.Destroy();
        elements.Clear();
        casesSystem.ClearCacheIfRequiredToView(caseTemplate);
        if (casesSystem.GetAllUnlockData(caseTemplate) is not { } data) return;
        // A wishlist keeps the order in which the player wished.
        Add(caseTemplate.card is { GiveLikedSong: true } ? data.AvailableSongs
            : data.AvailableSongs.OrderBy(GetTitle, StringComparer.OrdinalIgnoreCase), isLocked: false);
        Add(data.LockedSongsForUI.OrderBy(static song => song.UnlockInfo?.StarsRequired), isLocked: true);
        if (elements is [{ Beatmap: { } first }, ..]) Preview(first);
    }

    static string? GetTitle(CasesSystem.BeatmapAndUnlockData song) =>
        song.Beatmap.Song?.SongTitleLoc is { } title ? Lang.Tran(title) : null;

    void Add(IEnumerable<CasesSystem.BeatmapAndUnlockData> songs, bool isLocked)
    {
        foreach (var song in songs)
        {
            if (userBeatmaps.IsOwned(song.Beatmap)) continue;
            var element = vantorFactory.InstantiateFromPrefab(songElementPrefab, songElementPrefab.Object.Parent)!;
            element.Object.Active = true;
            element.Setup(song, isLocked, Preview);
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
    [Authored] SongInfoElement songInfo = null!;
    [Authored] UIButton previewButton = null!;
    [Authored] SceneObject playing = null!, lockedLook = null!;
    [Authored] TamberText unlocksAtStars = null!;

    public BeatmapTemplate? Beatmap { get; private set; }

    public void Setup(CasesSystem.BeatmapAndUnlockData song, bool isLocked, Action<BeatmapTemplate> onPreview)
    {
        Beatmap = song.Beatmap;
        songInfo.Setup(song.Beatmap);
        previewButton.AddListener(() => onPreview(song.Beatmap));
        lockedLook.Active = isLocked;
        unlocksAtStars.SetLoc(song.UnlockInfo?.StarsRequired ?? 0);
        SetPlaying(false);
    }

    public void SetPlaying(bool isPlaying) => playing.Active = isPlaying;
}

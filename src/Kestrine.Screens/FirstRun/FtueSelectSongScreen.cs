/*
 * Downloads the songs offered to a new player, shows a card for each playable one, and passes the
 * chosen one to a callback. Setup has to come before Enter, which starts the download, builds the
 * cards and hands over to the base transition. TransitionIn gives the covers a moment to load
 * before it reveals the cards. A tap on a card goes through HandleSelected to SelectBeatmap, which
 * keeps the choice in selectedBeatmap for Play to pass on.
 */
using System.Collections;
using Kestrine.Game.Server;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.FirstRun;

/// <summary>
/// Lets a new player listen to their first songs, and choose the one to begin with. The background takes on the song's colours.
/// </summary>
public sealed class FtueSelectSongScreen : UIAnimationScreen, IBackButtonHandler
{
    /// <summary>Seconds to wait until all covers can be shown at once. After that, a bar shows how far they have loaded.</summary>
    const double PatienceForCovers = 1.5;

    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly MusicPlayer musicPlayer = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly Signal<Performance_AppStateChangedEvent> performanceAppStateChangedDispatcher = null!;

    [Authored] SongBackgroundElement background = null!;
    [Authored] FtueSelectSongElement? songTemplate = null;
    [Authored] UIButton playButton = null!;
    [Authored] FlowChain animateInChain = null!;
    [Authored] ParallelChainStep animateSongElementsInChain = null!;
    [Authored] bool autoPlayFirstSong = false;
    [Authored] FlowMotion? logoPulse = null;
    [Authored] FlowMotion hideDataDownloadingScreen = null!;
    [Authored] SongSelectDataDownloadScreen dataDownloadScreen = null!;
    [Authored] SceneObject? dataDownloadBar = null;
    [Authored] CanvasGroup? songs = null;
    [Authored] ScrollView? songsScrollRect = null;

    readonly Dictionary<BeatmapTemplate, FtueSelectSongElement> selectSongElements = [];
    IReadOnlyList<BeatmapTemplate> beatmapTemplates = [];
    Action<BeatmapTemplate>? onBeatmapSelected;
    BeatmapTemplate? selectedBeatmap;

    /// <summary>Empty, since the screen tracks itself: once while its songs load, and once when they are ready.</summary>
    public override string AnalayticsTrackingName => "";

    [Inject]
    void Listen()
    {
        musicPlayer.PlayOnBeat(this, logoPulse);
        playButton.AddListener(Play);
        // Stays hidden until SelectBeatmap has a song for Play to pass on.
        playButton.Object.Active = false;
    }

    /// <summary>
    /// Has to run before Enter. With the list still empty, the download would count as complete at
    /// once, and no cards would be made.
    /// </summary>
    public void Setup(IReadOnlyList<BeatmapTemplate> beatmapTemplates, Action<BeatmapTemplate> onBeatmapSelected)
    {
        this.beatmapTemplates = beatmapTemplates;
        this.onBeatmapSelected = onBeatmapSelected;
        SetDestroyOnTransitionOut(true);
    }

    /// <summary>
    /// May run inside Enter, before CreateSongs, when there is nothing left to download, so it
    /// can't count on the cards being there.
    /// </summary>
    void OnDownloaded()
    {
        TellStage(Performance_AppStateChangedEvent.Stage.LoadedIntoFTUESongSelect);
        TrackAppView("FTUESongSelectScreen");
        hideDataDownloadingScreen.PlayFromStart();
    }

    void TellStage(Performance_AppStateChangedEvent.Stage stage) => performanceAppStateChangedDispatcher.Dispatch(new(stage));

    public override void Enter(Action? onTransitionComplete = null)
    {
        TellStage(Performance_AppStateChangedEvent.Stage.LoadingIntoFTUESongSelect);
        TrackAppView("FTUESongSelectLoadingScreen");
        if (songs) songs.Alpha = 0;
        if (dataDownloadBar) dataDownloadBar.Active = false;
        // Comes after the two loading reports above, since OnDownloaded may be called before Setup
        // returns and would otherwise report the loaded stage first.
        dataDownloadScreen.Setup(beatmapTemplates, OnDownloaded);
        if (dataDownloadScreen.DownloadComplete) dataDownloadScreen.Object.Active = false;
        CreateSongs();
        base.Enter(onTransitionComplete);
    }

    void CreateSongs()
    {
        // Takes away the cards of an earlier Enter, which would otherwise stand beside the new
        // ones.
        foreach (var element in selectSongElements.Values) element.Remove(animateSongElementsInChain);
        selectSongElements.Clear();
        if (!songTemplate) return;

        // The difficulty is shown if there are harder songs, unless they are exactly half of all songs.
        var harder = beatmapTemplates.Count(static beatmap => beatmap.BeatmapVariantReference.IsHarderFTUEBeatmap());
        // With 1 harder song of 3, 2 differs from 3 and the difficulty is shown. With 2 of 4, 4
        // equals 4 and it is hidden. The counts include songs that the loop below leaves out as
        // not playable.
        var showDifficulty = harder > 0 && harder * 2 != beatmapTemplates.Count;

        // Active while it is copied, and off again after the loop so that it doesn't show as a
        // card itself.
        songTemplate.Object.Active = true;
        foreach (var beatmap in beatmapTemplates.Where(campaignSongs.IsUserPlayable))
        {
            var element = vantorFactory.InstantiateFromPrefab(songTemplate, songTemplate.Object.Parent)!;
            element.Setup(beatmap, showDifficulty, animateSongElementsInChain, HandleSelected);
            selectSongElements[beatmap] = element;
            // The card is already in selectSongElements here, so SelectBeatmap can mark it. Later
            // songs find selectedBeatmap set and don't take over. Since this bypasses
            // HandleSelected, no preview is tracked.
            if (selectedBeatmap == null && autoPlayFirstSong) SelectBeatmap(beatmap);
        }
        songTemplate.Object.Active = false;
    }

    protected override IEnumerator TransitionIn()
    {
        for (var end = Time.Now + PatienceForCovers; !dataDownloadScreen.DownloadComplete && Time.Now < end;) yield return null;
        if (dataDownloadBar) dataDownloadBar.Active = !dataDownloadScreen.DownloadComplete;
        // The cards get their positions with the next layout.
        yield return null;
        // Scrolls while songs is still at alpha 0, so the player doesn't see the list jump.
        if (songsScrollRect) songsScrollRect.NormalizedPosition = Vector2.UnitY;
        if (songs) songs.Alpha = 1;
        yield return animateInChain.PlayCoroutine();
    }

    /// <summary>For marketing videos, the screen closes at once, and the first song begins.</summary>
    protected override void OnTransitionInComplete()
    {
        if (!requirements.IsRequirementsMet(gameConfig!.MarketingAutoRunner.AppStartUpTypeIsNotMarketing)) TryClose();
        base.OnTransitionInComplete();
    }

    void HandleSelected(BeatmapTemplate beatmap)
    {
        SelectBeatmap(beatmap);
        TrackProgress(1, "preview_song", beatmap);
    }

    void SelectBeatmap(BeatmapTemplate beatmap)
    {
        playButton.Object.Active = true;
        selectedBeatmap = beatmap;
        eventBus.Fire(new MainMenuControllerStateChangedEvent(MainMenuState.PlaySong));
        appMusicSelector.SelectMusic(beatmap.Song);
        // Goes over all cards, so that the one chosen before loses its mark.
        foreach (var (choice, element) in selectSongElements)
            if (choice == beatmap) element.Select();
            else element.Deselect();
        background.Setup(beatmap.Song, animate: true);
    }

    /// <summary>
    /// Leaves the screen open. What comes next is up to the callback given to Setup.
    /// </summary>
    void Play()
    {
        if (selectedBeatmap == null) return;
        TrackProgress(2, "selected_song", selectedBeatmap);
        onBeatmapSelected?.Invoke(selectedBeatmap);
    }

    void TrackProgress(int phase, string name, BeatmapTemplate beatmap) =>
        analytics.TrackEvent(analytics.GetEvent(TutorialProgressEvent).Add(TutorialPhaseId, phase).Add(TutorialPhaseName, name)
            .Add(BeatmapId, beatmap.id).Add(TutorialFlow, gameConfig!.FtueConfig.GetInitialGameplayFlowName()));

    /// <summary>
    /// Returns true even without a BackButton, when nothing is closed.
    /// </summary>
    public bool OnBackButton()
    {
        BackButton?.QuitScreen();
        return true;
    }
}

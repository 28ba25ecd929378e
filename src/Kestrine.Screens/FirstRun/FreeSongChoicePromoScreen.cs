using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Server;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Rewards;
using Quillon.UI.Lists;
using Vantor.Animation;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.FirstRun;

/// <summary>Gives the player one of several songs on the home screen.</summary>
public sealed class FreeSongChoice : IHomePopup
{
    [Inject] readonly UserFreeSongChoicePromos promos = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GenericRewardProcess genericRewardProcess = null!;
    [Inject] readonly EventBus eventBus = null!;

    /// <summary>
    /// The promotion that was shown last. It isn't shown again until the menus open the next time, whether the player has chosen a song or
    /// not.
    /// </summary>
    FreeSongChoicePromoTemplate? shown;

    [Inject]
    void Listen(Signal<ContextEnabledEvent> cameBack) => cameBack.Add(_ => shown = null);

    public HomePopupOrder Order => HomePopupOrder.FreeSongChoice;

    public IEnumerator? TryShow() => promos.FindNextEligiblePromoToClaim() is { } promo && promo != shown ? TryShow(promo) : null;

    /// <summary>Returns null if there is no song to choose from.</summary>
    public IEnumerator? TryShow(FreeSongChoicePromoTemplate? promo)
    {
        if (promo is null || !promos.FeatureEnabled || !promos.IsPromoSongsEligible(promo)) return null;
        BeatmapTemplate[] beatmaps =
            [.. promo.beatmapChoices.Where(beatmap => campaignSongs.IsUserPlayable(beatmap) && !userBeatmaps.IsOwned(beatmap))];
        if (beatmaps.Length == 0) return null;
        shown = promo;
        return Show(promo, beatmaps);
    }

    IEnumerator Show(FreeSongChoicePromoTemplate promo, BeatmapTemplate[] beatmaps)
    {
        Transaction? claim = null;
        var rest = 0f;
        yield return screenManager.ShowDialog<FreeSongChoicePromoScreen>(
            promo.dialog, vantorFactory, dialog => dialog.Setup(promo, beatmaps, won =>
            {
                claim = won;
                rest = dialog.RestAfterReward;
            }));
        if (claim == null) yield break;
        yield return genericRewardProcess.ShowRewardsProcess(new() { Transaction = claim });
        using (eventBus.LockInteraction("FreeSongChoicePromoScreen")) yield return new WaitSeconds(rest);
    }
}

/// <summary>Lets the player listen to several songs, and keep one of them.</summary>
public sealed class FreeSongChoicePromoScreen : UIDialog, IBackButtonHandler
{
    const string DownloadingState = "downloading";
    /// <summary>How many seconds to wait for the songs' downloads.</summary>
    const double PatienceForSongs = 8;

    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly MusicPlayer musicPlayer = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;

    [Authored] FtueSelectSongElement? songTemplate = null;
    [Authored] UIButton playButton = null!;
    [Authored] FlowChain animateInChain = null!;
    [Authored] ParallelChainStep animateSongElementsInChain = null!;
    [Authored] FlowMotion? logoPulse = null;
    /// <summary>The song that is chosen.</summary>
    [Authored] SongInfoElement? songElement = null;
    [Authored] FlowMultiToggle? state = null;
    /// <summary>Asks which of several songs the player wants.</summary>
    [Authored] SceneObject? question = null;
    [Authored] bool backButtonCloses = false;
    [Authored] SongSelectDataDownloadScreen? dataDownloadScreen = null;
    [Authored] FlowMotion? dataDownloadingCompltedAni = null;
    [Authored] ScrollView? songsScrollRect = null;
    /// <summary>Seconds for which input stays locked after the reward was shown, while the song arrives on the home screen.</summary>
    [Authored] public float RestAfterReward = 1.5f;

    readonly Dictionary<BeatmapTemplate, FtueSelectSongElement> selectSongElements = [];
    FreeSongChoicePromoTemplate? template;
    BeatmapTemplate? selectedBeatmap;
    Action<Transaction>? onClaimed;

    [Inject]
    void Listen()
    {
        GameObjectUtils.SetActiveIfExists(songTemplate, false);
        AddExits(Take, playButton);
        musicPlayer.PlayOnBeat(this, logoPulse);
    }

    public void Setup(FreeSongChoicePromoTemplate template, IReadOnlyList<BeatmapTemplate> beatmaps, Action<Transaction>? onClaimed = null)
    {
        this.template = template;
        this.onClaimed = onClaimed;
        selectedBeatmap = null;
        playButton.Object.Active = false;

        foreach (var element in selectSongElements.Values) element.Remove(animateSongElementsInChain);
        selectSongElements.Clear();
        foreach (var beatmap in beatmaps)
        {
            if (!songTemplate) break;
            var element = vantorFactory.InstantiateFromPrefab(songTemplate, songTemplate.Object.Parent)!;
            element.Object.Active = true;
            element.Setup(beatmap, showDifficulty: false, animateSongElementsInChain, HandleSelected);
            selectSongElements[beatmap] = element;
        }

        GameObjectUtils.SetActiveIfExists(question, beatmaps.Count > 1);
        if (dataDownloadScreen) dataDownloadScreen.Setup(beatmaps, OnDownloaded);
        if (state) state[DownloadingState] = dataDownloadScreen && !dataDownloadScreen.DownloadComplete;
    }

    void OnDownloaded()
    {
        if (state) state[DownloadingState] = false;
        if (dataDownloadingCompltedAni) dataDownloadingCompltedAni.PlayFromStart();
    }

    protected override IEnumerator TransitionIn()
    {
        // The page appears immediately. Its songs stay hidden until their own animation.
        var pageComing = coroutineRunner.StartCoroutine(base.TransitionIn());
        animateSongElementsInChain.Create();
        animateSongElementsInChain.Prepare();
        // The player can also choose a song whose download hasn't finished in time.
        for (var end = Time.Now + PatienceForSongs; dataDownloadScreen && !dataDownloadScreen.DownloadComplete && Time.Now < end;)
            yield return null;
        if (songsScrollRect) songsScrollRect.NormalizedPosition = Vector2.UnitY;
        yield return animateInChain.PlayCoroutine();
        while (pageComing is { IsDone: false }) yield return null;
        if (selectSongElements.Count == 1) Select(selectSongElements.Keys.First());
    }

    void Select(BeatmapTemplate beatmap)
    {
        selectedBeatmap = beatmap;
        playButton.Object.Active = true;
        if (songElement) songElement.Setup(beatmap);
        eventBus.Fire(new MainMenuControllerStateChangedEvent(MainMenuState.PlaySong));
        appMusicSelector.SelectMusic(beatmap.Song);
        foreach (var (choice, element) in selectSongElements)
            if (choice == beatmap) element.Select();
            else element.Deselect();
        Uncover(selectSongElements[beatmap].Rect!);
    }

    void HandleSelected(BeatmapTemplate beatmap)
    {
        Select(beatmap);
        analytics.TrackEvent(analytics.GetEvent(AppViewEvent).Add(app_funnel_page, "preview_promo_song").Add(BeatmapId, beatmap.id)
            .Add(TutorialFlow, gameConfig!.FtueConfig.GetInitialGameplayFlowName()));
    }

    /// <summary>Scrolls to the song if it is covered by the play button, which appears with the first choice.</summary>
    void Uncover(UIRect song)
    {
        if (!songsScrollRect || song.ScreenArea.Y >= playButton.Object.Rect!.ScreenArea.Max.Y) return;
        songsScrollRect.StopMoving();
        Tweens.To(
            () => songsScrollRect.NormalizedPosition, at => songsScrollRect.NormalizedPosition = at,
            new(0, songsScrollRect.GetNormalizedVerticalScrollPositionFor(song, 0.5f)), 0.25f).SetEase(Ease.OutQuad).SetOwner(this);
    }

    void Take()
    {
        if (selectedBeatmap == null || !CanClose()) return;
        // If the present has expired, the command gives nothing, and only the dialog closes.
        var claim = morvicClient.ExecuteAndCaptureEvent<Transaction>(
            new ClaimFreeSongChoicePromo_MorvicAudit(selectedBeatmap.Root) { template = template, beatmapChoice = selectedBeatmap }).Value;
        if (claim != null) onClaimed?.Invoke(claim);
        Close();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        playSongScreenController.PlayCurrentSong();
    }

    /// <summary>
    /// Closes the dialog if the template allows it. Otherwise the player has to choose a song, since the present would only be offered
    /// again.
    /// </summary>
    public bool OnBackButton()
    {
        if (backButtonCloses) TryClose();
        return !backButtonCloses;
    }
}

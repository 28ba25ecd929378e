using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shuffle;

/// <summary>The covers beside the one in focus. A swipe, or a tap on one of them, brings it to the middle.</summary>
public sealed class ShufflePlayElement : AbstractPlaySongScreenAddon
{
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly ShufflePlayController shufflePlayController = null!;
    [Inject] readonly ShufflePlayModel shufflePlayModel = null!;
    [Inject] readonly Signal<MovedToNextShufflePlayBeatmapEvent> moveToNextSongEventListener = null!;
    [Inject] readonly Signal<MovedToPreviousShuffleBeatmapSongEvent> moveToPreviousSongEventListener = null!;
    [Inject] readonly Signal<RefreshShuffleBeatmapVisualsEvent> beatmapVisualsChangedEventListener = null!;
    [Inject] readonly Signal<FtueTriggerEvent> triggerDispatcher = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly ICoroutineRunner runner = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] ShufflePlaySwipeRecognitionElement swipeRecognitionElement = null!;
    [Authored] UIButton[] previousButtons = [];
    [Authored] UIButton[] nextButtons = [];
    [Authored] SongInfoElement secondPreviousBeatmapElement = null!;
    [Authored] SongInfoElement previousBeatmapElement = null!;
    [Authored] SongInfoElement nextBeatmapElement = null!;
    [Authored] SongInfoElement secondNextBeatmapElement = null!;
    [Authored] FlowChain animateToNextChain = null!;
    [Authored] FlowChain animateToPreviousChain = null!;
    /// <summary>Prepared, they put the covers back to their places, where by then the next songs are.</summary>
    [Authored] FlowMotion animateInNextStep = null!;
    [Authored] FlowMotion animateInPreviousStep = null!;
    [Authored] float backgroundColourChangeStartDelay;
    [Authored] float backgroundColourChangeDuration;

    // The screen around it has these.
    [Authored] SongInfoElement? centerBeatmapElement = null;
    [Authored] StarElements? starElements = null;
    /// <summary>Brings back what is told of the song, which went away with the one before.</summary>
    [Authored] FlowMotion? animateDetailsIn = null;
    /// <summary>The player's place makes room while they look for a song, where the configuration gives it a time to come back.</summary>
    [Authored] FlowMotion? animatePositionOut = null, delayedAnimatePositionIn = null;
    /// <summary>They look the same while covers slide, but answer no taps: which song would they play?</summary>
    [Authored] UIInteractionComponent[] playButtons = [];

    Routine? positionWaits;
    BeatmapTemplate? animatingBeatmap;
    Action? queuedUp;

    public bool Animating => animatingBeatmap != null;

    [Inject]
    void PostInjectInitialise()
    {
        foreach (var button in previousButtons) button.AddListener(HandlePreviousSelected);
        foreach (var button in nextButtons) button.AddListener(HandleNextSelected);
        swipeRecognitionElement.Setup(HandleNextSelected, HandlePreviousSelected);
        moveToNextSongEventListener.Add(HandleMoveToNextSongEvent, this);
        moveToPreviousSongEventListener.Add(HandleMoveToPreviousSongEvent, this);
        beatmapVisualsChangedEventListener.Add(_ => Refresh(), this);
    }

    /// <summary>Nothing slides for somebody who isn't home: the results of a play go on to the next song, too.</summary>
    void HandleMoveToNextSongEvent(MovedToNextShufflePlayBeatmapEvent moved)
    {
        if (!Object.ActiveInHierarchy) return;
        var source = moved.IsAutoShuffle ? SongSelectSourceType.AutoShuffle : SongSelectSourceType.RandomShuffle;
        runner.StartCoroutine(Slide(moved.NewBeatmap, moved.PreviousBeatmap, animateToNextChain, animateInNextStep, source));
    }

    void HandleMoveToPreviousSongEvent(MovedToPreviousShuffleBeatmapSongEvent moved)
    {
        if (!Object.ActiveInHierarchy) return;
        runner.StartCoroutine(Slide(
            moved.NewBeatmap, moved.PreviousBeatmap, animateToPreviousChain, animateInPreviousStep, SongSelectSourceType.RandomShuffle));
    }

    public override void TransitionIn()
    {
        shufflePlayController.Sanitise();
        Refresh();
    }

    /// <summary>While covers slide, the last wish waits for them.</summary>
    public void HandleNextSelected()
    {
        if (Animating)
        {
            queuedUp = HandleNextSelected;
            return;
        }
        shufflePlayController.MoveToNextBeatmap(isAutoShuffle: false);
        triggerDispatcher.Dispatch(new(FtueTriggerEventType.OnShuffleForward, null, createResult: true));
    }

    public void HandlePreviousSelected()
    {
        if (Animating) queuedUp = HandlePreviousSelected;
        else shufflePlayController.MoveToPreviousBeatmap();
    }

    IEnumerator Slide(BeatmapTO song, BeatmapTO? before, FlowChain slide, FlowMotion rest, SongSelectSourceType source)
    {
        animatingBeatmap = song.template;
        OnAnimationStart();
        try
        {
            Preload(song);
            HidePosition();
            if (animateDetailsIn) animateDetailsIn.PlayFromEnd();
            runner.StartCoroutine(ChangeBackgroundColour(song.template));
            yield return slide.PlayCoroutine();
            // A command that still waits for its answer lets no other pass.
            while (featureFlags.SetSelectedSongWaitForRPCs && morvicClient.WaitingForRpcResult) yield return null;
            if (!this) yield break;
            rest.Prepare();
            playSongScreenController.SetSong(song.template, source, playAudio: playSongScreenController.Active);
            PlayStarAnimations(before, song);
            Refresh();
            if (animateDetailsIn) animateDetailsIn.PlayFromStart();
        }
        finally
        {
            // Whatever ended it, the player can go on.
            if (this) OnAnimationEnd();
        }
    }

    void PlayStarAnimations(BeatmapTO? previousBeatmap, BeatmapTO newBeatmap)
    {
        if (!starElements || previousBeatmap == null) return;
        var (before, now) = (previousBeatmap.GetTotalStarsAchieved(), newBeatmap.GetTotalStarsAchieved());
        for (var i = 0; i < Math.Max(before, now); i++)
            if (starElements.GetStar(i) is { } star) star.Change(i < before, i < now);
    }

    void HidePosition()
    {
        var delay = gameConfig.ShufflePlaySettings.DelayBeforeShowingSongRankElement;
        if (delay <= 0 || !animatePositionOut || !delayedAnimatePositionIn) return;
        if (positionWaits is not { IsDone: false }) animatePositionOut.PlayFromStart();
        positionWaits?.Stop();
        positionWaits = runner.StartCoroutine(ShowPosition(delay));
    }

    IEnumerator ShowPosition(float delay)
    {
        yield return new WaitSeconds(delay);
        if (this) delayedAnimatePositionIn!.PlayFromStart();
    }

    public void OnAnimationStart() => SetCanPlay(false);

    void OnAnimationEnd()
    {
        SetCanPlay(true);
        animatingBeatmap = null;
        var next = queuedUp;
        queuedUp = null;
        next?.Invoke();
    }

    void SetCanPlay(bool can)
    {
        foreach (var button in playButtons) button.Interactable = can;
    }

    IEnumerator ChangeBackgroundColour(BeatmapTemplate? beatmap)
    {
        yield return new WaitSeconds(backgroundColourChangeStartDelay);
        // Whoever has gone to another tab meanwhile sees its light.
        if (playSongScreenController.Active)
            // The spiral comes back with the song.
            eventBus.Fire(new SetMainMenuBackgroundEvent(MainMenuBackgroundMode.Song, beatmap, backgroundColourChangeDuration));
    }

    /// <summary>Draws the neighbours. The screen itself draws the song in focus.</summary>
    public void Refresh()
    {
        foreach (var (element, song) in Neighbours)
        {
            element.Object.Active = song != null;
            if (song?.template is { } beatmap) element.Setup(beatmap);
        }
        foreach (var button in previousButtons) button.Interactable = shufflePlayModel.PreviousBeatmap != null;
        foreach (var button in nextButtons) button.Interactable = shufflePlayModel.NextBeatmap != null;
    }

    /// <summary>So that all covers are there when they change places.</summary>
    void Preload(BeatmapTO currentBeatmap)
    {
        foreach (var (element, song) in Neighbours)
            if (song != null) element.PreloadImage(song.template?.Song);
        if (centerBeatmapElement) centerBeatmapElement.PreloadImage(currentBeatmap.template?.Song);
    }

    IEnumerable<(SongInfoElement Element, BeatmapTO? Song)> Neighbours =>
    [
        (secondPreviousBeatmapElement, shufflePlayModel.SecondPreviousBeatmap), (previousBeatmapElement, shufflePlayModel.PreviousBeatmap),
        (nextBeatmapElement, shufflePlayModel.NextBeatmap), (secondNextBeatmapElement, shufflePlayModel.SecondNextBeatmap),
    ];
}

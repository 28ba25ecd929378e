using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shuffle;

/// <summary>
/// Shows the covers to the left and the right of the current song. The player changes to another song by swiping, or by tapping its cover.
/// </summary>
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
    /// <summary>Returns the covers to their original positions after they have moved. They then show other songs.</summary>
    [Authored] FlowMotion animateInNextStep = null!;
    [Authored] FlowMotion animateInPreviousStep = null!;
    [Authored] float backgroundColourChangeStartDelay;
    [Authored] float backgroundColourChangeDuration;

    // These elements are part of the surrounding screen.
    [Authored] SongInfoElement? centerBeatmapElement = null;
    [Authored] StarElements? starElements = null;
    /// <summary>Shows the song's details. It is played backwards to hide them while the covers are moving.</summary>
    [Authored] FlowMotion? animateDetailsIn = null;
    /// <summary>
    /// <see cref="animatePositionOut"/> hides the player's rank while they are changing songs, and <see cref="delayedAnimatePositionIn"/>
    /// shows it again after the configured delay. If there is no delay, neither is used.
    /// </summary>
    [Authored] FlowMotion? animatePositionOut = null, delayedAnimatePositionIn = null;
    /// <summary>
    /// Buttons that ignore taps while the covers are moving, since it isn't clear which song they would play. Their look doesn't change.
    /// </summary>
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

    /// <summary>
    /// Moves the covers. Does nothing if the home screen isn't open, since the results of a play can change to the next song, too.
    /// </summary>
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

    /// <summary>
    /// Changes to the next song. While the covers are moving, only the last request is remembered, and executed afterwards.
    /// </summary>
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

    IEnumerator Slide(BeatmapTO owned, BeatmapTO? before, FlowChain slide, FlowMotion rest, SongSelectSourceType source)
    {
        animatingBeatmap = owned.template;
        OnAnimationStart();
        try
        {
            Preload(owned);
            HidePosition();
            if (animateDetailsIn) animateDetailsIn.PlayFromEnd();
            runner.StartCoroutine(ChangeBackgroundColour(owned.template));
            yield return slide.PlayCoroutine();

            // While a command is waiting for its answer, no other command can be executed.
            while (featureFlags.SetSelectedSongWaitForRPCs && morvicClient.WaitingForRpcResult) yield return null;
            if (!this) yield break;

            rest.Prepare();
            playSongScreenController.SetSong(owned.template, source, playAudio: playSongScreenController.Active);
            PlayStarAnimations(before, owned);
            Refresh();
            if (animateDetailsIn) animateDetailsIn.PlayFromStart();
        }
        finally
        {
            // Even if the animation was interrupted, the player has to be able to continue.
            if (this) OnAnimationEnd();
        }
    }

    void PlayStarAnimations(BeatmapTO? previousBeatmap, BeatmapTO newBeatmap)
    {
        if (!starElements || previousBeatmap == null) return;
        var before = previousBeatmap.GetTotalStarsAchieved();
        var now = newBeatmap.GetTotalStarsAchieved();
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
        // If the player has opened another tab in the meantime, the background doesn't change.
        if (playSongScreenController.Active)
            // This also hides the spiral in the menus' background. The spiral returns when the song has been set.
            eventBus.Fire(new SetMainMenuBackgroundEvent(MainMenuBackgroundMode.Song, beatmap, backgroundColourChangeDuration));
    }

    /// <summary>Updates the covers next to the current song. The screen itself shows the current song.</summary>
    public void Refresh()
    {
        foreach (var (element, owned) in Neighbours)
        {
            element.Object.Active = owned != null;
            if (owned?.template is { } beatmap) element.Setup(beatmap);
        }
        foreach (var button in previousButtons) button.Interactable = shufflePlayModel.PreviousBeatmap != null;
        foreach (var button in nextButtons) button.Interactable = shufflePlayModel.NextBeatmap != null;
    }

    /// <summary>Loads all covers in advance, so that they are ready when the songs change places.</summary>
    void Preload(BeatmapTO currentBeatmap)
    {
        foreach (var (element, owned) in Neighbours)
            if (owned != null) element.PreloadImage(owned.template?.Song);
        if (centerBeatmapElement) centerBeatmapElement.PreloadImage(currentBeatmap.template?.Song);
    }

    IEnumerable<(SongInfoElement Element, BeatmapTO? Song)> Neighbours =>
    [
        (secondPreviousBeatmapElement, shufflePlayModel.SecondPreviousBeatmap), (previousBeatmapElement, shufflePlayModel.PreviousBeatmap),
        (nextBeatmapElement, shufflePlayModel.NextBeatmap), (secondNextBeatmapElement, shufflePlayModel.SecondNextBeatmap),
    ];
}

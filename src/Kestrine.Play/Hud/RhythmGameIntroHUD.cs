using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Developer;
using Kestrine.Game.Social;
using Kestrine.Game.Tutorials;
using Kestrine.Game.Widgets.Players;
using Kestrine.Game.Widgets.Songs;
using Quillon.UI.Flow;

namespace Kestrine.Play.Hud;

/// <summary>Introduces the song before it begins, and shows which two notes to hold.</summary>
public sealed class RhythmGameIntroHUD : UIScreen, IBackButtonHandler
{
    const string ToGameplayLock = "RhythmGameIntroHUD - To Gameplay";

    [Inject] readonly BeatmapInstance beatmapInstance = null!;
    [Inject] readonly GradingSystem grades = null!;
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? triggerDispatcher = null;
    [Inject(Optional = true)] readonly VideoAdShowHelper? videoAdShowHelper = null;
    [Inject(Optional = true)] readonly SocialPlayers? socialPlayers = null;
    [Inject(Optional = true)] readonly ICheatUtils? cheatUtils = null;

    [Authored] UIButton quitButton = null!;
    [Authored] UIButton? calibrationButton = null;
    /// <summary>Buttons for developers: both skip all tutorials and go to the menu, and the second one also unlocks all songs.</summary>
    [Authored] UIButton? skipFtueButton = null, skipFtueAndUnlockAll = null;
    [Authored] SongInfoElement songInfo = null!;
    [Authored] Graphic[] songTintables = [];
    [Authored] GradientCore[] gradientCores = [];
    /// <summary>The position to which the song's cover moves when the song begins.</summary>
    [Authored] SceneObject? albumArtworkAnimTargetPos = null;
    [Authored] FlowMultiToggle thumbState = null!;
    [Authored] TamberText holdHint = null!;
    [Authored] TamberText? previousBestScoreLabel = null;
    [Authored] GradeElement? previousBestScoreGrade = null;
    /// <summary>Contains the next grade and the score that is required for it.</summary>
    [Authored] SceneObject? nextMilestone = null;
    [Authored] GradeElement? nextMilestoneGrade = null;
    [Authored] TamberText? nextMilestoneScore = null;
    [Authored] SongStartLeaderboard? startLeaderboard = null;
    /// <summary>Shows a friend's score instead of the leaderboard, if the player has started the song to beat this score.</summary>
    [Authored] FriendBragElement_Slimline? friendBragElement = null;
    [Authored] FlowMotion? animateIn = null;
    [Authored] FlowMotion? songIntro = null;
    [Authored] FlowMotion? animateOut = null;
    /// <summary>More animations that are played when the song starts. The song doesn't wait until they end.</summary>
    [Authored] FlowMotion[] animateOutOtherElements = [];
    /// <summary>Moved to the position that the HUD's circle will have.</summary>
    [Authored] SceneObject? centralHUDArea = null;
    /// <summary>Shows whether the song is deluxe, and whether the player wants to beat a friend's score.</summary>
    [Authored] FlowMultiToggle? toggleState = null;
    /// <summary>The names of toggleState's states.</summary>
    [Authored] string FinalAttemptState = "FinalAttempt", HasFriendBragState = "HasFriendBrag", HasQuestState = "HasQuest",
        IsDeluxe = "IsDeluxe";

    /// <summary>Shows new players where to put their thumbs, if they haven't done so after a while.</summary>
    [Authored] FtueUiElement? thumbFtueUI = null;

    double thumbsFtueUIShowTime = double.PositiveInfinity;
    bool introAnimationBusy;

    public event Action OnQuitButtonPressedEvt = static () => { };

    public override string AnalayticsTrackingName => "RhythmGameIntro";

    // For each thumb: whether the player is asked to put it down, and whether it is down.
    public bool LeftThumbLoop { get => thumbState["LeftThumbLoop"]; set => thumbState["LeftThumbLoop"] = value; }
    public bool RightThumbLoop { get => thumbState["RightThumbLoop"]; set => thumbState["RightThumbLoop"] = value; }
    public bool LeftThumbDown { get => thumbState["LeftThumbDown"]; set => thumbState["LeftThumbDown"] = value; }
    public bool RightThumbDown { get => thumbState["RightThumbDown"]; set => thumbState["RightThumbDown"] = value; }

    public void Setup()
    {
        quitButton.ClearListener();
        quitButton.AddListener(Quit);
        quitButton.Object.Active = !gameSetup.HideExitDuringIntro;
        SetUpSkip(skipFtueButton, unlockSongs: false);
        SetUpSkip(skipFtueAndUnlockAll, unlockSongs: true);

        // A mouse has only one finger, which holds both notes.
        LaneKeys.Show(holdHint, Input.LastFinger == InputController.MouseFinger ? "intro-hold-one" : "intro-hold-both");
        if (calibrationButton)
            calibrationButton.Object.Active = gameConfig!.Calibration.ManualCalibrationCommonSettings is { } calibration
                && requirements.IsRequirementsMet(calibration.ShowCalibrationButtonOnSongIntroScreen);

        if (beatmapInstance.BeatmapTemplate is not { } beatmap) return;
        songInfo.Setup(beatmap);
        var gradient = beatmap.Song.GetColorGradient();
        foreach (var graphic in songTintables) graphic.Color = gradient.Evaluate(0.5f);
        foreach (var core in gradientCores) core.Gradient = gradient;
        ShowBestScore(beatmap);
        ShowNextGrade(beatmap);
        if (startLeaderboard) startLeaderboard.Setup(beatmap);
        ShowFriendBrag();

        if (toggleState)
        {
            toggleState[HasQuestState] = false;
            toggleState[FinalAttemptState] = false;
            toggleState[HasFriendBragState] = gameSetup.FriendBrag != null;
            toggleState[IsDeluxe] = beatmap.GetBeatmapType() == BeatmapVariantType.Promode;
        }
        coroutineRunner.StartCoroutine(PlaceArtworkTarget());
    }

    void SetUpSkip(UIButton? button, bool unlockSongs)
    {
        if (!button) return;
        button.Object.Active = cheatUtils != null
            && requirements.IsRequirementsMet(gameConfig!.FtueConfig.showFtueSkipButtonRequirement);
        button.ClearListener();
        button.AddListener(() => coroutineRunner.StartCoroutine(cheatUtils!.SkipTutorialThenMainMenuCoroutine(unlockSongs, -1, -1)));
    }

    void ShowFriendBrag()
    {
        if (!friendBragElement) return;
        var brag = gameSetup.FriendBrag;
        friendBragElement.Object.Active = brag != null;
        if (brag == null || socialPlayers == null) return;
        friendBragElement.Setup(socialPlayers.GetOrCreatePlayer(brag.braggerPlayerId), brag.scoreToBeat, brag.emote);
        if (startLeaderboard) startLeaderboard.Object.Active = false;
    }

    void ShowBestScore(BeatmapTemplate beatmap)
    {
        var best = gameSetup.BeatmapTO?.HighestScore is { absoluteScore: > 0 } score ? score : null;
        if (previousBestScoreGrade)
        {
            var grade = grades.CalculateGradeFromScore(best, beatmap);
            previousBestScoreGrade.Object.Active = grade != null;
            previousBestScoreGrade.Setup(grade);
        }
        if (!previousBestScoreLabel) return;
        if (best != null) previousBestScoreLabel.SetLoc(TamberLang.GetTranslator("best-score").Bind("score", best.absoluteScore));
        else previousBestScoreLabel.SetLoc("new-song");
    }

    /// <summary>Shows the next grade if the player has already scored in this song.</summary>
    void ShowNextGrade(BeatmapTemplate beatmap)
    {
        if (!nextMilestone) return;
        var next = gameSetup.BeatmapTO?.HighestScore is { absoluteScore: > 0 } best ? grades.GetGradeData(best, beatmap).NextGrade : null;
        nextMilestone.Active = next != null;
        if (next == null) return;
        if (nextMilestoneGrade) nextMilestoneGrade.Setup(next);
        if (nextMilestoneScore) nextMilestoneScore.SetLoc(grades.GetRequiredScoreForGrade(next, beatmap.GetDifficulty()).absoluteScore);
    }

    // Waits for a frame, since the canvas has its final size only then.
    IEnumerator PlaceArtworkTarget()
    {
        yield return null;
        RhythmGameHUDUtils.SetupCentralHUDArea(albumArtworkAnimTargetPos, gameConfig!.TopOfFunnelConfig);
        RhythmGameHUDUtils.SetupCentralHUDArea(centralHUDArea, gameConfig!.TopOfFunnelConfig);
    }

    protected override IEnumerator TransitionIn()
    {
        // The closing animation has moved all elements off the screen. This puts them back.
        if (animateOut) animateOut.Clean();
        foreach (var other in animateOutOtherElements) other.Clean();
        yield return Play(animateIn);
        thumbsFtueUIShowTime = Time.Now + gameConfig!.FtueConfig.songIntroThumbsShowAfterDuration;
    }

    protected override void OnUpdate()
    {
        if (Time.Now < thumbsFtueUIShowTime) return;
        thumbsFtueUIShowTime = double.PositiveInfinity;
        if (thumbFtueUI) thumbFtueUI.SetVisible(true);
    }

    protected override IEnumerator TransitionOut()
    {
        foreach (var other in animateOutOtherElements) other.PlayFromStart();
        yield return Play(animateOut);
    }

    static IEnumerator Play(FlowMotion? animation)
    {
        if (animation) yield return animation.PlayCoroutine(SequenceEventActions.PlayFromStart);
        else yield return null;
    }

    /// <summary>Shows the notes that the player has to hold.</summary>
    public void AnimateSongIntro(float delay)
    {
        introAnimationBusy = true;
        if (!songIntro)
        {
            CompleteSongIntro();
            return;
        }
        songIntro.Clean();
        songIntro.Settings.Delay = delay;
        songIntro.Settings.OnSequenceComplete.Remove(CompleteSongIntro);
        songIntro.Settings.OnSequenceComplete.Add(CompleteSongIntro);
        songIntro.PlayFromStart();
    }

    void CompleteSongIntro()
    {
        if (videoAdShowHelper is { CanShowStartSongAd: true }) videoAdShowHelper.ShowVideoAdForStartSong(EndSongIntro, EndSongIntro);
        else EndSongIntro();
    }

    void EndSongIntro()
    {
        introAnimationBusy = false;
        triggerDispatcher?.Dispatch(new(FtueTriggerEventType.OnRhythmGameIntroActive));
    }

    public bool IsAnimatingSongIntro() => introAnimationBusy || songIntro && songIntro.IsPlaying;
    public bool IsAnimatingOutToGameplay() => animateOut && animateOut.IsPlaying;

    public IEnumerator AnimateToGameplay(Action? onComplete)
    {
        using (eventBus.LockInteraction(ToGameplayLock))
        {
            yield return TransitionOut();
            onComplete?.Invoke();
        }
    }

    public override void Close(Action? onComplete = null)
    {
        if (IsAnimatingSongIntro() && songIntro) songIntro.Skip();
        base.Close(onComplete);
    }

    void Quit()
    {
        if (quitButton.IsActiveAndEnabled) OnQuitButtonPressedEvt();
    }

    public bool OnBackButton()
    {
        if (CanClose()) Quit();
        return true;
    }
}

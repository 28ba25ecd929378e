using System.Collections;

namespace Kestrine.Play.Hud;

/// <summary>
/// Shows the pause button, the pause menu, and a circle with the score, the checkpoint and the multiplier. The game controller updates the
/// HUD, and reacts to its buttons.
/// </summary>
public sealed partial class RhythmGameHUD : Component,
    IStreakHud, IGameStreakColorsChangeListener, IRhythmGameDataChangeListener, IRhythmGameTweakablesChangeListener, IBackButtonHandler
{
    const int LongestScore = 9_999_999;
    public const string STATE_DEFAULT = "default", STATE_TOTALISER_EVENT = "totaliser";

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly RhythmGameTweakables rhythmGameTweakables = null!;
    [Inject] readonly RhythmGameDataChangeNotifier rhythmGameDataChangeNotifier = null!;
    [Inject] readonly GameStreakColorController gameStreakColorController = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly GameScoring gameScoring = null!;
    [Inject(Optional = true)] readonly RhythmGameTotaliserEventTilesSystem? totaliserEventTilesSystem = null;
    [Inject(Optional = true)] readonly GradingSystem? gradingSystem = null;
    [Inject(Optional = true)] readonly IBackButton? backButton = null;

    [Authored] SceneObject visualsRoot = null!;
    [Authored] FlowMultiToggle? state = null;
    [Authored] SceneObject centralHUDArea = null!;
    [Authored] TamberText checkpointLabel = null!;
    [Authored] bool colorCheckpointLabel = true;
    [Authored] TamberText scoreText = null!;
    [Authored] StreakMilestoneView streakMilestoneView = null!;
    [Authored] NewCheckpointHUDFeedback? checkpointFeedback = null;
    [Authored] FlowMotion? newCheckpointAnimation = null;
    [Authored] FlowMotion? animateIn = null;
    [Authored] SceneObject PauseButtonRoot = null!;
    [Authored] SceneObject CentralHudRoot = null!;

    BeatmapInstance? beatmapInstance;
    bool showCentralHUD = true, showPauseButton = true, enableRestartButton, visualsEnabled = true;
    int updateScoreAtFrame;
    (Vector3 Place, int Index, int Frame)? collectedStar;

    TopOfFunnelConfigTemplate Config => gameConfig.TopOfFunnelConfig;

    public bool ShowCentralHUD { get => showCentralHUD; set => Refresh(ref showCentralHUD, value); }
    public bool ShowPauseButton { get => showPauseButton; set => Refresh(ref showPauseButton, value); }
    public bool EnableRestartButton { get => enableRestartButton; set => Refresh(ref enableRestartButton, value); }

    // Setup and clean-up

    protected override void OnCreated() => PauseStateRoot.Active = false;

    protected override void OnStarted()
    {
        rhythmGameTweakables.AddListener(this, notifyImmediately: true);
        // The beatmap may have been set before the HUD was created.
        rhythmGameDataChangeNotifier.AddChangeListener(this, notifyImmediately: true);
        gameStreakColorController.AddChangeListener(this, notifyImmediately: false);
        if (!state) return;
        var isTotaliserEvent = totaliserEventTilesSystem is { IsActive: true };
        state[STATE_TOTALISER_EVENT] = isTotaliserEvent;
        state[STATE_DEFAULT] = !isTotaliserEvent;
    }

    protected override void OnDestroyed()
    {
        rhythmGameTweakables.RemoveListener(this);
        rhythmGameDataChangeNotifier.RemoveChangeListener(this);
        gameStreakColorController.RemoveChangeListener(this);
    }

    /// <summary>Connects the buttons, and hides the HUD until <see cref="Show"/> is called. Called once for each play.</summary>
    public void Setup()
    {
        Object.SiblingIndex = 0;
        updateScoreAtFrame = 1;
        scoreText.SetLoc(LongestScore);
        scoreText.KeepLayout();
        // The text is cleared for chart authors: their score isn't updated, so the longest possible score would stay visible.
        scoreText.ClearLoc();

        ConnectButtons();
        ShowCheckpoint(0);
        PlaceCentralHUDArea();
        streakMilestoneView.Setup();

        if (checkpointFeedback) checkpointFeedback.Object.Active = false;
        PauseButtonRoot.Active = false;
        visualsRoot.Active = false;
        // Events count each start of a song, so their songs can't be restarted.
        if (restartButton) restartButton.Object.Active = gameSetup.CanRetry;
        SetupExpiry();
    }

    void PlaceCentralHUDArea() => RhythmGameHUDUtils.SetupCentralHUDArea(centralHUDArea, Config);

    /// <summary>Called whenever the window is resized, and one frame after the start, when the canvas gets its size.</summary>
    protected override void OnRectChanged() => PlaceCentralHUDArea();

    /// <summary>Resets the HUD when a play begins, and for another try.</summary>
    public IEnumerator Reset(bool animateIntro)
    {
        if (animateIntro && animateIn) animateIn.PlayFromStart();
        ShowCheckpoint(0);
        hudState = StateType.Init;
        resumeAnimation.PlayFromStart();
        resumeAnimation.Skip();
        yield return null;
    }

    public void Show()
    {
        backButton?.AddScreen(this);
        visualsRoot.Active = true;
        if (animateIn) animateIn.PlayFromStart();
    }

    public void Hide() => visualsRoot.Active = false;

    void Refresh(ref bool field, bool value)
    {
        field = value;
        Refresh();
    }

    void Refresh()
    {
        PauseButtonRoot.Active = showPauseButton && visualsEnabled;
        CentralHudRoot.Active = showCentralHUD && visualsEnabled;
        if (restartButton) restartButton.Interactable = enableRestartButton;
    }

    public void RhythmGameTweakablesChanged(RhythmGameTweakables? tweakables)
    {
        if (tweakables == null) return;
        visualsEnabled = tweakables.IsTweakableVisualsEnabled(RhythmGameTweakables.Tweakable.HUD);
        Refresh();
    }

    // Score

    /// <summary>Updates the score's text two frames later, so that notes that are hit together cause a single update.</summary>
    public void MarkScoreDirtyForNextFrame()
    {
        if (updateScoreAtFrame < Time.FrameCount) updateScoreAtFrame = Time.FrameCount + 2;
    }

    protected override void OnUpdate()
    {
        UpdateScore();
        CelebrateCheckpoint();
        UpdateExpiry();
    }

    void UpdateScore()
    {
        if (updateScoreAtFrame < 1 || updateScoreAtFrame > Time.FrameCount || beatmapInstance == null) return;
        var isRaw = deviceSettings.Developer.DebugSettings_ShowRawScoreValues.Value;
        // Chart authors see no score, unless they record the play.
        if (!isRaw && AppConfig.AppStartup == AppConfig.AppStartupType.Beatmapping
            && !deviceSettings.Developer.DebugSettings_BeatmapDeviceRecord.Value) return;
        updateScoreAtFrame = 0;
        scoreText.SetLoc(isRaw ? gameScoring.TotalScore
            : gradingSystem?.CalculateBeatmapScoreStruct(
                gameScoring.InteractionScore, gameScoring.StageScore, gameScoring.AbsoluteMaxScoreForStages,
                beatmapInstance.BeatmapTemplate, forHud: true).Absolute ?? 0);
    }

    // Streak and colours

    public void SetStreakMilestone(
        StreakMilestoneChangeType changeType, StreakColorData previous, StreakColorData current, StreakColorData next,
        StreakColorData nextMultiplierChange) =>
            streakMilestoneView.SetStreakMilestone(changeType, previous, current, nextMultiplierChange);

    public void SetStreakCount(int streak) => streakMilestoneView.SetStreakCount(streak);

    public void GameStreakColorsChanged(GameStreakColors colors)
    {
        streakMilestoneView.SetStreakColors(colors);
        scoreText.Color = colors.scoreColor;
        if (colorCheckpointLabel)
            checkpointLabel.Color = colors.uiStageColor.A > 0
                ? colors.uiStageColor : beatmapInstance?.SongTemplate.GetCheckpointOutlineColor() ?? Color.White;
    }

    public void RhythmGameDataChanged(
        TrackSplineData? trackSplineData, TrackSplineBeatmapData? trackSplineBeatmapData, BeatmapInstance? beatmap)
    {
        beatmapInstance = beatmap;
        if (colorCheckpointLabel) checkpointLabel.Color = beatmap?.SongTemplate.GetCheckpointOutlineColor() ?? Color.White;
        // The words are laid out now, since this would take too long in the middle of a song.
        for (var index = beatmap?.BeatmapTemplate.GetStars().Length ?? 0; index >= 0; index--)
        {
            ShowCheckpoint(index);
            checkpointLabel.KeepLayout();
        }
    }

    // Checkpoints

    void ShowCheckpoint(int index)
    {
        if (RhythmGameHUDUtils.GetCheckpointNameLoc(index, beatmapInstance?.BeatmapTemplate, Config) is { } name)
            checkpointLabel.SetLoc(name);
    }

    public void ShowStarCollectedEvent(Vector3 screenPosition, int starIndex)
    {
        if (IsActiveAndEnabled) collectedStar = (screenPosition, starIndex, Time.FrameCount);
    }

    /// <summary>Celebrates a checkpoint. The steps are spread over several frames, since this happens in the middle of a song.</summary>
    void CelebrateCheckpoint()
    {
        if (collectedStar is not var (place, index, frame)) return;
        switch (Time.FrameCount - frame)
        {
            case 2 when index >= 0:
                ShowCheckpoint(index + 1);
                break;
            case 3:
                if (newCheckpointAnimation) newCheckpointAnimation.PlayFromStart();
                break;
            case 4:
                if (checkpointFeedback && deviceSettings.Developer.EnableCheckpointCompleteEffects.Value) checkpointFeedback.Play(place);
                collectedStar = null;
                break;
        }
    }
}

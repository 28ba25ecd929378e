using System.Collections;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.Calibration;

/// <summary>
/// Shows the effect of a calibration. A tile runs down a track once per beat, by the uncorrected clock. The player moves a line to where
/// the tile is when the beat is heard, and each tap leaves a mark where the tile was.
/// </summary>
public sealed class ManualCalibrationTestingStep : Component
{
    const int LightPulseMS = 16, LightPulse = 80;
    /// <summary>After this many taps, the advice to tap along is replaced by the advice to move the line.</summary>
    const int TapsToCompare = 4;

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly BeatmapPlayer beatmapPlayer = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly UserFtueFlags ftueFlags = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly Signal<ManualCalibrationToggleSongEvent> startSongEvent = null!;
    [Inject(Optional = true)] readonly IVibrator? vibrator = null;

    [Authored] FlowMotion? showAnim = null;
    [Authored] UIButton? startButton = null;
    [Authored] BaseChainStep? showChainFullIntroductionStep = null;
    [Authored] BaseChainStep? showChainNoIntroductionStep = null;
    [Authored] FlowMotion? completeAnim = null;
    [Authored] FlowChain? completeChain = null;
    [Authored] FlowMotion? backButtonCloseAnim = null;

    /// <summary>
    /// Whether a beat begins when the tile is at position 0. If not, it begins when the tile is where the line is at a calibration of 0.
    /// </summary>
    [Authored] bool usesRawPercent = false;
    /// <summary>The track that the tile runs down. Its height is one beat.</summary>
    [Authored] UIRect? tileParentContainer = null;
    [Authored] UIRect? tileToMove = null;
    [Authored] UIRect? tileToMoveRotation = null;
    [Authored] UIRect? perfectArea = null;
    [Authored] UIRect? perfectRotationRect = null;
    [Authored] bool tileSnapsToIncrements = false;

    // Animations that run in step with the tile. The first ignores the calibration, the second includes it.
    [Authored] FlowMotion? progressSyncAnim = null;
    [Authored] FlowMotion? progressSyncWithCalibrationAppliedAnim = null;
    [Authored] FlowMotion? tilePassedPerfectAreaTileAnim = null;
    [Authored] FlowMotion? tilePassedPerfectAreaPerfectAnim = null;
    /// <summary>Played on every second beat instead of <see cref="tilePassedPerfectAreaPerfectAnim"/>.</summary>
    [Authored] FlowMotion? tilePassedReverseAlternativeAnim = null;
    [Authored] Graphic[] passedPerfectColourTints = [];
    [Authored] Color[] passedPerfectLineColourSet = [];
    [Authored] FlowMotion? tileAppearsAnimation = null;
    [Authored] FlowMotion? tileDisappearsAnimation = null;

    [Authored] FlowMotion? echoAnim = null;
    [Authored] UIRect? echoToPosition = null;
    [Authored] ManualCalibrationNumericTapArea? numericTapArea = null;
    /// <summary>Plays after a few taps: the advice to tap along is replaced by the advice to move the line.</summary>
    [Authored] FlowMotion? tappedAlongAnim = null;

    double currentPerfectBarOffset, lastPercentageInTrack;
    float predictedCalibrationOffset;
    int passedPerfectLineColourSetCurrentIndex, clickCounter;
    bool playedTilePassedPerfectAnim, playingTileDisappearAnim;
    double? moveEchoTimeOffset;
    BaseChainStep? calibrationChainStep;

    ManualCalibrationTestingStepSetup? Setup => gameConfig.Calibration.ManualCalibrationCommonSettings?.TestingStepSetup;
    double PercentForPerfectBar => Setup?.ZeroCalibrationDisplayPercentage ?? 0;
    int ButtonStepMS => Setup?.NumericButtonAdjustmentAmountMS ?? 100;
    /// <summary>Seconds per beat of the calibration's song, even before it is loaded.</summary>
    double BeatLength => 60 / (Setup?.Song?.Song?.BPM ?? 60);

    FtueFlag? IntroductionFlag => gameConfig.FtueConfig.calibrationIntroductionFlag;
    /// <summary>True until the player has finished a calibration on any device.</summary>
    bool IntroductionIsDue => !ftueFlags.IsFlagSet(IntroductionFlag);

    public void SetPredictedCalibrationOffset(float seconds) => predictedCalibrationOffset = seconds;
    public float GetNewPredictedOffset() => predictedCalibrationOffset;
    /// <summary>Whether the player has tapped along often enough, according to the setup.</summary>
    public bool IsComplete() => clickCounter > Setup?.ClicksToFinish;

    protected override void OnCreated()
    {
        if (startButton) startButton.AddListener(() => StartRoutine(Introduce()));
        if (numericTapArea) numericTapArea.AddListener(OnTapAreaTapped);
    }

    protected override void OnEnabled() => Tint();

    // Showing and hiding

    public void Show(bool show)
    {
        if (!show)
        {
            if (completeAnim) completeAnim.PlayFromStart();
            if (completeChain) completeChain.Play();
            return;
        }

        clickCounter = 0;
        // The tile is hidden until the song is running. Then it appears with the same animation as on each beat.
        if (tileToMove) tileToMove.Object.Active = false;
        lastPercentageInTrack = 1;

        if (!showAnim) return;
        if (IntroductionIsDue && showChainFullIntroductionStep) calibrationChainStep = showChainFullIntroductionStep;
        else if (showChainNoIntroductionStep) calibrationChainStep = showChainNoIntroductionStep;
        if (calibrationChainStep)
        {
            calibrationChainStep.SetStep(BaseChainStep.PlaySteps.Creating);
            calibrationChainStep.Create();
            calibrationChainStep.SetStep(BaseChainStep.PlaySteps.Preparing);
            calibrationChainStep.Prepare();
        }
        showAnim.PlayFromStart();
    }

    IEnumerator Introduce()
    {
        if (!calibrationChainStep) yield break;
        // The input is unlocked at the latest when the dialog closes, since this stops the routine.
        using (eventBus.LockInteraction("CalibrationFlow"))
        {
            Logger.LogCh(ManualCalibrationNumericScreen.Channel, "Showing the full calibration introduction.");
            calibrationChainStep.SetStep(BaseChainStep.PlaySteps.Playing);
            yield return calibrationChainStep.Play(null, 1);
        }
    }

    public bool HasShown() => HasEnded(showAnim);
    public bool HasHidden() => HasEnded(completeAnim);
    public bool HasBackButtonClosed() => !backButtonCloseAnim || !backButtonCloseAnim.IsPlaying;
    bool HasEnded(FlowMotion? motion) => motion ? !motion.IsPlaying : !completeChain || !completeChain.IsPlaying;

    public void BackButtonClose()
    {
        if (backButtonCloseAnim) backButtonCloseAnim.PlayFromStart();
    }

    /// <summary>Marks the introduction as done. Called when the player has confirmed a value.</summary>
    public void Complete()
    {
        if (IntroductionFlag is not { } flag || !IntroductionIsDue) return;
        Logger.LogCh(ManualCalibrationNumericScreen.Channel, "Calibration complete, marking calibrationIntroductionFlag as done.");
        morvicClient.Execute(new SetFtueFlag_MorvicAudit(gameConfig.Root) { Flag = flag, Value = true });
    }

    public void PostCloseTidy()
    {
        if (completeChain) completeChain.Reset();
        if (calibrationChainStep) calibrationChainStep.Reset();
        calibrationChainStep = null;
    }

    /// <summary>Starts the song. Called by the introductions in templates.</summary>
    public void FlowMotionCallbackPlayCalibrationSong() => startSongEvent.Dispatch(new(Start: true));
    public void FlowMotionCallbackStopCalibrationSong() => startSongEvent.Dispatch(new(Start: false));

    // Positions. Progress runs from 0 to 1 with each beat.

    double GetAmountIntoBeat(double songTime) => songTime - BeatLength * beatmapPlayer.BeatIndex;

    double GetPercentageInTrack(double songTime, bool addPercentageForPerfectBar)
    {
        var amount = GetAmountIntoBeat(songTime);
        if (tileSnapsToIncrements)
            amount = ButtonStepMS == 0 ? 0 : ManualCalibrationUtils.ConvertToMS(amount) / ButtonStepMS * ButtonStepMS / 1000.0;
        return WrapPercent(amount / BeatLength + (addPercentageForPerfectBar ? PercentForPerfectBar : 0));
    }

    /// <summary>
    /// Wraps progress into the range from 0 to 1. Progress is negative if a touch happened before the beat that is current now.
    /// </summary>
    public static double WrapPercent(double percent) => percent - Math.Floor(percent);

    /// <summary>
    /// Returns the vertical position in the track for a share of the beat. The calibration's limits determine where 0 lies.
    /// </summary>
    float PercentageToRectPosition(double percentage)
    {
        if (!tileParentContainer) return 0;
        int below = Math.Abs(Setup?.NumericMinimumValueMS ?? 1), above = Math.Abs(Setup?.NumericMaximumValueMS ?? 1);
        var zero = below + above == 0 ? 0.5 : (double)below / (below + above);
        return (float)(tileParentContainer.Height * (zero - percentage));
    }

    static Quaternion PercentageToQuat(bool positiveClockwise, double percentage) =>
        Quaternion.CreateFromAxisAngle(Vector3.UnitZ, (float)(Math.Tau * percentage) * (positiveClockwise ? -1 : 1));

    void MoveTo(UIRect? rect, double percentage)
    {
        rect.SetAnchoredPositionY(PercentageToRectPosition(percentage));
    }

    public void SetPerfectBarOffset(float seconds)
    {
        currentPerfectBarOffset = seconds;
        var offset = seconds / BeatLength;
        var place = usesRawPercent ? offset : PercentForPerfectBar - offset;
        MoveTo(perfectArea, place);
        if (perfectRotationRect) perfectRotationRect.Object.LocalRotation = PercentageToQuat(false, place);
    }

    public void Tick()
    {
        double time = beatmapPlayer.SongTime, length = BeatLength;
        double barPercent = GetPercentageInTrack(time, true), tilePercent = usesRawPercent ? GetPercentageInTrack(time, false) : barPercent;
        var line = PercentForPerfectBar - currentPerfectBarOffset / length;
        var isNewSweep = barPercent < lastPercentageInTrack;
        lastPercentageInTrack = barPercent;

        if (tileToMove) tileToMove.Object.Active = true;
        MoveTo(tileToMove, tilePercent);
        if (moveEchoTimeOffset is { } age) MoveTo(echoToPosition, GetPercentageInTrack(time - age, !usesRawPercent));
        moveEchoTimeOffset = null;
        if (tileToMoveRotation) tileToMoveRotation.Object.LocalRotation = PercentageToQuat(true, tilePercent);

        if (isNewSweep) playedTilePassedPerfectAnim = false;
        // The line's flash begins a little early, since it takes a moment to be seen.
        var lead = tilePassedPerfectAreaPerfectAnim ? ButtonStepMS / (length * 1000) : 0;
        if (!playedTilePassedPerfectAnim && barPercent + lead >= line) PassLine();

        if (progressSyncAnim) Scrub(progressSyncAnim, tilePercent);
        if (progressSyncWithCalibrationAppliedAnim)
            Scrub(progressSyncWithCalibrationAppliedAnim, GetPercentageInTrack(time + predictedCalibrationOffset, true));
        ShowTile(isNewSweep, GetAmountIntoBeat(time));
    }

    static void Scrub(FlowMotion motion, double progress)
    {
        if (!motion.IsCreated) motion.Create(false);
        motion.SetPosition((float)progress * motion.Duration);
    }

    void PassLine()
    {
        playedTilePassedPerfectAnim = true;
        if (Setup is not { } setup) return;
        if (setup.NumericDoHapticWhenPassPerfect && deviceSettings.HapticFeedback.Value) vibrator?.CreateOneShot(LightPulseMS, LightPulse);
        if (tilePassedPerfectAreaTileAnim && setup.NumericFlashTileWhenPassPerfect) tilePassedPerfectAreaTileAnim.PlayFromStart();
        var lineFlash = tilePassedReverseAlternativeAnim && (beatmapPlayer.BeatIndex & 1) == 1
            ? tilePassedReverseAlternativeAnim : tilePassedPerfectAreaPerfectAnim;
        if (lineFlash && setup.NumericFlashPerfectLineWhenPassPerfect) lineFlash.PlayFromStart();
        if (passedPerfectLineColourSet.Length == 0) return;
        passedPerfectLineColourSetCurrentIndex = (passedPerfectLineColourSetCurrentIndex + 1) % passedPerfectLineColourSet.Length;
        Tint();
    }

    void Tint()
    {
        if (passedPerfectLineColourSetCurrentIndex >= passedPerfectLineColourSet.Length) return;
        foreach (var graphic in passedPerfectColourTints)
            graphic.Color = passedPerfectLineColourSet[passedPerfectLineColourSetCurrentIndex];
    }

    /// <summary>
    /// Plays the animations with which the tile appears and disappears. Their time depends on the beat, not on the tile's position, since
    /// the tile may move in steps.
    /// </summary>
    void ShowTile(bool isNewSweep, double sinceTop)
    {
        if (isNewSweep)
        {
            if (tileAppearsAnimation) tileAppearsAnimation.PlayFromStart();
            playingTileDisappearAnim = false;
        }
        if (playingTileDisappearAnim || !tileDisappearsAnimation) return;
        if (!usesRawPercent) sinceTop = WrapPercent(sinceTop / BeatLength + PercentForPerfectBar) * BeatLength;
        if (!tileDisappearsAnimation.IsCreated) tileDisappearsAnimation.Create(false);
        if (sinceTop < BeatLength - tileDisappearsAnimation.Duration) return;
        tileDisappearsAnimation.PlayFromStart();
        playingTileDisappearAnim = true;
    }

    void OnTapAreaTapped(double age)
    {
        if (echoAnim) echoAnim.PlayFromStart();
        moveEchoTimeOffset = age;
        clickCounter++;
        if (clickCounter == TapsToCompare && tappedAlongAnim) tappedAlongAnim.PlayFromStart();
    }
}

public readonly record struct ManualCalibrationToggleSongEvent(bool Start);

namespace Kestrine.Play.Hud;

/// <summary>Shows judgements, misses and streaks on the track, as the play reports them.</summary>
public sealed class RhythmGameAccuracyFeedback : UIScreen, IStreakFeedback, IRhythmGameTweakablesChangeListener, IIgnoresBackButton
{
    [Inject] readonly RhythmGameTweakables rhythmGameTweakables = null!;

    [Authored] SceneObject visualRoot = null!;
    [Authored] UIRect spawnPosition = null!;
    [Authored] AccuracyFeedbackView accuracyFeedbackView = null!;

    bool processingEnabled = true;

    public UIRect SpawnPosition => spawnPosition;

    protected override void OnStarted() => rhythmGameTweakables.AddListener(this, notifyImmediately: true);
    protected override void OnDestroyed() => rhythmGameTweakables.RemoveListener(this);

    public void Setup()
    {
        Object.SiblingIndex = 0;
        accuracyFeedbackView.Setup();
        RefreshForTrack();
    }

    protected override void OnRectChanged() => RefreshForTrack();

    /// <summary>Moves the feedback to a fixed height on the screen, no matter where the track lies.</summary>
    public void RefreshForTrack()
    {
        var height = RhythmGameHUDUtils.AdjustScreenYPositionBasedOnSafeRegions(
            gameConfig!.TopOfFunnelConfig.HUDAccuracyFeedbackScreenHeightFraction);
        var place = gameCanvas.ScreenToWorldPoint(new(Display.Width * 0.5f, Display.Height * height, 0));
        spawnPosition.Object.Position = place;
        accuracyFeedbackView.Object.Position = place;
    }

    public void RhythmGameTweakablesChanged(RhythmGameTweakables? tweakables)
    {
        if (tweakables == null) return;
        visualRoot.Active = tweakables.IsTweakableVisualsEnabled(RhythmGameTweakables.Tweakable.AccuracyFeedback);
        processingEnabled = tweakables.IsTweakableProcessingEnabled(RhythmGameTweakables.Tweakable.AccuracyFeedback);
    }

    public void ShowFeedback(ScoreType scoreType, ScoreTypeTiming timing)
    {
        if (processingEnabled) accuracyFeedbackView.UpdateFeedback(scoreType, timing);
    }

    /// <summary>Shows the word for a miss: a touch that hit no note, or a note that was released too early or not hit at all.</summary>
    public void ShowMissedFeedback()
    {
        if (processingEnabled) accuracyFeedbackView.ShowMissedFeedback();
    }

    public void ShowStreakMilestone(StreakColorData streakData, int amount)
    {
        if (processingEnabled) accuracyFeedbackView.UpdateStreak(streakData, amount);
    }

    public void ShowStreakReduction(StreakColorData streakData)
    {
        if (processingEnabled) accuracyFeedbackView.ReduceStreak(streakData);
    }

    public void ShowStreakReset()
    {
        if (processingEnabled) accuracyFeedbackView.ClearStreak();
    }

    public void StreakMilestoneViewComplete()
    {
        if (processingEnabled) accuracyFeedbackView.Show();
    }

    public void ShowStageComplete(int stage, int bonus)
    {
        if (processingEnabled) accuracyFeedbackView.ShowStageComplete(stage, bonus);
    }
}

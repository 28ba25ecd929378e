namespace Kestrine.Play.Hud;

/// <summary>Where the play reports judgements, misses and streaks, for the player to read on the track.</summary>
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

    /// <summary>At a fixed height of the screen, wherever the track lies.</summary>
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

    /// <summary>A wrong lane, an empty place, a note that went by or was let go.</summary>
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

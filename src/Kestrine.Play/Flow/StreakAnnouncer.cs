namespace Kestrine.Play.Flow;

/// <summary>Shows how judgements change the streak, and plays the sounds for it.</summary>
public sealed class StreakAnnouncer(
    EventBus eventBus, GameConfig gameConfig, GameScoring gameScoring, RhythmGameHUD hud,
    Signal<UpdateVisualsForStreakMilestone_Event> visuals, Signal<ScoreInteractionResult> results)
{
    UpdateVisualsForStreakMilestone_Event? queued;

    public void Announce(in ScoreInteractionResult result)
    {
        var reduced = result.ReduceStreakResult;
        var updated = result.UpdateStreakResult;
        if (reduced.StreakMilestoneReset) Queue(StreakMilestoneChangeType.Reset);
        else if (reduced is { StreakMilestoneReduced: true, StreakMultiplierReduced: true }) AnnounceReduction();

        if ((updated.NewStreakCounterReached || updated.NewStreakMultiplierMilestoneHit) && updated.StreakDataAfter.AudioEvent is { } sound)
            eventBus.Fire(new PostAudioEvent(sound));
        if (updated.NewStreakCounterReached) Queue(StreakMilestoneChangeType.StreakCounterReached);
        if (updated.NewStreakMultiplierMilestoneHit) Queue(StreakMilestoneChangeType.LevelUp);
        else hud.SetStreakCount(gameScoring.ScoringStreakTracker.StreakForMultipliers);
        results.Dispatch(result);
    }

    public void AnnounceReduction()
    {
        eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.GameplayStreakReduction));
        Queue(StreakMilestoneChangeType.Reduced);
    }

    /// <summary>Resets what is shown of the streak when a play begins.</summary>
    public void Reset()
    {
        queued = null;
        // Set first, since the ring starts from its last count, which may be that of the previous try.
        hud.SetStreakCount(gameScoring.ScoringStreakTracker.StreakForMultipliers);
        visuals.Dispatch(new(StreakMilestoneChangeType.Init, 0));
    }

    /// <summary>Once a frame. What came last in a frame is shown with the next one.</summary>
    public void Tick()
    {
        if (queued is not { } change) return;
        queued = null;
        visuals.Dispatch(change);
    }

    void Queue(StreakMilestoneChangeType type) => queued = new(type, gameScoring.ScoringStreakTracker.Streak);
}

namespace Kestrine.Play.Flow;

/// <summary>Shows how the streak changes, and plays the sounds for it.</summary>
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

    /// <summary>Resets the display of the streak when a play begins.</summary>
    public void Reset()
    {
        queued = null;
        // The ring starts at the count that was set last. The old count may belong to the previous try, so the new one is set first.
        hud.SetStreakCount(gameScoring.ScoringStreakTracker.StreakForMultipliers);
        visuals.Dispatch(new(StreakMilestoneChangeType.Init, 0));
    }

    /// <summary>Called once per frame. If the streak has changed since the previous call, shows the latest change.</summary>
    public void Tick()
    {
        if (queued is not { } change) return;
        queued = null;
        visuals.Dispatch(change);
    }

    void Queue(StreakMilestoneChangeType type) => queued = new(type, gameScoring.ScoringStreakTracker.Streak);
}

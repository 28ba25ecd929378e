using static Kestrine.Play.Notes.InteractionSoundPlayer;

namespace Kestrine.Play.Flow;

/// <summary>Handles the outcome of every note: its score, sound, haptics and visual feedback.</summary>
public sealed class NoteOutcomes(
    GameScoring gameScoring, Misses misses, StreakAnnouncer streak, GameInteractionController notes,
    GameInteractionData gameInteractionData, RhythmGameTotaliserEventTilesSystem totaliserEventTilesSystem, PlayProgress progress,
    GameConfig gameConfig, FeatureFlags featureFlags, InteractionSoundPlayer interactionSoundPlayer, HapticFeedbackController haptics,
    RhythmGameColours rhythmGameColours, TrackViewBendyRhythmGame trackView, RhythmGameHUD hud, RhythmGameAccuracyFeedback accuracyFeedback)
    : IInteractionListener
{
    readonly HashSet<int> interactionsNotCompleted = [];

    public bool AllInteractionsComplete => interactionsNotCompleted.Count == 0;
    TrackControllerViewLanesFeedback LaneLights => trackView.LanesFeedback!;

    /// <summary>Marks all notes as incomplete when a play begins.</summary>
    public void ResetCompletedInteractions()
    {
        interactionsNotCompleted.Clear();
        foreach (var note in notes.Interactions) interactionsNotCompleted.Add(note.Info.Id);
    }

    public void Started(Interaction note, double time)
    {
        if (note is not HeldInteraction hold)
        {
            LightLane(note, time, ScoreType.APLUS);
            return;
        }
        var result = gameScoring.ScoreStart(hold, time);
        PlaySound(result, SoundType.HoldStartSound);
        if (hold is SwitchInteraction ribbon) FollowFinger(ribbon, time, result.ScoreType);
        else LightLane(hold, time, result.ScoreType);
        ShowWord(result);
        if (hold is HoldFlickInteraction || gameInteractionData.TriggerHapticOnHoldStart) haptics.InteractionHit(hold, result.ScoreType);
        Count(result);
    }

    public void Held(SwitchInteraction hold, double time) => FollowFinger(hold, progress.SongTime, hold.LastScoreType);

    public void BeatHit(HeldInteraction hold, int beatIndex, double time)
    {
        gameScoring.ScoreBeat(hold, beatIndex);
        hud.MarkScoreDirtyForNextFrame();
    }

    public void HapticBeat(HeldInteraction hold, int beatIndex, double time) => haptics.HapticBeatHit();

    public void Completed(Interaction note, double time)
    {
        var hold = note as HeldInteraction;
        if (hold is { HasFlick: true } && gameInteractionData.HoldSwipesAlwaysPerfectPlus) time = hold.Info.EndExecuteTime;
        var result = hold != null ? gameScoring.ScoreEnd(hold, time) : gameScoring.ScoreStart(note, time);
        if (note is TapInteraction) LightTap(note, time, result.ScoreType);
        else LaneLights.StopHighlight(note.TouchFingerId, time);

        if (hold is { HasFlick: false })
        {
            if (!notes.IsSkipped(hold) && IsTimeWithinPositiveAudioThreshold(result.TimeFromPerfect)) interactionSoundPlayer.PlayHoldEnd();
        }
        else
        {
            PlaySound(result, note.HasFlick ? SoundType.FlickSound : SoundType.TapSound);
            ShowWord(result);
            haptics.InteractionHit(note, result.ScoreType);
        }
        Count(result);
        interactionsNotCompleted.Remove(note.Info.Id);
    }

    public void StartMissed(Interaction note, double time)
    {
        misses.FailedToHitInteraction(note);
        // The finger may still be down, and its lane lit. The light fades from the current time on, since the time of the miss has passed.
        LaneLights.StopHighlight(note.TouchFingerId, progress.SongTime);
    }

    public void Failed(Interaction note, double time)
    {
        if (note is FlickInteraction) misses.FailedToCompleteInteractionMovement(note);
        else misses.FailedToHitInteraction(note);
        LaneLights.StopHighlight(note.TouchFingerId, time);
    }

    // Collectables

    public void CollectableCollected(CollectableCollectionData data)
    {
        if (data.Type == CollectableType.CheckPointStar) ReachCheckpoint(data);
        else if (data.Type == CollectableType.TotaliserEvent) totaliserEventTilesSystem.Collected(data);
    }

    /// <summary>The player reaches the checkpoint even if its star was missed.</summary>
    public void CollectableMissed(CollectableCollectionData data)
    {
        if (data.Type == CollectableType.CheckPointStar) ReachCheckpoint(data);
    }

    void ReachCheckpoint(in CollectableCollectionData data)
    {
        var star = data.Interaction.StarIndex;
        var scoreBefore = gameScoring.StageScore;
        gameScoring.StarCollected(star);
        hud.MarkScoreDirtyForNextFrame();
        hud.ShowStarCollectedEvent(data.ScreenPosition, star);
        accuracyFeedback.ShowStageComplete(star, gameScoring.StageScore - scoreBefore);
    }

    // Shared by all outcomes

    void Count(in ScoreInteractionResult result)
    {
        streak.Announce(result);
        hud.MarkScoreDirtyForNextFrame();
    }

    /// <summary>Plays the sound of a hit, unless the hit was much too early or too late.</summary>
    void PlaySound(in ScoreInteractionResult result, SoundType sound)
    {
        if (!notes.IsSkipped(result.Interaction!) && IsTimeWithinPositiveAudioThreshold(result.TimeFromPerfect))
            interactionSoundPlayer.PlaySoundEffect(sound);
    }

    bool IsTimeWithinPositiveAudioThreshold(float timeFromPerfect) =>
        MathF.Abs(timeFromPerfect) / (gameConfig.TopOfFunnelConfig.HitAreaDefaultTime * 0.5f)
            <= gameConfig.Audio.PositiveFeedbackSoundThreshold;

    void ShowWord(in ScoreInteractionResult result) =>
        accuracyFeedback.ShowFeedback(result.ScoreType, result.TimeFromPerfect < 0 ? ScoreTypeTiming.Early : ScoreTypeTiming.Late);

    void LightTap(Interaction tap, double time, ScoreType scoreType)
    {
        if (gameInteractionData.ApplyTouchTimestampOffsets && featureFlags.LogTouchTimestampOffsets)
            Logger.Log(
                Logger.Start.Write("TapComplete with delta: ").WriteRaw((float)(progress.SongTime - time), 3, 3), "TouchTimestamp");
        LaneLights.HighlightLaneTemporarily(tap.Info.FirstLaneIndex, time, rhythmGameColours.GetLaneColourForScore(scoreType));
    }

    void LightLane(Interaction note, double songTime, ScoreType scoreType) =>
        LaneLights.StartLaneHighlight(
            note.TouchFingerId, note.Info.FirstLaneIndex, songTime, rhythmGameColours.GetLaneColourForScore(scoreType));

    void FollowFinger(SwitchInteraction hold, double songTime, ScoreType scoreType)
    {
        var place = hold.CalculateLaneOffsetAtTime(songTime);
        LaneLights.HighlightDynamicLanes(
            hold.TouchFingerId, place.StretchyPosition, place.StretchyScale, songTime, rhythmGameColours.GetLaneColourForScore(scoreType));
    }
}

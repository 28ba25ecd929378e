using static Kestrine.Play.Notes.InteractionSoundPlayer;

namespace Kestrine.Play.Flow;

/// <summary>Hears what comes of every note, and has it scored, heard, felt and seen.</summary>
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

    /// <summary>For a play that begins.</summary>
    public void ResetCompletedInteractions()
    {
        interactionsNotCompleted.Clear();
        foreach (var note in notes.Interactions) interactionsNotCompleted.Add(note.Info.Id);
    }

    // Hits

    public void TapComplete(TapInteraction tap, double timeOfComplete)
    {
        var result = gameScoring.ScoreTap(tap, timeOfComplete);
        if (gameInteractionData.ApplyTouchTimestampOffsets && featureFlags.LogTouchTimestampOffsets)
            Logger.Log(
                Logger.Start.Write("TapComplete with delta: ").WriteRaw((float)(progress.SongTime - timeOfComplete), 3, 3),
                "TouchTimestamp");
        PlaySound(result, SoundType.TapSound);
        LaneLights.HighlightLaneTemporarily(
            tap.Info.FirstLaneIndex, timeOfComplete, rhythmGameColours.GetLaneColourForScore(result.ScoreType));
        ShowWord(result);
        haptics.InteractionHit(tap, result.ScoreType);
        Count(result, completes: true);
    }

    public void HoldStartComplete(HoldInteraction hold, double timeOfStart) =>
        Started(hold, gameScoring.ScoreHoldStart(hold, timeOfStart), timeOfStart);

    public void HoldFlickStartComplete(HoldFlickInteraction holdFlick, double timeOfStart) =>
        Started(holdFlick, gameScoring.ScoreHoldFlickStart(holdFlick, timeOfStart), timeOfStart);

    public void SwitchHoldStartComplete(SwitchHoldInteraction switchHold, double timeOfStart, ScoreType scoreType) =>
        Started(switchHold, gameScoring.ScoreSwitchHoldStart(switchHold, timeOfStart, scoreType), timeOfStart);

    public void SwitchHoldFlickStartComplete(SwitchHoldFlickInteraction switchHoldFlick, double timeOfStart, ScoreType scoreType) =>
        Started(switchHoldFlick, gameScoring.ScoreSwitchHoldFlickStart(switchHoldFlick, timeOfStart, scoreType), timeOfStart);

    void Started(HeldInteraction hold, in ScoreInteractionResult result, double time)
    {
        PlaySound(result, SoundType.HoldStartSound);
        if (hold is SwitchInteraction switching) FollowFinger(switching, time, result.ScoreType);
        else LightLane(hold.TouchFingerId, hold.Info.FirstLaneIndex, time, result.ScoreType);
        ShowWord(result);
        if (hold is HoldFlickInteraction || gameInteractionData.TriggerHapticOnHoldStart) haptics.InteractionHit(hold, result.ScoreType);
        Count(result, completes: false);
    }

    public void HoldEndComplete(HoldInteraction hold, double timeOfComplete) =>
        Ended(hold, gameScoring.ScoreHoldEndComplete(hold, timeOfComplete), timeOfComplete);

    public void SwitchHoldEndComplete(SwitchHoldInteraction switchHold, double timeOfComplete) =>
        Ended(switchHold, gameScoring.ScoreSwitchHoldEndComplete(switchHold, timeOfComplete), timeOfComplete);

    void Ended(HeldInteraction hold, in ScoreInteractionResult result, double time)
    {
        if (IsTimeWithinPositiveAudioThreshold(result.TimeFromPerfect)) interactionSoundPlayer.PlayHoldEnd();
        LaneLights.StopHighlight(hold.TouchFingerId, time);
        Count(result, completes: true);
    }

    public void FlickStart(FlickInteraction flick, double timeOfStart) =>
        LightLane(flick.TouchFingerId, flick.Info.FirstLaneIndex, timeOfStart, ScoreType.APLUS);

    public void FlickComplete(FlickInteraction flick, double timeOfComplete) =>
        Swiped(flick.TouchFingerId, gameScoring.ScoreFlickComplete(flick, timeOfComplete), timeOfComplete);

    public void HoldFlickEndFlickComplete(HoldFlickInteraction holdFlick, double timeOfComplete)
    {
        var time = TimeOfEndSwipe(holdFlick, timeOfComplete);
        Swiped(holdFlick.TouchFingerId, gameScoring.ScoreHoldFlickFlickComplete(holdFlick, time), time);
    }

    public void SwitchHoldFlickEndFlickComplete(SwitchHoldFlickInteraction switchHoldFlick, double timeOfComplete)
    {
        var time = TimeOfEndSwipe(switchHoldFlick, timeOfComplete);
        Swiped(switchHoldFlick.TouchFingerId, gameScoring.ScoreSwitchHoldFlickFlickComplete(switchHoldFlick, time), time);
    }

    double TimeOfEndSwipe(Interaction note, double time) =>
        gameInteractionData.HoldSwipesAlwaysPerfectPlus ? note.Info.EndExecuteTime : time;

    void Swiped(int finger, in ScoreInteractionResult result, double time)
    {
        PlaySound(result, SoundType.FlickSound);
        LaneLights.StopHighlight(finger, time);
        ShowWord(result);
        haptics.InteractionHit(result.Interaction!, result.ScoreType);
        Count(result, completes: true);
    }

    // While a note is held

    public void HoldIntermediateScoringBeatComplete(HoldInteraction hold, int beatIndex, double timeOfComplete)
    {
        gameScoring.ScoreHoldIntermediateBeat(hold, beatIndex);
        hud.MarkScoreDirtyForNextFrame();
    }

    public void HoldFlickIntermediateScoringBeatComplete(HoldFlickInteraction holdFlick, int beatIndex, double timeOfComplete)
    {
        gameScoring.ScoreHoldFlickIntermediateBeat(holdFlick, beatIndex);
        hud.MarkScoreDirtyForNextFrame();
    }

    public void SwitchHoldIntermediateScoringBeatComplete(
        SwitchHoldInteraction switchHold, int beatIndex, double timeOfComplete, ScoreType scoreType)
    {
        gameScoring.ScoreSwitchHoldIntermediateBeat(switchHold, beatIndex, scoreType);
        hud.MarkScoreDirtyForNextFrame();
    }

    public void SwitchHoldFlickIntermediateScoringBeatComplete(
        SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfComplete, ScoreType scoreType)
    {
        gameScoring.ScoreSwitchHoldFlickIntermediateBeat(switchHoldFlick, beatIndex, scoreType);
        hud.MarkScoreDirtyForNextFrame();
    }

    public void SwitchHoldUpdate(SwitchHoldInteraction switchHold, double songTime) =>
        FollowFinger(switchHold, progress.SongTime, switchHold.LastScoreType);

    public void SwitchHoldFlickTouchingPreFlickUpdate(SwitchHoldFlickInteraction switchHoldFlick, double songTime) =>
        FollowFinger(switchHoldFlick, progress.SongTime, switchHoldFlick.LastScoreType);

    public void HoldHapticBeatComplete(HoldInteraction hold, int beatIndex, double timeOfComplete) => haptics.HapticBeatHit();
    public void HoldFlickHapticBeatComplete(HoldFlickInteraction holdFlick, int beatIndex, double timeOfComplete) =>
        haptics.HapticBeatHit();
    public void SwitchHoldHapticBeatComplete(SwitchHoldInteraction switchHold, int beatIndex, double timeOfComplete) =>
        haptics.HapticBeatHit();
    public void SwitchHoldFlickHapticBeatComplete(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfComplete) =>
        haptics.HapticBeatHit();

    // Misses

    public void TapFailed(TapInteraction tap, double timeOfFail) => misses.FailedToHitInteraction(tap);
    public void HoldStartFailed(HoldInteraction hold, double timeOfFail) => misses.FailedToHitInteraction(hold);
    public void SwitchHoldStartFailed(SwitchHoldInteraction switchHold, double timeOfFail) => misses.FailedToHitInteraction(switchHold);
    public void SwitchHoldFlickStartFailed(SwitchHoldFlickInteraction switchHoldFlick, double timeOfFail) =>
        misses.FailedToHitInteraction(switchHoldFlick);
    public void FlickFailedWithoutInteraction(FlickInteraction flick, double timeOfFail) => misses.FailedToHitInteraction(flick);
    public void HoldFlickStartFailed(HoldFlickInteraction holdFlick, double timeOfFail) => misses.FailedToHitInteraction(holdFlick);
    public void HoldFlickFailedWithoutInteraction(HoldFlickInteraction holdFlick, double timeOfFail) =>
        misses.FailedToHitInteraction(holdFlick);
    public void HoldFlickEndFlickFailed(HoldFlickInteraction holdFlick, double timeOfFail) => MissedLastSwipe(holdFlick, timeOfFail);
    public void SwitchHoldFlickEndFlickFailed(SwitchHoldFlickInteraction switchHoldFlick, double timeOfFail) =>
        MissedLastSwipe(switchHoldFlick, timeOfFail);

    void MissedLastSwipe(HeldInteraction hold, double time)
    {
        misses.FailedToHitInteraction(hold);
        LaneLights.StopHighlight(hold.TouchFingerId, time);
    }

    public void FlickFailed(FlickInteraction flick, double timeOfFail)
    {
        misses.FailedToCompleteInteractionMovement(flick);
        LaneLights.StopHighlight(flick.TouchFingerId, timeOfFail);
    }

    // Collectables

    public void CollectableCollected(CollectableCollectionData data)
    {
        if (data.Type == CollectableType.CheckPointStar) ReachCheckpoint(data);
        else if (data.Type == CollectableType.TotaliserEvent) totaliserEventTilesSystem.Collected(data);
    }

    /// <summary>Missing the star doesn't keep the player from reaching the checkpoint. Missing most of the way there does.</summary>
    public void CollectableMissed(CollectableCollectionData data)
    {
        if (data.Type == CollectableType.CheckPointStar && gameScoring.HasPlayedStage) ReachCheckpoint(data);
    }

    void ReachCheckpoint(in CollectableCollectionData data)
    {
        var star = data.Interaction.StarIndex;
        gameScoring.StarCollected(star);
        hud.MarkScoreDirtyForNextFrame();
        hud.ShowStarCollectedEvent(data.ScreenPosition, star);
        accuracyFeedback.ShowStageComplete(star);
    }

    // What they share

    void Count(in ScoreInteractionResult result, bool completes)
    {
        streak.Announce(result);
        hud.MarkScoreDirtyForNextFrame();
        if (completes) interactionsNotCompleted.Remove(result.Interaction!.Info.Id);
    }

    /// <summary>Silent when the hit was too far off.</summary>
    void PlaySound(in ScoreInteractionResult result, SoundType sound)
    {
        if (IsTimeWithinPositiveAudioThreshold(result.TimeFromPerfect)) interactionSoundPlayer.PlaySoundEffect(sound);
    }

    bool IsTimeWithinPositiveAudioThreshold(float timeFromPerfect) =>
        MathF.Abs(timeFromPerfect) / (gameConfig.TopOfFunnelConfig.HitAreaDefaultTime * 0.5f) <= gameConfig.Audio.PositiveFeedbackSoundThreshold;

    void ShowWord(in ScoreInteractionResult result) =>
        accuracyFeedback.ShowFeedback(result.ScoreType, result.TimeFromPerfect < 0 ? ScoreTypeTiming.Early : ScoreTypeTiming.Late);

    void LightLane(int finger, int lane, double songTime, ScoreType scoreType) =>
        LaneLights.StartLaneHighlight(finger, lane, songTime, rhythmGameColours.GetLaneColourForScore(scoreType));

    void FollowFinger(SwitchInteraction hold, double songTime, ScoreType scoreType)
    {
        var place = hold.CalculateLaneOffsetAtTime(songTime);
        LaneLights.HighlightDynamicLanes(
            hold.TouchFingerId, place.StretchyPosition, place.StretchyScale, songTime, rhythmGameColours.GetLaneColourForScore(scoreType));
    }
}

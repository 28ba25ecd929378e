/*
 * Receives the reports of notes and collectables and turns them into score, sound, light, words
 * and vibration. A successful hit is scored first, because its result decides the sound, the
 * colour and the word. Follow then handles the streak, marks the score on the HUD as changed and,
 * for the last step of a note, completes the note. Holds are lit from their start until their end
 * or failure, with the finger's id linking the two. Misses go to the shared failure methods
 * instead of being scored here.
 */
using static Kestrine.Play.Notes.InteractionSoundPlayer;

namespace Kestrine.Play.Flow;

// What notes report: it is scored, heard and seen.
public sealed partial class GameController
{
    /// <summary>
    /// A tap is over at once, so it flashes its lane for a short time instead of lighting it for a
    /// finger, and it completes the note in the same call.
    /// </summary>
    public void TapComplete(TapInteraction tap, double timeOfComplete)
    {
        var result = gameScoring.ScoreTap(tap, timeOfComplete);
        // Logs by how much the song time is ahead of the time given for the touch, which shows the
        // size of the timestamp offset.
        if (gameInteractionData.ApplyTouchTimestampOffsets && featureFlags.LogTouchTimestampOffsets)
            Logger.Log(Logger.Start.Write("TapComplete with delta: ").WriteRaw((float)(SongTime - timeOfComplete), 3, 3), "TouchTimestamp");
        PlaySound(result, SoundType.TapSound);
        FlashLane(tap.Info.FirstLaneIndex, timeOfComplete, rhythmGameColours.GetLaneColourForScore(result.ScoreType));
        ShowWord(result);
        haptics.InteractionHit(tap, result.ScoreType);
        Follow(result, completes: true);
    }

    public void HoldStartComplete(HoldInteraction hold, double timeOfStart) =>
        StartHold(hold, gameScoring.ScoreHoldStart(hold, timeOfStart), timeOfStart);

    public void HoldFlickStartComplete(HoldFlickInteraction holdFlick, double timeOfStart) =>
        StartHold(holdFlick, gameScoring.ScoreHoldFlickStart(holdFlick, timeOfStart), timeOfStart);

    /// <summary>
    /// Shared by holds and hold flicks. The note isn't completed here, since its end is still to
    /// come, and the lane stays lit for the finger until StopHighlight is called with the same id.
    /// </summary>
    void StartHold(HeldInteraction hold, in ScoreInteractionResult result, double time)
    {
        PlaySound(result, SoundType.HoldStartSound);
        LightLane(hold.TouchFingerId, hold.Info.FirstLaneIndex, time, result.ScoreType);
        ShowWord(result);
        // The start of a hold flick always vibrates, that of a plain hold only if the option is
        // set.
        if (hold is HoldFlickInteraction || gameInteractionData.TriggerHapticOnHoldStart) haptics.InteractionHit(hold, result.ScoreType);
        Follow(result, completes: false);
    }

    public void SwitchHoldStartComplete(SwitchHoldInteraction switchHold, double timeOfStart, ScoreType scoreType) =>
        StartSwitchHold(switchHold, gameScoring.ScoreSwitchHoldStart(switchHold, timeOfStart, scoreType), timeOfStart);

    public void SwitchHoldFlickStartComplete(SwitchHoldFlickInteraction switchHoldFlick, double timeOfStart, ScoreType scoreType) =>
        StartSwitchHold(switchHoldFlick, gameScoring.ScoreSwitchHoldFlickStart(switchHoldFlick, timeOfStart, scoreType), timeOfStart);

    /// <summary>
    /// Differs from StartHold in its light, which isn't tied to the note's first lane but is placed
    /// by FollowFinger, and in its vibration, which depends on the option for both kinds of switch
    /// holds.
    /// </summary>
    void StartSwitchHold(SwitchInteraction hold, in ScoreInteractionResult result, double time)
    {
        PlaySound(result, SoundType.HoldStartSound);
        FollowFinger(hold, time, result.ScoreType);
        ShowWord(result);
        if (gameInteractionData.TriggerHapticOnHoldStart) haptics.InteractionHit(hold, result.ScoreType);
        Follow(result, completes: false);
    }

    public void HoldEndComplete(HoldInteraction hold, double timeOfComplete) =>
        EndHold(hold, gameScoring.ScoreHoldEndComplete(hold, timeOfComplete), timeOfComplete);

    public void SwitchHoldEndComplete(SwitchHoldInteraction switchHold, double timeOfComplete) =>
        EndHold(switchHold, gameScoring.ScoreSwitchHoldEndComplete(switchHold, timeOfComplete), timeOfComplete);

    /// <summary>
    /// The end of a hold shows no word and doesn't vibrate. Its sound has a method of its own, but
    /// has to pass the same timing check as the others.
    /// </summary>
    void EndHold(HeldInteraction hold, in ScoreInteractionResult result, double time)
    {
        if (IsTimeWithinPositiveAudioThreshold(result.TimeFromPerfect)) interactionSoundPlayer.PlayHoldEnd();
        LaneLights.StopHighlight(hold.TouchFingerId, time);
        Follow(result, completes: true);
    }

    /// <summary>
    /// Nothing has been scored yet when a flick begins, so the lane gets the colour of a fixed
    /// score type. The score follows in FlickComplete.
    /// </summary>
    public void FlickStart(FlickInteraction flick, double timeOfStart) =>
        LightLane(flick.TouchFingerId, flick.Info.FirstLaneIndex, timeOfStart, ScoreType.APLUS);

    public void FlickComplete(FlickInteraction flick, double timeOfComplete) =>
        Swiped(flick.TouchFingerId, gameScoring.ScoreFlickComplete(flick, timeOfComplete), timeOfComplete);

    /// <summary>
    /// The time is replaced before scoring, so that the score and the end of the lane's light use
    /// the same value.
    /// </summary>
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

    /// <summary>
    /// With the option set, the player's own timing of the end swipe doesn't count: a swipe at
    /// 10.08 on a note that ends at 10.00 is treated as one at 10.00.
    /// </summary>
    double TimeOfEndSwipe(Interaction note, double time) => gameInteractionData.HoldSwipesAlwaysPerfectPlus ? note.Info.EndExecuteTime : time;

    /// <summary>
    /// Ends all three kinds of swipes. The result must carry its note, since both the vibration and
    /// the completion use it.
    /// </summary>
    void Swiped(int finger, in ScoreInteractionResult result, double time)
    {
        PlaySound(result, SoundType.FlickSound);
        LaneLights.StopHighlight(finger, time);
        ShowWord(result);
        haptics.InteractionHit(result.Interaction!, result.ScoreType);
        Follow(result, completes: true);
    }

    // Beats of holds

    public void HoldIntermediateScoringBeatComplete(HoldInteraction hold, int beatIndex, double timeOfComplete)
    {
        // A beat within a hold only adds to the score. Its result isn't given to Follow, so this
        // path shows no word, queues no streak visuals and doesn't complete the note.
        gameScoring.ScoreHoldIntermediateBeat(hold, beatIndex);
        hud.MarkScoreDirtyForNextFrame();
    }

    public void HoldFlickIntermediateScoringBeatComplete(HoldFlickInteraction holdFlick, int beatIndex, double timeOfComplete)
    {
        gameScoring.ScoreHoldFlickIntermediateBeat(holdFlick, beatIndex);
        hud.MarkScoreDirtyForNextFrame();
    }

    public void SwitchHoldIntermediateScoringBeatComplete(SwitchHoldInteraction switchHold, int beatIndex, double timeOfComplete, ScoreType scoreType)
    {
        // Switch holds bring a score type with each beat, while the beats of plain holds are
        // scored without one.
        gameScoring.ScoreSwitchHoldIntermediateBeat(switchHold, beatIndex, scoreType);
        hud.MarkScoreDirtyForNextFrame();
    }

    public void SwitchHoldFlickIntermediateScoringBeatComplete(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfComplete, ScoreType scoreType)
    {
        gameScoring.ScoreSwitchHoldFlickIntermediateBeat(switchHoldFlick, beatIndex, scoreType);
        hud.MarkScoreDirtyForNextFrame();
    }

    /// <summary>
    /// Moves the light along with the lane offset of the hold and keeps the colour of its last
    /// score type.
    /// </summary>
    public void SwitchHoldUpdate(SwitchHoldInteraction switchHold, double songTime) => FollowFinger(switchHold, SongTime, switchHold.LastScoreType);

    public void SwitchHoldFlickTouchingPreFlickUpdate(SwitchHoldFlickInteraction switchHoldFlick, double songTime) =>
        FollowFinger(switchHoldFlick, SongTime, switchHoldFlick.LastScoreType);

    /// <summary>
    /// A failed beat has no effect here. The calls that end a note as a miss are handled separately
    /// below.
    /// </summary>
    public void HoldIntermediateScoringBeatFailed(HoldInteraction hold, int beatIndex, double timeOfFail) { }
    public void HoldFlickIntermediateScoringBeatFailed(HoldFlickInteraction holdFlick, int beatIndex, double timeOfFail) { }
    public void SwitchHoldIntermediateScoringBeatFailed(SwitchHoldInteraction switchHold, int beatIndex, double timeOfFail) { }
    public void SwitchHoldFlickIntermediateScoringBeatFailed(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfFail) { }
    /// <summary>
    /// Haptic beats are reported apart from scoring beats and change neither score nor streak.
    /// </summary>
    public void HoldHapticBeatComplete(HoldInteraction hold, int beatIndex, double timeOfComplete) => haptics.HapticBeatHit();
    public void HoldFlickHapticBeatComplete(HoldFlickInteraction holdFlick, int beatIndex, double timeOfComplete) => haptics.HapticBeatHit();
    public void SwitchHoldHapticBeatComplete(SwitchHoldInteraction switchHold, int beatIndex, double timeOfComplete) => haptics.HapticBeatHit();
    public void SwitchHoldFlickHapticBeatComplete(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfComplete) => haptics.HapticBeatHit();

    // Misses

    public void TapFailed(TapInteraction tap, double timeOfFail) => FailedToHitInteraction(tap);
    /// <summary>
    /// A hold's lane is lit only once its start succeeds, so a failed start has no light to stop.
    /// </summary>
    public void HoldStartFailed(HoldInteraction hold, double timeOfFail) => FailedToHitInteraction(hold);
    public void SwitchHoldStartFailed(SwitchHoldInteraction switchHold, double timeOfFail) => FailedToHitInteraction(switchHold);
    public void SwitchHoldFlickStartFailed(SwitchHoldFlickInteraction switchHoldFlick, double timeOfFail) => FailedToHitInteraction(switchHoldFlick);
    public void FlickFailedWithoutInteraction(FlickInteraction flick, double timeOfFail) => FailedToHitInteraction(flick);
    public void HoldFlickStartFailed(HoldFlickInteraction holdFlick, double timeOfFail) => FailedToHitInteraction(holdFlick);
    public void HoldFlickFailedWithoutInteraction(HoldFlickInteraction holdFlick, double timeOfFail) => FailedToHitInteraction(holdFlick);

    /// <summary>
    /// Here the start has succeeded and lit the lane, so the light has to be stopped as well.
    /// Otherwise it would stay on for this finger.
    /// </summary>
    public void HoldFlickEndFlickFailed(HoldFlickInteraction holdFlick, double timeOfFail)
    {
        FailedToHitInteraction(holdFlick);
        LaneLights.StopHighlight(holdFlick.TouchFingerId, timeOfFail);
    }

    public void SwitchHoldFlickEndFlickFailed(SwitchHoldFlickInteraction switchHoldFlick, double timeOfFail)
    {
        FailedToHitInteraction(switchHoldFlick);
        LaneLights.StopHighlight(switchHoldFlick.TouchFingerId, timeOfFail);
    }

    /// <summary>
    /// The flick was touched but not finished, so it is reported as an incomplete movement, not as
    /// a note that wasn't hit. FlickStart's light is stopped too.
    /// </summary>
    public void FlickFailed(FlickInteraction flick, double timeOfFail)
    {
        FailedToCompleteInteractionMovement(flick);
        LaneLights.StopHighlight(flick.TouchFingerId, timeOfFail);
    }

    // Collectables

    public void CollectableCollected(CollectableCollectionData data)
    {
        // Other types of collectables have no effect here.
        if (data.Type == CollectableType.CheckPointStar) CompleteStage(data);
        else if (data.Type == CollectableType.TotaliserEvent) totaliserEventTilesSystem.Collected(data);
    }

    /// <summary>The checkpoint is reached all the same.</summary>
    public void CollectableMissed(CollectableCollectionData data)
    {
        if (data.Type == CollectableType.CheckPointStar) CompleteStage(data);
    }

    /// <summary>
    /// Called for collected and for missed checkpoint stars alike, so the stage count doesn't
    /// depend on catching the star.
    /// </summary>
    void CompleteStage(in CollectableCollectionData data)
    {
        var star = data.Interaction.StarIndex;
        gameScoring.StarCollected(star);
        hud.MarkScoreDirtyForNextFrame();
        hud.ShowStarCollectedEvent(data.ScreenPosition, star);
        accuracyFeedback.ShowStageComplete(star);
    }

    // What they share

    void PlaySound(in ScoreInteractionResult result, SoundType sound)
    {
        // A hit that is too far from the perfect time still scores, but stays without this sound.
        if (IsTimeWithinPositiveAudioThreshold(result.TimeFromPerfect)) interactionSoundPlayer.PlaySoundEffect(sound);
    }

    /// <summary>
    /// Compares the distance from the perfect time, early or late, with half of the hit area's
    /// time. With a hit area of 0.2 seconds, a hit 0.03 early lies at 0.3 of that half, which
    /// passes a threshold of 0.5, while one 0.08 late lies at 0.8 and doesn't.
    /// </summary>
    public bool IsTimeWithinPositiveAudioThreshold(float timeFromPerfect) =>
        MathF.Abs(timeFromPerfect) / (gameConfig.TopOfFunnelConfig.HitAreaDefaultTime * 0.5f) <= Audio.PositiveFeedbackSoundThreshold;

    /// <summary>
    /// Negative times are early. A time of exactly 0 counts as late.
    /// </summary>
    void ShowWord(in ScoreInteractionResult result) =>
        accuracyFeedback.ShowFeedback(result.ScoreType, result.TimeFromPerfect < 0 ? ScoreTypeTiming.Early : ScoreTypeTiming.Late);

    /// <summary>
    /// The track view must have its lanes feedback before the first note reports a hit, as there is
    /// no check for null.
    /// </summary>
    TrackControllerViewLanesFeedback LaneLights => trackView.LanesFeedback!;

    void FlashLane(int lane, double songTime, Color colour) => LaneLights.HighlightLaneTemporarily(lane, songTime, colour);

    void LightLane(int finger, int lane, double songTime, ScoreType scoreType) =>
        LaneLights.StartLaneHighlight(finger, lane, songTime, rhythmGameColours.GetLaneColourForScore(scoreType));

    /// <summary>
    /// Calculates position and scale anew for the given time, so it has to be called repeatedly for
    /// the light to keep up with the hold.
    /// </summary>
    void FollowFinger(SwitchInteraction hold, double songTime, ScoreType scoreType)
    {
        var place = hold.CalculateLaneOffsetAtTime(songTime);
        LaneLights.HighlightDynamicLanes(
            hold.TouchFingerId, place.StretchyPosition, place.StretchyScale, songTime, rhythmGameColours.GetLaneColourForScore(scoreType));
    }

    /// <summary>
    /// The streak comes first, so its visuals are queued and listeners have the result before the
    /// note is completed. If completes is true, the result must carry its note.
    /// </summary>
    void Follow(in ScoreInteractionResult result, bool completes)
    {
        HandleScoreInteractionResultForStreakMilestoneChanges(result);
        hud.MarkScoreDirtyForNextFrame();
        if (completes) InteractionComplete(result.Interaction!);
    }

    void HandleScoreInteractionResultForStreakMilestoneChanges(in ScoreInteractionResult result)
    {
        (var reduced, var updated) = (result.ReduceStreakResult, result.UpdateStreakResult);
        // A reset takes precedence over a reduction. A reduction is shown only if it lowered the
        // multiplier as well as the milestone.
        if (reduced.StreakMilestoneReset) QueueStreakVisuals(StreakMilestoneChangeType.Reset);
        else if (reduced is { StreakMilestoneReduced: true, StreakMultiplierReduced: true }) QueueStreakReduction();

        // One sound is played even if a counter and a multiplier milestone are reached by the same
        // hit.
        if ((updated.NewStreakCounterReached || updated.NewStreakMultiplierMilestoneHit) && updated.StreakDataAfter.AudioEvent is { } sound)
            eventBus.Fire(new PostAudioEvent(sound));
        // The queue holds a single event, so if both flags are set, LevelUp replaces
        // StreakCounterReached. The order of these two lines decides which one is seen.
        if (updated.NewStreakCounterReached) QueueStreakVisuals(StreakMilestoneChangeType.StreakCounterReached);
        // The else belongs to the level-up alone: the HUD's count is set directly here unless the
        // multiplier has just risen.
        if (updated.NewStreakMultiplierMilestoneHit) QueueStreakVisuals(StreakMilestoneChangeType.LevelUp);
        else hud.SetStreakCount(gameScoring.ScoringStreakTracker.StreakForMultipliers);
        scoreResults.Dispatch(result);
    }

    void QueueStreakReduction()
    {
        Post(Audio.GameplayStreakReduction);
        QueueStreakVisuals(StreakMilestoneChangeType.Reduced);
    }

    /// <summary>The last one of a frame is shown with the next.</summary>
    void QueueStreakVisuals(StreakMilestoneChangeType type) =>
        queuedVisualStreakUpdateEvent = new(type, gameScoring.ScoringStreakTracker.Streak);

    void Post(AudioTrigger? trigger) => eventBus.Fire(new PostAudioTrigger(trigger));
}

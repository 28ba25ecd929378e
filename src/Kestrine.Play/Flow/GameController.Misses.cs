/*
 * Records missed notes and wrong taps and turns them into consequences. The methods beginning with
 * Failed fill the lists and set failTime, the place to go back to; they touch the score only with
 * soft fail on. ShouldEnterFailState reads the same lists and flag. From there EnterFailState
 * rewinds, highlights what was missed and offers to go on or end, while EnterRewindForMissState
 * goes back and waits for fingers on the missed notes. ResetFailState may only run once these
 * paths have read the lists. InitialiseFailState has to come before a marker is shown or ticked.
 */
using System.Collections;
using Vantor.Sound;

namespace Kestrine.Play.Flow;

// What went wrong, and what comes of it: lost points, a rewind, or the end of the song with an offer to go on.
public sealed partial class GameController
{
    const int maxNumMissInteractions = 5;
    const float FAIL_STATE_SKIP_MIN_TIME = 0.5f;

    /// <summary>
    /// Kept apart because they count differently: FailOnMiss looks at the last two only, and
    /// ResumeAfterFail goes back further when the first one isn't empty.
    /// </summary>
    readonly List<Interaction> failedInteractionsForTouch = new(10), failedInteractionsLeftScreen = new(10),
        failedInteractionsForIncompleteMovement = new(10);
    readonly MissInteractionVisual[] missMarkers = new MissInteractionVisual[maxNumMissInteractions];
    int nextMissMarker;
    bool missedAllInteractions;
    /// <summary>
    /// The largest value means that nothing has failed yet, so the first Math.Min takes whatever
    /// time it is given.
    /// </summary>
    double failTime = double.MaxValue;

    /// <summary>
    /// The oldest entry of the first list that has one, in the order touch, left screen, incomplete
    /// movement; null when all three are empty.
    /// </summary>
    public Interaction? LastFailedInteraction => failedInteractionsForTouch.FirstOrDefault()
        ?? failedInteractionsLeftScreen.FirstOrDefault() ?? failedInteractionsForIncompleteMovement.FirstOrDefault();

    bool ShouldCommunicateInteractionIncomplete => !gameBehaviourController.SoftFailEnabled && !options.FailOnMiss && failedInteractionsForIncompleteMovement.Count > 0;

    /// <summary>
    /// Two separate rules: a wrong tap counts only under FailOnWrongTap, a note that left the
    /// screen or wasn't completed only under FailOnMiss.
    /// </summary>
    bool ShouldEnterFailState => options.FailOnWrongTap && missedAllInteractions
        || options.FailOnMiss && failedInteractionsLeftScreen.Count + failedInteractionsForIncompleteMovement.Count > 0;

    public void InitialiseFailState()
    {
        var marker = Assets.Load<Template>("play/miss_marker")!;
        for (var i = 0; i < missMarkers.Length; i++)
        {
            missMarkers[i] = vantorFactory.InstantiateFromPrefab<MissInteractionVisual>(marker.Original)!;
            missMarkers[i].DoAllocations();
        }
        ResetFailState();
    }

    /// <summary>
    /// The miss is recorded in every mode, since the fail checks read the list. Score, HUD and
    /// feedback follow only when soft fail lets the song run on.
    /// </summary>
    void FailedToHitInteraction(Interaction note)
    {
        var time = note.TimeToRewindToWhenMissed();
        // The earliest miss wins: after misses that ask for 12.4 and then 12.1, the song goes back
        // to 12.1.
        failTime = Math.Min(failTime, time);
        failedInteractionsLeftScreen.Add(note);
        inputLogger.InteractionLeftScreenAndFailed(note);
        if (!gameBehaviourController.SoftFailEnabled) return;
        HandleScoreInteractionResultForStreakMilestoneChanges(gameScoring.InteractionMissed(note, time));
        hud.MarkScoreDirtyForNextFrame();
        accuracyFeedback.ShowMissedFeedback();
        LaneLights.HighlightMissLane(note.Info.FirstLaneIndex, time, rhythmGameAsset.InteractionMissedLaneFeedbackColor);
    }

    void FailedToCompleteInteractionMovement(Interaction note)
    {
        failTime = Math.Min(failTime, note.Info.StartExecuteTime);
        failedInteractionsForIncompleteMovement.Add(note);
        inputLogger.InteractionFailedForIncompleteMovement(note);
    }

    /// <summary>
    /// Unlike the other two, this overwrites failTime with the moment of the tap instead of keeping
    /// the earliest. The tap is counted in NumOfMissTaps even without soft fail.
    /// </summary>
    void FailedToHitAnyInteraction(double songTime, int lane)
    {
        gameScoring.NumOfMissTaps++;
        failTime = songTime;
        missedAllInteractions = true;
        FlashLane(lane, songTime, rhythmGameAsset.LaneFeedbackMissedInteractionColor);
        if (!gameBehaviourController.SoftFailEnabled) return;
        HandleScoreInteractionResultForStreakMilestoneChanges(gameScoring.IncorrectLaneHit(songTime));
        hud.MarkScoreDirtyForNextFrame();
    }

    void ShowMissedInteraction(double songTimeAtMiss, double songTimeOfMissedInteraction, float offsetFromSpline, int lane)
    {
        // The markers are used in turn. With five of them the sixth miss takes index 0 again and
        // replaces the oldest one.
        var marker = missMarkers[nextMissMarker++ % missMarkers.Length];
        marker.Show(songTimeAtMiss, songTimeOfMissedInteraction, offsetFromSpline, beatmapInstance.GetTimeToTravelBetweenVisibleAndPerfectModifier(songTimeAtMiss));
        FlashLane(lane, songTimeAtMiss, rhythmGameAsset.LaneFeedbackHitIncorrectInteractionColor);
        accuracyFeedback.ShowMissedFeedback();
    }

    void TickMissMarkers(double songTime)
    {
        foreach (var marker in missMarkers) marker.Tick(songTime);
    }

    void HideMissMarkers()
    {
        foreach (var marker in missMarkers) marker.Hide();
    }

    /// <summary>
    /// Forgets the failures but leaves the markers on the track alone. Whoever still needs the
    /// lists or failTime has to read them before this call.
    /// </summary>
    void ResetFailState()
    {
        failedInteractionsForTouch.Clear();
        failedInteractionsLeftScreen.Clear();
        failedInteractionsForIncompleteMovement.Clear();
        missedAllInteractions = false;
        failTime = double.MaxValue;
    }

    /// <summary>
    /// Shared by both ways of failing. It stops the song first, then lowers the streak, and lets
    /// the visible notes finish their visuals.
    /// </summary>
    void HandleEnteringFailState()
    {
        beatmapPlayer.SetPlaying(false);
        hud.ShowPauseButton = false;
        // With FailingKeepsStreak on, ReduceStreak isn't even called. Otherwise the reduction is
        // queued only if the multiplier really went down.
        if (!featureFlags.FailingKeepsStreak && gameScoring.ReduceStreak(SongTime).StreakMultiplierReduced) QueueStreakReduction();
        Logger.LogCh("Game", "HandleEnteringFailState, failedInteractions.Count:", failedInteractionsForTouch.Count,
            "failedInteractionsLeftScreen.Count:", failedInteractionsLeftScreen.Count,
            "failedInteractionsForIncompleteMovement:", failedInteractionsForIncompleteMovement.Count);
        AllowHandledInteractionsToComplete();
        Post(Audio.GameplayMusicFail);
    }

    void AllowHandledInteractionsToComplete()
    {
        foreach (var note in visibleInteractions) note.AllowVisualToComplete();
    }

    // The end of a song that can't be played on

    void EnterFailState()
    {
        Logger.LogCh("Game", "StartStateFailed, songTime:", SongTime);
        HandleEnteringFailState();
        coroutineRunner.StartCoroutine(ShowFail());
    }

    IEnumerator ShowFail()
    {
        // Taken before the rewind, so the time spent rewinding counts towards the half second
        // after which a lifted finger may skip the wait.
        var start = Time.Now;
        if (missedAllInteractions)
        {
            // The feedback on the track says already what was wrong.
            if (gameInteractionData.ApplyTouchTimestampOffsets) yield return RewindToTime(failTime, GetTimeToRewindToTouch(SongTime - failTime));
            failedInteractionsForTouch.Find(static note => note.HasVisual)?.Visual!.HighlightMissed();
        }
        else
        {
            // A copy of both lists, since it is still needed for missedUI after the rewind has let
            // other code run.
            List<Interaction> missed = [.. failedInteractionsLeftScreen, .. failedInteractionsForIncompleteMovement];
            foreach (var note in missed)
                if (note.HasVisual) note.Visual!.HighlightMissed();
            yield return RewindToTime(failTime, 0.5f);
            if (!this) yield break;
            missedUI.ShowInteractionsLeftScreen(missed);
        }
        for (var end = Time.Now + gameConfig.Gameplay.failDelayBeforeShowingContinueScreen; Time.Now < end;)
        {
            if (Time.Now - start > FAIL_STATE_SKIP_MIN_TIME && HasTouchUpHappened()) break;
            yield return null;
        }
        if (!this) yield break;
        missedUI.Reset();
        if (missedUI.CanClose()) missedUI.Close();
        // Asked only now, because the state may have changed during the waits. The two callbacks
        // check it again, as the answer comes later still.
        if (state == GameControllerState.Failed) FlowListener.ShowGameFailed(ResumeAfterFail, EndAfterFail, gameScoring.StageCount);
    }

    /// <summary>Hardly to be seen when the touch was heard of in its own frame.</summary>
    static float GetTimeToRewindToTouch(double passed)
    {
        // The time passed is held between one frame at 60 per second and 0.05 s, then spread over
        // 0.1 to 0.5 s. A touch heard of 1/30 s late lies halfway and gives 0.3 s; 0.2 s late
        // gives 0.5 s.
        const float Frame = 1 / 60f, Late = 0.05f;
        return 0.1f + 0.4f * (Math.Clamp((float)Math.Abs(passed), Frame, Late) - Frame) / (Late - Frame);
    }

    static bool HasTouchUpHappened()
    {
        foreach (var touch in Input.Touches)
            if (!touch.IsDown) return true;
        return false;
    }

    void EndAfterFail()
    {
        if (state != GameControllerState.Failed) return;
        Post(Audio.GameplayQuitSong);
        EndSong(SongResultType.Fail);
    }

    /// <summary>
    /// The new start must be early enough for every note that has to be played again, so it is
    /// lowered step by step. All of this reads failTime and the lists and must be done before
    /// ResetFailState.
    /// </summary>
    void ResumeAfterFail()
    {
        if (state != GameControllerState.Failed) return;
        // Notes whose logic is complete are dropped, so they are neither reset nor allowed to pull
        // the start back.
        failedInteractionsForTouch.RemoveAll(note => note.LogicComplete);
        var travelTime = lanes.DefaultTimeForBeatBetweenVisibleAndPerfect;
        var resumeTime = failTime - (failedInteractionsForTouch.Count > 0 ? travelTime : travelTime * 0.5f);
        foreach (var note in failedInteractionsForTouch.Concat(failedInteractionsLeftScreen).Concat(failedInteractionsForIncompleteMovement))
        {
            // The note needs its whole way to the hit zone again. With failTime 20 and a travel
            // time of 2, a wrong touch gives 18 at first; a note at 19.5 with modifier 1 and
            // HalfTimeForHit 0.2 lowers that to 17.4.
            resumeTime = Math.Min(resumeTime, note.Info.StartExecuteTime - travelTime * note.Info.BeatsInHeightModifier - note.Info.HalfTimeForHit / 2);
            note.Reset();
        }
        // Notes still held by a finger haven't failed, but the rewind goes back over them, so they
        // are reset and given room as well.
        foreach (var finger in gameplayTouchesByFingerId.Values)
        {
            if (finger is not { TouchInput: not null, InteractionClaimingTouch: { LogicComplete: false } held }) continue;
            resumeTime = Math.Min(resumeTime, held.Info.StartExecuteTime - travelTime * held.Info.BeatsInHeightModifier);
            held.Reset();
        }
        ResetInputListener();
        ResetFailState();
        // Near the song's beginning there is less to go back.
        coroutineRunner.StartCoroutine(RewindAndResumeAtTime((float)Math.Max(0, resumeTime), RewindDuration));
    }

    float RewindDuration => Audio.MusicRewindTime > 0 ? Audio.MusicRewindTime : 1;

    /// <summary>Ends with the music playing from there. Should its answer never come, the song goes on all the same.</summary>
    IEnumerator RewindAndResumeAtTime(float timeToResumeAt, float timeToRewindIn)
    {
        // Cleared here so that only a HandlePause from now on counts. During the rewind the state
        // isn't Playing, so HandlePause can do no more than set this flag.
        hasTurnedAway = false;
        LogRewind(timeToResumeAt, timeToRewindIn, "");
        Post(Audio.GameplayMusicRewindStart);
        yield return RewindToTime(timeToResumeAt, timeToRewindIn);
        beatmapPlayer.SkipToTime(timeToResumeAt);
        Post(Audio.GameplayMusicRewindEnd);
        if (hasTurnedAway)
        {
            SetState(GameControllerState.Paused);
            yield break;
        }
        Post(Audio.GameplayUnpause);
        var isHeard = false;
        void OnSyncPoint(SoundCallbackType _) => isHeard = true;
        musicPlayer.ListenForWWiseCallback(SoundCallbackType.SyncPoint, eStateListenerType.OneOff, OnSyncPoint);
        // Measured in unscaled time and limited, so a missing sync point can only delay the song.
        // The listener is then taken back, as nobody waits for it any more.
        for (var end = Time.Unscaled + LongestWaitForSyncPoint; !isHeard && Time.Unscaled < end;) yield return null;
        if (!isHeard) musicPlayer.StopListeningForWWiseCallback(SoundCallbackType.SyncPoint, eStateListenerType.OneOff, OnSyncPoint);
        if (!this) yield break;
        LogRewind(timeToResumeAt, timeToRewindIn, " Rewind complete, musicPlayer time:" + musicPlayerPlaybackTime.MusicSystemPlaybackTimeMS);
        SetState(GameControllerState.Playing);
        // For a player who turned away during the wait for the sync point, after the check above
        // had passed.
        if (hasTurnedAway) SetState(GameControllerState.Paused);
    }

    static void LogRewind(float timeToResumeAt, float timeToRewindIn, string outcome) => Logger.Log(Logger.Start.Write("GameController::RewindAndResumeAtTime(")
        .Write(timeToResumeAt, 2, 2).Write(", ").Write(timeToRewindIn, 2, 2).Write(')').Write(outcome), "Audio");

    /// <summary>
    /// Ends when beatmapPlayer reports back or one second after the planned duration: a rewind of
    /// 0.5 s is waited for at most 1.5 s. The caller isn't told which it was.
    /// </summary>
    IEnumerator RewindToTime(double timeToRewindTo, float timeToTake)
    {
        var isThere = false;
        beatmapPlayer.RewindToTime((float)timeToRewindTo, timeToTake, () => isThere = true);
        for (var end = Time.Unscaled + timeToTake + 1; !isThere && Time.Unscaled < end;) yield return null;
    }

    // Back to the note that was missed

    void EnterRewindForMissState()
    {
        HandleEnteringFailState();
        coroutineRunner.StartCoroutine(RewindForMiss());
    }

    IEnumerator RewindForMiss()
    {
        var target = failTime;
        // failTime may lie later than a note's own start, and the note has to be played from its
        // start.
        foreach (var note in failedInteractionsLeftScreen) target = Math.Min(target, note.Info.StartExecuteTime);
        yield return new WaitSeconds(1);
        Post(Audio.GameplayMusicRewindStart);
        yield return RewindToTime(target, 1);
        Post(Audio.GameplayMusicRewindEnd);
        beatmapPlayer.SkipToTime((float)target);
        foreach (var note in failedInteractionsLeftScreen) note.Reset();
        // The list is copied in there, which is why ResetFailState can empty it right afterwards.
        // The notes are reset before, so that they can be touched again.
        EnterWaitForInputState(failedInteractionsLeftScreen, target);
        ResetFailState();
    }
}

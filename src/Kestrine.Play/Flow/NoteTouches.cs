using Kestrine.Play.Flow.Tutorials;

namespace Kestrine.Play.Flow;

/// <summary>
/// Assigns each finger to the note that the player wants to hit. A note can also be interested in a finger without being hit yet. If the
/// finger then moves in the right way, the note claims it.
/// </summary>
public sealed class NoteTouches(
    PlayProgress progress, InputController inputController, VisibleInteractions visibleInteractions,
    WaitingNotes waitingNotes, Misses misses, GameBehaviourController gameBehaviourController, GameBehaviourOptions options,
    GameInteractionData gameInteractionData, TrackViewBendyRhythmGame trackView, TrackSplineData track, TrackSplineBeatmapData lanes,
    TrackAccuracyTargetRhythmGame accuracyTarget, RhythmGameAsset rhythmGameAsset, BeatmapInstance beatmapInstance,
    DeviceProfile deviceProfile, GameConfig gameConfig, FeatureFlags featureFlags,
    GameInputLogger inputLogger, [Inject(Optional = true)] TouchBugDataRecorder? touchBugs) : InputListener
{
    /// <summary>The notes that one finger holds or may hold.</summary>
    sealed class TouchInputWrapper
    {
        public TouchInput? TouchInput;
        public Interaction? InteractionClaimingTouch;
        /// <summary>The other note of a chord, to which the finger may slide. Null if there is none.</summary>
        public Interaction? AdjacentInteractionInOtherLane;
        public readonly List<Interaction> InterestedInteractions = new(10);
        /// <summary>The notes that the finger holds. A mouse can hold several, since it replaces all fingers of a chord.</summary>
        public readonly List<Interaction> ClaimedInteractions = new(3);

        public void Reset()
        {
            TouchInput = null;
            InteractionClaimingTouch = null;
            AdjacentInteractionInOtherLane = null;
            InterestedInteractions.Clear();
            ClaimedInteractions.Clear();
        }

        public void ClaimInteraction(Interaction? note)
        {
            if (note != null) ClaimedInteractions.Add(note);
            InteractionClaimingTouch = note;
        }
    }

    const string TimestampChannel = "TouchTimestamp";

    // These delegates are kept in fields, since creating them during a play would allocate memory.
    readonly Func<Interaction, TouchInput, double, bool>
        claimsDragStart = static (note, touch, time) => note.ShouldClaimTouchOnDragStart(touch, time),
        claimsDragUpdate = static (note, touch, time) => note.ShouldClaimTouchOnDragUpdate(touch, time),
        claimsDragEnd = static (note, touch, time) => note.ShouldClaimTouchOnDragEnd(touch, time),
        claimsTouchEnd = static (note, touch, time) => note.ShouldClaimTouchOnTouchEnd(touch, time);
    readonly Dictionary<int, TouchInputWrapper> gameplayTouchesByFingerId = [];
    readonly List<Interaction> interactionsRelevantToTouch = new(100);

    /// <summary>
    /// Whether a finger holds a note. The same hand may then touch a button by accident. A mouse can't do this, so it doesn't count as a
    /// finger here.
    /// </summary>
    public bool AreTouchesCurrentlyOnInteractions
    {
        get
        {
            foreach (var finger in gameplayTouchesByFingerId.Values)
                if (finger is { TouchInput.FingerId: not InputController.MouseFinger and var id, InteractionClaimingTouch: not null }
                    && InputController.IsOnScreen(id)) return true;
            return false;
        }
    }

    /// <summary>Whether a finger has touched the screen in this frame, on the track or elsewhere.</summary>
    public static bool HasTouchDownHappened()
    {
        foreach (var touch in Input.Touches)
            if (touch.Phase == TouchPhase.Began) return true;
        return false;
    }

    public static bool HasTouchUpHappened()
    {
        foreach (var touch in Input.Touches)
            if (!touch.IsDown) return true;
        return false;
    }

    /// <summary>The notes that fingers hold at this moment.</summary>
    IEnumerable<Interaction> HeldNotes =>
        from finger in gameplayTouchesByFingerId.Values
        where finger is { TouchInput: not null, InteractionClaimingTouch.LogicComplete: false }
        select finger.InteractionClaimingTouch;

    /// <summary>Resets the notes whose fingers were lifted while the song was stopped, since they have to be played again.</summary>
    public void ResetAbandonedNotes()
    {
        foreach (var note in visibleInteractions.Notes.ToArray())
            if (note is { IsBeingHandled: true, LogicComplete: false } && !HeldNotes.Contains(note)) note.Reset();
    }

    public void InitialiseInputListener()
    {
        for (var finger = 0; finger < InputController.MAX_NUMBER_OF_TOUCHES; finger++) gameplayTouchesByFingerId[finger] = new();
        for (var finger = 0; finger < LaneKeys.FingerCount; finger++)
            gameplayTouchesByFingerId[inputController.GetTouchInput(LaneKeys.FirstFinger + finger).FingerId] = new();
        inputController.AddInputListener(this);
        inputController.LaneKeys = new(GetScreenPositionOfLane, FindLaneToSwipe, IsOnRibbon);
    }

    public void Stop()
    {
        inputController.RemoveInputListener(this);
        inputController.LaneKeys = null;
    }

    /// <summary>Releases all notes from the fingers that hold them.</summary>
    public void ResetInputListener()
    {
        foreach (var finger in gameplayTouchesByFingerId.Values) finger.Reset();
        waitingNotes.LetGoOfAll();
        trackView.LanesFeedback!.ResetHighlights();
        interactionsRelevantToTouch.Clear();
    }

    bool PassInputToInteractions => progress.State == GameControllerState.Playing;

    public void OnTouchStart(TouchInput touchInput)
    {
        if (touchInput.StartedOnUI) return;
        touchBugs?.OnTouchStart(touchInput);
        if (progress.IsWaitingForFingers) waitingNotes.Hold(touchInput);
        else if (PassInputToInteractions)
        {
            LogDelta("TouchStart with delta: ", touchInput);
            StartTouch(touchInput, GetTimeOf(touchInput));
        }
    }

    public void OnDragStart(TouchInput touchInput)
    {
        if (!PassInputToInteractions || FindFinger(touchInput) is not { } finger) return;
        var songTime = progress.SongTime;
        if (GetOwner(finger, songTime, claimsDragStart) == null) return;
        foreach (var note in finger.ClaimedInteractions) note.OnDragStart(touchInput, songTime);
    }

    public void OnDragUpdate(TouchInput touchInput)
    {
        touchBugs?.OnTouchGoesOn(touchInput);
        if (progress.IsWaitingForFingers) waitingNotes.Follow(touchInput);
        if (!PassInputToInteractions || FindFinger(touchInput) is not { } finger) return;
        var songTime = GetTimeOf(touchInput);
        CheckForAdjacentInteractionSwitch(finger, songTime);
        if (GetOwner(finger, songTime, claimsDragUpdate) == null) return;
        foreach (var note in finger.ClaimedInteractions) note.OnDragUpdate(touchInput, songTime);
    }

    public void OnDragEnd(TouchInput touchInput)
    {
        if (!PassInputToInteractions || FindFinger(touchInput) is not { } finger) return;
        LogDelta("TouchEnd with delta: ", touchInput);
        var songTime = GetTimeOf(touchInput);
        CheckForAdjacentInteractionSwitch(finger, songTime);
        if (GetOwner(finger, songTime, claimsDragEnd) == null) return;
        foreach (var note in finger.ClaimedInteractions) note.OnDragEnd(touchInput, songTime);
    }

    public void OnTouchEnd(TouchInput touchInput)
    {
        touchBugs?.OnTouchGoesOn(touchInput);
        if (progress.IsWaitingForFingers) waitingNotes.LetGo(touchInput.FingerId);
        if (!gameplayTouchesByFingerId.TryGetValue(touchInput.FingerId, out var finger)) return;
        if (PassInputToInteractions && finger.TouchInput != null)
        {
            var songTime = progress.SongTime;
            if (GetOwner(finger, songTime, claimsTouchEnd) != null)
                foreach (var note in finger.ClaimedInteractions) note.OnTouchEnd(touchInput, songTime);
        }
        finger.Reset();
    }

    /// <summary>
    /// Returns the song time at which the finger touched the screen or moved. The game processes the touch a little later. When a drag
    /// starts or a finger is lifted, the current song time is used instead.
    /// </summary>
    double GetTimeOf(TouchInput touch) =>
        gameInteractionData.ApplyTouchTimestampOffsets ? progress.SongTime - touch.LastSystemTimeDelta : progress.SongTime;

    void LogDelta(string text, TouchInput touch)
    {
        if (featureFlags.LogTouchTimestampOffsets)
            Logger.Log(Logger.Start.Write(text).Write((float)touch.LastSystemTimeDelta, 3, 3), TimestampChannel);
    }

    TouchInputWrapper? FindFinger(TouchInput touch) =>
        gameplayTouchesByFingerId.TryGetValue(touch.FingerId, out var finger) && finger.TouchInput != null ? finger : null;

    public void StartTouch(TouchInput touch, double songTime)
    {
        var place = trackView.GetTouchOnTrack(touch.LastPosition);
        if (!place.OnTrack || gameBehaviourController.IsSplinePositionBlockedByOverlay(place.SplineProgress)) return;
        var lane = lanes.GetLaneIndexFromOffset(place.DistanceFromSpline);
        var perfectBarStart = songTime - 0.5f * accuracyTarget.PerfectZoneBarHeightInSeconds;

        var earliest = CollectRelevantInteractions(songTime);
        float start = float.MinValue, strictStart = float.MinValue;
        if (earliest != null)
        {
            start = earliest.GetSplineProgressForTime(songTime, earliest.GetHitZoneStartTime(perfectBarStart));
            strictStart = earliest.GetSplineProgressForTime(songTime, earliest.UnmodifiedHitZoneStartTime);
        }
        if (place.SplineProgress > start)
        {
            if (IsKeyChange(touch)) return;
            if (earliest != null && place.SplineProgress < earliest.GetSplineProgressForTime(songTime, earliest.LenientHitZoneStartTime))
                touchBugs?.TapMiss(causedFailure: false);
            trackView.LanesFeedback!.HighlightLaneTemporarily(lane, songTime, rhythmGameAsset.LaneFeedbackHitBeforeInteractionColor);
            inputLogger.TouchBeforeInteraction(touch, lane, place.SplineProgress, start);
            return;
        }

        var finger = GetFinger(touch.FingerId, lane);
        finger.Reset();
        finger.TouchInput = touch;
        touch.Handled = true;
        var claimed = OfferTouch(finger, place.SplineProgress, lane, songTime, perfectBarStart);
        if (claimed != null) finger.AdjacentInteractionInOtherLane = FindAdjacent(claimed);
        finger.ClaimInteraction(claimed);
        if (claimed is TapInteraction)
            touchBugs?.TapComplete(Math.Abs(progress.SongTime - claimed.Info.StartExecuteTime) - Math.Abs(
                progress.SongTime - touch.LastSystemTimeDelta - claimed.Info.StartExecuteTime));
        // The hit zone has a strict and a lenient start. A touch between them is neither a hit nor a miss.
        if (claimed != null || finger.InterestedInteractions.Count > 0 || place.SplineProgress > strictStart) return;
        if (IsKeyChange(touch)) return;
        inputLogger.TouchFailedToHitInteraction(touch, lane);
        TouchMissed(place, lane, songTime, earliest!.Info.StartBeatIndex);
    }

    /// <summary>
    /// Starts a note at which the song has waited. The finger needn't be on this note: a mouse has only one finger, which holds all notes
    /// of a chord.
    /// </summary>
    public void StartTouch(TouchInput touch, Interaction note, double songTime)
    {
        if (!note.OnTouchStart(touch, songTime, songTime)) return;
        var finger = GetFinger(touch.FingerId, note.Info.FirstLaneIndex);
        finger.TouchInput = touch;
        touch.Handled = true;
        finger.ClaimInteraction(note);
    }

    /// <summary>Collects the notes that a touch can hit, and returns the one that begins first.</summary>
    Interaction? CollectRelevantInteractions(double songTime)
    {
        interactionsRelevantToTouch.Clear();
        Interaction? earliest = null;
        foreach (var note in visibleInteractions.Notes)
        {
            // Finished notes are still visible for a moment, but can't be hit.
            if (note.IsBeingHandled || note.LogicComplete
                || gameBehaviourController.IsInteractionBlockedByOverlay(note, songTime)) continue;
            interactionsRelevantToTouch.Add(note);
            if (earliest == null || note.Info.StartBeatIndex < earliest.Info.StartBeatIndex) earliest = note;
        }
        InteractionComparer.Sort(interactionsRelevantToTouch);
        return earliest;
    }

    Interaction? OfferTouch(TouchInputWrapper finger, float splineProgress, int lane, double songTime, double perfectBarStart)
    {
        var touch = finger.TouchInput!;
        foreach (var note in interactionsRelevantToTouch)
        {
            var hitStart = note.GetSplineProgressForTime(songTime, note.GetHitZoneStartTime(perfectBarStart));
            var hitEnd = note.GetSplineProgressForTime(songTime, note.HitZoneEndTime);
            if (splineProgress < hitEnd || splineProgress > hitStart) continue;

            var touchPointTime = GetTouchPointTime(note, splineProgress, songTime);
            if (lane == note.Info.FirstLaneIndex && note.OnTouchStart(touch, songTime, touchPointTime))
            {
                inputLogger.TouchTakenByInteraction(touch, lane, note);
                return note;
            }
            if (note.IsInterestedInTouch(touch, songTime, touchPointTime))
            {
                inputLogger.InteractionInterestedInTouch(touch, lane, note);
                finger.InterestedInteractions.Add(note);
            }
            else inputLogger.TouchStartNotWantedByInteraction(touch, lane, note);
        }
        return null;
    }

    /// <summary>Returns the song time at which a note at this point of the track will reach the perfect line.</summary>
    double GetTouchPointTime(Interaction note, float splineProgress, double songTime) =>
        songTime + (track.SplineProgressOfPerfect - splineProgress) / note.SplineProgressPerSecond;

    Interaction? FindAdjacent(Interaction claimed)
    {
        if (!featureFlags.SingleTouchCanClaimAdjacentInteractionLogicEnabled || claimed is FlickInteraction
            || claimed.Info.AdjacentInteractionId < 0) return null;
        foreach (var note in interactionsRelevantToTouch)
            if (note.Info.Id == claimed.Info.AdjacentInteractionId) return note is FlickInteraction ? null : note;
        return null;
    }

    void TouchMissed(in TrackTouchResults place, int lane, double songTime, float earliestBeat)
    {
        misses.ForTouch.Clear();
        foreach (var note in interactionsRelevantToTouch)
            if (note.Info.StartBeatIndex <= earliestBeat) misses.ForTouch.Add(note);
        if (touchBugs != null && IsInLenientHitZone(place, lane, songTime)) touchBugs.TapMiss(options.FailOnWrongTap);
        misses.FailedToHitAnyInteraction(
            songTime, GetSongTimeForSplineProgress(songTime, place.SplineProgress), place.DistanceFromSpline, lane);
    }

    /// <summary>Whether the touch would have been a hit under a more lenient rule, which also accepts taps just below a tile.</summary>
    bool IsInLenientHitZone(in TrackTouchResults place, int lane, double songTime)
    {
        foreach (var note in interactionsRelevantToTouch)
            if (note.Info.FirstLaneIndex == lane
                && place.SplineProgress <= note.GetSplineProgressForTime(songTime, note.LenientHitZoneStartTime)
                && place.SplineProgress >= note.GetSplineProgressForTime(songTime, note.HitZoneEndTime)) return true;
        return false;
    }

    double GetSongTimeForSplineProgress(double songTimeAtPerfect, float splineProgress)
    {
        var travelTime = beatmapInstance.GetTimeToTravelBetweenVisibleAndPerfectModifier(
            songTimeAtPerfect) * lanes.DefaultTimeForBeatBetweenVisibleAndPerfect;
        var speed = (track.SplineProgressOfPerfect - track.SplineProgressOfVisibleStart) / travelTime;
        return songTimeAtPerfect - (splineProgress - track.SplineProgressOfPerfect) / speed;
    }

    TouchInputWrapper GetFinger(int id, int lane)
    {
        if (gameplayTouchesByFingerId.TryGetValue(id, out var finger)) return finger;
        Logger.WarnCh("Input", "Adding a TouchWrapper for finger", id, "should have done all this on initialise");
        inputLogger.NoTouchWrapperForTouch(id, lane);
        return gameplayTouchesByFingerId[id] = new();
    }

    /// <summary>
    /// Returns the note that the finger holds. If there is none, the finger is given to the first interested note for which
    /// <paramref name="wants"/> returns true.
    /// </summary>
    Interaction? GetOwner(TouchInputWrapper finger, double songTime, Func<Interaction, TouchInput, double, bool> wants)
    {
        if (finger.InteractionClaimingTouch is { } owner) return owner;
        var touch = finger.TouchInput!;
        foreach (var note in finger.InterestedInteractions)
        {
            if (note.LogicComplete || !wants(note, touch, songTime)) continue;
            finger.ClaimInteraction(note);
            finger.InterestedInteractions.Clear();
            note.TakeTouch(
                touch, songTime, GetTouchPointTime(note, trackView.GetTouchOnTrack(touch.LastPosition).SplineProgress, songTime));
            return note;
        }
        return null;
    }

    void CheckForAdjacentInteractionSwitch(TouchInputWrapper finger, double songTime)
    {
        if (finger is not { InteractionClaimingTouch: { } owner, AdjacentInteractionInOtherLane: { } partner, TouchInput: { } touch })
            return;
        var moved = touch.LastDelta.Length() / deviceProfile.Dpi;
        if (moved < (gameConfig.TopOfFunnelConfig.SingleTouchMultiClaimSettings?.InchesMovedBeforeTriggering ?? 0)) return;
        var place = trackView.GetTouchOnTrack(touch.LastPosition);
        if (!place.OnTrack || lanes.GetLaneIndexFromOffset(place.DistanceFromSpline) != partner.Info.FirstLaneIndex) return;
        if (!partner.LogicComplete) touchBugs?.SingleTouchCouldClaimAdjacentInteraction(partner);
        if (!gameInteractionData.EnableSingleTouchCanClaimAdjacentInteraction) return;
        if (!partner.OnTouchStart(touch, songTime, GetTouchPointTime(partner, place.SplineProgress, songTime))) return;
        owner.OnDragEnd(touch, songTime);
        owner.OnTouchEnd(touch, songTime);
        finger.ClaimedInteractions.Remove(owner);
        finger.ClaimInteraction(partner);
        finger.AdjacentInteractionInOtherLane = null;
    }

    // Keys

    /// <summary>
    /// Returns the point on the screen where a finger would hit a lane's notes on time. The lane's key acts like a touch at this point.
    /// Returns null while notes can't be hit, or if an interface element covers the point, since the key would press that element.
    /// </summary>
    Vector2? GetScreenPositionOfLane(int lane)
    {
        if (!PassInputToInteractions && !progress.IsWaitingForFingers || lane < 0 || lane >= lanes.NumLanes) return null;
        var place = lanes.GetInteractionPointOnLane(track.CalculatePositionAndOrientOnSpline(track.SplineProgressOfPerfect), lane);
        var screen = rhythmGameAsset.InteractionCamera.WorldToScreen(place);
        Vector2 point = new(screen.X, screen.Y);
        return EventDispatcher.Current is { } ui && ui.FindHit(point) ? null : point;
    }

    /// <summary>
    /// Returns the lane of the next swipe, or -1 if there is none. Always returns -1 before the song, when the arrow keys move between
    /// buttons.
    /// </summary>
    int FindLaneToSwipe()
    {
        if (progress.InStateForIntroInteractions) return -1;
        Interaction? next = null;
        foreach (var note in visibleInteractions.Notes)
            if (note is FlickInteraction { LogicComplete: false }
                && (next == null || note.Info.StartExecuteTime < next.Info.StartExecuteTime)) next = note;
        return next?.Info.FirstLaneIndex ?? -1;
    }

    bool IsOnRibbon(int finger) =>
        gameplayTouchesByFingerId[finger].InteractionClaimingTouch is SwitchInteraction { LogicComplete: false };

    /// <summary>
    /// Whether a key was pressed to follow a ribbon. While keys hold a ribbon, a pressed key that hits no note isn't a mistake.
    /// </summary>
    bool IsKeyChange(TouchInput touch)
    {
        if (!LaneKeys.IsKey(touch.FingerId)) return false;
        for (var finger = 0; finger < LaneKeys.FingerCount; finger++)
            if (IsOnRibbon(LaneKeys.FirstFinger + finger)) return true;
        return false;
    }
}

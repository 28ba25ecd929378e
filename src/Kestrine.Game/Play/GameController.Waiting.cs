/*
 * Holds a play until certain notes are touched, in the intro or within the song.
 * interactionsRequiringInput has the notes waited for, waitingHolds the fingers resting on them;
 * touches change the holds, and each tick asks AreAllHeld. The intro then passes the fingers to
 * its notes and starts the game, while a waiting song jumps to its resume time and starts the
 * touches there. TryBlockAndStop causes such a wait at the notes gathered by SetupBlockAndStop.
 */
using Kestrine.Game.Play.Hud;

namespace Kestrine.Game.Play;

// Before the song both thumbs rest on two notes. The same waiting holds the song at a note that has to be touched.
public sealed partial class GameController
{
    const float TimeBeforeSongWithoutIntro = 3;

    /// <summary>
    /// One finger can have several: a mouse press on one of two notes gives (0, first) and (0,
    /// second).
    /// </summary>
    readonly record struct WaitingHold(int Finger, Interaction Note);

    readonly List<Interaction> interactionsRequiringInput = new(10), interactionsToStopOn = new(3);
    readonly List<WaitingHold> waitingHolds = new(11);
    readonly IntroInteractionListener introInteractionListener = new();
    /// <summary>
    /// Where the song goes on, which needn't be where it stands while it waits.
    /// </summary>
    double resumeTimeForWaitingForInputState;
    bool introEnabled = true, canStart;

    public IReadOnlyList<Interaction> InteractionsRequiringInput => interactionsRequiringInput;

    bool ShowIntro => introEnabled && gameSetup.Behaviour == GameSetup.GameBehaviour.Normal;

    void StartStateTutorialPopups()
    {
        FlowListener.HandleGameIntro();
        if (!ShowIntro) return;
        interactionsRequiringInput.Clear();
        waitingHolds.Clear();
        foreach (Interaction note in notes.IntroInteractions)
        {
            note.ReplaceInteractionListener(introInteractionListener);
            interactionsRequiringInput.Add(note);
        }
        canStart = false;
        introHud.Setup();
        // After a quick retry the last intro may still be on its way out.
        if (introHud.CanEnter()) introHud.Enter(() => introHud.AnimateSongIntro(0));
        else AllowGameStart();
    }

    /// <summary>
    /// Outside the intro this leaves the flag false, so a call that comes late starts nothing.
    /// </summary>
    public void AllowGameStart() => canStart = IsInIntro;

    bool IsInIntro => state is StateType.TutorialPopups or StateType.SongIntro;

    public void SetIntroInteractionAlpha(float value)
    {
        if (!IsInIntro) return;
        foreach (Interaction note in notes.IntroInteractions)
            if (note.HasVisual) note.Visual!.ForceAlpha = value;
    }

    public void SetIntroInteractionFlash(IntroInteractionSpecifier which, float value)
    {
        if (!IsInIntro) return;
        // The specifier counts from 1: a value of 2 means the note at index 1.
        for (int i = 0; i < notes.IntroInteractions.Count; i++)
            if (notes.IntroInteractions[i] is { HasVisual: true } note && (which == IntroInteractionSpecifier.ALL || (int)which == i + 1)) note.Visual!.ForceFlash = value;
    }

    void TickIntro(double songTime)
    {
        trackView.Tick(songTime);
        accuracyTarget.Tick(songTime);
        TickIntroInteractionVisuals(songTime);
        // The first tick only moves on to SongIntro; thumbs and waiting time are looked at from
        // the next one.
        if (state == StateType.TutorialPopups)
        {
            SetState(StateType.SongIntro);
            return;
        }
        if (!ShowIntro)
        {
            if (timeInState > TimeBeforeSongWithoutIntro) EndIntroAndStartGamePlay();
            return;
        }
        ShowThumbs();
        if (canStart && AreAllHeld) EndIntroWithInteractionsPressed();
    }

    void ShowThumbs()
    {
        bool left = false, right = false;
        foreach (Interaction note in interactionsRequiringInput)
        {
            bool isHeld = IsHeld(note);
            if (note.HasVisual) note.Visual!.ForceFlash = isHeld ? 1 : 0;
            // Lane 0 is the left thumb's, any other lane the right one's.
            if (note.Info.FirstLaneIndex == 0) left = isHeld;
            else right = isHeld;
        }
        // The HUD still has the last tick's thumbs here, so a sound is posted only on a change.
        // Assigning them earlier would silence both.
        if (introHud.LeftThumbDown != left) Post(left ? Audio.GameplayIntroLeftThumbDown : Audio.GameplayIntroLeftThumbUp);
        if (introHud.RightThumbDown != right) Post(right ? Audio.GameplayIntroRightThumbDown : Audio.GameplayIntroRightThumbUp);
        (introHud.LeftThumbDown, introHud.RightThumbDown) = (left, right);
        (introHud.LeftThumbLoop, introHud.RightThumbLoop) = (!left, !right);
    }

    void TickIntroInteractionVisuals(double songTime)
    {
        if (!ShowIntro) return;
        foreach (Interaction note in notes.IntroInteractions)
        {
            // Remembered so that the alpha is zeroed only in the tick that brings the visual;
            // later that would undo SetIntroInteractionAlpha.
            bool hadVisual = note.HasVisual;
            note.TickVisual(songTime);
            // The intro's animation brings it in.
            if (!hadVisual && note.HasVisual && IsInIntro) note.Visual!.ForceAlpha = 0;
        }
    }

    public void EndIntroWithInteractionsPressed()
    {
        foreach (Interaction note in interactionsRequiringInput)
        {
            if (note.IsBeingHandled) continue;
            // Find gives a default hold, and so finger 0, for a note that nobody holds. The holds
            // must be read before EndIntroAndStartGamePlay clears them.
            int finger = waitingHolds.Find(hold => hold.Note == note).Finger;
            if (note.HasVisual) note.Visual!.ForceFlash = 0;
            note.OnTouchStart(inputController.GetTouchInput(finger), SongTime, SongTime);
            note.AllowVisualToComplete();
        }
        EndIntroAndStartGamePlay();
    }

    public void EndIntroAndStartGamePlay()
    {
        Post(Audio.GameplayIntroInteractionComplete);
        waitingHolds.Clear();
        interactionsRequiringInput.Clear();
        if (introHud.CanClose()) introHud.Close();
        SetState(StateType.WaitingForStart);
    }

    /// <summary>Its event has ended before the song began.</summary>
    public void DisableBeingAbleToStartGamePlay()
    {
        canStart = false;
        waitingHolds.Clear();
        SetState(StateType.Paused);
    }

    // Fingers on waiting notes

    bool IsHeld(Interaction note)
    {
        foreach (WaitingHold hold in waitingHolds)
            if (hold.Note == note) return true;
        return false;
    }

    /// <summary>
    /// With no notes to wait for this is false, so an empty list can't end a wait.
    /// </summary>
    bool AreAllHeld
    {
        get
        {
            foreach (Interaction note in interactionsRequiringInput)
                if (!IsHeld(note)) return false;
            return interactionsRequiringInput.Count > 0;
        }
    }

    /// <summary>
    /// A touch takes the first free note under it and no more, unless it is the mouse finger.
    /// </summary>
    void HoldWaitingInteractions(TouchInput touch)
    {
        foreach (Interaction note in interactionsRequiringInput)
        {
            if (IsHeld(note) || !WillTakeTouch(note, touch)) continue;
            if (touch.FingerId == InputController.MouseFinger)
            {
                // One finger is all that a mouse has: it stands for the others, too.
                foreach (Interaction other in interactionsRequiringInput)
                    if (!IsHeld(other)) waitingHolds.Add(new(touch.FingerId, other));
            }
            else waitingHolds.Add(new(touch.FingerId, note));
            return;
        }
    }

    void LetGoOfWaitingInteractions(TouchInput touch)
    {
        // The mouse finger can't lie on all the notes it stands for, so moving it mustn't drop
        // them. RemoveWaitingHolds does drop them.
        if (touch.FingerId == InputController.MouseFinger) return;
        // Goes backwards, because RemoveAt shifts the entries behind the removed one.
        for (int i = waitingHolds.Count - 1; i >= 0; i--)
            if (waitingHolds[i].Finger == touch.FingerId && !WillTakeTouch(waitingHolds[i].Note, touch)) waitingHolds.RemoveAt(i);
    }

    void RemoveWaitingHolds(int finger) => waitingHolds.RemoveAll(hold => hold.Finger == finger);

    bool WillTakeTouch(Interaction note, TouchInput touch)
    {
        TrackTouchResults place = trackView.GetTouchOnTrack(touch.LastPosition);
        if (!place.OnTrack || lanes.GetLaneIndexFromOffset(place.DistanceFromSpline) != note.Info.FirstLaneIndex) return false;
        double songTime = SongTime;
        // The zone's start has the larger progress and is the upper limit. With a bar height of
        // 0.2 and the song at 10, the zone's start is asked for 10.1.
        float hitStart = note.GetSplineProgressForTime(songTime, note.GetHitZoneStartTime(songTime + 0.5f * accuracyTarget.PerfectZoneBarHeightInSeconds));
        return place.SplineProgress <= hitStart && place.SplineProgress >= note.GetSplineProgressForTime(songTime, note.HitZoneEndTime);
    }

    // A song that waits

    void EnterWaitForInputState(List<Interaction> waitFor, double resumeTime)
    {
        // The notes are copied, so the caller may clear its list afterwards. They are in place
        // before the state changes, because listeners such as RewindOnMissBehaviour read them
        // then.
        resumeTimeForWaitingForInputState = resumeTime;
        interactionsRequiringInput.Clear();
        interactionsRequiringInput.AddRange(waitFor);
        waitingHolds.Clear();
        SetState(StateType.WaitingForInputOnInteractions);
    }

    void TickWaitingForInputOnInteractions()
    {
        if (!AreAllHeld) return;
        Post(Audio.GameplayUnpause);
        // The jump comes before the touches start, so that they get the resumed song time and not
        // that of the wait.
        beatmapPlayer.SkipToTime((float)resumeTimeForWaitingForInputState);
        SetState(StateType.Playing);
        foreach (WaitingHold hold in waitingHolds) StartTouch(inputController.GetTouchInput(hold.Finger), SongTime);
        waitingHolds.Clear();
        interactionsRequiringInput.Clear();
        musicPlayer.CheckForMusicPlaybackStateChange();
    }

    /// <summary>The next notes that begin together.</summary>
    void SetupBlockAndStop(double songTime)
    {
        foreach (Interaction note in notes.Interactions)
        {
            // Relies on notes sorted by start. At song time 5, with starts at 4, 6, 6 and 8, it
            // passes over the first, takes both at 6 and stops at 8.
            if (interactionsToStopOn.Count == 0 && (note.IsBeingHandled || note.Info.StartExecuteTime <= songTime)) continue;
            if (interactionsToStopOn.Count > 0 && note.Info.StartExecuteTime != interactionsToStopOn[0].Info.StartExecuteTime) break;
            interactionsToStopOn.Add(note);
        }
    }

    /// <summary>Once in a play: either the player was in time, or the song waits. True when it does.</summary>
    bool TryBlockAndStop(double songTime)
    {
        if (!options.BlockAndStop || interactionsToStopOn.Count == 0) return false;
        double stopTime = interactionsToStopOn[0].Info.StartExecuteTime;
        // Matches just a single note that is already being handled; notes that begin together lead
        // to the wait.
        bool isInTime = interactionsToStopOn is [{ IsBeingHandled: true }];
        // Nothing is decided yet, so the option stays set and the next call looks again.
        if (!isInTime && songTime < stopTime) return false;
        options.BlockAndStop = false;
        if (!isInTime)
        {
            beatmapPlayer.SetPlaying(false);
            Post(Audio.GameplayPause);
            beatmapPlayer.SkipToTime((float)stopTime);
            // The song stands at the note's start but goes on from where it had got to: a note at
            // 6 noticed at 6.02 waits at 6 and resumes at 6.02.
            EnterWaitForInputState(interactionsToStopOn, songTime);
        }
        interactionsToStopOn.Clear();
        return !isInTime;
    }
}

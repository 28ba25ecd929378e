/*
 * Lets the song start or go on only when fingers rest on the notes that ask for them.
 * interactionsRequiringInput holds these notes and waitingHolds says which finger is on which;
 * touches change the holds, and the tick methods ask AreAllHeld. Before the song the path runs
 * from StartStateTutorialPopups through the SongIntro state to EndIntroAndStartGamePlay, or
 * through TickWithoutIntro when there is no intro. During the song EnterWaitForInputState begins
 * the wait and TickWaitingForInputOnInteractions ends it. In both cases the notes get their
 * touches before the holds are cleared.
 */
using System.Collections;
using Kestrine.Game.Tutorials;

namespace Kestrine.Play.Flow;

// Before the song both thumbs rest on two notes. The same waiting holds the song at a note that has to be touched.
public sealed partial class GameController
{
    const float TimeBeforeSongWithoutIntro = 3;
    /// <summary>For a look at the song, before its notes ask for the thumbs.</summary>
    const float TimeBeforeIntroNotes = 1.5f;

    /// <summary>
    /// One finger on one note. A mouse appears in several entries with the same finger, one for
    /// each note it stands for.
    /// </summary>
    readonly record struct WaitingHold(int Finger, Interaction Note);

    /// <summary>
    /// The second list is filled by SetupBlockAndDrop with notes that share a start time, and
    /// emptied by TryBlockAndStop once it has decided.
    /// </summary>
    readonly List<Interaction> interactionsRequiringInput = new(10), interactionsToStopOn = new(3);
    readonly List<WaitingHold> waitingHolds = new(11);
    readonly IntroInteractionListener introInteractionListener = new();
    double resumeTimeForWaitingForInputState;
    /// <summary>
    /// canStart is the intro's permission to begin. Held thumbs alone don't start the song.
    /// </summary>
    bool introEnabled = true, canStart;

    public IReadOnlyList<Interaction> InteractionsRequiringInput => interactionsRequiringInput;

    bool ShowIntro => introEnabled && gameSetup.Behaviour == GameSetup.GameBehaviour.Normal && !IsBeatmapping;

    /// <summary>
    /// Without an intro nothing is prepared here and the state is left to TickWithoutIntro. With
    /// one, the intro notes become the notes to hold, and the lists are emptied first because an
    /// earlier play may have left entries.
    /// </summary>
    void StartStateTutorialPopups()
    {
        FlowListener.HandleGameIntro();
        if (!ShowIntro) return;
        interactionsRequiringInput.Clear();
        waitingHolds.Clear();
        foreach (var note in notes.IntroInteractions)
        {
            note.ReplaceInteractionListener(introInteractionListener);
            interactionsRequiringInput.Add(note);
        }
        coroutineRunner.StartCoroutine(TeachAndIntroduceSong());
    }

    /// <summary>A tutorial may have something to say first.</summary>
    IEnumerator TeachAndIntroduceSong()
    {
        // Whoever follows the states has to hear of this one first.
        yield return null;
        if (!this) yield break;
        // Whoever handles the trigger can put a coroutine into its result during Dispatch. Without
        // a dispatcher or an answer, lesson stays null and the intro follows directly.
        FtueTriggerEvent trigger = new(FtueTriggerEventType.OnBeforeRhythmGameStarts, null, createResult: true);
        tutorialTriggers?.Dispatch(trigger);
        var lesson = trigger.ResultOutput?.ActionCoroutine;
        if (lesson != null) yield return lesson;
        // After a quick retry the last intro may still be on its way out.
        while (this && introHud.State == ScreenState.TransitioningOut) yield return null;
        // The waits above can take long. If the state was left in the meantime, the intro must not
        // pull the game back into SongIntro.
        if (!this || state != GameControllerState.TutorialPopups) yield break;
        var delay = lesson != null ? 0 : TimeBeforeIntroNotes;
        // A HUD that has yet to enter starts the animation when it has arrived; one that can't
        // enter gets it at once.
        if (introHud.CanEnter()) EnterIntroHud(() => introHud.AnimateSongIntro(delay));
        else introHud.AnimateSongIntro(delay);
        SetState(GameControllerState.SongIntro);
    }

    void EnterIntroHud(Action? entered = null)
    {
        introHud.Setup();
        introHud.Enter(entered);
    }

    void StartStateSongIntro()
    {
        canStart = false;
        introHud.LeftThumbDown = introHud.RightThumbDown = false;
        introHud.LeftThumbLoop = introHud.RightThumbLoop = true;
    }

    /// <summary>
    /// Outside the intro this clears the permission instead of giving it, so a late call can't
    /// carry over into the next one.
    /// </summary>
    public void AllowGameStart() => canStart = IsInIntro;

    bool IsInIntro => state is GameControllerState.TutorialPopups or GameControllerState.SongIntro;

    public void SetIntroInteractionAlpha(float value)
    {
        if (!IsInIntro) return;
        foreach (var note in notes.IntroInteractions)
            if (note.HasVisual) note.Visual!.ForceAlpha = value;
    }

    public void SetIntroInteractionFlash(IntroInteractionSpecifier which, float value)
    {
        if (!IsInIntro) return;
        // The specifier counts from one and the list from zero: a value of 2 flashes the note at
        // index 1, and ALL flashes each one that has a visual.
        for (var i = 0; i < notes.IntroInteractions.Count; i++)
            if (notes.IntroInteractions[i] is { HasVisual: true } note && (which == IntroInteractionSpecifier.ALL || (int)which == i + 1)) note.Visual!.ForceFlash = value;
    }

    void TickIntro(double songTime)
    {
        trackView.Tick(songTime);
        accuracyTarget.Tick(songTime);
        TickIntroInteractionVisuals(songTime);
        if (!ShowIntro) TickWithoutIntro();
        else if (state == GameControllerState.SongIntro)
        {
            var isAnimating = introHud.IsAnimatingSongIntro();
            ShowThumbs(withSound: !isAnimating);
            // Permission, a finished animation, a HUD that isn't leaving yet and a finger on each
            // note are all needed. Without the third, the start could be set off again while the
            // HUD goes out.
            if (canStart && !isAnimating && !introHud.IsAnimatingOutToGameplay() && AreAllHeld) EndIntroWithInteractionsPressed();
        }
    }

    void TickWithoutIntro()
    {
        // Nobody else leaves TutorialPopups when there is no intro. The first tick moves on to
        // SongIntro, and later ticks wait there until timeInState is above three seconds.
        if (state == GameControllerState.TutorialPopups)
        {
            SetState(GameControllerState.SongIntro);
            return;
        }
        if (timeInState <= TimeBeforeSongWithoutIntro) return;
        accuracyTarget.PerfectZoneLerpValue = accuracyTarget.PerfectZoneIndentLerpValue = 1;
        EndIntroAndStartGamePlay();
        if (IsAutoCompleting) OverrideInteractionGradingType(InteractionGradingType.AllFlawless);
    }

    /// <summary>
    /// The HUD's thumb values serve as the memory of the last tick: only a thumb whose state
    /// differs from them is changed, so each sound is posted once for a press or release. Lane 0 is
    /// the left thumb, any other lane the right.
    /// </summary>
    void ShowThumbs(bool withSound)
    {
        foreach (var note in interactionsRequiringInput)
        {
            bool isLeft = note.Info.FirstLaneIndex == 0, isHeld = IsHeld(note);
            if (isHeld == (isLeft ? introHud.LeftThumbDown : introHud.RightThumbDown)) continue;
            if (note.HasVisual) note.Visual!.ForceFlash = isHeld ? 1 : 0;
            if (isLeft) (introHud.LeftThumbDown, introHud.LeftThumbLoop) = (isHeld, !isHeld);
            else (introHud.RightThumbDown, introHud.RightThumbLoop) = (isHeld, !isHeld);
            if (withSound) Post(GetThumbSound(isLeft, isHeld));
        }
    }

    AudioTrigger? GetThumbSound(bool isLeft, bool isDown) => (isLeft, isDown) switch
    {
        (true, true) => Audio.GameplayIntroLeftThumbDown,
        (true, false) => Audio.GameplayIntroLeftThumbUp,
        (false, true) => Audio.GameplayIntroRightThumbDown,
        (false, false) => Audio.GameplayIntroRightThumbUp,
    };

    void TickIntroInteractionVisuals(double songTime)
    {
        if (!ShowIntro) return;
        foreach (var note in notes.IntroInteractions)
        {
            // Remembered so that the alpha is set to zero only in the tick in which the visual
            // appears. Doing it each tick would undo what SetIntroInteractionAlpha has set.
            var hadVisual = note.HasVisual;
            note.TickVisual(songTime);
            // The intro's animation brings it in.
            if (!hadVisual && note.HasVisual && IsInIntro) note.Visual!.ForceAlpha = 0;
        }
    }

    /// <summary>
    /// Hands the resting fingers over as real touches, then starts the game. Each note not yet
    /// handled needs a hold: without one, Find returns an empty WaitingHold and finger 0 would be
    /// taken. TickIntro makes sure of this through AreAllHeld.
    /// </summary>
    public void EndIntroWithInteractionsPressed()
    {
        foreach (var note in interactionsRequiringInput)
        {
            if (note.IsBeingHandled) continue;
            var finger = waitingHolds.Find(hold => hold.Note == note).Finger;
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
        SetState(GameControllerState.WaitingForStart);
    }

    /// <summary>Its event has ended before the song began.</summary>
    public void DisableBeingAbleToStartGamePlay()
    {
        // Once the state is Paused, AllowGameStart can't give the permission back, because
        // IsInIntro is false there.
        canStart = false;
        waitingHolds.Clear();
        SetState(GameControllerState.Paused);
    }

    // Fingers on waiting notes

    bool IsHeld(Interaction note)
    {
        foreach (var hold in waitingHolds)
            if (hold.Note == note) return true;
        return false;
    }

    /// <summary>
    /// False for an empty list, so a wait without notes doesn't count as fulfilled.
    /// </summary>
    bool AreAllHeld
    {
        get
        {
            foreach (var note in interactionsRequiringInput)
                if (!IsHeld(note)) return false;
            return interactionsRequiringInput.Count > 0;
        }
    }

    /// <summary>
    /// A finger takes at most one note, the first free one that accepts it, so two notes need two
    /// fingers. Touches beside the track are ignored.
    /// </summary>
    void HoldWaitingInteractions(TouchInput touch)
    {
        var place = trackView.GetTouchOnTrack(touch.LastPosition);
        if (!place.OnTrack) return;
        foreach (var note in interactionsRequiringInput)
        {
            if (IsHeld(note) || !WillTakeTouch(note, place)) continue;
            if (touch.FingerId == InputController.MouseFinger)
            {
                // One finger is all that a mouse has: it stands for the others, too.
                foreach (var other in interactionsRequiringInput)
                    if (!IsHeld(other)) waitingHolds.Add(new(touch.FingerId, other));
            }
            else waitingHolds.Add(new(touch.FingerId, note));
            return;
        }
    }

    /// <summary>A finger that slides off its note has let go. Beside the track it keeps what it holds.</summary>
    void LetGoOfWaitingInteractions(TouchInput touch)
    {
        var place = trackView.GetTouchOnTrack(touch.LastPosition);
        if (!place.OnTrack) return;
        // One of its notes under the finger is enough to keep all its holds. A mouse relies on
        // this, as it can be over only one of the notes it stands for.
        foreach (var hold in waitingHolds)
            if (hold.Finger == touch.FingerId && WillTakeTouch(hold.Note, place)) return;
        RemoveWaitingHolds(touch.FingerId);
    }

    void RemoveWaitingHolds(int finger) => waitingHolds.RemoveAll(hold => hold.Finger == finger);

    bool WillTakeTouch(Interaction note, in TrackTouchResults place)
    {
        var songTime = SongTime;
        if (lanes.GetLaneIndexFromOffset(place.DistanceFromSpline) != note.Info.FirstLaneIndex
            || IsSplinePositionBlockedByOverlay(place.SplineProgress) || IsInteractionBlockedByOverlay(note, songTime)) return false;
        // The zone's start is asked for half a bar height ahead: at song time 10 with a bar of 0.2
        // s, for 10.1. Progress is larger at the start than at the end, so between 0.8 and 0.6 a
        // touch at 0.7 is taken and one at 0.85 isn't.
        var hitStart = note.GetSplineProgressForTime(songTime, note.GetHitZoneStartTime(songTime + 0.5f * accuracyTarget.PerfectZoneBarHeightInSeconds));
        return place.SplineProgress <= hitStart && place.SplineProgress >= note.GetSplineProgressForTime(songTime, note.HitZoneEndTime);
    }

    // A song that waits

    void EnterWaitForInputState(List<Interaction> waitFor, double resumeTime)
    {
        resumeTimeForWaitingForInputState = resumeTime;
        interactionsRequiringInput.Clear();
        interactionsRequiringInput.AddRange(waitFor);
        waitingHolds.Clear();
        SetState(GameControllerState.WaitingForInputOnInteractions);
    }

    void TickWaitingForInputOnInteractions()
    {
        if (!AreAllHeld) return;
        Post(Audio.GameplayUnpause);
        beatmapPlayer.SkipToTime((float)resumeTimeForWaitingForInputState);
        SetState(GameControllerState.Playing);
        foreach (var hold in waitingHolds) StartTouch(inputController.GetTouchInput(hold.Finger), SongTime);
        waitingHolds.Clear();
        interactionsRequiringInput.Clear();
        musicPlayer.CheckForMusicPlaybackStateChange();
    }

    /// <summary>The next notes that begin together.</summary>
    void SetupBlockAndDrop(double songTime)
    {
        foreach (var note in notes.Interactions)
        {
            if (interactionsToStopOn.Count == 0 && (note.IsBeingHandled || note.Info.StartExecuteTime <= songTime)) continue;
            if (interactionsToStopOn.Count > 0 && note.Info.StartExecuteTime != interactionsToStopOn[0].Info.StartExecuteTime) break;
            interactionsToStopOn.Add(note);
        }
    }

    /// <summary>Once in a play: either the player was in time, or the song waits. True when it does.</summary>
    bool TryBlockAndStop(double songTime)
    {
        if (!options.BlockAndStop || interactionsToStopOn.Count == 0) return false;
        var stopTime = interactionsToStopOn[0].Info.StartExecuteTime;
        var isInTime = interactionsToStopOn is [{ IsBeingHandled: true }];
        if (!isInTime && songTime < stopTime) return false;
        options.BlockAndStop = false;
        if (!isInTime)
        {
            beatmapPlayer.SetPlaying(false);
            Post(Audio.GameplayPause);
            beatmapPlayer.SkipToTime((float)stopTime);
            EnterWaitForInputState(interactionsToStopOn, songTime);
        }
        interactionsToStopOn.Clear();
        return !isInTime;
    }
}

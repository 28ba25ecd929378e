using System.Collections;
using Kestrine.Game.Tutorials;

namespace Kestrine.Play.Flow;

// From the track's first sight to the song's first beat; and a song that waits for the player at one of its notes.
public sealed partial class GameController
{
    const float TimeBeforeSongWithoutIntro = 3;
    /// <summary>For a look at the song, before its notes ask for the thumbs.</summary>
    const float TimeBeforeIntroNotes = 1.5f;

    readonly List<Interaction> interactionsToStopOn = new(3);
    double resumeTimeForWaitingForInputState;

    public IReadOnlyList<Interaction> InteractionsRequiringInput => waitingNotes.Notes;

    void StartStateTutorialPopups()
    {
        FlowListener.HandleGameIntro();
        if (!intro.IsShown) return;
        intro.PutNotesOnTrack();
        coroutineRunner.StartCoroutine(TeachAndIntroduceSong());
    }

    /// <summary>A tutorial may have something to say first.</summary>
    IEnumerator TeachAndIntroduceSong()
    {
        // Listeners hear of the present state after this call. They must do so before the next state begins.
        yield return null;
        if (!this) yield break;
        FtueTriggerEvent trigger = new(FtueTriggerEventType.OnBeforeRhythmGameStarts, null, createResult: true);
        tutorialTriggers?.Dispatch(trigger);
        var lesson = trigger.ResultOutput?.ActionCoroutine;
        if (lesson != null) yield return lesson;
        // After a quick retry the last intro may still be on its way out.
        while (this && intro.IsLeaving) yield return null;
        if (!this || CurrentState != GameControllerState.TutorialPopups) yield break;
        intro.BringInNotes(delay: lesson != null ? 0 : TimeBeforeIntroNotes);
        SetState(GameControllerState.SongIntro);
    }

    void TickIntro(double songTime)
    {
        trackView.Tick(songTime);
        accuracyTarget.Tick(songTime);
        intro.TickNotes(songTime);
        if (!intro.IsShown) TickWithoutIntro();
        else if (CurrentState == GameControllerState.SongIntro && intro.ShowThumbs()) EndIntroWithInteractionsPressed();
    }

    void TickWithoutIntro()
    {
        if (CurrentState == GameControllerState.TutorialPopups)
        {
            SetState(GameControllerState.SongIntro);
            return;
        }
        if (timeInState <= TimeBeforeSongWithoutIntro) return;
        accuracyTarget.PerfectZoneLerpValue = accuracyTarget.PerfectZoneIndentLerpValue = 1;
        EndIntroAndStartGamePlay();
        if (progress.IsAutoCompleting) OverrideInteractionGradingType(InteractionGradingType.AllFlawless);
    }

    public void EndIntroWithInteractionsPressed()
    {
        foreach (var note in waitingNotes.Notes)
        {
            if (note.IsBeingHandled) continue;
            if (note.HasVisual) note.Visual!.ForceFlash = 0;
            note.OnTouchStart(inputController.GetTouchInput(waitingNotes.FindFinger(note) ?? 0), SongTime, SongTime);
            note.AllowVisualToComplete();
        }
        EndIntroAndStartGamePlay();
    }

    public void EndIntroAndStartGamePlay()
    {
        Post(Audio.GameplayIntroInteractionComplete);
        waitingNotes.Clear();
        intro.LeaveScreen();
        SetState(GameControllerState.WaitingForStart);
    }

    public void DisableBeingAbleToStartGamePlay()
    {
        intro.DisableBeingAbleToStartGamePlay();
        SetState(GameControllerState.Paused);
    }

    void StartStateWaitingForStart()
    {
        FlowListener.HandleGameStart();
        hasTurnedAway = false;
        musicPlayer.ListenForMusicPlayerStateChange(eMusicState.Game, eStateListenerType.OneOff, _ =>
        {
            if (!this || CurrentState != GameControllerState.WaitingForStart) return;
            SetState(GameControllerState.Playing);
            if (hasTurnedAway) SetState(GameControllerState.Paused);
        });
    }

    // A song that waits

    void EnterWaitForInputState(List<Interaction> waitFor, double resumeTime)
    {
        resumeTimeForWaitingForInputState = resumeTime;
        waitingNotes.WaitFor(waitFor);
        SetState(GameControllerState.WaitingForInputOnInteractions);
    }

    void TickWaitingForInputOnInteractions()
    {
        if (!waitingNotes.AreAllHeld) return;
        Post(Audio.GameplayUnpause);
        beatmapPlayer.SkipToTime((float)resumeTimeForWaitingForInputState);
        SetState(GameControllerState.Playing);
        foreach (var note in waitingNotes.Notes)
            if (waitingNotes.FindFinger(note) is { } finger) touches.StartTouch(inputController.GetTouchInput(finger), SongTime);
        waitingNotes.Clear();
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

    /// <summary>Happens once in a play. Returns true when the song stops to wait, and false when the player hit the note in time.</summary>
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

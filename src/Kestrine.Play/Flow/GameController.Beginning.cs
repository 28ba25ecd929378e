using System.Collections;
using Kestrine.Game.Tutorials;

namespace Kestrine.Play.Flow;

// From the track's first sight to the song's first beat.
public sealed partial class GameController
{
    const float TimeBeforeSongWithoutIntro = 3;
    /// <summary>For a look at the song, before its notes ask for the thumbs.</summary>
    const float TimeBeforeIntroNotes = 1.5f;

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
        intro.PressNotes();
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
}

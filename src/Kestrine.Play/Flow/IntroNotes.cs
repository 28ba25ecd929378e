using System.Collections;
using Kestrine.Game.Tutorials;

namespace Kestrine.Play.Flow;

/// <summary>The two notes on which the thumbs rest before a song, and the screen that asks for them.</summary>
public sealed class IntroNotes : IIntroNotes
{
    /// <summary>Seconds during which the player sees the track before the two intro notes appear.</summary>
    const float TimeBeforeNotes = 1.5f;
    /// <summary>Seconds during which the player sees the track before a tutorial begins.</summary>
    const float TimeBeforeLesson = 1;

    // The dependencies are injected into fields instead of the constructor, since some of them depend on this class in turn.
    [Inject] readonly PlayProgress progress = null!;
    [Inject] readonly GameInteractionController notes = null!;
    [Inject] readonly WaitingNotes waitingNotes = null!;
    [Inject] readonly InputController inputController = null!;
    [Inject] readonly TrackAccuracyTargetRhythmGame accuracyTarget = null!;
    [Inject] readonly RhythmGameIntroHUD hud = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly GameSetup gameSetup = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? tutorialTriggers = null;
    [Inject(Optional = true)] readonly FtueTriggersSystem? lessons = null;

    readonly IntroInteractionListener introInteractionListener = new();
    bool introAnimationCanSkip;

    /// <summary>Whether the intro may be shown. A restart from the pause menu skips it.</summary>
    public bool IntroEnabled { get; set; } = true;
    public bool ShowIntro =>
        IntroEnabled && gameSetup is { Behaviour: GameSetup.GameBehaviour.Normal, IsBeingWritten: false }
            && !deviceSettings.Developer.DebugSettings_BeatmappingMode.Value;

    /// <summary>Whether the intro is closing, since the song is about to begin.</summary>
    public bool IsLeaving => hud.State == ScreenState.TransitioningOut || hud.IsAnimatingOutToGameplay();

    public void OnQuit(Action quit) => hud.OnQuitButtonPressedEvt += quit;

    public void LeaveScreen()
    {
        waitingNotes.Clear();
        hud.TryClose();
    }

    /// <summary>Called when the intro is skipped, since the perfect zone otherwise appears with the intro's screen.</summary>
    public void ShowPerfectZone()
    {
        accuracyTarget.PerfectZoneIndentLerpValue = 1;
        accuracyTarget.PerfectZoneLerpValue = 1;
    }

    public void EnterScreen(Action? entered = null)
    {
        hud.Setup();
        hud.Enter(entered);
    }

    public void PutNotesOnTrack()
    {
        foreach (var note in notes.IntroInteractions) note.ReplaceInteractionListener(introInteractionListener);
        waitingNotes.WaitFor(notes.IntroInteractions);
    }

    /// <summary>Runs the tutorial if there is one, and then shows the two intro notes.</summary>
    public IEnumerator RunTutorialAndShowNotes()
    {
        // Waits for a frame, so that listeners are notified of the current state before the next state begins.
        yield return null;
        if (lessons != null && lessons.HasAnyPopupsOrDialogEvents(FtueTriggerEventType.OnBeforeRhythmGameStarts))
            yield return new WaitSeconds(TimeBeforeLesson);
        FtueTriggerEvent trigger = new(FtueTriggerEventType.OnBeforeRhythmGameStarts, null, createResult: true);
        tutorialTriggers?.Dispatch(trigger);
        var lesson = trigger.ResultOutput?.ActionCoroutine;
        if (lesson != null) yield return lesson;
        // After a quick retry, the previous intro may still be closing.
        while (IsLeaving) yield return null;
        if (progress.State == GameControllerState.TutorialPopups) ShowNotes(delay: lesson != null ? 0 : TimeBeforeNotes);
    }

    void ShowNotes(float delay)
    {
        if (hud.CanEnter()) EnterScreen(() => hud.AnimateSongIntro(delay));
        else hud.AnimateSongIntro(delay);
    }

    public void AskForThumbs()
    {
        introAnimationCanSkip = false;
        hud.RightThumbDown = false;
        hud.LeftThumbDown = false;
        hud.RightThumbLoop = true;
        hud.LeftThumbLoop = true;
    }

    /// <summary>Keeps the song from starting. Called if its event ends while the player is still looking at the intro.</summary>
    public void DisableBeingAbleToStartGamePlay()
    {
        introAnimationCanSkip = false;
        waitingNotes.LetGoOfAll();
    }

    public void AllowGameStart() => introAnimationCanSkip = progress.InStateForIntroInteractions;

    public void SetIntroInteractionAlpha(float value)
    {
        if (!progress.InStateForIntroInteractions) return;
        foreach (var note in notes.IntroInteractions)
            if (note.HasVisual) note.Visual!.ForceAlpha = value;
    }

    public void SetIntroInteractionFlash(IntroInteractionSpecifier which, float value)
    {
        if (!progress.InStateForIntroInteractions) return;
        for (var i = 0; i < notes.IntroInteractions.Count; i++)
            if (notes.IntroInteractions[i] is { HasVisual: true } note && (which == IntroInteractionSpecifier.ALL || (int)which == i + 1))
                note.Visual!.ForceFlash = value;
    }

    public void TickIntroInteractionVisuals(double songTime)
    {
        if (!ShowIntro) return;
        foreach (var note in notes.IntroInteractions)
        {
            var hadVisual = note.HasVisual;
            note.TickVisual(songTime);
            // The note is invisible until the screen's animation brings it in.
            if (!hadVisual && note.HasVisual && progress.InStateForIntroInteractions) note.Visual!.ForceAlpha = 0;
        }
    }

    /// <summary>
    /// Shows which of the two intro notes are held. Returns whether the song can begin: both notes are held, the intro's animations are
    /// complete, and nothing else covers the track or is about to cover it.
    /// </summary>
    public bool ShowThumbs()
    {
        var isAnimating = hud.IsAnimatingSongIntro();
        foreach (var note in waitingNotes.Notes) ShowThumb(note, withSound: !isAnimating);
        return introAnimationCanSkip && !isAnimating && !IsLeaving && waitingNotes.AreAllHeld
            && !gameCanvas.ShowingDialogs && !interactionLocker.Locked;
    }

    /// <summary>Completes the two intro notes as if they had been hit. Called when the song begins.</summary>
    public void PressNotes()
    {
        foreach (var note in waitingNotes.Notes)
        {
            if (note.IsBeingHandled) continue;
            if (note.HasVisual) note.Visual!.ForceFlash = 0;
            note.OnTouchStart(inputController.GetTouchInput(waitingNotes.FindFinger(note) ?? 0), progress.SongTime, progress.SongTime);
            note.AllowVisualToComplete();
        }
    }

    void ShowThumb(Interaction note, bool withSound)
    {
        bool isLeft = note.Info.FirstLaneIndex == 0, isHeld = waitingNotes.IsHeld(note);
        var wasHeld = isLeft ? hud.LeftThumbDown : hud.RightThumbDown;

        // The flash is set again in each frame, since the screen's animations may change it, too.
        if (note.HasVisual && (isHeld || wasHeld)) note.Visual!.ForceFlash = isHeld ? 1 : 0;
        if (isHeld == wasHeld) return;

        if (isLeft)
        {
            hud.LeftThumbDown = isHeld;
            hud.LeftThumbLoop = !isHeld;
        }
        else
        {
            hud.RightThumbDown = isHeld;
            hud.RightThumbLoop = !isHeld;
        }
        if (withSound) eventBus.Fire(new PostAudioTrigger(GetThumbSound(isLeft, isHeld)));
    }

    AudioTrigger? GetThumbSound(bool isLeft, bool isDown) => (isLeft, isDown) switch
    {
        (true, true) => gameConfig.Audio.GameplayIntroLeftThumbDown,
        (true, false) => gameConfig.Audio.GameplayIntroLeftThumbUp,
        (false, true) => gameConfig.Audio.GameplayIntroRightThumbDown,
        (false, false) => gameConfig.Audio.GameplayIntroRightThumbUp,
    };
}

using System.Collections;

namespace Kestrine.Play.Flow;

/// <summary>Stops the song at one or more notes until a finger rests on each of them.</summary>
public sealed class WaitingSong(
    WaitingNotes waitingNotes, GameInteractionController notes, GameBehaviourOptions options, PlayProgress progress,
    BeatmapPlayer beatmapPlayer, MusicPlayer musicPlayer, SongRewind rewind, Misses misses, NoteTouches touches,
    InputController inputController, GameConfig gameConfig, EventBus eventBus)
{
    readonly List<Interaction> interactionsToStopOn = new(3);
    double resumeTime;

    /// <summary>Rewinds the song to the missed notes, which can then be played as if they hadn't been missed.</summary>
    /// <remarks>
    /// The song then waits at the earliest note that hasn't been played. This isn't always the missed note: a hold can be touched and
    /// released too early while the note before it is still to come.
    /// </remarks>
    public IEnumerator GoBackToMissedNotes()
    {
        var open = notes.Interactions.FindAll(note =>
            note is { IsBeingHandled: false, LogicComplete: false } || misses.LeftScreen.Contains(note));
        var target = open.Min(static note => note.Info.StartExecuteTime);
        yield return new WaitSeconds(1);
        yield return rewind.Rewind((float)target, 1);
        // The rewind can only move backwards, so a later target is set here.
        beatmapPlayer.HoldAt(target);
        foreach (var note in misses.LeftScreen) note.BringBack(target);
        WaitFor(open.FindAll(note => note.Info.StartExecuteTime == target), target);
        misses.ResetFailState();
    }

    void WaitFor(List<Interaction> notes, double resumeTime)
    {
        this.resumeTime = resumeTime;
        waitingNotes.WaitFor(notes);
    }

    /// <summary>Finds the notes at which the song will stop: the next ones that begin at the same time.</summary>
    void SetupBlockAndDrop(double songTime)
    {
        foreach (var note in notes.Interactions)
        {
            if (interactionsToStopOn.Count == 0 && (note.IsBeingHandled || note.Info.StartExecuteTime <= songTime)) continue;
            if (interactionsToStopOn.Count > 0 && note.Info.StartExecuteTime != interactionsToStopOn[0].Info.StartExecuteTime) break;
            interactionsToStopOn.Add(note);
        }
    }

    /// <summary>
    /// Stops the song at the next notes if a tutorial has asked for it, unless they are hit in time. Returns whether the song was stopped.
    /// </summary>
    public bool TryStop(double songTime)
    {
        if (!options.BlockAndStop) return false;
        if (interactionsToStopOn.Count == 0) SetupBlockAndDrop(songTime);
        if (interactionsToStopOn.Count == 0) return false;

        var stopTime = interactionsToStopOn[0].Info.StartExecuteTime;
        var isInTime = interactionsToStopOn.TrueForAll(static note => note.IsBeingHandled || note.LogicComplete);
        if (!isInTime && songTime < stopTime) return false;

        options.BlockAndStop = false;
        if (!isInTime)
        {
            beatmapPlayer.SetPlaying(false);
            eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.GameplayPause));
            beatmapPlayer.SkipToTime((float)stopTime);
            interactionsToStopOn.RemoveAll(static note => note.LogicComplete);
            WaitFor(interactionsToStopOn, songTime);
        }
        interactionsToStopOn.Clear();
        return !isInTime;
    }

    public bool TryPlayOn()
    {
        if (!waitingNotes.AreAllHeld) return false;
        touches.ResetAbandonedNotes();
        eventBus.Fire(new PostAudioTrigger(gameConfig.Audio.GameplayUnpause));
        beatmapPlayer.SkipToTime((float)resumeTime);
        return true;
    }

    /// <summary>Starts the notes on which fingers rest. Called when the song plays again.</summary>
    public void TouchNotes()
    {
        foreach (var note in waitingNotes.Notes)
            if (!note.IsBeingHandled && waitingNotes.FindFinger(note) is { } finger)
                touches.StartTouch(inputController.GetTouchInput(finger), note, progress.SongTime);
        waitingNotes.Clear();
        musicPlayer.CheckForMusicPlaybackStateChange();
    }

    public void NeverStop() => options.BlockAndStop = false;

    /// <summary>Clears the list of notes at which the song would stop. Called when the play's notes are replaced.</summary>
    public void Reset() => interactionsToStopOn.Clear();
}

using System.Collections;

namespace Kestrine.Play.Flow;

/// <summary>A song that stands still at one of its notes, until a finger rests on each that begins there.</summary>
public sealed class WaitingSong(
    WaitingNotes waitingNotes, GameInteractionController notes, GameBehaviourOptions options, PlayProgress progress,
    BeatmapPlayer beatmapPlayer, MusicPlayer musicPlayer, SongRewind rewind, Misses misses, NoteTouches touches,
    InputController inputController, GameConfig gameConfig, EventBus eventBus)
{
    readonly List<Interaction> interactionsToStopOn = new(3);
    double resumeTime;

    /// <summary>They can be played then, as if nothing had been.</summary>
    /// <remarks>
    /// A hold that was let go far too early still lies ahead, and others may come before it. The song waits for the first of them all, at
    /// the line: a lesson covers what is further up, and no finger reaches it there.
    /// </remarks>
    public IEnumerator GoBackToMissedNotes()
    {
        var open = notes.Interactions.FindAll(note =>
            note is { IsBeingHandled: false, LogicComplete: false } || misses.LeftScreen.Contains(note));
        var target = open.Min(static note => note.Info.StartExecuteTime);
        yield return new WaitSeconds(1);
        yield return rewind.Rewind((float)target, 1);
        // A rewind never runs forwards.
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

    /// <summary>Happens once in a play. Returns true when the song stops to wait, and false when the notes were hit in time.</summary>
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

    /// <summary>Once it plays: the fingers that it waited for play their notes.</summary>
    public void TouchNotes()
    {
        foreach (var note in waitingNotes.Notes)
            if (!note.IsBeingHandled && waitingNotes.FindFinger(note) is { } finger)
                touches.StartTouch(inputController.GetTouchInput(finger), note, progress.SongTime);
        waitingNotes.Clear();
        musicPlayer.CheckForMusicPlaybackStateChange();
    }

    public void NeverStop() => options.BlockAndStop = false;

    /// <summary>For other notes.</summary>
    public void Reset() => interactionsToStopOn.Clear();
}

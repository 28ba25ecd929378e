using Kestrine.Play.Flow.Tutorials;

namespace Kestrine.Play.Flow;

/// <summary>
/// Notes that don't move until a finger rests on each of them: the two before a song, and those at which a tutorial stops the song.
/// </summary>
public sealed class WaitingNotes(
    PlayProgress progress, GameBehaviourController gameBehaviourController, TrackViewBendyRhythmGame trackView,
    TrackSplineBeatmapData lanes,
    TrackAccuracyTargetRhythmGame accuracyTarget)
{
    readonly record struct HeldNote(int Finger, Interaction Note);

    readonly List<Interaction> notes = new(10);
    readonly List<HeldNote> holds = new(11);

    public IReadOnlyList<Interaction> Notes => notes;

    public bool AreAllHeld
    {
        get
        {
            foreach (var note in notes)
                if (!IsHeld(note)) return false;
            return notes.Count > 0;
        }
    }

    public void WaitFor(List<Interaction> notes)
    {
        Clear();
        this.notes.AddRange(notes);
        // A finger may already hold one of the notes.
        foreach (var note in notes)
            if (note.IsBeingHandled) holds.Add(new(note.TouchFingerId, note));
    }

    public void Clear()
    {
        notes.Clear();
        holds.Clear();
    }

    public bool IsHeld(Interaction note) => FindFinger(note) != null;

    public int? FindFinger(Interaction note)
    {
        foreach (var hold in holds)
            if (hold.Note == note) return hold.Finger;
        return null;
    }

    public void Hold(TouchInput touch)
    {
        var place = trackView.GetTouchOnTrack(touch.LastPosition);
        if (!place.OnTrack) return;
        foreach (var note in notes)
        {
            if (IsHeld(note) || !WillTakeTouch(note, place)) continue;
            if (touch.FingerId == InputController.MouseFinger)
            {
                // A mouse has only one finger, so it holds all of the notes at once.
                foreach (var other in notes)
                    if (!IsHeld(other)) holds.Add(new(touch.FingerId, other));
            }
            else holds.Add(new(touch.FingerId, note));
            return;
        }
    }

    /// <summary>Releases the notes of a finger that has slid off them. A finger that has left the whole track still keeps them.</summary>
    public void Follow(TouchInput touch)
    {
        var place = trackView.GetTouchOnTrack(touch.LastPosition);
        if (!place.OnTrack) return;
        foreach (var hold in holds)
            if (hold.Finger == touch.FingerId && WillTakeTouch(hold.Note, place)) return;
        LetGo(touch.FingerId);
    }

    public void LetGo(int finger) => holds.RemoveAll(hold => hold.Finger == finger);
    public void LetGoOfAll() => holds.Clear();

    bool WillTakeTouch(Interaction note, in TrackTouchResults place)
    {
        var songTime = progress.SongTime;
        if (lanes.GetLaneIndexFromOffset(place.DistanceFromSpline) != note.Info.FirstLaneIndex
            || gameBehaviourController.IsSplinePositionBlockedByOverlay(place.SplineProgress)
            || gameBehaviourController.IsInteractionBlockedByOverlay(note, songTime)) return false;
        var hitStart = note.GetSplineProgressForTime(
            songTime, note.GetHitZoneStartTime(songTime + 0.5f * accuracyTarget.PerfectZoneBarHeightInSeconds));
        return place.SplineProgress <= hitStart && place.SplineProgress >= note.GetSplineProgressForTime(songTime, note.HitZoneEndTime);
    }
}

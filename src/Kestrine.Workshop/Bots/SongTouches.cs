namespace Kestrine.Workshop.Bots;

/// <summary>What fingers do at certain moments of a song. Each touch bears its own moment, whatever the frames make of it.</summary>
public sealed class SongTouches
{
    readonly record struct Act(double SongTime, int Finger, TouchPhase Phase, Vector2 Position);

    readonly List<Act> acts = [];
    int next;
    double lastSongTime;

    public bool IsEmpty => acts.Count == 0;
    public bool IsOver => next >= acts.Count;

    public void Clear() => acts.Clear();

    /// <summary>In any order. Those of the same moment keep theirs.</summary>
    public void Add(double songTime, int finger, TouchPhase phase, Vector2 position)
    {
        var place = acts.Count;
        while (place > 0 && acts[place - 1].SongTime > songTime) place--;
        acts.Insert(place, new(songTime, finger, phase, position));
    }

    /// <summary>Once in each frame.</summary>
    public void Play(double songTime)
    {
        // After a rewind the same notes come again.
        if (songTime < lastSongTime - 0.5) next = 0;
        while (songTime < lastSongTime - 0.5 && next < acts.Count && acts[next].SongTime <= songTime) next++;
        lastSongTime = songTime;
        // What happens until the next frame will be told in that one, with the time at which it happened.
        for (var until = songTime + Time.Delta; next < acts.Count && acts[next].SongTime <= until; next++)
        {
            var act = acts[next];
            Input.Inject(act.Finger, act.Phase, act.Position, Time.Unscaled + act.SongTime - songTime);
        }
    }
}

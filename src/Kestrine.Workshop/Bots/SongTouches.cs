namespace Kestrine.Workshop.Bots;

/// <summary>Touches that are made at certain times of a song. Each one has its exact time, whatever the frame rate is.</summary>
public sealed class SongTouches
{
    readonly record struct Act(double SongTime, int Finger, TouchPhase Phase, Vector2 Position);

    readonly List<Act> acts = [];
    int next;
    double lastSongTime;

    public bool IsEmpty => acts.Count == 0;
    public bool IsOver => next >= acts.Count;

    public void Clear() => acts.Clear();

    /// <summary>
    /// Adds a touch. Touches can be added in any order. Those with the same time are sent in the order in which they were added.
    /// </summary>
    public void Add(double songTime, int finger, TouchPhase phase, Vector2 position)
    {
        var place = acts.Count;
        while (place > 0 && acts[place - 1].SongTime > songTime) place--;
        acts.Insert(place, new(songTime, finger, phase, position));
    }

    /// <summary>Sends the touches that are due until the next frame. Called once per frame.</summary>
    public void Play(double songTime)
    {
        // After a rewind, continues with the first touch that is due after the new time.
        if (songTime < lastSongTime - 0.5) next = 0;
        while (songTime < lastSongTime - 0.5 && next < acts.Count && acts[next].SongTime <= songTime) next++;
        lastSongTime = songTime;
        // Touches until the next frame are injected now, with their exact time, since the engine reports them in that frame.
        for (var until = songTime + Time.Delta; next < acts.Count && acts[next].SongTime <= until; next++)
        {
            var act = acts[next];
            Input.Inject(act.Finger, act.Phase, act.Position, Time.Unscaled + act.SongTime - songTime);
        }
    }
}

using static Kestrine.Workshop.Bots.Bot;

namespace Gallery.Play;

/// <summary>
/// Imitates a player who plays well for a while and then makes every kind of mistake, so that streaks break and grow again.
/// </summary>
public static class Mistakes
{
    const int GoodNotes = 60, BadNotes = 12;
    static readonly Vector2 Up = new(0, 1), Left = new(-1, 0);

    /// <summary>
    /// Returns the gestures of a mistake, or null if the note is to be played correctly. Bots can use this as their
    /// <see cref="Bot.Gestures"/>.
    /// </summary>
    public static IEnumerable<Gesture>? Make(Interaction note)
    {
        double start = note.Info.StartExecuteTime, end = note.Info.IsHold ? note.Info.EndExecuteTime : start + 0.05;
        var place = note.Info.Id % (GoodNotes + BadNotes) - GoodNotes;
        return place switch
        {
            < 0 => null,
            0 => [], // not touched
            1 => Press(start - 0.04, end),
            2 => Press(start - 0.09, end),
            3 => Press(start + 0.09, end),
            4 => Press(start - 0.14, end),
            5 => Press(start + 0.14, end),
            6 => Press(start - 0.19, end),
            7 => Press(start + 0.19, end),
            8 => Press(start - 0.35, start - 0.3), // far too early
            9 => Press(start, (start + end) / 2), // released halfway
            10 => Swipe(start + 0.1, end, Left),
            _ => Swipe(start - 0.12, start + 0.05, Up),
        };
    }

    static Gesture[] Press(double from, double to) => [new(from, TouchPhase.Began), new(Math.Max(to, from + 0.02), TouchPhase.Ended)];

    static Gesture[] Swipe(double from, double to, Vector2 way) =>
        [new(from, TouchPhase.Began), new(to, TouchPhase.Moved, way), new(Math.Max(to, from) + 0.02, TouchPhase.Ended, way)];
}

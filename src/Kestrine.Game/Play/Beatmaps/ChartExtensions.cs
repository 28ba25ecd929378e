/*
 * Measures notes and beatmaps in beats, and turns notes into log text or an animation curve. The
 * methods are independent of each other, except that counting the beats inside a hold builds on
 * finding the first of them. The one piece of shared state is a buffer for interaction points,
 * which is reused between calls.
 */
using Vantor.Animation;

namespace Kestrine.Game.Play.Beatmaps;

public static class BeatmapEntryExtensions
{
    /// <summary>
    /// An empty list gives float.MaxValue, not 0.
    /// </summary>
    public static float GetFirstInteractionOffset(this IReadOnlyList<InteractionData> notes)
    {
        float first = float.MaxValue;
        foreach (InteractionData note in notes) first = Math.Min(first, (float)note.GetStartBeatIndex());
        return first;
    }

    /// <summary>
    /// An empty list gives 0.
    /// </summary>
    public static float GetLastInteractionOffset(this IReadOnlyList<InteractionData> notes)
    {
        float last = 0;
        foreach (InteractionData note in notes) last = Math.Max(last, (float)note.GetEndBeatIndex());
        return last;
    }
}

public static class BeatmapUtils
{
    /// <summary>Where the last stored note ends. An earlier one may end after it.</summary>
    public static float CalculateEndInteractionIndex(BeatmapTemplate? beatmap)
    {
        // Without a beatmap the end is out of reach, whereas a beatmap without notes ends at 0.
        if (beatmap == null) return float.MaxValue;
        return beatmap.GetInteractionData() is [.., var last] ? (float)last.GetEndBeatIndex() : 0;
    }

    /// <summary>
    /// The first whole beat strictly after the start: both 2 and 2.5 give 3.
    /// </summary>
    public static int GetFirstIntermediateBeat(InteractionData hold) => (int)Math.Floor(hold.GetStartBeatIndex() + 1);

    /// <summary>Whole beats inside a hold, without its ends.</summary>
    public static int GetNumIntermediateBeats(InteractionData note)
    {
        if (!note.IsDrag() && !note.IsBendyHold()) return 0;
        // A hold from 2 to 5 has its last inner beat at 4 and its first at 3, so 2. One from 2 to
        // 2 would give -1, hence the Max.
        return Math.Max(0, (int)Math.Ceiling(note.GetEndBeatIndex() - 1) - GetFirstIntermediateBeat(note) + 1);
    }
}

public static class InteractionGroupExtensions
{
    /// <summary>
    /// Shared by all calls, so GetLengthInBeats must not run on two threads at once. GetPoints
    /// takes it by reference and may put another array in its place.
    /// </summary>
    static InteractionPoint?[]? preallocatedPoints = new InteractionPoint[16];

    public static float GetLengthInBeats(this InteractionData[]? notes)
    {
        float length = 0;
        foreach (InteractionData note in notes ?? [])
        {
            // Rounded up to whole beats: an offset of 1.25 makes the length at least 2.
            if (note.TapInteractionData?.InteractionPoint is { } tap) length = Math.Max(length, MathF.Ceiling(tap.BeatOffset));
            if (!note.IsDrag() && !note.IsTapHold()) continue;
            int count = note.GetPoints(ref preallocatedPoints);
            // Entries from count onwards may be left over from an earlier note.
            for (int i = 0; i < count; i++) length = Math.Max(length, MathF.Ceiling(preallocatedPoints![i]!.BeatOffset));
        }
        return length;
    }
}

public static class ChartNoteExtensions
{
    /// <summary>
    /// A null note also has a null type here and ends in the first arm, so the later arms can use
    /// the note.
    /// </summary>
    public static string GetLogString(this InteractionData? note) => note?.InteractionType switch
    {
        null => "unknown interaction type",
        InteractionType.Tap => note.HasFlick() ? "flick" : "tap",
        InteractionType.Drag => note.HasFlick() ? "hold+flick" : "hold",
        _ => note.InteractionType.ToString(),
    };

    /// <summary>A bendy hold's way across the screen, by beat.</summary>
    public static Curve? GetAnimationCurve(this InteractionData note) => note.IsBendyHold()
        ? new([.. note.BendyHoldInteractionData!.InteractionPoints.Select(point => new CurveKey(point.BeatOffset, point.ScreenPosition?.x ?? 0, 0, 0))])
        : null;
}

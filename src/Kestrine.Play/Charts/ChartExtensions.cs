using Kestrine.Rules.Authoring;
using Vantor.Animation;

namespace Kestrine.Play.Charts;

public static class BeatmapEntryExtensions
{
    public static float GetFirstInteractionOffset(this IReadOnlyList<InteractionData> notes)
    {
        var first = float.MaxValue;
        foreach (var note in notes) first = Math.Min(first, (float)note.GetStartBeatIndex());
        return first;
    }

    public static float GetLastInteractionOffset(this IReadOnlyList<InteractionData> notes)
    {
        float last = 0;
        foreach (var note in notes) last = Math.Max(last, (float)note.GetEndBeatIndex());
        return last;
    }
}

public static class BeatmapUtils
{
    /// <summary>
    /// Whether the song has a valid tempo, and all notes have valid lanes and times. Charts from elsewhere may contain anything.
    /// </summary>
    public static bool IsValid(BeatmapTemplate beatmap) =>
        beatmap.Song is { BPM: > 0 and < float.PositiveInfinity } && FindBrokenNote(beatmap) == null;

    /// <summary>Returns the first note with an invalid lane or time, or null if there is none.</summary>
    public static InteractionData? FindBrokenNote(BeatmapTemplate beatmap)
    {
        var lastBeat = PlayableChart.LongestSong / 60 * beatmap.Song!.BPM;
        return Array.Find(beatmap.GetInteractionData(), note => !IsValid(note, beatmap.GetMaxNumLanes(), lastBeat));
    }

    static bool IsValid(InteractionData note, int lanes, double lastBeat)
    {
        if (!IsLane(note.Track) || note.GetPoints() is not { Length: > 0 } points) return false;
        double previous = 0;
        foreach (var point in points)
        {
            // The condition is negated so that NaN fails it, too.
            if (!(point.BeatOffset >= previous && point.BeatOffset <= lastBeat) || note.IsSwitchHold() && !IsLane(point.Lane)) return false;
            previous = point.BeatOffset;
        }
        return true;

        bool IsLane(int lane) => lane >= 1 && lane <= lanes;
    }

    /// <summary>Returns the beat on which the chart's last note ends. An earlier hold may end even later.</summary>
    public static float CalculateEndInteractionIndex(BeatmapTemplate? beatmap)
    {
        if (beatmap == null) return float.MaxValue;
        return beatmap.GetInteractionData() is [.., var last] ? (float)last.GetEndBeatIndex() : 0;
    }

    public static int GetFirstIntermediateBeat(InteractionData hold) => (int)Math.Floor(hold.GetStartBeatIndex() + 1);

    /// <summary>Returns the number of whole beats inside a hold, without its ends.</summary>
    public static int GetNumIntermediateBeats(InteractionData note)
    {
        if (!note.IsDrag() && !note.IsBendyHold()) return 0;
        return Math.Max(0, (int)Math.Ceiling(note.GetEndBeatIndex() - 1) - GetFirstIntermediateBeat(note) + 1);
    }
}

public static class InteractionGroupExtensions
{
    static InteractionPoint?[]? preallocatedPoints = new InteractionPoint[16];

    public static float GetLengthInBeats(this InteractionData[]? notes)
    {
        float length = 0;
        foreach (var note in notes ?? [])
        {
            if (note.TapInteractionData?.InteractionPoint is { } tap) length = Math.Max(length, MathF.Ceiling(tap.BeatOffset));
            if (!note.IsDrag() && !note.IsTapHold()) continue;
            var count = note.GetPoints(ref preallocatedPoints);
            for (var i = 0; i < count; i++) length = Math.Max(length, MathF.Ceiling(preallocatedPoints![i]!.BeatOffset));
        }
        return length;
    }
}

/// <summary>Extensions for tools and logs. The class of the same name in Kestrine.Rules reads a note's kind, lane and times.</summary>
public static class InteractionDataExtensions
{
    public static string GetLogString(this InteractionData? note) => note?.InteractionType switch
    {
        null => "unknown interaction type",
        InteractionType.Tap => note.HasFlick() ? "flick" : "tap",
        InteractionType.Drag => note.HasFlick() ? "hold+flick" : "hold",
        _ => note.InteractionType.ToString(),
    };

    /// <summary>Returns a bendy hold's horizontal position on the screen at each beat.</summary>
    public static Curve? GetAnimationCurve(this InteractionData note) => note.IsBendyHold()
        ? new([.. note.BendyHoldInteractionData!.InteractionPoints.Select(
            point => new CurveKey(point.BeatOffset, point.ScreenPosition?.x ?? 0, 0, 0))])
        : null;
}

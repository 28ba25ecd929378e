namespace Kestrine.Rules.Authoring;

/// <summary>Checks whether a chart can be played with two thumbs, and finds the notes that can't.</summary>
public static class PlayableChart
{
    /// <summary>Seconds that notes need to reach the player.</summary>
    public const double LeadIn = 2;

    /// <summary>The length of the longest song, in seconds.</summary>
    public const double LongestSong = 3600;

    /// <summary>Seconds that a thumb needs before it can touch the same lane again.</summary>
    public const double QuickestRepeat = 0.1;

    /// <summary>A ribbon's final swipe counts from this many seconds before the ribbon's end.</summary>
    const double EarliestSwipe = 0.2;
    /// <summary>The shortest swipe: a finger must move this many lane widths within <see cref="EarliestSwipe"/> seconds.</summary>
    const double ShortestSwipe = 0.3;

    readonly record struct Touch(double Start, double End, int Lane);

    public static IEnumerable<string> GetFaults(BeatmapInteractionsTemplate chart, float bpm, int lanes = 3)
    {
        double seconds = 60 / bpm;
        Touch[] touches = [.. chart.InteractionData.SelectMany(GetTouches)];
        for (var i = 0; i < touches.Length; i++)
        {
            var touch = touches[i];
            var beat = FormattableString.Invariant($"Beat {touch.Start:0.###}");
            if (touch.Lane < 1 || touch.Lane > lanes) yield return $"{beat}: there is no lane {touch.Lane}";
            if (touch.Start * seconds < LeadIn) yield return $"{beat}: the note has no time to arrive";
            if (i > 0 && touch.Start < touches[i - 1].Start) yield return $"{beat}: the note stands behind a later one";

            Touch[] earlier = [.. touches.AsSpan(0, i)];
            var thumbs = 1 + earlier.Count(other => other.End >= touch.Start - 0.001);
            if (thumbs > 2) yield return $"{beat}: takes {thumbs} thumbs";
            if (earlier.Any(other => other.Lane == touch.Lane && (touch.Start - other.End) * seconds < QuickestRepeat))
                yield return $"{beat}: lane {touch.Lane} is needed again too soon";
        }
    }

    /// <summary>
    /// Finds ribbons that already move sideways in the direction of their final swipe. A finger that follows them has swiped too early, and
    /// can't reach the chart's perfect score.
    /// </summary>
    public static IEnumerable<string> GetEarlySwipes(BeatmapInteractionsTemplate chart, float bpm)
    {
        foreach (var note in chart.InteractionData)
        {
            if (note.SwitchHoldInteractionData is not { InteractionPoints: [.., var last] points } ribbon) continue;
            var way = ribbon.FlickDirection switch { FlickDirection.Left => -1, FlickDirection.Right => 1, _ => 0 };
            if (way * (last.Lane - GetLane(points, last.BeatOffset - EarliestSwipe * bpm / 60)) >= ShortestSwipe)
                yield return FormattableString.Invariant($"Beat {last.BeatOffset:0.###}: the ribbon already moves the way of its swipe");
        }
    }

    static double GetLane(InteractionPoint[] points, double beat)
    {
        var latest = Array.FindLastIndex(points, point => point.BeatOffset <= beat);
        // Without a tempo, the beat is that of the last point, so there is no next point. The missing tempo is reported elsewhere.
        if (latest < 0 || latest == points.Length - 1) return points[Math.Max(0, latest)].Lane;
        var from = points[latest];
        var to = points[latest + 1];
        return double.Lerp(from.Lane, to.Lane, (beat - from.BeatOffset) / (to.BeatOffset - from.BeatOffset));
    }

    /// <summary>A switch hold counts as one touch in the lane where it starts.</summary>
    static IEnumerable<Touch> GetTouches(InteractionData note)
    {
        var points = note.InteractionType switch
        {
            InteractionType.Tap when note.TapInteractionData?.InteractionPoint is { } point => [point],
            InteractionType.Drag => note.DragInteractionData?.InteractionPoints ?? [],
            InteractionType.SwitchHold => note.SwitchHoldInteractionData?.InteractionPoints ?? [],
            _ => [],
        };
        if (points.Length > 0) yield return new Touch(points[0].BeatOffset, points[^1].BeatOffset, points[0].Lane);
    }
}

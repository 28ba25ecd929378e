/*
 * Answers questions about a note whose data sits in a different property for each kind. The kind
 * checks test both the kind and its data, and the flick and tutorial methods build on them. Points
 * take two paths: GetFirstPoint and GetLastPoint read one point directly, while GetPoints copies
 * them all into a buffer that the caller can reuse. Both get the point arrays of drags, bendy
 * holds and switch holds from GetPath, and treat taps and tap holds separately, since those have
 * no array.
 */
namespace Kestrine.Rules.Songs;

public enum TutorialInteractionType { None, Tap, Swipe, Hold, HoldSwipe }

/// <summary>Reads the data of a chart's note, such as its kind, lane, start and end.</summary>
public static class InteractionDataExtensions
{
    /// <summary>
    /// The kind alone isn't enough: a note marked as a tap but without tap data is no tap. Code
    /// that has passed this check can therefore read TapInteractionData without a null test.
    /// </summary>
    public static bool IsTap(this InteractionData data) => data is { InteractionType: InteractionType.Tap, TapInteractionData: not null };

    /// <summary>
    /// A drag without points doesn't count as a drag, so it has no flick either.
    /// </summary>
    public static bool IsDrag(this InteractionData data) =>
        data is { InteractionType: InteractionType.Drag, DragInteractionData.InteractionPoints.Length: > 0 };

    public static bool IsSwitchHold(this InteractionData data) =>
        data is { InteractionType: InteractionType.SwitchHold, SwitchHoldInteractionData.InteractionPoints.Length: > 0 };

    /// <summary>Whether the note is a switch hold. Always false while switch holds are disabled.</summary>
    public static bool IsSwitchHoldSanitised(this InteractionData data, FeatureFlags? featureFlags) =>
        data.IsSwitchHold() && featureFlags is { SwitchHoldInteractionEnabled: true };

    public static bool IsTapHold(this InteractionData data) =>
        data is { InteractionType: InteractionType.TapHold_Deprecated, TapHoldInteractionData: not null };

    public static bool IsBendyHold(this InteractionData data) =>
        data is { InteractionType: InteractionType.BendyHold_Deprecated, BendyHoldInteractionData: not null };

    /// <summary>
    /// The kinds that aren't tested here, tap holds and bendy holds, have no flick and give None.
    /// </summary>
    public static FlickDirection GetFlickDirection(this InteractionData data) =>
        data.IsTap() ? data.TapInteractionData!.FlickDirection
        : data.IsDrag() ? data.DragInteractionData!.FlickDirection
        : data.IsSwitchHold() ? data.SwitchHoldInteractionData!.FlickDirection
        : FlickDirection.None;

    public static bool HasFlick(this InteractionData data) => data.GetFlickDirection() != FlickDirection.None;

    /// <summary>The flick's direction. While diagonal swipes are disabled, a diagonal flick counts as an upward one.</summary>
    public static FlickDirection GetSanitisedFlickDirection(this InteractionData data, FeatureFlags? featureFlags)
    {
        var direction = data.GetFlickDirection();
        // The comparison relies on the order of the enum: the diagonal directions must come from
        // LeftUp onwards, and the straight ones before it. Without feature flags the direction
        // stays as it is.
        return direction >= FlickDirection.LeftUp && featureFlags is { DiagonalSwipeInteractionEnabled: false }
            ? FlickDirection.Up
            : direction;
    }

    /// <summary>Sets the direction of the flick. Switch holds aren't changed.</summary>
    public static void SetFlickDirection(this InteractionData data, FlickDirection direction)
    {
        if (data.IsTap()) data.TapInteractionData!.FlickDirection = direction;
        else if (data.IsDrag()) data.DragInteractionData!.FlickDirection = direction;
    }

    /// <summary>Returns the number of the note's lane, from 1.</summary>
    public static int GetLane(this InteractionData? data) => data?.Track ?? 1;

    /// <summary>Returns the index of the note's lane, from 0.</summary>
    public static int GetLaneIndex(this InteractionData? data) => data.GetLane() - 1;

    public static TutorialInteractionType GetTutorialInteractionType(this InteractionData? data)
    {
        if (data == null) return TutorialInteractionType.None;
        if (data.IsTap()) return data.HasFlick() ? TutorialInteractionType.Swipe : TutorialInteractionType.Tap;
        if (data.IsDrag()) return data.HasFlick() ? TutorialInteractionType.HoldSwipe : TutorialInteractionType.Hold;
        // Switch holds and bendy holds end up as None, as do taps and drags whose data is missing.
        return data.IsTapHold() ? TutorialInteractionType.Hold : TutorialInteractionType.None;
    }

    /// <summary>
    /// Tap holds keep their start and end in two properties instead of an array, so GetPoint can't
    /// find them.
    /// </summary>
    public static InteractionPoint? GetFirstPoint(this InteractionData data) =>
        data.InteractionType == InteractionType.TapHold_Deprecated ? data.TapHoldInteractionData?.StartPoint : data.GetPoint(last: false);

    public static InteractionPoint? GetLastPoint(this InteractionData data) =>
        data.InteractionType == InteractionType.TapHold_Deprecated ? data.TapHoldInteractionData?.EndPoint : data.GetPoint(last: true);

    /// <summary>
    /// A note without points counts as starting and ending at beat 0.
    /// </summary>
    public static double GetStartBeatIndex(this InteractionData data) => data.GetFirstPoint()?.BeatOffset ?? 0;

    public static double GetEndBeatIndex(this InteractionData data) => data.GetLastPoint()?.BeatOffset ?? 0;

    /// <summary>
    /// The start of the range is included and its end is not. A note from beat 3 to 4 with offset 8
    /// lies at 11 to 12: it is within 12 to 16, but not within 8 to 11.
    /// </summary>
    public static bool IsWithinBeatRange(this InteractionData data, float startBeat, float endBeat, float beatOffset) =>
        data.GetEndBeatIndex() + beatOffset >= startBeat && data.GetStartBeatIndex() + beatOffset < endBeat;

    /// <summary>Returns the note's points in a new array.</summary>
    public static InteractionPoint[]? GetPoints(this InteractionData data)
    {
        InteractionPoint?[]? buffer = null;
        var count = data.GetPoints(ref buffer);
        // Null means that the note has no data for its kind. An empty path gives an empty array
        // instead.
        return buffer == null ? null : [.. buffer.Take(count).OfType<InteractionPoint>()];
    }

    /// <summary>
    /// Copies the points into the buffer, and returns their number. If the buffer is too small, it is replaced by a larger one.
    /// </summary>
    public static int GetPoints(this InteractionData data, ref InteractionPoint?[]? buffer)
    {
        // The count below stops at the first null, so points left from a previous note must go.
        // Otherwise a tap written to a buffer that held 3 points would count as 3.
        buffer?.AsSpan().Clear();
        switch (data.InteractionType)
        {
            case InteractionType.Tap when data.TapInteractionData is { } tap:
                Fill(ref buffer, [tap.InteractionPoint]);
                break;
            case InteractionType.TapHold_Deprecated when data.TapHoldInteractionData is { } hold:
                Fill(ref buffer, [hold.StartPoint, hold.EndPoint]);
                break;
            // Taps and tap holds without data also arrive here. GetPath returns null for them, so
            // the count is 0.
            default:
                if (data.GetPath() is { } path) Fill(ref buffer, path);
                break;
        }

        // A null within a path ends the count early: for a, null, b it is 1. In a completely
        // filled buffer no null is found, and the count is the buffer's length.
        var count = buffer == null ? 0 : Array.IndexOf(buffer, null);
        return count < 0 ? buffer!.Length : count;
    }

    public static int GetNumPoints(this InteractionData data) => data.GetPoints()?.Length ?? 0;

    static InteractionPoint? GetPoint(this InteractionData data, bool last)
    {
        // A tap has a single point, which is both its first and its last.
        if (data.InteractionType == InteractionType.Tap) return data.TapInteractionData?.InteractionPoint;
        if (data.GetPath() is not { Length: > 0 } path) return null;
        return last ? path[^1] : path[0];
    }

    static InteractionPoint[]? GetPath(this InteractionData data) => data.InteractionType switch
    {
        InteractionType.Drag => data.DragInteractionData?.InteractionPoints,
        InteractionType.BendyHold_Deprecated => data.BendyHoldInteractionData?.InteractionPoints,
        InteractionType.SwitchHold => data.SwitchHoldInteractionData?.InteractionPoints,
        _ => null,
    };

    static void Fill(ref InteractionPoint?[]? buffer, ReadOnlySpan<InteractionPoint?> points)
    {
        // A larger buffer is kept, and its remaining slots are null because the caller has cleared
        // them.
        if (buffer == null || buffer.Length < points.Length) buffer = new InteractionPoint?[points.Length];
        points.CopyTo(buffer);
    }
}

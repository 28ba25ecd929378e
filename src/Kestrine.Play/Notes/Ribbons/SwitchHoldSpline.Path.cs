/*
 * Builds the charted and the drawn version of a path in three steps: lane points at spline times,
 * rounded corners, and pooled sections. GenerateReferenceSpline must run first, since it fills the
 * charted points and the reference corners that GenerateActiveSpline reads at each touch. The
 * latter recalculates the corners near the finger and takes the rest from the reference. Both
 * share interactionPoints as a working list, which is overwritten on each run.
 */
using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes.Ribbons;

// Creates the path from the chart's points. Its corners depend on the finger's position.
public sealed partial class SwitchHoldSpline
{
    /// <summary>The path reaches its last lane this many seconds before its end.</summary>
    const float LastLaneChange = 0.1f;
    /// <summary>
    /// The path has a locked corner this many seconds before its end. SmoothShortStart also uses it
    /// as the gap below which a corner is flattened.
    /// </summary>
    const float LastCorner = 0.05f;

    /// <summary>When a finger bends the path, at most this many corners are recalculated, starting at the finger.</summary>
    const int ActiveCorners = 4;

    /// <summary>A point of the charted path. If it is locked, it stays a corner even if its neighbours are on the same lane.</summary>
    readonly record struct ReferenceInteractionPoint(int Lane, float BeatOffset, bool Locked);

    /// <summary>A corner of the path. The first lane is 1, and fractions are positions between two lanes.</summary>
    readonly record struct SwitchHoldInteractionTimeAndLaneOffsetPoint(double SplineTime, float LaneOffset);

    readonly List<ReferenceInteractionPoint> referenceInteractionPoints = [];
    readonly List<SwitchHoldInteractionTimeAndLaneOffsetPoint> interactionPoints = new(64);
    readonly List<SwitchHoldSplinePoint> referencePoints = [], activePoints = [];

    void GenerateReferenceSpline()
    {
        GenerateReferenceInteractionPoints(Info.InteractionPoints);
        GenerateInteractionPointsForTime(NoTouch);
        GenerateCorners(referencePoints, interactionPoints.Count);
        GenerateSpline(ReferenceSpline!, referencePoints);
        // The drawn path gets sections of its own. If the splines shared them, cleaning up both
        // would return the same section to the pool twice.
        GenerateSpline(Spline!, referencePoints);
        // Reserves memory for the path that is bent to a finger. It has at most a few more corners, with two sections each.
        activePoints.EnsureCapacity(referencePoints.Count + ActiveCorners);
        Spline!.Sections.EnsureCapacity(2 * activePoints.Capacity);
    }

    /// <summary>Bends the path to a finger at this spline time. After the first corners, the path stays as charted.</summary>
    public void GenerateActiveSpline(double touchSplineTime)
    {
        if (Spline == null) return;
        GenerateInteractionPointsForTime(touchSplineTime);
        // A touch after the last point leaves no points, and the path stays as it was last drawn.
        if (interactionPoints.Count == 0) return;
        var count = Math.Min(interactionPoints.Count, ActiveCorners);
        GenerateCorners(activePoints, count);
        MergeReferencePointsOver(interactionPoints[count - 1].SplineTime);
        GenerateSpline(Spline, activePoints);
    }

    /// <summary>
    /// Drops points in the last 0.1 seconds and lets the path end straight on its last lane. With
    /// lane 1 at 0 s, lane 2 at 1.95 s and lane 3 at the end, 2 s, the second point is dropped, and
    /// lane 3 is set at 1.9, 1.95 and 2 s. The array must not be empty.
    /// </summary>
    void GenerateReferenceInteractionPoints(InteractionPoint[] chartPoints)
    {
        referenceInteractionPoints.Clear();
        var last = chartPoints[^1];
        var end = last.BeatOffset * beatmapInstance.BeatIndexToSeconds;
        var arrivesLate = true;
        foreach (var point in chartPoints.AsSpan(..^1))
        {
            if (point.BeatOffset * beatmapInstance.BeatIndexToSeconds >= end - LastLaneChange) continue;
            referenceInteractionPoints.Add(new(point.Lane, point.BeatOffset, Locked: false));
            arrivesLate = point.Lane != last.Lane;
        }
        if (arrivesLate)
            referenceInteractionPoints.Add(new(last.Lane, (end - LastLaneChange) * beatmapInstance.SecondsToBeatIndex, Locked: true));
        referenceInteractionPoints.Add(new(last.Lane, (end - LastCorner) * beatmapInstance.SecondsToBeatIndex, Locked: true));
        referenceInteractionPoints.Add(new(last.Lane, last.BeatOffset, Locked: false));
    }

    /// <summary>
    /// Collects the corners from the touch onwards. If the path goes from lane 1 at 1 s to lane 2
    /// at 2 s, a touch at 1.5 s starts it at lane 1.5. The finger's own lane plays no role.
    /// </summary>
    void GenerateInteractionPointsForTime(double touchSplineTime)
    {
        interactionPoints.Clear();
        var buffer = GetStartBufferDuration();
        SwitchHoldInteractionTimeAndLaneOffsetPoint? start = null, end = null;
        for (var i = 0; i < referenceInteractionPoints.Count; i++)
        {
            var point = referenceInteractionPoints[i];
            bool isFirst = i == 0, isLast = i == referenceInteractionPoints.Count - 1;
            var next = isLast ? point : referenceInteractionPoints[i + 1];
            double time = CalculateSplineTimeFromBeat(point.BeatOffset), nextTime = CalculateSplineTimeFromBeat(next.BeatOffset);
            if (nextTime < touchSplineTime) continue;

            if (touchSplineTime > time)
            {
                // Here nextTime is at least the touch time and so later than time, which rules out
                // a division by zero.
                var fraction = (float)Math.Clamp((touchSplineTime - time) / (nextTime - time), 0, 1);
                start = new(time + fraction * (nextTime - time), float.Lerp(point.Lane, next.Lane, fraction));
                // If the touch is at the next point, that point adds the corner itself.
                if ((next.Lane != point.Lane || point.Locked) && !TimesAreApproximatelyTheSame(nextTime, touchSplineTime))
                    interactionPoints.Add(start.Value);
                continue;
            }

            SwitchHoldInteractionTimeAndLaneOffsetPoint corner = new(time, point.Lane);
            if (isFirst) start = corner;
            else if (isLast) end = corner;
            // Where the path stays on its lane, no corner is needed.
            var comesStraight = isFirst || referenceInteractionPoints[i - 1].Lane == point.Lane;
            var goesStraight = isLast || next.Lane == point.Lane;
            if (point.Locked || !comesStraight || !goesStraight || isFirst && isLast) interactionPoints.Add(corner);
        }

        if (start is { } from) interactionPoints.Insert(0, new(from.SplineTime - buffer, from.LaneOffset));
        SmoothShortStart();
        // Without a flick, the end stays at least one buffer after the touch, as the start lies
        // one buffer before it. With an end at 2 s, a buffer of 0.1 s and a touch at 1.95 s, the
        // end moves to 2.05 s.
        if (end is { } to)
            interactionPoints.Add(
                new(Interaction.HasFlick ? to.SplineTime + buffer : Math.Max(to.SplineTime, buffer + touchSplineTime), to.LaneOffset));
    }

    /// <summary>Flattens a corner that the finger has nearly reached, since the body would otherwise jerk.</summary>
    void SmoothShortStart()
    {
        // The end point is not in the list yet, so four points are needed without it.
        if (interactionPoints.Count <= 3) return;
        var before = interactionPoints[0];
        var corner = interactionPoints[1];
        var after = interactionPoints[2];
        if (corner.LaneOffset == after.LaneOffset || after.LaneOffset == interactionPoints[3].LaneOffset) return;
        // A gap of 0.02 s gives 0.6, which moves the corner 60% of the way to the middle between
        // its neighbours. From 0.05 s on, it stays in place.
        var factor = (float)Math.Clamp((LastCorner - Math.Abs(after.SplineTime - corner.SplineTime)) / LastCorner, 0, 1);
        interactionPoints[1] = new(double.Lerp(corner.SplineTime, (before.SplineTime + after.SplineTime) / 2, factor),
            float.Lerp(corner.LaneOffset, (before.LaneOffset + after.LaneOffset) / 2, factor));
    }

    void GenerateCorners(List<SwitchHoldSplinePoint> corners, int count)
    {
        corners.Clear();
        for (var i = 0; i < count; i++)
        {
            var point = interactionPoints[i];
            var x = trackSplineBeatmapData.LaneWidth * (point.LaneOffset - Info.Data.Track);
            corners.Add(new() { SplineTime = point.SplineTime, SplinePosition = new(x, ConvertTimeToDistance(point.SplineTime)) });
        }
        SwitchHoldCorners.Round(corners, trackSplineBeatmapData.TileWidth);
    }

    void MergeReferencePointsOver(double timeToCopyFrom)
    {
        if (!TimeIsAheadOrTheSame(referencePoints[^1].SplineTime, timeToCopyFrom)) return;
        // The last recalculated corner was rounded as if the path ended there, so it has no arcs.
        // The reference corner at the same time replaces it, with arcs that fit what follows.
        if (TimesAreApproximatelyTheSame(activePoints[^1].SplineTime, timeToCopyFrom)) activePoints.RemoveAt(activePoints.Count - 1);
        foreach (var point in referencePoints)
            if (TimeIsAheadOrTheSame(point.SplineTime, timeToCopyFrom)) activePoints.Add(point);
    }

    void GenerateSpline(RhythmGameSpline spline, List<SwitchHoldSplinePoint> corners)
    {
        // The old sections go back first, so that the pool can hand them out again for the new
        // path.
        CleanupSpline(spline);
        var last = corners.Count - 1;
        for (var i = 0; i < last; i++)
        {
            // Starting where the previous section ends keeps the path free of gaps.
            var start = i == 0 ? ToPoint(corners[0]) : spline.Sections[^1].CalculatePoint(1);
            var corner = corners[i + 1];
            var runsOut = i + 1 == last - 1 && corners[i].SplineTangentBefore == Vector2.UnitY
                && corner.SplineTangentBefore == Vector2.UnitY;
            // Each corner between the first and the last adds a line and a bend, and the last only
            // a line, so four corners give five sections. If the path already runs straight into
            // the last corner but one, its bend is left out.
            if (i + 1 == last || runsOut)
            {
                spline.AddSection(splineSectionPool.GetLinearSection().Setup(start, ToPoint(corner)));
                continue;
            }

            var bend = CreateBend(corner);
            spline.AddSection(splineSectionPool.GetLinearSection().Setup(start, bend.CalculatePoint(0)));
            spline.AddSection(bend);
        }
    }

    RhythmGameSplineCurveSection CreateBend(in SwitchHoldSplinePoint corner)
    {
        var tileWidth = trackSplineBeatmapData.TileWidth;
        var start = RhythmGameSplineCurveSection.CalculatePoint(corner, 0, 0, tileWidth, 0).pos;
        var end = RhythmGameSplineCurveSection.CalculatePoint(corner, 0, 0, tileWidth, 1).pos;
        var center = SwitchHoldCorners.GetLineIntersection(start, corner.CurveCorrectedPerpBefore, end, corner.CurveCorrectedPerpAfter);
        var radius = Vector2.Distance(start, center);
        float length = 0;
        // The length is radius times angle, about 0.314 for a quarter turn of radius 0.2. Rounding
        // can push the dot product just past 1, where Acos would return NaN, hence the clamp.
        if (radius > 0)
            length = radius * MathF.Acos(
                Math.Clamp(Vector2.Dot(SplineMath.Normalise(start - center), SplineMath.Normalise(end - center)), -1, 1));
        return splineSectionPool.GetCurveSection().Setup(
            corner, ConvertDistanceToTime(start.Y), ConvertDistanceToTime(end.Y), length, tileWidth);
    }

    /// <summary>
    /// The list must be cleared, since a returned section may soon be set up for another path.
    /// </summary>
    void CleanupSpline(RhythmGameSpline? spline)
    {
        if (spline == null) return;
        foreach (var section in spline.Sections) splineSectionPool.ReturnSection(section);
        spline.Sections.Clear();
    }

    /// <summary>
    /// Uses the direction after the corner, which is straight along the track for the last one, and
    /// the full tile width.
    /// </summary>
    static RhythmGameSplinePoint ToPoint(in SwitchHoldSplinePoint corner) =>
        new(corner.SplineTime, corner.SplinePosition, corner.SplineTangentAfter, corner.SplineTangentAfter, 1);
}

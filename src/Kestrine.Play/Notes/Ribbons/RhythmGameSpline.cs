/*
 * Describes a note's path as a list of sections and finds positions on it by time or by distance.
 * A position consists of a section's index, a lerp from 0 to 1 within that section, and the point
 * calculated from both. The sections have to be added before positions are requested. Movements
 * walk from section to section until the distance is used up, and stop at the ends of the path.
 */
namespace Kestrine.Play.Notes.Ribbons;

public readonly record struct RhythmGameSplinePosition(int SectionIndex, RhythmGameSplinePoint Point, float Lerp);

/// <summary>A position on a note's path, or an error if the path has no sections.</summary>
public readonly record struct RhythmGameSplinePositionResult(RhythmGameSplinePosition Position, bool IsError = false)
{
    public static readonly RhythmGameSplinePositionResult Error = new(default, IsError: true);

    public bool IsSuccess => !IsError;
}

/// <summary>The path of a note that changes lanes: straight sections and bends.</summary>
public sealed class RhythmGameSpline(Interaction interaction)
{
    public List<IRhythmGameSplineSection> Sections { get; } = [];
    public double StartTime { get; private set; }
    public double EndTime { get; private set; }
    /// <summary>
    /// Counted from the start of the note: with 0.5 seconds per beat, an end index of 24 and a
    /// start at 10, it is 2. It is calculated once, so the note's info must be complete at
    /// construction.
    /// </summary>
    public double IntermediateBeatsEndTime { get; } =
        interaction.Info.TimePerBeat * interaction.Info.IntermediateBeatsEndIndex - interaction.Info.StartExecuteTime;
    public bool IsValid => Sections.Count > 0;

    public void AddSection(IRhythmGameSplineSection section)
    {
        // Nothing is sorted here, so sections must be added in order of time for StartTime and
        // EndTime to be right.
        if (Sections.Count == 0) StartTime = section.StartTime;
        EndTime = section.EndTime;
        Sections.Add(section);
    }

    public RhythmGameSplinePositionResult CreateFirstPosition() => At(0, 0);

    /// <summary>
    /// On an empty path the index is -1, but At checks IsValid before using it.
    /// </summary>
    public RhythmGameSplinePositionResult CreateLastPosition() => At(Sections.Count - 1, 1);

    public RhythmGameSplinePositionResult CreatePositionAtTime(double splineTime)
    {
        for (var i = 0; i < Sections.Count; i++)
        {
            var section = Sections[i];
            // A time exactly on a border belongs to the earlier section, at its end.
            if (section.EndTime < splineTime) continue;
            var length = section.EndTime - section.StartTime;
            // A section without duration gives its start, which avoids a division by zero. The
            // clamp handles times before the first section.
            return At(i, length == 0 ? 0 : (float)Math.Clamp((splineTime - section.StartTime) / length, 0, 1));
        }
        return CreateLastPosition();
    }

    /// <summary>Moves a position towards the spline's end.</summary>
    public RhythmGameSplinePositionResult MovePositionDownSplineByDistance(RhythmGameSplinePosition position, float distance)
    {
        if (position.SectionIndex >= Sections.Count) return RhythmGameSplinePositionResult.Error;
        var lerp = position.Lerp;
        // Negative distances count as 0. MoveUpOrDownSplineByDistance is the method that takes a
        // sign.
        distance = Math.Max(distance, 0);
        for (var i = position.SectionIndex; i < Sections.Count; i++, lerp = 0)
        {
            var left = (1 - lerp) * Sections[i].Length;
            // Since distance is at least 0, left is above 0 here, so sections without length are
            // passed over and never divide by zero. From lerp 0.5 in a section of length 10, left
            // is 5, and a distance of 2 leads to 0.7.
            if (distance < left) return At(i, lerp + (1 - lerp) * distance / left);
            distance -= left;
        }
        return CreateLastPosition();
    }

    /// <summary>Moves a position towards the spline's start.</summary>
    public RhythmGameSplinePositionResult MovePositionBackUpSplineByDistance(RhythmGameSplinePosition position, float distance)
    {
        if (position.SectionIndex >= Sections.Count) return RhythmGameSplinePositionResult.Error;
        var lerp = position.Lerp;
        distance = Math.Max(distance, 0);
        // Each earlier section is entered at its end, hence the lerp of 1. From 0.5 in a section
        // of length 10, a distance of 2 leads to 0.3.
        for (var i = position.SectionIndex; i >= 0; i--, lerp = 1)
        {
            var left = lerp * Sections[i].Length;
            if (distance < left) return At(i, lerp - lerp * distance / left);
            distance -= left;
        }
        return CreateFirstPosition();
    }

    public RhythmGameSplinePositionResult MoveUpOrDownSplineByDistance(RhythmGameSplinePosition position, float distance) =>
        distance < 0 ? MovePositionBackUpSplineByDistance(position, -distance) : MovePositionDownSplineByDistance(position, distance);

    /// <summary>
    /// Returns the time that corresponds to a point's distance along the track. The point's sideways position is ignored.
    /// </summary>
    public double CalculateSplineTimeFromSplinePosition(Vector2 pointInSplineSpace) =>
        Math.Min(ConvertDistanceToTime(pointInSplineSpace.Y), EndTime);

    /// <summary>
    /// Needs the note's size information to be set first. At 10 units per second, a distance of 5
    /// gives 0.5 seconds.
    /// </summary>
    public float ConvertDistanceToTime(float distance) =>
        distance / interaction.Info.VisualSizeInformation.TrackSplineDistancePerSecondWorldUnits;

    RhythmGameSplinePositionResult At(int section, float lerp) =>
        IsValid ? new(new(section, Sections[section].CalculatePoint(lerp), lerp)) : RhythmGameSplinePositionResult.Error;
}

using static Kestrine.Play.NoteVisuals.Ribbons.RhythmGameSplineVisualDefines;

namespace Kestrine.Play.NoteVisuals.Ribbons;

/// <summary>
/// Divides a note's path into sections and places the ribbon's meshes on them. There is one section for each end and a few up to the
/// finger. Most sections lie between the finger and the last beat, and are shortest in the bends.
/// </summary>
public abstract class RhythmGameSplineVisualBuilder(RhythmGameSplineVisualDefines visualDefines)
{
    const float DetailDistance = 3;

    readonly List<float> sectionWeights = new(32);

    /// <summary>Bends a ribbon along the path of an untouched note. Only called if each note has a ribbon of its own.</summary>
    public abstract void BuildSplineMesh(RhythmGameSplineVisual visual, SwitchHoldSpline switchHold);

    /// <summary>Adapts the ribbon to the song time and the finger's position. Called in every frame.</summary>
    public abstract void UpdateSplineMesh(
        RhythmGameSplineVisual visual, SwitchHoldSpline switchHold, double songTime, double touchSplineTime);

    protected void PlaceSections(RhythmGameSplineVisual visual, SwitchHoldSpline switchHold, double songTime, double touchSplineTime)
    {
        if (switchHold.Spline is not { IsValid: true } spline) return;
        var info = switchHold.Info;
        RhythmGameSplinePosition At(double time) => spline.CreatePositionAtTime(time).Position;
        RhythmGameSplinePosition Move(RhythmGameSplinePosition from, float distance) =>
            spline.MoveUpOrDownSplineByDistance(from, distance).Position;
        static RhythmGameSplinePosition Earlier(RhythmGameSplinePosition a, RhythmGameSplinePosition b) =>
            a.Point.time <= b.Point.time ? a : b;
        static RhythmGameSplinePosition Later(RhythmGameSplinePosition a, RhythmGameSplinePosition b) =>
            a.Point.time >= b.Point.time ? a : b;

        RhythmGameSplinePosition first = spline.CreateFirstPosition().Position, last = spline.CreateLastPosition().Position;
        var bodyEnd = Move(last, -visualDefines.CapLength);
        // On notes with an arrow, the inner strip ends earlier to make room for the arrow.
        var innerEnd = Earlier(
            At(spline.IntermediateBeatsEndTime - (switchHold.Interaction.HasFlick ? switchHold.GetStartBufferDuration() : 0)), bodyEnd);
        var finger = Move(At(Math.Clamp(touchSplineTime, 0, info.EndExecuteTime - info.StartExecuteTime)), visualDefines.DotLength / 2);
        RhythmGameSplinePosition mainStart = Earlier(finger, bodyEnd), mainEnd = Later(
            Move(innerEnd, -visualDefines.InnerEndLength), mainStart);

        var frontEnd = Move(first, visualDefines.CapLength);
        ApplySectionToBody(visual, 0, first.Point, frontEnd.Point);
        PlaceDot(visual, finger.Point, mainStart.Point);

        var bodySection = 1;
        PlaceBetween(NumRepeatBaseSectionsToPerfectPoint, frontEnd.Point.time, mainStart.Point.time);
        int innerSection = 1, budget = visualDefines.NumRepeatInnerSectionsToCreate;
        WeighSections(spline, switchHold, mainStart.SectionIndex, mainEnd.SectionIndex, Math.Min(songTime, info.EndExecuteTime));
        float sum = 0;
        foreach (var weight in sectionWeights) sum += weight;
        for (var i = 0; i < sectionWeights.Count && budget > 0; i++)
        {
            var isLast = i == sectionWeights.Count - 1;
            var share = isLast
                ? budget : Math.Min(budget, Math.Max(2, (int)(sectionWeights[i] / sum * visualDefines.NumRepeatInnerSectionsToCreate)));
            var section = spline.Sections[mainStart.SectionIndex + i];
            var from = i == 0 ? mainStart.Lerp : 0;
            var to = isLast ? mainEnd.Lerp : 1;
            for (var step = 0; step < share; step++)
                PlaceMain(
                    section.CalculatePoint(float.Lerp(from, to, step / (float)share)),
                    section.CalculatePoint(float.Lerp(from, to, (step + 1) / (float)share)));
            budget -= share;
        }
        // If this part of the path has no length, all of its sections are placed at its end.
        for (; budget > 0; budget--) PlaceMain(mainEnd.Point, mainEnd.Point);

        PlaceBetween(NumRepeatBaseSectionsAtEnd, innerEnd.Point.time, bodyEnd.Point.time);
        ApplySectionToBody(visual, bodySection, bodyEnd.Point, last.Point);
        ApplySectionToMesh(visual.InnerMesh, innerSection, Section(mainEnd.Point, innerEnd.Point));

        void PlaceBetween(int count, double from, double to)
        {
            for (var i = 0; i < count; i++)
                ApplySectionToBody(
                    visual, bodySection++, At(from + (to - from) * i / count).Point, At(from + (to - from) * (i + 1) / count).Point);
        }

        void PlaceMain(in RhythmGameSplinePoint from, in RhythmGameSplinePoint to)
        {
            ApplySectionToBody(visual, bodySection++, from, to);
            ApplySectionToMesh(visual.InnerMesh, innerSection++, Section(from, to));
        }
    }

    void PlaceDot(RhythmGameSplineVisual visual, in RhythmGameSplinePoint finger, in RhythmGameSplinePoint mainStart) => ApplySectionToMesh(
        visual.InnerMesh, 0,
        Section(GoStraight(finger with { tang = finger.splineTang, widthMultiplier = 1 }, -visualDefines.DotLength), mainStart));

    static RhythmGameSplinePoint GoStraight(in RhythmGameSplinePoint point, float distance) =>
        point with { pos = point.pos + point.tang * distance };

    /// <summary>
    /// Distributes a ribbon's sections over its path. Bends and parts that have just come into view need more sections than straight parts.
    /// </summary>
    void WeighSections(RhythmGameSpline spline, SwitchHoldSpline switchHold, int first, int last, double songTime)
    {
        double middle = switchHold.CalculateSplineTimeFromSongTime(
            songTime + switchHold.Info.VisualSizeInformation.TimeToTravelFromVisibleToPerfect);
        double reach = switchHold.ConvertDistanceToTime(DetailDistance);
        sectionWeights.Clear();
        for (var i = first; i <= last; i++)
        {
            var section = spline.Sections[i];
            var isBend = section is RhythmGameSplineCurveSection { Length: > 0 };
            var isInView = section.StartTime <= middle + reach && section.EndTime >= middle - reach;
            sectionWeights.Add(
                isBend && section.StartTime <= middle + reach ? 7
                : isInView ? 1 + 14 * Math.Clamp(section.Length / 22.5f, 0, 1)
                : 1);
        }
    }

    void ApplySectionToBody(RhythmGameSplineVisual visual, int section, in RhythmGameSplinePoint from, in RhythmGameSplinePoint to)
    {
        var info = Section(from, to);
        ApplySectionToMesh(visual.BaseMesh, section, info);
        if (visual.RimMesh != null) ApplySectionToMesh(visual.RimMesh, section, info);
        if (!visual.HazeMesh.SceneObject.Active) return;
        // The glow extends as far beyond the ribbon's ends as beyond its sides.
        if (section == 0) info = Section(GoStraight(from, -visualDefines.HazeReach), to);
        else if (section == visualDefines.LastBaseSection) info = Section(from, GoStraight(to, visualDefines.HazeReach));
        ApplySectionToMesh(visual.HazeMesh, section, info with { Bottom = Widen(info.Bottom), Top = Widen(info.Top) });

        static Vector4 Widen(Vector4 edge)
        {
            Vector2 left = new(edge.X, edge.Y), right = new(edge.Z, edge.W), more = (left - right) * RhythmGameSplineMeshFactory.HazeReach;
            return new(left + more, right.X - more.X, right.Y - more.Y);
        }
    }

    /// <summary>The corners of a section and its direction at both ends, in radians.</summary>
    readonly record struct SectionBuildInfo(float StartTangent, float EndTangent, Vector4 Bottom, Vector4 Top);

    SectionBuildInfo Section(in RhythmGameSplinePoint from, in RhythmGameSplinePoint to)
    {
        return new(Angle(from), Angle(to), Corners(from), Corners(to));

        static float Angle(in RhythmGameSplinePoint point) => MathF.Atan2(point.splineTang.Y, point.splineTang.X);

        Vector4 Corners(in RhythmGameSplinePoint point)
        {
            var left = new Vector2(-point.tang.Y, point.tang.X) * (visualDefines.TileWidth / 2 * point.widthMultiplier);
            return new(point.pos + left, point.pos.X - left.X, point.pos.Y - left.Y);
        }
    }

    static void ApplySectionToMesh(RhythmGameSplineVisual.Submesh submesh, int section, in SectionBuildInfo info)
    {
        var vectors = submesh.MeshVectors.AsSpan(section * NumShaderVectorsPerSection, NumShaderVectorsPerSection);
        vectors[0] = new(info.StartTangent, info.EndTangent, 0, 0);
        vectors[1] = info.Bottom;
        vectors[2] = info.Top;
    }
}

/// <summary>Bends ribbons again in every frame, so that they follow the finger. The vertices are placed by the shader.</summary>
public sealed class RhythmGameSplineVisualBuilderDynamic(
    RhythmGameSplineVisualDefines visualDefines) : RhythmGameSplineVisualBuilder(visualDefines)
{
    public override void BuildSplineMesh(RhythmGameSplineVisual visual, SwitchHoldSpline switchHold) =>
        UpdateSplineMesh(visual, switchHold, SwitchHoldSpline.NoTouch, SwitchHoldSpline.NoTouch);

    public override void UpdateSplineMesh(
        RhythmGameSplineVisual visual, SwitchHoldSpline switchHold, double songTime, double touchSplineTime)
    {
        PlaceSections(visual, switchHold, songTime, touchSplineTime);
        Send(visual.BaseMesh);
        Send(visual.InnerMesh);
        Send(visual.HazeMesh);
        if (visual.RimMesh != null) Send(visual.RimMesh);
    }

    static void Send(RhythmGameSplineVisual.Submesh submesh) => submesh.Properties.Set(VectorArrayPropertyId, submesh.MeshVectors);
}

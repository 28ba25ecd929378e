namespace Kestrine.Play.Notes.Ribbons;

/// <summary>A pool of the sections of notes' paths. With it, no memory is allocated when paths are bent during a play.</summary>
public sealed class RhythmGameSplineSectionPool
{
    const int DefaultNumCurveSections = 64;
    const int DefaultNumLinearSections = 64;

    /// <summary>
    /// The capacity is larger than the number of sections created in advance, since the pool also takes back sections that were created
    /// later.
    /// </summary>
    const int RoomForSections = 1024;

    readonly Stack<RhythmGameSplineCurveSection> curveSections = new(RoomForSections);
    readonly Stack<RhythmGameSplineLinearSection> linearSections = new(RoomForSections);

    public RhythmGameSplineSectionPool() => Replenish();

    /// <summary>Refills the pool after sections were taken for a note's path. Called for each such note while the play loads.</summary>
    public void Replenish()
    {
        while (curveSections.Count < DefaultNumCurveSections) curveSections.Push(new());
        while (linearSections.Count < DefaultNumLinearSections) linearSections.Push(new());
    }

    public RhythmGameSplineCurveSection GetCurveSection() => Get(curveSections, "Not enough pooled curve spline sections. Making new ones");

    public RhythmGameSplineLinearSection GetLinearSection() =>
        Get(linearSections, "Not enough pooled linear spline sections. Making new ones");

    public void ReturnSection(IRhythmGameSplineSection? section)
    {
        if (section is RhythmGameSplineCurveSection curve) curveSections.Push(curve);
        else if (section is RhythmGameSplineLinearSection linear) linearSections.Push(linear);
    }

    static T Get<T>(Stack<T> sections, string warning) where T : new()
    {
        if (sections.TryPop(out var section)) return section;
        Logger.WarnCh("Interaction", warning);
        return new();
    }
}

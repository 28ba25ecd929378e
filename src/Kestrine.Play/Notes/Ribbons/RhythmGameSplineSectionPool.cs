namespace Kestrine.Play.Notes.Ribbons;

/// <summary>Lends the sections of which notes' paths are made, so that bending them during a play allocates nothing.</summary>
public sealed class RhythmGameSplineSectionPool
{
    const int DefaultNumCurveSections = 64;
    const int DefaultNumLinearSections = 64;

    /// <summary>Room for sections that had to be created later, since they are returned here, too.</summary>
    const int RoomForSections = 1024;

    readonly Stack<RhythmGameSplineCurveSection> curveSections = new(RoomForSections);
    readonly Stack<RhythmGameSplineLinearSection> linearSections = new(RoomForSections);

    public RhythmGameSplineSectionPool() => Replenish();

    /// <summary>Refills the pool after a note has taken its sections, which it keeps. Called while the play loads.</summary>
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

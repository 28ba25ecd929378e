/*
 * Checks how a RhythmGameSpline turns times and distances into positions, each made of a section
 * index and a fraction within that section. The constructor loads a chart because a path needs an
 * interaction to belong to. The path starts out empty, and the tests that need sections call
 * AddSections first.
 */
namespace Kestrine.Play.Tests.Notes;

/// <summary>A path with two straight sections, which are 1 and 2 units long. Each of them takes one second.</summary>
public sealed class NotePathTests : PlayTest
{
    readonly RhythmGameSpline path;

    public NotePathTests()
    {
        Load(Chart(Tap(4)));
        path = new(Notes.Interactions[0]);
    }

    static RhythmGameSplinePoint At(double time, float y) => new(time, new(0, y), Vector2.UnitY, Vector2.UnitY, 1);

    void AddSections()
    {
        // The sections must be added in order and share the point at 1 s, so that time and
        // distance run on from one to the other.
        path.AddSection(new RhythmGameSplineLinearSection().Setup(At(0, 0), At(1, 1)));
        path.AddSection(new RhythmGameSplineLinearSection().Setup(At(1, 1), At(2, 3)));
    }

    [Fact]
    public void A_path_without_sections_has_no_positions()
    {
        Assert.False(path.IsValid);
        Assert.True(path.CreateFirstPosition().IsError && path.CreateLastPosition().IsError && path.CreatePositionAtTime(0).IsError);
        Assert.True(path.MoveUpOrDownSplineByDistance(default, 1).IsError && path.MoveUpOrDownSplineByDistance(default, -1).IsError);
    }

    [Theory]
    [InlineData(-1, 0, 0)]
    [InlineData(1, 0, 1)] // the end of the first section, not the start of the second
    [InlineData(1.5, 1, 0.5f)]
    [InlineData(9, 1, 1)]
    public void A_position_on_the_path_can_be_found_for_any_time(double time, int section, float lerp)
    {
        AddSections();
        var position = path.CreatePositionAtTime(time).Position;
        Assert.Equal((section, lerp), (position.SectionIndex, position.Lerp));
    }

    /// <summary>
    /// In the first row, 0.5 s is 0.5 units along the path. One more unit leads to 1.5, which is
    /// 0.5 units into the second section, and 0.5 / 2 = 0.25. In the third row, 1.5 s is at 2
    /// units, and going back 1.5 leaves 0.5 in the first section.
    /// </summary>
    [Theory]
    [InlineData(0.5, 1, 1, 0.25f)]
    [InlineData(0.5, 9, 1, 1)]
    [InlineData(1.5, -1.5f, 0, 0.5f)]
    [InlineData(1.5, -9, 0, 0)]
    [InlineData(1.5, 0, 1, 0.5f)]
    public void A_position_can_cross_the_sections_of_a_path_but_not_leave_the_path(double from, float distance, int section, float lerp)
    {
        AddSections();
        var position = path.MoveUpOrDownSplineByDistance(path.CreatePositionAtTime(from).Position, distance).Position;
        Assert.Equal((section, lerp), (position.SectionIndex, position.Lerp));
    }

    /// <summary>
    /// The path has the section indexes 0 and 1, so both the index 5 and the fraction lie out of
    /// range. The result is limited to the end time instead of failing.
    /// </summary>
    [Fact]
    public void Positions_beyond_the_end_of_a_path_have_the_time_of_its_end()
    {
        AddSections();
        Assert.Equal(2, path.CalculateSplineTimeFromSplinePosition(new(5, 1e6f)));
    }
}

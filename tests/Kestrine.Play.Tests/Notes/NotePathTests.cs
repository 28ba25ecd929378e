namespace Kestrine.Play.Tests.Notes;

/// <summary>A path of two straight sections, 1 and 2 units long, of a second each.</summary>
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
        path.AddSection(new RhythmGameSplineLinearSection().Setup(At(0, 0), At(1, 1)));
        path.AddSection(new RhythmGameSplineLinearSection().Setup(At(1, 1), At(2, 3)));
    }

    [Fact]
    public void Without_sections_there_are_no_positions()
    {
        Assert.False(path.IsValid);
        Assert.True(path.CreateFirstPosition().IsError && path.CreateLastPosition().IsError && path.CreatePositionAtTime(0).IsError);
        Assert.True(path.MoveUpOrDownSplineByDistance(default, 1).IsError && path.MoveUpOrDownSplineByDistance(default, -1).IsError);
    }

    [Theory]
    [InlineData(-1, 0, 0)]
    [InlineData(1, 0, 1)] // not yet the next one
    [InlineData(1.5, 1, 0.5f)]
    [InlineData(9, 1, 1)]
    public void Every_time_has_a_position_on_the_path(double time, int section, float lerp)
    {
        AddSections();
        var position = path.CreatePositionAtTime(time).Position;
        Assert.Equal((section, lerp), (position.SectionIndex, position.Lerp));
    }

    [Theory]
    [InlineData(0.5, 1, 1, 0.25f)]
    [InlineData(0.5, 9, 1, 1)]
    [InlineData(1.5, -1.5f, 0, 0.5f)]
    [InlineData(1.5, -9, 0, 0)]
    [InlineData(1.5, 0, 1, 0.5f)]
    public void Moving_along_a_path_crosses_sections_and_stops_at_its_ends(double from, float distance, int section, float lerp)
    {
        AddSections();
        var position = path.MoveUpOrDownSplineByDistance(path.CreatePositionAtTime(from).Position, distance).Position;
        Assert.Equal((section, lerp), (position.SectionIndex, position.Lerp));
    }

    [Fact]
    public void A_position_beyond_the_path_has_the_time_of_its_end()
    {
        AddSections();
        Assert.Equal(2, path.CalculateSplineTimeFromSplinePosition(new(5, 1e6f)));
    }
}

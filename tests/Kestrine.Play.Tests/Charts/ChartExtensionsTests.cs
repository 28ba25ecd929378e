namespace Kestrine.Play.Tests.Charts;

public sealed class ChartExtensionsTests : PlayTest
{
    [Theory]
    [InlineData(2, 5, 2)]
    [InlineData(2.5f, 3.5f, 1)]
    [InlineData(2, 3, 0)]
    [InlineData(0.5f, 0.9f, 0)]
    public void Only_whole_beats_between_the_ends_of_a_hold_are_counted(float start, float end, int beats) =>
        Assert.Equal(beats, BeatmapUtils.GetNumIntermediateBeats(Hold(start, end)));

    [Fact]
    public void Notes_are_measured_from_the_first_beginning_to_the_last_end()
    {
        InteractionData[] notes = [Hold(2, 8.5f), Tap(3), Tap(4)];
        Assert.Equal((2, 8.5f, 9), (notes.GetFirstInteractionOffset(), notes.GetLastInteractionOffset(), notes.GetLengthInBeats()));
        Assert.Equal(4, BeatmapUtils.CalculateEndInteractionIndex(Chart(notes))); // the last stored one's
        notes = [];
        Assert.Equal(
            (float.MaxValue, 0, 0), (notes.GetFirstInteractionOffset(), notes.GetLastInteractionOffset(), notes.GetLengthInBeats()));
    }

    [Fact]
    public void Logs_name_a_note_by_what_the_player_does() => Assert.Equal("tap flick hold hold+flick SwitchHold", string.Join(' ', new[]
    {
        Tap(1), Tap(1, flick: FlickDirection.Up), Hold(1, 2), Hold(1, 2, flick: FlickDirection.Up),
        SwitchHold(FlickDirection.Up, (1, 1), (2, 2)),
    }.Select(note => note.GetLogString())));

    [Fact]
    public void Notes_near_a_touch_are_sorted_by_start_but_not_stably()
    {
        Load(Chart(Tap(4), Tap(6, 1), Tap(6, 2)));
        List<Interaction> notes = [Notes.Interactions[1], Notes.Interactions[2], Notes.Interactions[0]],
            sorted = [notes[2], notes[1], notes[0]];
        InteractionComparer.Sort(notes);
        Assert.Equal(sorted, notes);
    }
}

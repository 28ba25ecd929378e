/*
 * Checks helpers that measure, name and sort the notes of a chart. Most cases pass notes straight
 * to a helper, while the sorting test loads a chart first, because it needs the Interaction
 * objects of a play.
 */
namespace Kestrine.Play.Tests.Charts;

public sealed class ChartExtensionsTests : PlayTest
{
    /// <summary>
    /// A hold from 2 to 5 counts beats 3 and 4. From 2 to 3 it counts none, as both ends are
    /// excluded.
    /// </summary>
    [Theory]
    [InlineData(2, 5, 2)]
    [InlineData(2.5f, 3.5f, 1)]
    [InlineData(2, 3, 0)]
    [InlineData(0.5f, 0.9f, 0)]
    public void Only_whole_beats_after_the_start_and_before_the_end_of_a_hold_are_counted(float start, float end, int beats) =>
        Assert.Equal(beats, BeatmapUtils.GetNumIntermediateBeats(Hold(start, end)));

    [Fact]
    public void The_length_of_a_chart_is_the_latest_end_of_a_note_rounded_up_to_a_whole_beat()
    {
        InteractionData[] notes = [Hold(2, 8.5f), Tap(3), Tap(4)];
        Assert.Equal((2, 8.5f, 9), (notes.GetFirstInteractionOffset(), notes.GetLastInteractionOffset(), notes.GetLengthInBeats()));
        // This is the end of the last note in the list, not the latest end.
        Assert.Equal(4, BeatmapUtils.CalculateEndInteractionIndex(Chart(notes)));
        // Without notes, there is no earliest start, and the result is float.MaxValue instead of
        // 0.
        notes = [];
        Assert.Equal(
            (float.MaxValue, 0, 0), (notes.GetFirstInteractionOffset(), notes.GetLastInteractionOffset(), notes.GetLengthInBeats()));
    }

    [Fact]
    public void Notes_have_readable_names_in_logs() => Assert.Equal("tap flick hold hold+flick SwitchHold", string.Join(' ', new[]
    {
        Tap(1), Tap(1, flick: FlickDirection.Up), Hold(1, 2), Hold(1, 2, flick: FlickDirection.Up),
        SwitchHold(FlickDirection.Up, (1, 1), (2, 2)),
    }.Select(note => note.GetLogString())));

    [Fact]
    public void Sorting_notes_by_their_start_may_swap_notes_that_start_at_the_same_time()
    {
        Load(Chart(Tap(4), Tap(6, 1), Tap(6, 2)));
        // The two notes at beat 6 change places in the expected list, which a stable sort wouldn't
        // do.
        List<Interaction> notes = [Notes.Interactions[1], Notes.Interactions[2], Notes.Interactions[0]],
            sorted = [notes[2], notes[1], notes[0]];
        InteractionComparer.Sort(notes);
        Assert.Equal(sorted, notes);
    }
}

using Composer.Charts;

namespace Composer.Tests;

public sealed class RoomRuleTests
{
    /// <summary>
    /// Each note is written as its beat, its lane and the direction of its swipe. A "-" at the end means that the note is held for a beat.
    /// A beat lasts a second.
    /// </summary>
    [Theory]
    [InlineData("1:1 1.3:1", "1:1 1.3:1")]
    [InlineData("1:1 1.1:1", "1:1 1.1:2")]
    [InlineData("1:3 1.15:3>", "1:3 1.15:2^")] // a sideways swipe that moves to the middle lane points upwards
    [InlineData("1:1- 2.15:1", "1:1- 2.15:1")] // the next note may follow a hold closely
    [InlineData("1:1<- 2.15:1", "1:1<- 2.15:2")]
    [InlineData("1:2 1.15:2 1.15:3", "1:2 1.15:1 1.15:3")]
    [InlineData("1:1 1:3 1.15:1 1.15:3", "1:1 1:3 1.15:2")]
    public void A_note_too_close_to_the_previous_note_on_its_lane_moves_to_another_lane(string chart, string spread) =>
        Assert.Equal(spread, string.Join(' ', new RoomRule(secondsPerBeat: 1).Spread([.. chart.Split(' ').Select(Read)]).Select(Write)));

    const string Flicks = " <>^v";

    static ChartNote Read(string text)
    {
        var parts = text.Split(':');
        var start = double.Parse(parts[0], System.Globalization.CultureInfo.InvariantCulture);
        var flick = parts[1].Trim('-')[1..];
        return new(
            start, start + (text.EndsWith('-') ? 1 : 0.25), parts[1][0] - '0', flick == "" ? Flick.None : (Flick)Flicks.IndexOf(flick));
    }

    static string Write(ChartNote note) => FormattableString.Invariant(
        $"{note.Start}:{note.Lane}{(note.Flick == Flick.None ? "" : Flicks[(int)note.Flick])}{(note.IsHold ? "-" : "")}");
}

using Composer.Charts;

namespace Composer.Tests;

public sealed class RoomRuleTests
{
    /// <summary>Each note is a beat, its lane and its swipe; with "-", it is held for a beat. A beat lasts a second.</summary>
    [Theory]
    [InlineData("1:1 1.3:1", "1:1 1.3:1")]
    [InlineData("1:1 1.1:1", "1:1 1.1:2")]
    [InlineData("1:3 1.15:3>", "1:3 1.15:2^")] // no lane lies to the right of it
    [InlineData("1:1- 2.15:1", "1:1- 2.15:1")] // a hold's tile ends with it, an arrow doesn't
    [InlineData("1:1<- 2.15:1", "1:1<- 2.15:2")]
    [InlineData("1:2 1.15:2 1.15:3", "1:2 1.15:1 1.15:3")]
    [InlineData("1:1 1:3 1.15:1 1.15:3", "1:1 1:3 1.15:2")]
    public void A_note_that_follows_too_closely_on_a_lane_moves_to_another(string chart, string spread) =>
        Assert.Equal(spread, string.Join(' ', new RoomRule(secondsPerBeat: 1).Spread([.. chart.Split(' ').Select(Read)]).Select(Write)));

    const string Flicks = " <>^v";

    static ChartNote Read(string text)
    {
        var parts = text.Split(':');
        var start = double.Parse(parts[0], System.Globalization.CultureInfo.InvariantCulture);
        var flick = parts[1].Trim('-')[1..];
        return new(start, start + (text.EndsWith('-') ? 1 : 0.25), parts[1][0] - '0', flick == "" ? Flick.None : (Flick)Flicks.IndexOf(flick));
    }

    static string Write(ChartNote note) => FormattableString.Invariant(
        $"{note.Start}:{note.Lane}{(note.Flick == Flick.None ? "" : Flicks[(int)note.Flick])}{(note.IsHold ? "-" : "")}");
}

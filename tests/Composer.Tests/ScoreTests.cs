using Composer.Charts;
using Composer.Scores;

namespace Composer.Tests;

public sealed class ScoreTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory().FullName;

    public void Dispose() => Directory.Delete(folder, true);

    Score Read(string sections)
    {
        var file = Path.Combine(folder, "score.txt");
        File.WriteAllText(file, $"""
            tempo 120
            key C major
            lead = saw low=60 centre=60
            other = saw
            snare = snare
            {sections}
            """);
        return ScoreReader.Read(file);
    }

    [Theory]
    [InlineData("lead: c4 - e4 . | .", "0+2:60 2+1:64")]
    [InlineData("lead: c4 | %", "0+4:60 4+4:60")]
    [InlineData("lead: c4", "0+4:60 4+4:60")]
    [InlineData("lead: c4\nlead 2: c4+e4 .", "0+4:60 4+2:60 4+2:64")]
    [InlineData("lead: c4 | -", "0+8:60")]
    [InlineData("chords: Am7 | F/A\nlead: 1 3 7 8", "0+1:69 1+1:72 2+1:79 3+1:81 4+1:69 5+1:69 6+1:76 7+1:77")]
    [InlineData("chords: C\nlead: x | .", "0+4:55 0+4:60 0+4:64")]
    [InlineData("lead: bb3 f#5, | .\nup 2", "0+2:60 2+2:68")]
    public void A_bar_is_shared_evenly_by_its_words(string music, string notes) =>
        Assert.Equal(notes, Write(Read($"[a 2]\n{music}\nsong: a").Notes["lead"]));

    [Fact]
    public void A_section_like_another_says_only_what_differs()
    {
        var score = Read("[a 1]\nlead: c4\nother: e4\nsnare: x...\n[b 1 like a]\nlead: d4\nsnare off\nsong: a b");
        Assert.Equal("0+4:60 4+4:62", Write(score.Notes["lead"]));
        Assert.Equal("0+4:64 4+4:64", Write(score.Notes["other"]));
        Assert.Single(score.Notes["snare"]);
    }

    [Fact]
    public void A_second_voice_stays_in_the_chord() =>
        Assert.Equal("0+1:67 1+1:67 2+1:67 3+1:64", Write(Read("[a 1]\nchords: C\nlead: c5 b4 a#4 g4\ndouble other lead under\nsong: a").Notes["other"]));

    [Theory]
    [InlineData("lead: c4 c4 c4 c4 c4", "5 steps")]
    [InlineData("lead: h4", "No such note")]
    [InlineData("violin: c4", "Nobody plays")]
    [InlineData("lead 1: c4 | c4", "has 1 bars")]
    public void A_slip_of_the_pen_is_found(string music, string complaint) =>
        Assert.Contains(complaint, Assert.Throws<FormatException>(() => Read($"[a 1]\n{music}\nsong: a")).Message);

    [Fact]
    public void A_chart_follows_the_leading_voice_and_what_was_written_by_hand()
    {
        var score = Read("[a 4]\nlead: . | . | c4 - - - e4 - g4 . | .\neasy 4: 13 . 2 - - - 1< .\nplay lead\nsong: a");
        Assert.Equal(
            [(8, 1, false), (10, 2, false), (11, 3, false), (12, 1, false), (12, 3, false), (13, 2, true), (15, 1, false)],
            new ChartRule(score, Difficulty.All[0]).Write().Select(n => ((int)n.Start, n.Lane, n.IsHold)));
    }

    [Theory]
    [InlineData("", 16)]
    [InlineData("calm", 8)]
    public void A_calm_section_asks_for_fewer_notes(string directive, int notes)
    {
        var score = Read($"[a 4]\nlead: . | . | c4 d4 e4 f4 g4 f4 e4 d4 | %\nplay lead\n{directive}\nsong: a");
        var medium = Difficulty.All[1];
        Assert.Equal(notes, new ChartRule(score, medium).Write().Count);
    }

    static string Write(IEnumerable<Note> notes) => string.Join(' ', notes.Select(n => FormattableString.Invariant($"{n.Start:0.##}+{n.Length:0.##}:{n.Pitch}")));
}

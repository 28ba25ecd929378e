using Composer.Charts;
using Composer.Scores;

namespace Composer.Tests;

public sealed class ScoreTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory().FullName;

    public void Dispose() => Directory.Delete(folder, true);

    Score Read(string sections, string head = "")
    {
        var file = Path.Combine(folder, "song", "score.txt");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, $"""
            tempo 120
            key C major
            lead = saw low=60 centre=60
            other = saw
            snare = snare
            {head}
            {sections}
            """);
        return ScoreReader.Read(file);
    }

    [Theory]
    [InlineData("lead: c4 - e4 . | .", "0+2:60 2+1:64")]
    [InlineData("lead: c4 | %", "0+4:60 4+4:60")]
    [InlineData("lead: c4", "0+4:60 4+4:60")]
    [InlineData("lead: c4\nlead 2: c4+e4 .", "0+4:60 4+2:60 4+2:64")]
    [InlineData("lead: .\nlead 1-2: c4", "0+4:60 4+4:60")]
    [InlineData("lead: c4 | -", "0+8:60")]
    [InlineData("chords: Am7 | F/A\nlead: 1 3 7 8", "0+1:69 1+1:72 2+1:79 3+1:81 4+1:69 5+1:69 6+1:76 7+1:77")]
    [InlineData("chords: C\nlead: x | .", "0+4:55 0+4:60 0+4:64")]
    [InlineData("lead: bb3 f#5, | .\nup 2", "0+2:60 2+2:68")]
    public void The_steps_of_a_bar_are_spaced_evenly(string music, string notes) =>
        Assert.Equal(notes, Write(Read($"[a 2]\n{music}\nsong: a").Notes["lead"]));

    [Theory]
    [InlineData("3/4", "lead: c4 e4 g4 | g4", "0+1:60 1+1:64 2+1:67 3+3:67")]
    [InlineData("7/8", "lead: c4 - d4 - e4 - f4 | g4", "0+1:60 1+1:62 2+1:64 3+0.5:65 3.5+3.5:67")]
    public void The_metre_determines_the_length_of_a_bar(string metre, string music, string notes)
    {
        var score = Read($"metre {metre}\n[a 2]\n{music}\n[b 2 like a]\nhard: 1 . . | .\nplay lead\nsong: a b");
        var half = 2 * score.BeatsPerBar;
        Assert.Equal((half, 2 * half), (score.Sections[1].StartBeat, score.Sections[1].EndBeat));
        Assert.Equal(notes, Write(score.Notes["lead"].Where(score.Sections[0].Holds)));
        var chart = new ChartRule(score, Difficulty.All[2]).Write();
        Assert.Equal([half], chart.Where(note => note.Start >= half - 0.01).Select(note => note.Start));
    }

    [Fact]
    public void A_section_based_on_another_only_needs_to_list_the_differences()
    {
        var score = Read("[a 1]\nlead: c4\nother: e4\nsnare: x...\ncalm\n[b 1 like a]\nlead: d4\nsnare off\ncalm off\nsong: a b");
        Assert.Equal("0+4:60 4+4:62", Write(score.Notes["lead"]));
        Assert.Equal("0+4:64 4+4:64", Write(score.Notes["other"]));
        Assert.Single(score.Notes["snare"]);
        Assert.Equal([true, false], score.Sections.Select(static section => section.Ask("calm").Any()));
    }

    /// <summary>Allows one sound to be changed without rendering the others again.</summary>
    [Fact]
    public void Only_the_requested_pieces_of_a_score_are_read()
    {
        Read("[a 1]\nlead: c4\n[b 1]\nlead: d4\nsong: a");
        var file = Path.Combine(folder, "song", "score.txt");
        Assert.Equal(["b"], ScoreReader.ReadPieces(file, "b").Select(static piece => piece.Name));
        Assert.Contains("no [c]. There are a, b", Assert.Throws<FormatException>(() => ScoreReader.ReadPieces(file, "a", "c")).Message);
    }

    [Fact]
    public void A_mistake_in_one_of_several_pieces_is_reported_with_its_line()
    {
        Read("[a 1]\nlead: c4\n[b 1]\nlead: 1\nsong: a");
        var pieces = ScoreReader.ReadPieces(Path.Combine(folder, "song", "score.txt"));
        Assert.Contains("score.txt:9: lead, bar 1", Assert.Throws<FormatException>(() => pieces.Count()).Message);
    }

    [Fact]
    public void A_second_voice_only_uses_notes_of_the_chord() =>
        Assert.Equal(
            "0+1:67 1+1:67 2+1:67 3+1:64",
            Write(Read("[a 1]\nchords: C\nlead: c5 b4 a#4 g4\ndouble other lead under\nsong: a").Notes["other"]));

    [Theory]
    [InlineData("lead: c4 c4 c4 c4 c4", "5 steps don't share a bar evenly, and 6 do")]
    [InlineData("lead: c4, d4, e4, f4", "parted by blanks")]
    [InlineData("lead: h4", "No such note")]
    [InlineData("violin: c4", "Nobody plays")]
    [InlineData("lead 1: c4 | c4", "has 1 bars")]
    [InlineData("chords: Hm", "No such chord: Hm")]
    [InlineData("play laed / snare", "no player \"laed\". There are lead, other, snare")]
    [InlineData("fade lead gian 0 1", "gain")]
    [InlineData("psuh lead 1", "push")]
    [InlineData("push lead first", "2,4,6-8")]
    [InlineData("groove rokc", "no groove")]
    [InlineData("[b 1 like vers]", "no section \"vers\". There are a")]
    [InlineData("[b 1", "as in [verse 8]")]
    [InlineData("[b 0]", "as in [verse 8]")]
    [InlineData("up lots", "'lots' should be a whole number")]
    [InlineData("up 2.5", "'2.5' should be a whole number")]
    [InlineData("stop 1 99", "beyond the section's beginning")]
    [InlineData("stop 8 2", "has 1 bars, and no bar 8")]
    [InlineData("push lead 99", "has 1 bars, and no bar 99")]
    [InlineData("only other 1-2", "no bar 2")]
    [InlineData("fade lead gain 300 9000", "from -60 to 12 decibels")]
    [InlineData("fade lead filter 0 9000", "from 20 to 20000 hertz")]
    [InlineData("fade lead gain -3 0 1,1", "write 5-8")]
    [InlineData("play lead 1", "doesn't know what to do with '1'")]
    [InlineData("words lead la,na", "no singer \"lead\"")]
    [InlineData("laed off", "\"laed\"")]
    [InlineData("lead: c4 | e4", "a | too many")]
    [InlineData("lead 0: c4", "are no bars")]
    [InlineData("lead: c44", "Nobody could play c44")]
    [InlineData("lead: 1 55 8", "Nobody could play 55")]
    [InlineData("chords: C/H", "as in C/E")]
    [InlineData("[a 2]", "call this one a2")]
    [InlineData("walk /", "no player \"/\"")]
    [InlineData("counter other lead 2000000000", "goes from 0 to 127")]
    public void A_mistake_in_a_section_is_reported_with_its_line(string music, string complaint)
    {
        var told = Assert.Throws<FormatException>(() => Read($"[a 1]\n{music}\nsong: a")).Message;
        Assert.Contains(complaint, told);
        Assert.Contains("score.txt:8:", told);
    }

    [Theory]
    [InlineData("voice = sanger", "no instrument \"sanger\"")]
    [InlineData("voice = saw lvel=-20", "no setting 'lvel'")]
    [InlineData("kit rom", "no kit \"rom\"")]
    [InlineData("tempo -120", "from 30 to 400")]
    [InlineData("tempo", "Above the first section stand tempo 120")]
    [InlineData("voice = saw level=loud", "'loud' should be a number")]
    [InlineData("voice = saw level=20", "voice's level goes from -60 to 0")]
    [InlineData("voice = saw gate=85", "voice's gate goes from 0.05 to 1")]
    [InlineData("voice = saw decay=0 sustain=1", "voice's decay goes from 0.001 to 60")]
    [InlineData("voice = sung voices=-2", "voice's voices goes from 1 to 32")]
    [InlineData("voice = saw accent=", "a row of digits")]
    [InlineData("voice = saw vibrato=1e300", "'1e300' should be a number")]
    [InlineData("master revreb 2", "no master setting \"revreb\"")]
    [InlineData("master feedback 42", "feedback goes from 0 to 0.9")]
    [InlineData("swing 16 540", "from 50 to 80")]
    public void A_mistake_above_the_sections_is_reported_with_its_line(string head, string complaint)
    {
        var told = Assert.Throws<FormatException>(() => Read("[a 1]\nlead: c4\nsong: a", head)).Message;
        Assert.Contains(complaint, told);
        Assert.Contains("score.txt:6:", told);
    }

    [Fact]
    public void The_error_for_a_missing_order_of_sections_shows_an_example() =>
        Assert.Contains("song: verse chorus", Assert.Throws<FormatException>(() => Read("[a 1]\nlead: c4")).Message);

    [Theory]
    [InlineData("[a 1]\nlead: 1 3 5\nsong: a", "'1' is a step of the chord")]
    [InlineData("[a 1]\nlead: c4\n[b 1]\nquote a lead\nsong: b", "No section 'a' to quote")]
    [InlineData("[a 1]\nlead: c4\ncounter other lead\nsong: a", "no chord yet")]
    public void Mistakes_that_depend_on_the_order_of_sections_are_reported_at_the_line_with_this_order(string sections, string complaint)
    {
        var told = Assert.Throws<FormatException>(() => Read(sections)).Message;
        Assert.Contains(complaint, told);
        Assert.Contains($"score.txt:{6 + sections.Split('\n').Length}:", told);
    }

    [Theory]
    [InlineData("play lead", "")]
    [InlineData("easy: 1", "")]
    [InlineData("", "There is nothing to touch in [b]: write there whom charts follow, as in play lead / snare")]
    public void A_section_whose_chart_would_be_empty_is_reported(string line, string told) => Assert.Equal(told, string.Join(
        '\n', Proofreader.FindGaps(Read($"[chorus 1]\nlead: c4\nplay lead\n[b 1]\nlead: c4\n{line}\nsong: chorus b b"))));

    [Fact]
    public void A_song_without_a_chorus_or_drop_is_reported() =>
        Assert.Contains("chorus, drop", Assert.Single(Proofreader.FindGaps(Read("[refrain 1]\nlead: c4\nplay lead\nsong: refrain"))));

    [Theory]
    [InlineData("stop 2 1", "0+4:60 4+3:62 8+4:60 12+4:64")]
    [InlineData("stop 1 1", "0+3:60 4+4:62 8+3:60 12+4:64")]
    public void A_shorter_repeat_of_a_section_inherits_only_the_directives_that_fit_into_it(string directive, string notes) =>
        Assert.Equal(notes, Write(Read($"[a 2]\nlead: c4 | d4\n{directive}\n[b 1 like a]\n[c 1]\nlead: e4\nsong: a b c").Notes["lead"]));

    [Theory]
    [InlineData("bars=\"4\"", "bars=\"5\"", 1, "The score has bars=\"4\"")]
    [InlineData("bpm=\"120\"", "bpm=\"fast\"", 1, "The score has bpm=\"120\"")]
    [InlineData("bars=\"4\"", "metre=\"3/4\" bars=\"4\"", 1, "The score is in another metre")]
    [InlineData("easy.chart", "esy.chart", 2, "Nobody writes this chart. There are easy.chart")]
    public void A_song_xml_that_contradicts_its_score_is_reported(string text, string instead, int line, string complaint)
    {
        const string Song = "<Song bpm=\"120\" bars=\"4\">\n<Chart file=\"easy.chart\"/></Song>";
        var score = Read("[a 4]\nlead: c4\nsong: a");
        var song = Path.Combine(folder, "song");
        File.WriteAllText(Path.Combine(song, "song.xml"), Song);
        SongSheet.Check(song, score);
        File.WriteAllText(Path.Combine(song, "song.xml"), Song.Replace(text, instead));
        var told = Assert.Throws<FormatException>(() => SongSheet.Check(song, score)).Message;
        Assert.Contains($"song.xml:{line}: {complaint}", told);
    }

    [Fact]
    public void A_repeated_section_can_have_different_lyrics()
    {
        var notes = Read("[a 1]\nlead: c4 d4\n[b 1 like a]\nwords lead up,li,to\npush lead 1\nsong: a b", "lead = sung").Notes["lead"];
        // The second section's first note comes early, but still gets its words.
        Assert.Equal([null, null, "up,li,to", "up,li,to"], notes.Select(note => note.Words));
    }

    [Fact]
    public void A_chart_is_based_on_the_leading_voice_except_in_hand_written_bars()
    {
        var score = Read("[a 4]\nlead: . | . | c4 - - - e4 - g4 . | .\neasy 4: 13 . 2 - - - 1< .\nplay lead\nsong: a");
        Assert.Equal(
            [(8, 1, true), (10, 2, false), (11, 3, false), (12, 1, false), (12, 3, false), (13, 2, true), (15, 1, false)],
            new ChartRule(score, Difficulty.All[0]).Write().Select(n => ((int)n.Start, n.Lane, n.IsHold)));
    }

    [Theory]
    [InlineData("", 9)]
    [InlineData("calm", 6)]
    public void The_chart_of_a_calm_section_has_fewer_notes(string directive, int notes)
    {
        var score = Read($"[a 4]\nlead: . | . | c4 d4 e4 f4 g4 f4 e4 d4 | %\nplay lead\n{directive}\nsong: a");
        var medium = Difficulty.All[1];
        Assert.Equal(notes, new ChartRule(score, medium).Write().Count);
    }

    [Fact]
    public void A_score_can_use_the_grooves_and_instruments_that_all_songs_share()
    {
        File.WriteAllText(Path.Combine(folder, "instruments.txt"), "flute = sine level=-20 attack=0.1\nroom.kick = kick level=-18");
        File.WriteAllText(Path.Combine(folder, "grooves.txt"), "[rock 2]\nkick: x... | .\nclap: x...\n[roll 1]\nsnare: xxxx");
        var score = Read("kit room\nother = flute level=-25\n[a 4]\nsnare: .x..\ngroove rock\ngroove roll 4\nsong: a");
        Assert.Equal("0+1:60 8+1:60", Write(score.Notes["kick"]));
        Assert.Equal([1, 5, 9, 12, 13, 14, 15], score.Notes["snare"].Select(n => n.Start));
        var other = score.Instruments.Single(i => i.Name == "other");
        Assert.Equal(("sine", -25, 0.1), (other.Kind, other.Settings["level", 0], other.Settings["attack", 0]));
    }

    [Theory]
    [InlineData("octaves lead", "0+1:60 1+1:76 2+2:67 4+4:65")]
    [InlineData("stop 1 1 other", "0+1:60 1+1:64 2+1:67 4+4:65")]
    [InlineData("walk lead", "0+1:60 1+1:64 2+1:67 3+0.5:62 3.5+0.5:64 4+4:65")]
    public void Directives_can_add_octaves_or_passing_notes_to_a_tune_or_silence_part_of_it(string variation, string notes) =>
        Assert.Equal(notes, Write(Read($"[a 2]\nlead: c4 e4 g4 - | f4\n{variation}\nsong: a").Notes["lead"]));

    [Theory]
    [InlineData("push lead", "0+1:60 1+1:64 2+1.5:67 3.5+2.5:65 6+2:64")]
    [InlineData("late lead 2", "0+1:60 1+1:64 2+2:67 4.5+1.5:65 6+2:64")]
    [InlineData("breathe lead 1-2", "0+1:60 1+1:64 2+1:67 4+1:65 6+2:64")]
    [InlineData("upbeat lead 2", "0+1:60 1+1:64 2+1:67 3+0.5:62 3.5+0.5:64 4+2:65 6+2:64")]
    [InlineData("only other 2", "0+1:60 1+1:64 2+2:67")]
    [InlineData("push lead 2\npush off", "0+1:60 1+1:64 2+2:67 4+2:65 6+2:64")]
    public void Phrasing_directives_can_change_notes_or_add_or_remove_them(string phrasing, string notes) =>
        Assert.Equal(notes, Write(Read($"[a 2]\nlead: c4 e4 g4 - | f4 e4\n{phrasing}\nsong: a").Notes["lead"]));

    [Fact]
    public void A_tune_quoted_from_another_section_adapts_to_the_key_and_the_chords() =>
        Assert.Equal(
            "0+1:60 1+1:62 2+2:64 4+1:62 5+1:64 6+2:67",
            Write(Read("[a 1]\nlead: c4 d4 e4 -\n[b 1]\nchords: F\nlead: g4\nquote a lead\nup 2\nsong: a b").Notes["lead"]));

    [Fact]
    public void An_instrument_can_sound_an_octave_lower_than_written()
    {
        var score = Read("[a 1]\nlead: c5\ndouble voice lead 0\nsong: a", "voice = sung octave=-1");
        Assert.Equal("0+4:60", Write(score.Notes["voice"]));
        Assert.Equal("0+4:72", Write(score.Notes["lead"]));
    }

    [Fact]
    public void A_counter_melody_plays_during_long_notes_of_the_lead()
    {
        var notes = Read("[a 2]\nchords: C\nlead: c5 d5 e5 f5 | g5\ncounter other lead\nsong: a").Notes["other"];
        Assert.All(notes, note => Assert.True(note.Start >= 5 && note.End <= 8 && (note.Pitch % 12) is 0 or 4 or 7));
        Assert.NotEmpty(notes);
    }

    [Theory]
    [InlineData("play lead", true)] // the chart follows another instrument
    [InlineData("play other", false)] // the chart follows this instrument
    [InlineData("", false)] // a sound effect, which has no chart
    public void An_instrument_plays_slightly_late_unless_the_chart_is_based_on_it(string directive, bool late)
    {
        var score = Read($"[a 1]\nother: c4 e4 g4 e4\n{directive}\nsong: a");
        var played = Groove.Play(score, score.Instruments.Single(i => i.Name == "other"));
        Assert.All(
            played.Zip(score.Notes["other"]),
            pair => Assert.Equal(late, (pair.First.Start - pair.Second.Start) * 0.5 is > 0.004 and < 0.015));
    }

    [Fact]
    public void Charts_have_more_notes_in_loud_sections_than_in_quiet_ones()
    {
        var score = Read("""
            [verse 4]
            lead: c4? d4 e4 f4 g4 f4 e4 d4
            play lead
            [chorus 4 like verse]
            snare: x...x...x...x...
            other: c3+e3+g3
            song: verse chorus
            """);
        foreach (var difficulty in Difficulty.All.Take(3))
        {
            var notes = new ChartRule(score, difficulty).Write();
            int quiet = notes.Count(n => n.Start is >= 8 and < 16), loud = notes.Count(n => n.Start is >= 24 and < 32);
            Assert.True(loud > quiet, $"{difficulty.Name}: {quiet} and {loud}");
        }
    }

    [Fact]
    public void Charts_have_more_notes_in_a_slow_chorus_than_in_a_busy_verse()
    {
        var score = Read("""
            [verse 8]
            lead: c4 d4 e4 f4 g4 f4 e4 d4
            snare: xxxxxxxxxxxxxxxx
            play lead / snare
            [chorus 8]
            lead: c5! - - - g4 - - -
            play lead
            song: verse chorus
            """);
        foreach (var difficulty in Difficulty.All.Take(3))
        {
            var starts = new ChartRule(score, difficulty).Write().Select(n => n.Start).Distinct().ToArray();
            int verse = starts.Count(start => start is >= 8 and < 32), chorus = starts.Count(start => start is >= 40 and < 64);
            Assert.True(chorus > verse, $"{difficulty.Name}: {verse} and {chorus}");
        }
    }

    [Fact]
    public void A_deluxe_chart_is_at_least_as_busy_as_the_medium_chart()
    {
        var score = Read("""
            level 3
            [verse 8]
            lead: c4 d4 e4 f4 g4 f4 e4 d4
            play lead
            [chorus 8]
            lead: c5! - - - g4 - - - | e5 - - - c5 - - -
            play lead
            song: verse chorus
            """);
        var ribbons = new ChartRule(score, Difficulty.All[3]).Write();
        Assert.Contains(ribbons, static note => note.Path != null);
        Assert.True(CountInVerse(ribbons) >= CountInVerse(new ChartRule(score, Difficulty.All[1]).Write()));

        static int CountInVerse(List<ChartNote> chart) =>
            chart.Where(static note => note.Start < 32).Sum(static note => note.Path?.Count / 2 ?? 1);
    }

    [Fact]
    public void A_repeated_tune_gets_the_same_notes_in_the_chart_each_time()
    {
        var score = Read("""
            [verse 4]
            lead: c4 d4 e4 . g4 - f4 e4 | d4 - - b3 c4 . . . | e4 d4 c4 . a4 - g4 f4 | e4 - - d4 c4 . . .
            play lead
            [between 3]
            other: c4 c4 g4 g4 a4 a4 g4 -
            play other
            [verse2 4 like verse]
            snare: ....x.x.....x.x.
            up 2
            [chorus 2]
            lead: g4 - c5 -
            play lead
            song: verse between verse verse2 chorus
            """);
        foreach (var difficulty in Difficulty.All.Take(3))
        {
            var chart = new ChartRule(score, difficulty).Write();
            var first = Touches(28);
            Assert.NotEmpty(first);
            Assert.Equal(first, Touches(44));

            (double, double, int)[] Touches(double from) => [.. chart.Where(note => note.Start >= from && note.Start < from + 16)
                .Select(note => (note.Start - from, note.End - from, note.Lane))];
        }
    }

    [Fact]
    public void A_song_with_a_higher_level_gets_charts_with_more_notes()
    {
        int[] notes = [.. Enumerable.Range(1, 5).Select(level => new ChartRule(
            Read($"level {level}\n[chorus 8]\nlead: c4 d4 e4 f4 g4 f4 e4 d4\nsnare: xxxxxxxxxxxxxxxx\nplay lead\nsong: chorus"),
            Difficulty.All[2]).Write().Count)];
        Assert.Equal(notes.Order(), notes);
        Assert.True(notes[4] > 2 * notes[0], string.Join(' ', notes));
    }

    [Fact]
    public void A_chart_has_no_long_gap_while_other_instruments_play()
    {
        var score = Read("[a 4]\nlead: . | . | c4 . . . . . . . | . . . . . . . e4\nsnare: ....x.......x...\nplay lead\nsong: a");
        var starts = new ChartRule(score, Difficulty.All[0]).Write().Select(n => n.Start).ToArray();
        Assert.All(starts.Zip(starts[1..]), pair => Assert.True((pair.Second - pair.First) * 0.5 <= 2, $"{pair}"));
    }

    [Fact]
    public void Repeated_notes_change_lanes_and_keep_a_gap_to_hand_written_notes()
    {
        var score = Read("[a 4]\nlead: c4 c4 c4 c4 c4 c4 c4 c4\nhard 4: 1 2 3 1 2 3 1 2 3 1 2 3 1 2 3 1\nplay lead\nsong: a");
        var notes = new ChartRule(score, Difficulty.All[2]).Write().DistinctBy(n => n.Start).ToArray();
        Assert.All(notes.Zip(notes[1..]), pair => Assert.True((pair.Second.Start - pair.First.Start) * 0.5 >= Difficulty.All[2].Gap));
        Assert.All(
            notes.Zip(notes[1..], notes[2..]), run => Assert.False(run.First.Lane == run.Second.Lane && run.Second.Lane == run.Third.Lane));
    }

    static string Write(IEnumerable<Note> notes) =>
        string.Join(' ', notes.Select(n => FormattableString.Invariant($"{n.Start:0.##}+{n.Length:0.##}:{n.Pitch}")));
}

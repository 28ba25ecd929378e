/*
 * Feeds note tracks written as text to the chart builder and checks the chart or the reported
 * errors. The text is separated by semicolons: lyrics, tempo with time signature, the number of
 * notes, the notes, the number of controller values and then these. A note gives its number, start
 * beat, end beat and velocity, separated by colons. Errors don't throw but are gathered in a
 * result object, so a test looks at both the chart and that object. Some tests pass the built
 * chart on to the checks for playability.
 */
using Kestrine.Rules.Authoring;

namespace Kestrine.Rules.Tests.Authoring;

public sealed class NoteTrackTests
{
    /// <summary>
    /// xUnit creates an instance of the class for each test case, so the errors of one case don't
    /// reach another.
    /// </summary>
    readonly MidiBuildResult result = new();

    /// <summary>
    /// Announces exactly as many notes as are passed, since a wrong number is an error of its own.
    /// The track has no lyrics and no controller values.
    /// </summary>
    BeatmapInteractionsTemplate Build(params string[] notes) =>
        new CreateBeatmapFromMidi().Create($";120:4;{notes.Length};{string.Join(';', notes)};0", result).Interactions;

    /// <summary>
    /// Times are rounded to three decimals, and the velocity 1.9 is cut to 1. The note with too few
    /// fields and the one with letters are dropped although they count among the four, while an
    /// empty field is skipped. The controller value 12 is stored as 0.12, and text after the last
    /// announced entry is ignored.
    /// </summary>
    [Fact]
    public void The_lyrics_and_tempo_and_notes_of_a_note_track_are_read_from_its_text() =>
        Assert.Equal(
            [
                new LyricsMidiData("Hello"), new TempoMidiData(120.123f, 4),
                new MidiNoteData(25, 1.235f, 1.5f, 1), new MidiNoteData(24, 1, 1.5f, 90),
                new MidiCCData(8, 16, 0.12f),
            ],
            MidiCommandsParser.ParseMidiCommandsString(
                "Hello;120.1234:4;4;25:1.23456:1.5:1.9;24:1:2;24::1:1.5:90;x:1:b:2;1;8:16:12;left over"));

    [Theory]
    [InlineData("only lyrics")]
    [InlineData("a;120:4;3;25:1:2:1")]
    [InlineData("a;120:4;1;2.5:1:2:1;0")]
    [InlineData("a;120:4;1;25:1:2:1;26:2:3:1;0", "1 notes are announced, and there is another: 26:2:3:1")]
    [InlineData("a;120:4;1;25:0,5:2:1;0", "'0,5' is no number: decimals follow a point")]
    [InlineData("a;0:4;0;0", "The track has no tempo")]
    [InlineData("a;120:4;1;26:8:8.25:90;0", "The switch hold at beat 8 has no end")]
    public void A_note_track_with_errors_is_reported_and_gives_an_empty_chart(string text, string? fault = null)
    {
        // One bad entry empties the whole chart, so no half-read track can be played.
        Assert.Empty(new CreateBeatmapFromMidi().Create(text, result).Interactions.InteractionData);
        Assert.Equal(1, result.ErrorLength);
        if (fault != null) Assert.Equal(fault, result.GetErrors());
    }

    /// <summary>Calculating the score of a note that lies billions of beats away would never end.</summary>
    [Theory]
    [InlineData("26:16:100000086.75:1")]
    [InlineData("26:16:4000000000000000000000:1")]
    [InlineData("26:NaN:NaN:1")]
    public void A_note_later_than_the_longest_possible_song_is_reported_with_its_line(string note)
    {
        var text = $"far\n;\n120:4;\n2;\n25:4:4.25:1;\n{note};\n0;";
        Assert.Empty(new CreateBeatmapFromMidi().Create(text, result).Interactions.InteractionData);
        Assert.Equal((6, $"'{note}' lies outside the song: none is longer than 60 minutes"), (result.Line, result.GetErrors()));
    }

    /// <summary>
    /// The first two rows differ only in the last velocity, so the kind of swipe matters. At 120
    /// beats a minute, the straight end in the third row lasts one beat or 0.5 seconds, while that
    /// in the fourth lasts 0.125 beats or about 0.06 seconds.
    /// </summary>
    [Theory]
    [InlineData(0, "25:8:8.25:90", "25:9:9.25:90", "24:10:10.25:101")]
    [InlineData(1, "25:8:8.25:90", "25:9:9.25:90", "24:10:10.25:103")]
    [InlineData(0, "25:8:8.25:90", "24:9:9.25:90", "24:10:10.25:103")]
    [InlineData(1, "25:8.5:8.75:90", "24:9:9.1:90", "24:9.125:9.25:103")] // the straight end before the swipe is too short
    [InlineData(0, "25:8:8.25:90", "24:10:10.25:103")] // moves sideways too slowly to count as a swipe
    public void A_ribbon_that_swipes_too_early_is_reported(int count, params string[] notes) =>
        Assert.Equal(count, PlayableChart.GetEarlySwipes(Build(notes), 120).Count());

    /// <summary>
    /// A tempo of 0 gives a beat no length in seconds, so there is nothing to measure and nothing
    /// is reported.
    /// </summary>
    [Fact]
    public void A_ribbon_can_be_checked_even_if_the_song_has_no_tempo() =>
        Assert.Empty(PlayableChart.GetEarlySwipes(Build("25:8:8.25:90", "24:9:9.25:90", "24:10:10.25:103"), 0));

    /// <summary>
    /// Half a beat is still a tap, and only a longer note such as 0.51 beats becomes a hold.
    /// </summary>
    [Theory]
    [InlineData("25:4:4.5:20", InteractionType.Tap, FlickDirection.Left)]
    [InlineData("25:4:4.51:20", InteractionType.Drag, FlickDirection.Left)]
    [InlineData("25:4:4.25:75", InteractionType.Tap, FlickDirection.None)]
    [InlineData("25:4:4.25:45", InteractionType.Tap, FlickDirection.Up)]
    [InlineData("25:4:4.25:110", InteractionType.Tap, FlickDirection.LeftUp)]
    public void A_long_note_becomes_a_hold_and_its_velocity_sets_the_direction_of_its_swipe(
        string text, InteractionType type, FlickDirection flick)
    {
        // The same note is passed twice and must end up in the chart once.
        var note = Assert.Single(Build(text, text).InteractionData);
        Assert.Equal((type, 2), (note.InteractionType, note.Track));
        // A tap has only tap data and a hold only drag data, so the direction is read from
        // whichever exists.
        Assert.Equal(flick, note.TapInteractionData?.FlickDirection ?? note.DragInteractionData!.FlickDirection);
    }

    [Fact]
    public void The_points_of_a_switch_hold_make_up_a_single_note()
    {
        // Notes 26, 25 and 24 stand for lanes 1, 2 and 3. Velocity 90 adds a point, and 101 ends
        // the hold with a swipe up.
        var note = Assert.Single(Build("26:8:8.25:90", "24:9:9.25:90", "25:10:10.25:101").InteractionData);
        Assert.Equal([(8f, 1), (9f, 3), (10f, 2)], note.SwitchHoldInteractionData!.InteractionPoints.Select(p => (p.BeatOffset, p.Lane)));
        Assert.Equal(FlickDirection.Up, note.SwitchHoldInteractionData.FlickDirection);
    }

    /// <summary>
    /// Velocity 105 doesn't end the hold that 90 began, so a single tap is left.
    /// </summary>
    [Fact]
    public void A_switch_hold_without_a_matching_end_is_dropped() =>
        Assert.Equal(InteractionType.Tap, Assert.Single(Build("26:8:8.25:90", "24:9:9.25:105").InteractionData).InteractionType);

    [Fact]
    public void A_checkpoint_or_a_copied_note_size_applies_only_to_its_own_beat()
    {
        // Velocity 127 sets the checkpoint. Note 22 copies the size at beat 12, where there are
        // notes, but note 21 stands alone at beat 13 and is reported.
        var chart = Build("25:12:12.25:127", "24:12:12.25:1", "22:12:12.25:1", "21:13:13.25:1");
        Assert.Equal(12, Assert.Single(chart.Stars).BeatIndex);
        Assert.All(chart.InteractionData, note => Assert.Equal(InteractionDataSizeCopyType.Next, note.CopySize));
        Assert.Equal("No matching note at beat 13 for copy type Previous", result.GetErrors());
    }

    [Fact]
    public void Special_notes_trigger_the_visual_impacts_that_are_configured_for_them()
    {
        var config = new GameConfig { BeatmapVisualImpacts = [new() { id = 2 }, new() { id = 6 }] };
        var chart = new CreateBeatmapFromMidi(config).Create(";120:4;3;31:2:2.5:1;35:2:2.5:1;40:3:3.5:1;0", result).Interactions;
        // Notes 31 and 35 share beat 2, so their impacts form one entry. The unknown note 40 is
        // reported without spoiling the others.
        Assert.Equal([2u, 6u], chart.VisualImpacts[0].Impacts.Select(i => i.id));
        Assert.Equal("No visual impact is configured for note 40 at beat 3", result.GetErrors());
    }

    [Fact]
    public void A_note_track_can_contain_settings_such_as_multipliers_in_hundredths()
    {
        var songs = new SongConfig { SongDifficulties = [new() { id = 3 }] };
        // The four controller values are a height modifier at beat 0, a hit time multiplier at
        // beat 8, the silent beats and the difficulty's id. The tab and carriage return are
        // removed from the lyrics, and the infinite tempo is reported and becomes 0.
        var data = new CreateBeatmapFromMidi(songs: songs).Create("Pro\tfast\r;Infinity:3;0;4;0:14:150;8:15:80;0:16:12;0:17:3", result);
        Assert.Equal((0, 3, 12, "Profast", 3u), (data.Tempo, data.TimeSignature, data.SilentBeats, data.Lyrics, data.SongDifficulty?.id));
        // Multipliers are hundredths, so 150 is 1.5 and 80 is 0.8, while the silent beats and the
        // id keep their whole numbers.
        Assert.Equal((1.5f, 8f, 0.8f), (data.Interactions.NumBeatsInHeightModifiers[0].Multiplier,
            data.Interactions.MaxHitTimeOffsetMultipliers[0].BeatIndex, data.Interactions.MaxHitTimeOffsetMultipliers[0].Multiplier));
        Assert.Equal(BeatmapVariantType.Promode, data.BeatmapVariantType);
        Assert.Equal("BPM is set to Infinity", result.GetErrors());
    }

    /// <summary>
    /// Every string ends with the empty string, so the first row demands that there are no faults
    /// at all. The others count only faults with the given ending. At 120 beats a minute, the gap
    /// from beat 6 to 6.1 is just 0.05 seconds.
    /// </summary>
    [Theory]
    [InlineData("", "26:4:4.2:1", "25:4:6:1", "26:5:5.2:1")]
    [InlineData("no time to arrive", "26:3:3.2:1")]
    [InlineData("takes 3 thumbs", "26:4:6:1", "25:4:4.2:1", "24:4:4.2:1")]
    [InlineData("lane 1 is needed again too soon", "26:4:6:1", "26:6.1:6.2:1")]
    [InlineData("stands behind a later one", "26:6:6.2:1", "25:5:5.2:1")]
    public void A_chart_that_two_thumbs_cannot_play_is_reported(string fault, params string[] notes) =>
        Assert.Equal(fault == "" ? 0 : 1, PlayableChart.GetFaults(Build(notes), 120).Count(f => f.EndsWith(fault)));
}

using System.Globalization;
using Composer.Charts;
using Composer.Scores;
using Composer.Synthesis;

namespace Composer;

/// <summary>Compares songs by figures about their charts and their sound. Each song is a line of a table.</summary>
sealed class Comparison(Score score, Stereo rendered, IReadOnlyList<(Difficulty Difficulty, List<ChartNote> Notes)> charts)
{
    static readonly (string Name, Func<Comparison, string> Measure)[] columns =
    [
        ("hard, notes a second", static song => Number(song.Figures("hard").NotesASecond())),
        ("returning bars alike", static song => Share(song.Figures("hard").Returning())),
        ("wrong way, hard", static song => Share(song.Figures("hard").WrongWay())),
        ("wrong way, easy", static song => Share(song.Figures("easy").WrongWay())),
        ("tune on medium", static song => Share(song.Figures("medium").TunePlayed())),
        ("hard by medium", static song => Number(song.CountNotes("hard") / song.CountNotes("medium"), "0.00")),
        ("wait, easy", static song => Number(song.Figures("easy").LongestWait())),
        ("quick repeats", static song => $"{song.Figures("hard").QuickRepeats()}"),
        ("sung above 500 Hz", static song => song.sound.SungHigh() is { } share ? Share(share) : ""),
        ("side, dB", static song => Number(song.sound.Side())),
        ("mono loss", static song => Number(song.sound.MonoLoss())),
        ("last chorus", static song => Math.Round(song.sound.Finale(), 1).ToString("+0.0;-0.0;0.0", CultureInfo.InvariantCulture)),
        ("strengths, dB", static song => $"{song.sound.Strengths():0}"),
        ("bars on one", static song => Share(song.sound.OnOne())),
        ("lead rests", static song => Share(song.sound.Rests())),
        ("two chords", static song => Share(song.sound.BarsWithTwoChords())),
        ("alike", static song => Share(song.sound.Alike())),
        ("hook returns", static song => Share(song.sound.HookReturns())),
        ("sixths, dB", static song => string.Join(' ', song.Sixths.Select(static level => Number(level, "0")))),
    ];

    public static string Head =>
        $"| song | {string.Join(" | ", columns.Select(column => column.Name))} |\n|"
            + string.Concat(Enumerable.Repeat("---|", columns.Length + 1));

    /// <summary>Explains the columns, and which values they should have.</summary>
    public const string Legend = """
        - **hard, notes a second**: from 1.8 to 5 over all songs.
        - **returning bars alike**: bars with a known tune that are played as before, the last chorus aside; 82 %.
        - **wrong way**: steps on which the thumb falls where the tune rises; at most 15 % on hard, 5 % on easy.
        - **tune on medium**: the share of the tune's notes on which medium has a touch; 70 % from level 3 on.
        - **hard by medium**: how many times medium's notes hard has; 1.3 to 1.7.
        - **wait, easy**: the longest one, in seconds; at most 3.5, but where the music rests.
        - **quick repeats**: touches of a lane that was touched just before.
        - **sung above 500 Hz**: at most 30 % over all songs.
        - **side**: how far the difference between both speakers lies under what they share; −10 to −6 dB, and coding takes up to one of them.
        - **mono loss**: what one speaker alone loses, in decibels; under 1.5.
        - **last chorus**: by how many decibels it is louder than the first; 1.5, but in songs to dance to.
        - **strengths**: how far apart strong and soft notes of the tune lie; at least 6.
        - **bars on one**: those in which the tune begins there; under 70 %.
        - **lead rests**: 15 to 35 % of the time. **two chords**: bars with more than one.
        - **alike**: pairs of eight seconds whose spectra differ by less than 2.5 dB, whatever their loudness; at most 60 %.
        - **hook returns**: how much of the first two bars of the chorus two later bars of it repeat; 65 %, but for voices that answer each other.
        - **sixths**: how loud each sixth of the song is against the others. From song to song the same sixth differs by 1.2 dB or more.
        """;

    public string Line => $"| {score.Name} | {string.Join(" | ", columns.Select(column => column.Measure(this)))} |";

    readonly SoundFigures sound = new(score, rendered);

    /// <summary>The loudness of each octave, which reveals songs that sound alike.</summary>
    public double[] Octaves => sound.Octaves();

    public double[] Sixths => field ??= sound.Sixths();

    ChartFigures Figures(string difficulty) => new(score, charts.Single(chart => chart.Difficulty.Name == difficulty).Notes);

    double CountNotes(string difficulty) => charts.Single(chart => chart.Difficulty.Name == difficulty).Notes.Count;

    static string Number(double value, string format = "0.0") => value.ToString(format, CultureInfo.InvariantCulture);

    static string Share(double share) => $"{100 * share:0} %";
}

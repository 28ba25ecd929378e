/*
 * Plays the charts of each song in the content folder with a bot and compares the outcome with
 * values worked out from the chart or from the bot's errors. The songs come from folder names,
 * which are then matched with the labels in the loaded configuration. One test plays perfectly,
 * one with random errors in time, and one without touching at all. The bot's error function
 * controls this: it returns the deviation for a note, or null for no touch.
 */
using System.Runtime.CompilerServices;

namespace Kestrine.Play.Tests;

public sealed class WholeSongTests : PlayedGame
{
    /// <summary>
    /// Only folders that hold a chart file count. They are sorted because the file system promises
    /// no order.
    /// </summary>
    public static TheoryData<string> Songs => [.. Directory.GetDirectories(Path.Combine(Folder(), "../../content/songs"))
        .Where(folder => Directory.EnumerateFiles(folder, "*.chart").Any()).Select(folder => Path.GetFileName(folder)).Order()];

    /// <summary>
    /// The compiler fills in the path of this source file, so the songs are found only where the
    /// source tree is present at that path.
    /// </summary>
    static string Folder([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;

    static IEnumerable<BeatmapTemplate> ChartsOf(string song)
    {
        BeatmapTemplate[] charts = [.. Config.SongConfig.Beatmaps.Where(beatmap => beatmap.Song!.idLabel == song)];
        // A folder whose name matches no song label must fail here, or the loops over its charts
        // would pass without testing anything.
        Assert.NotEmpty(charts);
        return charts;
    }

    [Theory]
    [MemberData(nameof(Songs))]
    public void Playing_a_whole_song_perfectly_gives_the_predicted_score(string song)
    {
        foreach (var chart in ChartsOf(song))
        {
            Open(chart);
            Run(new Bot(Play), () => Flow.Result != null);
            Assert.Equal(SongResultType.TotallyComplete, Flow.Result!.ResultType);
            // The label is on both sides so that a failure names the chart.
            Assert.Equal((chart.idLabel, chart.GetMaxScore()), (chart.idLabel, Flow.Result.ScoreForInteractions));
            Assert.Equal(chart.GetNumStars(), Flow.Result.CheckpointsEarned);
        }
    }

    [Theory]
    [MemberData(nameof(Songs))]
    public void Touches_with_random_errors_get_the_right_judgements(string song)
    {
        const double Spread = 0.06;
        // The fixed seed gives the same errors in each run.
        Random random = new(1);
        // This is the Box-Muller transform, with Spread as the standard deviation. NextDouble can
        // return 0 but not 1, so subtracting it from 1 keeps the logarithm away from 0.
        double Normal() => Math.Sqrt(-2 * Math.Log(1 - random.NextDouble())) * Math.Cos(2 * Math.PI * random.NextDouble()) * Spread;
        foreach (var chart in ChartsOf(song))
        {
            Dictionary<Interaction, ScoreType> expected = [];
            Open(chart);
            // The frame rate is low, but touches must still be judged by their exact time.
            Time.Step = 1 / 24.0;
            Run(new Bot(Play)
            {
                Error = note =>
                {
                    // Ribbons are judged by the finger's position, not by time.
                    if (note is SwitchInteraction) return 0;
                    var late = Normal();
                    // The sign is dropped, as early and late touches are judged alike. An error of
                    // 0.06 expects A for a tap but APLUS for a flick.
                    expected[note] = GetJudgement(note, Math.Abs(late));
                    return late;
                },
            }, () => Flow.Result != null);
            // The lower rate is set only after a chart is open, so the next one is opened at 60
            // frames a second again.
            Time.Step = 1 / 60.0;
            Assert.Equal((chart.idLabel, chart.GetInteractionData().Length), (chart.idLabel, CountNotes(Flow.Result!)));
            // If notes are very close together, a touch between them may count for the other note.
            var asExpected = expected.Count(entry => entry.Key.ScoreType == entry.Value);
            // Up to 2% may differ: of 500 judged notes, at least 490 must match.
            Assert.InRange(asExpected, expected.Count * 0.98, expected.Count);
        }
    }

    /// <summary>
    /// The limits are inclusive, and flicks are given more time: an error of 0.12 is A for a flick
    /// and B for other notes.
    /// </summary>
    static ScoreType GetJudgement(Interaction note, double error) => note is FlickInteraction
        ? error switch { <= 0.1 => ScoreType.APLUS, <= 0.15 => ScoreType.A, <= 0.18 => ScoreType.B, _ => ScoreType.C }
        : error switch { <= 0.05 => ScoreType.APLUS, <= 0.1 => ScoreType.A, <= 0.15 => ScoreType.B, _ => ScoreType.C };

    [Theory]
    [MemberData(nameof(Songs))]
    public void A_play_without_any_touch_fails_at_the_first_note_if_misses_end_the_song(string song)
    {
        Settings.Developer.DebugSettings_SoftFailOverride.Value = SoftFailOverride.ForceOff;
        foreach (var chart in ChartsOf(song))
        {
            Open(chart);
            // The earliest note is searched for, so the test doesn't depend on the order of the
            // list.
            var first = Play.Resolve<GameInteractionController>()!.Interactions.MinBy(note => note.Info.StartExecuteTime)!;
            Run(new Bot(Play) { Error = _ => null }, () => Controller.CurrentState == GameControllerState.Failed, 60);
            // The song must not fail before the note is due. The extra 0.05 allows for time
            // passing in whole frames.
            Assert.InRange(Controller.SongTime, first.Info.StartExecuteTime, first.CalculateMissTime() + 0.05);
            Assert.Equal(0, Scoring.TotalScore);
        }
    }
}

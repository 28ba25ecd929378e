using System.Globalization;
using Composer.Charts;
using Composer.Scores;

namespace Composer;

/// <summary>Measures songs against each other, a line of a table for each: what hands notice of their charts.</summary>
public sealed class Comparison(Score score, IReadOnlyList<(Difficulty Difficulty, List<ChartNote> Notes)> charts)
{
    static readonly (string Name, Func<Comparison, string> Measure)[] columns =
    [
        ("hard, notes a second", static song => Number(song.Figures("hard").NotesASecond())),
        ("returning bars alike", static song => Share(song.Figures("hard").Returning())),
        ("wrong way, hard", static song => Share(song.Figures("hard").WrongWay())),
        ("wrong way, easy", static song => Share(song.Figures("easy").WrongWay())),
        ("quick repeats", static song => $"{song.Figures("hard").QuickRepeats()}"),
    ];

    public static string Head =>
        $"| song | {string.Join(" | ", columns.Select(column => column.Name))} |\n|{string.Concat(Enumerable.Repeat("---|", columns.Length + 1))}";

    public string Line => $"| {score.Name} | {string.Join(" | ", columns.Select(column => column.Measure(this)))} |";

    ChartFigures Figures(string difficulty) => new(score, charts.Single(chart => chart.Difficulty.Name == difficulty).Notes);

    static string Number(double value) => value.ToString("0.0", CultureInfo.InvariantCulture);

    static string Share(double share) => $"{100 * share:0} %";
}

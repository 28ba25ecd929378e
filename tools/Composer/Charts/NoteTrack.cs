using System.Globalization;
using System.Text;
using Composer.Scores;
using Kestrine.Rules.Authoring;

namespace Composer.Charts;

/// <summary>A chart as the text that the game's chart builder reads: lyrics; tempo; notes; controllers.</summary>
public static class NoteTrack
{
    static readonly int[] LaneNotes = [26, 25, 24];

    public static string Write(Score score, Difficulty difficulty, IReadOnlyList<ChartNote> chart)
    {
        Impact[] impacts = [.. ImpactRule.Find(score)];
        var text = new StringBuilder();
        text.Append(CultureInfo.InvariantCulture, $"{score.Name} {difficulty.Name};\n{score.Tempo}:4;\n{chart.Count + impacts.Length};\n");
        foreach (ChartNote note in chart)
        {
            int lane = LaneNotes[note.Lane - 1];
            text.Append(CultureInfo.InvariantCulture, $"{lane}:{note.Start:0.###}:{note.End:0.###}:{Velocity(note)};\n");
        }
        foreach (Impact impact in impacts)
            text.Append(CultureInfo.InvariantCulture, $"{MidiValueConverter.VisualImpactsRowOffset + impact.Id}:{impact.Beat:0.###}:{impact.Beat + 0.25:0.###}:1;\n");
        text.Append(CultureInfo.InvariantCulture, $"1;\n0:17:{difficulty.Id}\n");
        return text.ToString();
    }

    static int Velocity(ChartNote note) => note.Star ? 127 : note.Flick switch
    {
        Flick.Left => 15, Flick.Right => 30, Flick.Up => 45, Flick.Down => 60, _ => 1,
    };
}

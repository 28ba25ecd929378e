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
        text.Append(
            CultureInfo.InvariantCulture,
            $"{(difficulty.Ribbons ? "Pro " : "")}{score.Name} {difficulty.Name};\n{score.Tempo}:{score.Metre.WholeBeats};\n");
        text.Append(CultureInfo.InvariantCulture, $"{chart.Sum(note => note.Path?.Count ?? 1) + impacts.Length};\n");
        foreach (var note in chart)
        {
            if (note.Path is not { } path)
            {
                Add(note.Lane, note.Start, note.End, Velocity(note));
                continue;
            }
            foreach ((var beat, var lane) in path.SkipLast(1)) Add(lane, beat, beat + 0.25, MidiValueConverter.SwitchHold1Start);
            Add(path[^1].Lane, path[^1].Beat, path[^1].Beat + 0.25, RibbonEnd(note));
        }
        foreach (var impact in impacts)
            text.Append(
                CultureInfo.InvariantCulture,
                $"{MidiValueConverter.VisualImpactsRowOffset + impact.Id}:{impact.Beat:0.###}:{impact.Beat + 0.25:0.###}:1;\n");
        text.Append(CultureInfo.InvariantCulture, $"1;\n0:17:{difficulty.Id}\n");
        return text.ToString();

        void Add(int lane, double start, double end, int velocity) =>
            text.Append(CultureInfo.InvariantCulture, $"{LaneNotes[lane - 1]}:{start:0.###}:{end:0.###}:{velocity};\n");
    }

    static int RibbonEnd(ChartNote note) => note.Flick switch
    {
        Flick.Left => MidiValueConverter.SwitchHold1EndLeft,
        Flick.Right => MidiValueConverter.SwitchHold1EndRight,
        Flick.Up => MidiValueConverter.SwitchHold1EndUp,
        _ => MidiValueConverter.SwitchHold1End,
    };

    static int Velocity(ChartNote note) => note.Star ? 127 : note.Flick switch
    {
        Flick.Left => 15,
        Flick.Right => 30,
        Flick.Up => 45,
        Flick.Down => 60,
        _ => 1,
    };
}

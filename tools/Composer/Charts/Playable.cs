namespace Composer.Charts;

/// <summary>Whether two thumbs can play it.</summary>
public static class Playable
{
    public static IEnumerable<string> Faults(IReadOnlyList<ChartNote> chart, double secondsPerBeat)
    {
        for (int i = 0; i < chart.Count; i++)
        {
            ChartNote note = chart[i];
            if (note.Start * secondsPerBeat < 2) yield return $"beat {note.Start:0.##}: a note in the first two seconds";
            int fingers = chart.Count(n => n.Start <= note.Start + 0.01 && (n.Release >= note.Start - 0.01));
            if (fingers > 2) yield return $"beat {note.Start:0.##}: needs {fingers} fingers";
            foreach (ChartNote before in chart.Take(i).Where(n => n.Lane == note.Lane))
            {
                double pause = (note.Start - before.Release) * secondsPerBeat;
                if (pause < 0.1) yield return $"beat {note.Start:0.##}: lane {note.Lane} is needed again after {pause:0.000} s";
            }
        }
    }
}

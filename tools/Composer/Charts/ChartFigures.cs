using Composer.Scores;

namespace Composer.Charts;

/// <summary>Measures what a player's hands notice about a chart.</summary>
public sealed class ChartFigures(Score score, IReadOnlyList<ChartNote> chart)
{
    const double Quick = 0.3; // seconds

    /// <summary>Of the bars whose tune has been played before, returns the share that is played in the same way.</summary>
    public double Returning()
    {
        var tunes = Tunes.Read(score);
        string[] bars = [.. Enumerable.Range(0, tunes.Length).Select(Touches)];
        var last = score.Sections.LastOrDefault(ImpactRule.IsPeak); // the last chorus may have more notes
        for (var bar = 0; bar * score.BeatsPerBar < chart[0].Start; bar++) tunes[bar] = null; // before the chart's first note
        int[] returning = [.. Enumerable.Range(0, tunes.Length).Where(bar => tunes[bar] != null && Array.IndexOf(tunes, tunes[bar]) < bar
            && !(last != null && bar >= last.StartBar && bar < last.StartBar + last.Bars))];
        if (returning.Length == 0) return 1;
        return returning.Average(
            bar => Enumerable.Range(0, bar).Any(before => tunes[before] == tunes[bar] && bars[before] == bars[bar]) ? 1.0 : 0);

        string Touches(int bar)
        {
            var from = bar * score.BeatsPerBar;
            return string.Join(' ', chart.Where(note => note.Start >= from - 0.01 && note.Start < from + score.BeatsPerBar - 0.01)
                .Select(note => FormattableString.Invariant($"{note.Start - from:0.##}:{note.Lane}{(note.IsHold ? "-" : "")}")));
        }
    }

    /// <summary>Of the steps on which a voice rises or falls, returns the share on which the thumb moves the other way.</summary>
    public double WrongWay()
    {
        int steps = 0, wrong = 0;
        (string Voice, ChartNote Touch, double Pitch) last = default;
        foreach (var touch in chart.GroupBy(note => note.Start).Select(together => together.First()))
        {
            if (Find(touch.Start) is not { } heard) continue;
            if (heard.Voice == last.Voice && heard.Pitch != last.Pitch && touch.Start - last.Touch.Start <= score.BeatsPerBar)
            {
                steps++;
                if (Math.Sign(touch.Lane - last.Touch.Lane) == -Math.Sign(heard.Pitch - last.Pitch)) wrong++;
            }
            last = (heard.Voice, touch, heard.Pitch);
        }
        return steps == 0 ? 0 : wrong / (double)steps;
    }

    /// <summary>Returns the number of touches on a lane that was touched just before.</summary>
    public int QuickRepeats() => chart.Where((note, i) => chart.Take(i).Any(
        other => other.Lane == note.Lane && (note.Start - other.Start) * score.SecondsPerBeat is > 0.01 and < Quick)).Count();

    public double NotesASecond() =>
        chart.DistinctBy(note => note.Start).Count() / ((chart[^1].Start - chart[0].Start) * score.SecondsPerBeat);

    /// <summary>Returns the share of the tune's notes that the player touches.</summary>
    public double TunePlayed()
    {
        double[] tune = [.. score.Sections.SelectMany(score.GetTune).Select(note => note.Start).Distinct()];
        return tune.Count(beat => chart.Any(note => Math.Abs(note.Start - beat) < 0.01)) / Math.Max(1.0, tune.Length);
    }

    /// <summary>Returns the longest pause between two notes of the chart, in seconds.</summary>
    public double LongestWait() => chart.Zip(chart.Skip(1), (a, b) => b.Start - a.End).Max() * score.SecondsPerBeat;

    (string Voice, double Pitch)? Find(double beat)
    {
        var section = score.Sections.Last(section => section.StartBeat <= beat + 0.01);
        foreach (var voice in section.Ask("play").LastOrDefault() ?? [])
        {
            if (voice == "/" || BarReader.DrumKinds.Split(' ').Contains(score.Instruments.Single(i => i.Name == voice).Kind)) continue;
            Note[] notes = [.. score.Notes[voice].Where(note => Math.Abs(note.Start - beat) < 0.01)];
            if (notes.Length > 0) return (voice, notes.Max(note => note.Pitch));
        }
        return null;
    }
}

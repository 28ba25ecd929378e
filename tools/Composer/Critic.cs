/*
 * Turns one rendered song into a row of a Markdown table. Review takes its values from the score,
 * the sound, the song's XML and the charts, partly through helpers that compare sections, bars or
 * neighbouring notes. Positions in beats and bars become samples through the score, so the sound
 * must be a rendering of that same score. The charts must hold exactly one "medium" and one
 * "hard", since Single throws otherwise.
 */
using System.Xml.Linq;
using Composer.Charts;
using Composer.Mixing;
using Composer.Pictures;
using Composer.Scores;
using Composer.Synthesis;

namespace Composer;

/// <summary>
/// Measures what makes a song worth playing again. Each song is a line of a table. An exclamation mark follows values that are worse than
/// those of the best songs.
/// </summary>
public sealed class Critic(Score score, Stereo sound, XElement song, IReadOnlyList<(Difficulty Difficulty, List<ChartNote> Notes)> charts)
{
    /// <summary>
    /// Review joins its cells in this order, so a new column needs a change in both places.
    /// </summary>
    public const string Head = """
        | song | opening | repeats | tone | medium | hard | one lane | holds | down | closest | seams |
        |---|---|---|---|---|---|---|---|---|---|---|
        """;

    /// <summary>Explains the columns, and which values get an exclamation mark.</summary>
    public const string Legend = """
        - **opening**: loudness of the first four seconds, in LUFS; from −24 on one hears at once what song this is.
        - **repeats**: how different the two most similar choruses (or drops) sound, in decibels over all thirds of an octave; at least 1.8.
        - **tone**: the octave that lies furthest from the balance that its colour asks for, in decibels; at most 6.
        - **medium**, **hard**: notes a second in the quietest and in the loudest third of the song; the loud one has more.
        - **one lane**: the longest run of notes on the same lane, on any chart; at most 4.
        - **holds**: their share, over all charts; 12 to 35 %, from 8 on in songs of level 4 and 5. **down**: swipes that go down.
        - **closest**: the shortest time between two touches on hard, in milliseconds; at least 155, or 120 in songs of level 4 and 5.
        - **seams**: the largest step in loudness where a segment begins again, in decibels; at most 5.
        """;

    public string Review()
    {
        var opening = Loudness.Measure(sound.Cut(0, 4 * Stereo.Rate));
        var repeats = Repeats();
        var tone = Tone.Difference(sound, score.Colour);
        // Compares absolute values, so a missing octave counts as much as one that is too strong.
        // Index 0 is left out.
        var furthest = Enumerable.Range(1, 8).MaxBy(octave => Math.Abs(tone[octave]));

        ChartNote[] all = [.. charts.SelectMany(chart => chart.Notes)];
        var held = 100.0 * all.Count(n => n.IsHold) / all.Length;
        var run = charts.Max(chart => LongestRun(chart.Notes));
        var hard = charts.Single(chart => chart.Difficulty.Name == "hard");
        // Notes struck together differ by at most 0.01 beats and are dropped, so only separate
        // touches count. At 0.5 s a beat, notes a quarter of a beat apart give 125 ms. Min below
        // throws if no pause is left.
        double[] pauses = [.. hard.Notes.Zip(hard.Notes.Skip(1), (a, b) => b.Start - a.Start).Where(pause => pause > 0.01)
            .Select(pause => pause * score.SecondsPerBeat * 1000)];
        (var seam, var segment) = WorstSeam();

        // Density marks its own cells. The factor 999 instead of 1000 leaves a little room for
        // rounding: a gap of 0.155 s allows pauses down to 154.8 ms.
        return string.Join(" | ", $"| {score.Name}",
            Mark($"{opening:0.0}", opening < -24),
            Mark($"{repeats:0.0}", repeats < 1.8),
            Mark($"{tone[furthest]:+0;-0} at {Spectrum.Centre(furthest):0}", Math.Abs(tone[furthest]) > 6),
            Density("medium"), Density("hard"),
            Mark($"{run}", run > 4),
            Mark($"{held:0} %", held < (score.Level < 4 ? 12 : 8) || held > 35),
            $"{all.Count(n => n.Flick == Flick.Down)}",
            Mark($"{pauses.Min():0}", pauses.Min() < 999 * hard.Difficulty.At(score.Level).Gap),
            Mark($"{seam:0.0} {segment}", Math.Abs(seam) > 5)) + " |";
    }

    /// <summary>
    /// Callers test the unrounded value, so −24.04 is marked although it prints as −24.0.
    /// </summary>
    static string Mark(string text, bool fails) => fails ? $"**{text}!**" : text;

    double Repeats()
    {
        var quarters = SoundProfile.OfQuarterBars(score, sound);
        var peaks = score.Sections.Where(ImpactRule.IsPeak).ToArray();
        // Asking for an earlier start skips a section's comparison with itself and takes each pair
        // once. Of 8 and 16 bars, the first 8 are compared, as 32 quarter bars.
        var distances = from first in peaks
                        from second in peaks
                        where first.StartBar < second.StartBar && first.Kind == second.Kind
                        select Enumerable.Range(0, 4 * Math.Min(first.Bars, second.Bars))
                            .Average(i => SoundProfile.Distance(quarters[4 * first.StartBar + i], quarters[4 * second.StartBar + i]));
        // Without two peaks of one kind there is nothing to repeat, and 99 passes the limit.
        return distances.DefaultIfEmpty(99).Min();
    }

    string Density(string name)
    {
        var notes = charts.Single(chart => chart.Difficulty.Name == name).Notes;
        // Both edges move 0.01 beats earlier, so a note rounded to just before a section belongs
        // to it and is not counted twice. Notes that start together count once.
        var sections = score.Sections.Where(s => s.Name is not "outro" and not "intro")
            .Select(s => (Loudness: Loudness.Measure(sound.Cut(score.SampleAt(s.StartBeat), score.SampleAt(s.EndBeat))),
                Density: notes.Where(n => n.Start >= s.StartBeat - 0.01 && n.Start < s.EndBeat - 0.01).DistinctBy(n => n.Start)
                    .Count() / ((s.EndBeat - s.StartBeat) * score.SecondsPerBeat)))
            .OrderBy(s => s.Loudness).ToArray();
        // Seven sections give thirds of two; fewer than three still give one.
        var third = Math.Max(1, sections.Length / 3);
        double quiet = sections.Take(third).Average(s => s.Density), loud = sections.TakeLast(third).Average(s => s.Density);
        // The loud part needs 5 % more notes: 4.0 against 4.1 is marked, as 4.1 is below 4.2.
        return Mark($"{quiet:0.0} → {loud:0.0}", loud < quiet * 1.05);
    }

    static int LongestRun(List<ChartNote> notes)
    {
        int longest = 0, run = 0, lane = 0;
        foreach (var note in notes)
        {
            run = note.Lane == lane ? run + 1 : 1;
            // A note with a path leaves the finger on the path's last lane, so the next note is
            // compared with that. Lanes 2, 2, 2 sliding to 3, then 3 make a run of 4.
            lane = note.Path is { } path ? path[^1].Lane : note.Lane;
            longest = Math.Max(longest, run);
        }
        return longest;
    }

    (double Step, string Segment) WorstSeam()
    {
        // The bar in "to" is no longer part of the segment: from 8 to 16 compares bar 15 with bar
        // 8. A positive step means that the end is louder than the start it returns to.
        var seams = from segment in song.Elements("Segment")
                    where (string?)segment.Attribute("loop") == "true"
                    let first = LoudnessOf((int)segment.Attribute("from")!)
                    let last = LoudnessOf((int)segment.Attribute("to")! - 1)
                    select (Step: last - first, Segment: (string)segment.Attribute("name")!);
        // Throws if no segment loops, since the tuple has no null to return.
        return seams.MaxBy(seam => Math.Abs(seam.Step));
    }

    double LoudnessOf(int bar) =>
        Loudness.Measure(sound.Cut(score.SampleAt(bar * score.BeatsPerBar), score.SampleAt(bar * score.BeatsPerBar + 4)));
}

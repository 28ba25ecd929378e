using Composer.Charts;

namespace Composer.Scores;

/// <summary>Finds notes that clash with the harmony or with another voice for longer than a passing note may.</summary>
public static class Proofreader
{
    /// <summary>
    /// Notes of at least this length, in beats, aren't passing notes. This is a little more than an eighth, since a note may come an eighth
    /// before its chord.
    /// </summary>
    public const double Passing = 0.55;

    /// <summary>Returns what a song lacks to be playable. Nothing for a metronome, which no chart follows.</summary>
    public static IEnumerable<string> FindGaps(Score score)
    {
        if (!score.Sections.Any(Follows)) yield break;
        if (!score.Sections.Any(ImpactRule.IsPeak))
            yield return $"The stage waits for a section called {string.Join(", ", ImpactRule.Peaks)}, or the like with a number";
        foreach (var name in score.Sections.Where(section => !Follows(section) && !IsByHand(section))
            .Select(static section => section.Name).Distinct())
            yield return $"There is nothing to touch in [{name}]: write there whom charts follow, as in play lead / snare";

        bool IsByHand(Section section) => score.HandCharts.Values.Any(
            bars => bars.Skip(section.StartBar).Take(section.Bars).Any(static bar => bar != ""));
    }

    static bool Follows(Section section) => section.Ask("play").Any();

    public static IEnumerable<string> Read(Score score)
    {
        var voices = score.Instruments.Where(i => !BarReader.DrumKinds.Split(' ').Contains(i.Kind)).ToArray();
        foreach (var voice in voices)
        {
            foreach (var note in score.Notes[voice.Name].Where(n => n.Length >= Passing))
            {
                var chord = score.Chords.LastOrDefault(c => c.Beat <= note.Start + Passing).Chord;
                if (chord == null) continue;

                int[] tones = [.. chord.Tones.Select(t => (t + chord.Root) % 12)];
                var pitch = (int)Math.Round(note.Pitch) % 12;
                if (!tones.Contains(pitch) && tones.Any(t => (pitch - t + 12) % 12 == 1))
                    yield return $"{Place(score, note)} {voice.Name} {Name(pitch)} rubs against its chord for {note.Length:0.##} beats";
            }
        }

        for (var a = 0; a < voices.Length; a++)
            for (var b = a + 1; b < voices.Length; b++)
                foreach (var low in score.Notes[voices[a].Name])
                    foreach (var high in score.Notes[voices[b].Name])
                    {
                        var together = Math.Min(low.End, high.End) - Math.Max(low.Start, high.Start);
                        if (together >= Passing && (int)Math.Round(Math.Abs(low.Pitch - high.Pitch)) is (1 or 13))
                            yield return $"{Place(score, low.Start > high.Start ? low : high)} {voices[a].Name} {Name((int)low.Pitch % 12)}"
                                + $" against {voices[b].Name} {Name((int)high.Pitch % 12)} for {together:0.##} beats";
                    }
    }

    static string Place(Score score, Note note)
    {
        var bar = (int)(note.Start / score.BeatsPerBar + 0.001);
        var section = score.Sections.Last(s => s.StartBar <= bar);
        return $"{section.Name} {bar - section.StartBar + 1}.{note.Start % score.BeatsPerBar + 1:0.#}:";
    }

    static string Name(int pitchClass) => "C C# D D# E F F# G G# A Bb B".Split(' ')[pitchClass];
}

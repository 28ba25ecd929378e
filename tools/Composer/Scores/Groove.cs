namespace Composer.Scores;

/// <summary>
/// Makes an instrument sound as if a person played it: a few milliseconds before or behind the beat, with accents that come back, and no
/// two strokes alike. Notes that a chart follows stay exactly in their place: kick and snare always, others in the sections that name them.
/// </summary>
public static class Groove
{
    public static IReadOnlyList<Note> Play(Score score, Instrument instrument)
    {
        // Effects and metronomes have no chart and no groove.
        if (!score.Sections.Any(section => section.Ask("play").Any())) return score.Notes[instrument.Name];
        var settings = instrument.Settings;
        var late = settings["late", UsualLateness(instrument.Kind, (int)settings["key", 0])] / 1000 / score.SecondsPerBeat;
        var accents = settings.Text("accent", instrument.Kind is "hat" or "shaker" ? "9474" : "9");
        var random = new Synthesis.Noise((uint)instrument.Name.Sum(letter => letter) * 31);
        var arc = Arc(score, instrument);
        Section[] charted = [.. score.Sections.Where(section => section.Ask("play").Any(names => names.Contains(instrument.Name)))];

        return [.. score.Notes[instrument.Name].Select((note, i) =>
        {
            var loose = 0.002 * random.Next() / score.SecondsPerBeat;
            var exact = charted.Any(section => note.Start >= section.StartBeat - 0.01 && note.Start < section.EndBeat - 0.01);
            var accent = accents[(int)(note.Start % score.BeatsPerBar * 4 + 0.3) % accents.Length] - '0';
            var velocity = note.Velocity * arc[i] * (0.64 + 0.04 * accent) * (1 + 0.05 * random.Next());
            return note with { Start = exact ? note.Start
                : Math.Max(0, note.Start + late + loose), Velocity = (float)Math.Min(1, velocity) };
        })];
    }

    /// <summary>
    /// Returns how strongly each note of a tune is played: a phrase swells and fades, and high notes are stronger. Accompaniment stays
    /// level.
    /// </summary>
    static double[] Arc(Score score, Instrument instrument)
    {
        const double Rest = 0.7, Longest = 16; // beats
        var softest = instrument.Kind == "gm" ? 0.45 : 0.28; // soft notes are even softer on a sampled instrument

        var notes = score.Notes[instrument.Name];
        var strengths = Enumerable.Repeat(1.0, notes.Count).ToArray();
        var leads = score.Sections.Any(
            section => section.Ask("play").Any(names => names.TakeWhile(name => name != "/").Contains(instrument.Name)));
        if (!leads || BarReader.DrumKinds.Split(' ').Contains(instrument.Kind)) return strengths;

        for (int first = 0, next; first < notes.Count; first = next)
        {
            for (next = first + 1; next < notes.Count; next++)
                if (notes[next].Start - notes[next - 1].End > Rest || notes[next].Start - notes[first].Start >= Longest) break;

            Note[] phrase = [.. notes.Skip(first).Take(next - first)];
            double from = phrase[0].Start, length = Math.Max(1, phrase[^1].Start - from), low = phrase.Min(n => n.Pitch),
                range = Math.Max(1, phrase.Max(n => n.Pitch) - low);
            for (var i = first; i < next; i++)
            {
                var swell = Math.Sin(Math.PI * (0.2 + 0.75 * (notes[i].Start - from) / length));
                strengths[i] = softest + (1 - softest) * (0.5 * swell + 0.5 * (notes[i].Pitch - low) / range);
            }
        }
        return strengths;
    }

    /// <summary>
    /// Returns how many milliseconds after the beat an instrument usually plays: cymbals come early, claps, shakers and most melodic
    /// instruments late.
    /// </summary>
    static double UsualLateness(string kind, int drumKey) => kind switch
    {
        "kick" or "snare" or "impact" or "riser" or "fall" or "crash" => 0,
        "hat" => -5,
        "clap" or "snap" or "shaker" => 5,
        "drum" => drumKey switch { 42 or 44 or 46 or 51 => -5, 35 or 36 or 38 or 40 or 49 or 57 => 0, _ => 5 },
        _ => 7,
    };
}

namespace Composer.Scores;

/// <summary>
/// Varies repeats, so that they are worth hearing, by directives like "octaves bass", "walk bass", "counter bell lead" and "stop 8 2 lead".
/// They work on a section's notes, after these have been read.
/// </summary>
sealed class Variation(Dictionary<string, IReadOnlyList<Note>> notes, IReadOnlyList<(double Beat, Chord Chord)> chords, MusicalKey key)
{
    public void Apply(Section section, IReadOnlyList<Section> song)
    {
        foreach (var words in section.Ask("quote")) Quote(section, song, words);
        foreach (var words in section.Ask("octaves")) Change(section, words[0], part => Octaves(part, section.Metre.BeatsPerBar));
        foreach (var words in section.Ask("walk")) Change(section, words[0], part => Walk(part, section));

        foreach (var words in section.Ask("counter"))
        {
            var answers = Counter([.. notes[words[1]].Where(section.Holds)], section, centre: words.Length > 2 ? int.Parse(words[2]) : 76);
            notes[words[0]] = [.. notes[words[0]].Concat(answers).OrderBy(n => n.Start)];
        }

        foreach (var words in section.Ask("stop"))
        {
            if (int.Parse(words[0]) > section.Bars) continue; // a shorter repeat inherits directives for bars that it doesn't have
            var end = section.BeatAt(int.Parse(words[0]));
            Silence(end - ScoreReader.Number(words[1]), end, words[2..]);
        }

        foreach (var words in section.Ask("only"))
        {
            var ranged = char.IsAsciiDigit(words[^1][0]);
            var bars = ranged ? Phrasing.BarsOf(section, words[^1]) : Enumerable.Range(1, section.Bars);
            var players = ranged ? words[..^1] : words;
            foreach (var bar in bars) Silence(section.BeatAt(bar - 1), section.BeatAt(bar), players);
        }
    }

    /// <summary>
    /// "quote verse voice": plays the verse's tune over this section's chords. Long notes that would clash with these are moved by a step.
    /// "quote verse voice horn" has the horn play it.
    /// </summary>
    void Quote(Section section, IReadOnlyList<Section> song, string[] words)
    {
        var source = song.FirstOrDefault(part => part.Name == words[0]) ?? throw new FormatException($"No section '{words[0]}' to quote");
        var player = words.Length > 2 ? words[2] : words[1];
        double later = section.StartBeat - source.StartBeat, length = section.EndBeat - section.StartBeat;
        var tune = notes[words[1]].Where(note => source.Holds(note) && note.Start < source.StartBeat + length - 0.01).Select(note =>
        {
            var moved = note.Up(section.Lift - source.Lift) with { Start = note.Start + later };
            if (note.Length < Proofreader.Passing) return moved;
            var chord = chords.At(moved.Start + Proofreader.Passing);
            return moved with { Pitch = chord.Nearest(moved.Pitch) };
        }).ToArray();
        notes[player] = [.. notes[player].Where(note => !section.Holds(note)).Concat(tune).OrderBy(note => note.Start)];
    }

    void Change(Section section, string track, Func<Note[], IEnumerable<Note>> how)
    {
        Note[] inside = [.. notes[track].Where(section.Holds)];
        notes[track] = [.. notes[track].Where(n => !section.Holds(n)).Concat(how(inside)).OrderBy(n => n.Start)];
    }

    /// <summary>Moves every other note of a bar up by an octave.</summary>
    static IEnumerable<Note> Octaves(Note[] part, double beatsPerBar) => part.GroupBy(n => (int)(n.Start / beatsPerBar + 0.01))
        .SelectMany(
            bar => bar.Select((note, i) => i % 2 == 0 ? note : note with { Pitch = note.Pitch + 12, Velocity = note.Velocity * 0.85f }));

    /// <summary>Replaces the last beat of a bar by two notes that lead to the next bar's first note, in steps of the key.</summary>
    IEnumerable<Note> Walk(Note[] part, Section section)
    {
        for (var bar = section.StartBeat; bar < section.EndBeat; bar += section.Metre.BeatsPerBar)
        {
            var change = bar + section.Metre.BeatsPerBar;
            Note[] here = [.. part.Where(n => n.Start >= bar - 0.01 && n.Start < change - 0.01)],
                after = [.. part.Where(n => n.Start >= change - 0.01)];
            if (here.Length == 0 || after.Length == 0 || after[0].Start > change + 0.6 || Math.Abs(after[0].Pitch - here[0].Pitch) < 0.5)
            {
                foreach (var note in here) yield return note;
                continue;
            }

            foreach (var note in here.Where(n => n.Start < change - 1.01))
                yield return note with { Length = Math.Min(note.Length, change - 1 - note.Start) };

            var way = Math.Sign(here[0].Pitch - after[0].Pitch);
            int[] steps = [.. key.Steps(after[0].Pitch, way, section.Lift).Take(2)];
            yield return new Note(change - 1, 0.5, steps[1], 0.72f);
            yield return new Note(change - 0.5, 0.5, steps[0], 0.76f);
        }
    }

    /// <summary>Plays notes of the chord wherever the leading voice holds a note or rests for a while.</summary>
    IEnumerable<Note> Counter(Note[] leader, Section section, int centre)
    {
        for (var i = 0; i < leader.Length; i++)
        {
            double from = Math.Ceiling(leader[i].Start * 2 + 1.99) / 2, to = i + 1 < leader.Length ? leader[i + 1].Start : section.EndBeat;
            var count = Math.Min(4, (int)((to - from) * 2));
            if (count < 2) continue;

            var rises = i == 0 || leader[i].Pitch < leader[i - 1].Pitch;
            for (var k = 0; k < count; k++)
            {
                var beat = from + k * 0.5;
                var chord = chords.At(beat + 0.01);
                int[] ladder = [.. Enumerable.Range(centre - 8, 20)
                    .Where(p => chord.Tones.Take(4).Any(tone => (p - chord.Root - tone) % 12 == 0))
                    .Where(p => Math.Abs(p - leader[i].Pitch) % 12 is not 1 and not 11)];
                if (ladder.Length < 4) continue;

                var step = k == 3 ? 1 : k;
                var length = k + 1 == count ? Math.Min(1.5, to - beat) : 0.5;
                var pitch = rises ? ladder[step] : ladder[^(step + 1)];
                yield return new Note(beat, length, pitch, k == 0 ? 0.85f : 0.7f);
            }
        }
    }

    /// <summary>Silences all instruments except the given ones from one beat to another.</summary>
    void Silence(double from, double to, string[] exceptions)
    {
        foreach (var track in notes.Keys.Where(track => !exceptions.Contains(track)).ToArray())
            notes[track] = [.. notes[track].Where(n => n.Start < from - 0.01 || n.Start >= to - 0.01)
                .Select(n => n.Start < from && n.End > from ? n with { Length = from - n.Start } : n)];
    }
}

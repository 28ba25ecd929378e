namespace Composer.Scores;

/// <summary>Puts the sections in their order, and writes out the notes of every instrument.</summary>
static class Arranger
{
    public static Score Arrange(Sheet sheet, string name, string[] order)
    {
        var sections = new List<Section>();
        var total = 0;
        foreach (var draft in order.Select(part => sheet.Drafts[part]))
        {
            sections.Add(new Section(draft.Name, total, draft.Bars, sheet.Metre, draft.Directives));
            total += draft.Bars;
        }

        var music = new Dictionary<string, string[]>(); // one text for each bar of the whole song
        var lifts = new int[total];
        foreach (var section in sections)
        {
            Place(sheet.Drafts[section.Name], section.StartBar, music, total);
            Array.Fill(lifts, section.Lift, section.StartBar, section.Bars);
        }

        var reader = new BarReader(sheet.Key, sheet.Metre, sheet.Swing, music.GetValueOrDefault("chords") ?? [], lifts);
        var notes = sheet.Instruments.ToDictionary(i => i.Name, i => reader.Read(i, music.GetValueOrDefault(i.Name) ?? []));
        var phrasing = new Phrasing(notes, sheet.Key, sheet.Swing);
        foreach (var section in sections) phrasing.Apply(section);
        foreach (var section in sections)
            foreach (var words in section.Ask("double"))
                notes[words[0]] = [.. notes[words[0]], .. Double(section, notes[words[1]], words[2], reader.Chords)];
        var variation = new Variation(notes, reader.Chords, sheet.Key);
        foreach (var section in sections) variation.Apply(section, sections);
        // Transposes instruments by their octave setting. Male singers, for example, have the same notes as female ones, and sing them an
        // octave lower.
        foreach (var player in sheet.Instruments)
        {
            var shift = 12 * player.Settings["octave", 0];
            notes[player.Name] = [.. notes[player.Name].OrderBy(note => note.Start).Select(note => note.Up(shift))];
        }

        foreach (var section in sections)
            foreach (var words in section.Ask("words"))
                notes[words[0]] = [.. notes[words[0]].Select(
                    // If a section's first note starts early, its middle is still in the section, and it gets the section's words.
                    note => section.Holds(note with { Start = note.Start + note.Length / 2 }) ? note with { Words = words[1] } : note)];

        return new Score
        {
            Name = name,
            Tempo = sheet.Tempo,
            Metre = sheet.Metre,
            Level = sheet.Level,
            Instruments = sheet.Instruments,
            Notes = notes,
            Chords = reader.Chords,
            Ramps = [.. sections.SelectMany(Ramps)],
            Sections = sections,
            Colour = sheet.Colour,
            Master = sheet.Master,
            HandCharts = ScoreReader.Charts.Where(music.ContainsKey).ToDictionary(chart => chart, chart => music[chart]),
        };
    }

    static void Place(Draft draft, int start, Dictionary<string, string[]> music, int total)
    {
        foreach (var (track, bars) in draft.Lines)
            for (var i = 0; i < draft.Bars; i++) Line(track)[start + i] = bars[i % bars.Count];
        foreach (var (track, first, bars) in draft.Replacements)
            bars.CopyTo(Line(track), start + first - 1);

        string[] Line(string track)
        {
            if (!music.TryGetValue(track, out var bars)) music[track] = bars = [.. Enumerable.Repeat("", total)];
            return bars;
        }
    }

    /// <summary>
    /// "double horn violin -12": the horn plays along with the violin, an octave lower; "under" instead of a number finds a second
    /// voice in the chord.
    /// </summary>
    static IEnumerable<Note> Double(
        Section section, IReadOnlyList<Note> leader, string interval, IReadOnlyList<(double Beat, Chord Chord)> chords)
    {
        foreach (var note in leader.Where(section.Holds))
        {
            var distance = interval == "under"
                ? chords.At(note.Start + Proofreader.Passing).Under(note.Pitch) - note.Pitch
                : ScoreReader.Number(interval);
            yield return note.Up(distance);
        }
    }

    /// <summary>
    /// Returns the gradual changes of instruments' settings in a section. "fade pad gain -10 0" lasts the whole section, and
    /// "fade pad gain -10 0 5-8" only four bars of it.
    /// </summary>
    static IEnumerable<Ramp> Ramps(Section section)
    {
        foreach (var fade in section.Ask("fade"))
        {
            int[] bars = fade.Length > 4 ? [.. fade[4].Split('-').Select(int.Parse)] : [1, section.Bars];
            if (bars[^1] > section.Bars) continue; // a shorter repeat inherits fades of bars that it doesn't have
            double start = section.BeatAt(bars[0] - 1), end = section.BeatAt(bars[^1]);
            yield return new Ramp(fade[0], fade[1], start, end, ScoreReader.Number(fade[2]), ScoreReader.Number(fade[3]));
        }
    }
}

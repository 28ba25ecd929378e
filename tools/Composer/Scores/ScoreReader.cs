using System.Globalization;
using System.Text.RegularExpressions;

namespace Composer.Scores;

/// <summary>Reads a score. content/songs/README.md shows how one is written.</summary>
public sealed partial class ScoreReader
{
    private sealed class Draft(string name, int bars)
    {
        public readonly string Name = name;
        public readonly int Bars = bars;
        public readonly Dictionary<string, List<string>> Lines = [];
        public readonly List<(string Track, int Bar, List<string> Music)> Replacements = [];
        public readonly List<string> Directives = [];
    }

    private readonly Dictionary<string, Draft> drafts = [];
    private readonly List<Instrument> instruments = [];
    private readonly Dictionary<string, double> master = [];
    private double tempo;
    private Key key = new(0, []);
    private Swing swing = new(0.5, 0.5);
    private string[] order = [];

    [GeneratedRegex(@"^(?<track>\w+)(\s+(?<bar>\d+))?\s*:\s*(?<music>.*)$")]
    private static partial Regex MusicLine();

    [GeneratedRegex(@"^\[(?<name>\w+) (?<bars>\d+)( like (?<model>\w+))?\]$")]
    private static partial Regex SectionLine();

    public static Score Read(string path)
    {
        ScoreReader reader = Parse(path);
        return reader.Arrange(Path.GetFileName(Path.GetDirectoryName(Path.GetFullPath(path)))!, reader.order);
    }

    /// <summary>Reads a file in which every section is a piece of its own.</summary>
    public static IEnumerable<Score> ReadPieces(string path)
    {
        ScoreReader reader = Parse(path);
        return reader.drafts.Keys.Select(piece => reader.Arrange(piece, [piece]));
    }

    private static ScoreReader Parse(string path)
    {
        var reader = new ScoreReader();
        int number = 0;
        Draft? section = null;
        foreach (string raw in File.ReadLines(path))
        {
            number++;
            string line = raw.Split("//")[0].Trim();
            if (line.Length == 0) continue;
            try
            {
                if (SectionLine().Match(line) is { Success: true } head) section = reader.Open(head);
                else if (section == null) reader.ReadHead(line);
                else if (line.StartsWith("song:")) reader.order = line[5..].Split(' ', StringSplitOptions.RemoveEmptyEntries);
                else reader.ReadLine(section, line);
            }
            catch (Exception error) when (error is FormatException or KeyNotFoundException)
            {
                throw new FormatException($"{path}:{number}: {error.Message}");
            }
        }
        return reader;
    }

    private void ReadHead(string line)
    {
        string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length > 2 && words[1] == "=") instruments.Add(new Instrument(words[0], words[2], new Settings(words[3..])));
        else if (words[0] == "tempo") tempo = Number(words[1]);
        else if (words[0] == "key") key = Key.Read(string.Join(' ', words[1..]));
        else if (words[0] == "swing") swing = new Swing(8 / Number(words[1]), Number(words[2]) / 100);
        else if (words[0] == "master") master[words[1]] = Number(words[2]);
        else throw new FormatException($"Can't read '{line}'");
    }

    private Draft Open(Match head)
    {
        var draft = new Draft(head.Groups["name"].Value, int.Parse(head.Groups["bars"].Value));
        if (head.Groups["model"] is { Success: true } model)
        {
            Draft source = drafts[model.Value];
            foreach (var (track, bars) in source.Lines) draft.Lines[track] = [.. bars];
            draft.Replacements.AddRange(source.Replacements);
            draft.Directives.AddRange(source.Directives);
            inherited = [.. source.Lines.Keys];
        }
        else inherited = [];
        return drafts[draft.Name] = draft;
    }

    private HashSet<string> inherited = [];

    private void ReadLine(Draft section, string line)
    {
        if (MusicLine().Match(line) is not { Success: true } match)
        {
            string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 2 && words[1] == "off")
            {
                section.Lines.Remove(words[0]);
                section.Replacements.RemoveAll(r => r.Track == words[0]);
            }
            else
            {
                // A section's own directives take the place of those it inherited.
                if (words[0] == "play") section.Directives.RemoveAll(d => d.StartsWith("play "));
                section.Directives.Add(line);
            }
            return;
        }

        string track = match.Groups["track"].Value;
        if (track is not "chords" and not "easy" and not "medium" and not "hard" && instruments.All(i => i.Name != track))
            throw new FormatException($"Nobody plays '{track}'");
        List<string> bars = [.. match.Groups["music"].Value.Trim().Trim('|').Split('|').Select(bar => bar.Trim())];
        for (int i = 1; i < bars.Count; i++)
            if (bars[i] == "%") bars[i] = bars[i - 1];

        if (match.Groups["bar"] is { Success: true } bar)
        {
            section.Replacements.Add((track, int.Parse(bar.Value), bars));
            return;
        }
        if (inherited.Remove(track))
        {
            section.Lines.Remove(track);
            section.Replacements.RemoveAll(r => r.Track == track);
        }
        if (section.Lines.TryGetValue(track, out var already)) already.AddRange(bars);
        else section.Lines[track] = bars;
    }

    private Score Arrange(string name, string[] order)
    {
        var sections = new List<Section>();
        var ramps = new List<Ramp>();
        var music = new Dictionary<string, List<string>>(); // one text per bar of the whole song
        int total = order.Sum(part => drafts[part].Bars), bar = 0;
        var lifts = new int[total]; // "up 2": this section sounds two semitones higher than written
        foreach (string part in order)
        {
            Draft draft = drafts[part];
            foreach (var (track, bars) in draft.Lines)
                for (int i = 0; i < draft.Bars; i++) Line(track)[bar + i] = bars[i % bars.Count];
            foreach (var (track, first, bars) in draft.Replacements)
            {
                if (first - 1 + bars.Count > draft.Bars) throw new FormatException($"[{part}] has {draft.Bars} bars, fewer than '{track} {first}:' asks for");
                for (int i = 0; i < bars.Count; i++) Line(track)[bar + first - 1 + i] = bars[i];
            }
            foreach (string[] fade in draft.Directives.Select(d => d.Split(' ', StringSplitOptions.RemoveEmptyEntries)).Where(d => d[0] == "fade"))
            {
                int[] range = fade.Length > 5 ? [.. fade[5].Split('-').Select(int.Parse)] : [1, draft.Bars];
                ramps.Add(new Ramp(fade[1], fade[2], (bar + range[0] - 1) * 4, (bar + range[1]) * 4, Number(fade[3]), Number(fade[4])));
            }
            if (draft.Directives.LastOrDefault(d => d.StartsWith("up ")) is { } lift) Array.Fill(lifts, int.Parse(lift[3..]), bar, draft.Bars);
            sections.Add(new Section(part, bar, draft.Bars, draft.Directives));
            bar += draft.Bars;
        }

        var reader = new BarReader(key, swing, music.GetValueOrDefault("chords") ?? [], lifts);
        var notes = instruments.ToDictionary(i => i.Name, i => reader.Read(i, music.GetValueOrDefault(i.Name) ?? []));
        foreach (Section section in sections)
            foreach (string[] words in section.Directives.Select(d => d.Split(' ', StringSplitOptions.RemoveEmptyEntries)).Where(d => d[0] == "double"))
                Double(section, words[1], words[2], words[3]);
        return new Score
        {
            Name = name,
            Tempo = tempo,
            Instruments = instruments,
            Notes = notes,
            Chords = reader.Chords,
            Ramps = ramps,
            Sections = sections,
            Master = master,
            HandCharts = music.Where(m => m.Key is "easy" or "medium" or "hard").ToDictionary(m => m.Key, m => (IReadOnlyList<string>)m.Value),
        };

        // "double horn violin -12": the horn plays along with the violin, an octave lower; "under" finds a second voice in the chord.
        void Double(Section section, string track, string leader, string interval)
        {
            double start = section.StartBar * 4 - 0.01, end = start + section.Bars * 4;
            var chords = reader.Chords;
            notes[track] = [.. notes[track], .. notes[leader].Where(n => n.Start >= start && n.Start < end).Select(Along)];

            Note Along(Note note)
            {
                double distance = interval == "under" ? chords.Last(c => c.Beat <= note.Start + 0.01).Chord.Under(note.Pitch) - note.Pitch : Number(interval);
                return note with { Pitch = note.Pitch + distance, SlideFrom = note.SlideFrom > 0 ? note.SlideFrom + distance : 0 };
            }
        }

        List<string> Line(string track)
        {
            if (!music.TryGetValue(track, out var bars)) music[track] = bars = [.. Enumerable.Repeat("", total)];
            return bars;
        }
    }

    private static double Number(string text) => double.Parse(text, CultureInfo.InvariantCulture);
}

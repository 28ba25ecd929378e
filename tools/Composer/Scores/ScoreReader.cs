using System.Globalization;
using System.Text.RegularExpressions;
using Vantor.Sound;

namespace Composer.Scores;

/// <summary>Reads a score. content/songs/README.md shows how one is written.</summary>
static partial class ScoreReader
{
    const double Slowest = 30, Fastest = 400;
    const string Head = "Above the first section stand tempo 120, metre 3/4, key C major, level 1 to 5, swing 16 54, colour NAME, "
        + "master WHAT NUMBER, kit NAME, and NAME = INSTRUMENT";

    public static readonly string[] Charts = ["easy", "medium", "hard"];

    [GeneratedRegex(@"^(?<track>\w+)(\s+(?<bar>\d+)(-(?<last>\d+))?)?\s*:\s*(?<music>.*)$")]
    private static partial Regex MusicLine();

    [GeneratedRegex(@"^\[(?<name>\w+) (?<bars>[1-9]\d{0,2})( like (?<model>\w+))?\]$")]
    private static partial Regex SectionLine();

    public static Score Read(string path)
    {
        var sheet = Parse(path);
        if (sheet.Order.Length == 0)
            throw new FormatException($"{path}: The last line is missing, which names the sections in their order: song: verse chorus");
        return Arrange(sheet, Path.GetFileName(Path.GetDirectoryName(Path.GetFullPath(path)))!, sheet.Order, path, sheet.OrderLine);
    }

    /// <summary>Reads a file in which every section is a piece of its own.</summary>
    /// <param name="names">The pieces to read. Without any names, all are read.</param>
    public static IEnumerable<Score> ReadPieces(string path, params string[] names)
    {
        var sheet = Parse(path);
        if (names.Except(sheet.Drafts.Keys).FirstOrDefault() is { } unknown)
            throw new FormatException($"{path}: There is no [{unknown}]. There are {string.Join(", ", sheet.Drafts.Keys.Order())}");
        return (names.Length > 0 ? names.Distinct() : sheet.Drafts.Keys)
            .Select(piece => Arrange(sheet, piece, [piece], path, sheet.Drafts[piece].Line));
    }

    /// <param name="line">
    /// The line that error messages name: the one with the order of the sections, or the one where a single piece begins.
    /// </param>
    static Score Arrange(Sheet sheet, string name, string[] order, string path, int line)
    {
        try { return Arranger.Arrange(sheet, name, order); }
        catch (FormatException error) { throw new FormatException($"{path}:{line}: {error.Message}"); }
    }

    /// <summary>
    /// The largest number that a score may contain. No sound needs a larger one, and calculations with larger ones could lead to NaN.
    /// </summary>
    const double Largest = 100_000;

    public static double Number(string text) =>
        double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) && Math.Abs(number) <= Largest ? number
            : throw new FormatException($"'{text}' should be a number");

    public static int Whole(string text) =>
        int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number
            : throw new FormatException($"'{text}' should be a whole number");

    /// <summary>Returns the number if it is within its limits, and throws otherwise.</summary>
    public static double Within(string name, double value, (double Least, double Most) limits) =>
        value >= limits.Least && value <= limits.Most ? value
            : throw new FormatException(
                FormattableString.Invariant($"{name} goes from {limits.Least} to {limits.Most}, and {value} lies outside"));

    /// <summary>Reads what all songs share, from instruments.txt and grooves.txt beside their folders.</summary>
    static void ReadShelf(Sheet sheet, string path)
    {
        var shelf = Path.GetFullPath(Path.Combine(path, "..", ".."));
        string instruments = Path.Combine(shelf, "instruments.txt"), grooves = Path.Combine(shelf, "grooves.txt");
        if (File.Exists(instruments)) sheet.Shelf = Parse(instruments, new Sheet()).Instruments.ToDictionary(i => i.Name);
        if (File.Exists(grooves)) sheet.Grooves = Parse(grooves, new Sheet()).Drafts;
    }

    static Sheet Parse(string path)
    {
        var sheet = new Sheet();
        ReadShelf(sheet, path);
        Parse(path, sheet);
        if (sheet.Tempo > 0) return sheet;
        throw new FormatException($"{path}: The tempo is missing: write tempo 120 above the first section");
    }

    static Sheet Parse(string path, Sheet sheet)
    {
        Draft? section = null;
        var number = 0;
        foreach (var raw in File.ReadLines(path))
        {
            number++;
            var line = raw.Split("//")[0].Trim();
            if (line.Length == 0) continue;

            try
            {
                if (SectionLine().Match(line) is { Success: true } head)
                {
                    section = Open(sheet, head);
                    section.Line = number;
                }
                else if (line.StartsWith('['))
                    throw new FormatException(
                        $"A section begins with its name and its bars, as in [verse 8] or [verse2 8 like verse], not '{line}'");
                else if (section == null) ReadHead(sheet, line);
                else if (line.StartsWith("song:"))
                {
                    sheet.Order = [.. Words(line)[1..].Select(name => Known("section", name, sheet.Drafts.Keys))];
                    sheet.OrderLine = number;
                }
                else ReadLine(sheet, section, line);
            }
            catch (Exception error) when (error is FormatException or OverflowException or ArgumentException or IndexOutOfRangeException)
            {
                throw new FormatException($"{path}:{number}: {(error is IndexOutOfRangeException ? Unread(line) : error.Message)}");
            }
        }
        return sheet;
    }

    static void ReadHead(Sheet sheet, string line)
    {
        var words = Words(line);
        if (words.Length > 2 && words[1] == "=") AddInstrument(sheet, words[0], words[2], words[3..]);
        else if (words is ["kit", var kit])
        {
            // With "kit room", the song can use the shared instrument room.kick as "kick", and so on.
            string[] drums = [.. sheet.Shelf.Keys.Where(static name => name.Contains('.'))];
            Known("kit", kit, drums.Select(static drum => drum.Split('.')[0]).Distinct());
            foreach (var drum in drums.Where(name => name.StartsWith(kit + ".", StringComparison.Ordinal)))
            {
                var name = drum[(kit.Length + 1)..];
                if (sheet.Instruments.Exists(i => i.Name == name))
                    throw new FormatException($"This kit would replace the {name} above it: write '{line}' first, and then what differs");
                AddInstrument(sheet, name, drum, []);
            }
        }
        else if (words[0] == "tempo")
            sheet.Tempo = Number(words[1]) is >= Slowest and <= Fastest and var tempo ? tempo
                : throw new FormatException($"The tempo goes from {Slowest} to {Fastest} beats a minute, and {words[1]} lies outside");
        else if (words[0] == "metre") sheet.Metre = Metre.Read(words[1]);
        else if (words is ["level", [>= '1' and <= '5' and var level]]) sheet.Level = level - '0';
        else if (words[0] == "key") sheet.Key = MusicalKey.Read(words[1], words[2]);
        else if (words is ["swing", "8" or "16", var share])
            sheet.Swing = new Swing(8 / Number(words[1]), Within("The first one's share", Number(share), (50, 80)) / 100);
        else if (words[0] == "colour") sheet.Colour = Colour.Read(words[1..]);
        else if (words is ["master", var what, var value])
            sheet.Master[Known("master setting", what, Mixing.Mixer.MasterLimits.Keys)] =
                Within(what, Number(value), Mixing.Mixer.MasterLimits[what]);
        else throw new FormatException(Unread(line));
    }

    static string Unread(string line) => $"Can't read '{line}'. {Head}";

    static void AddInstrument(Sheet sheet, string name, string kind, string[] settings)
    {
        Instrument hired = sheet.Shelf.TryGetValue(kind, out var model) ? new(name, model.Kind, model.Settings.With(settings))
            : new(
                name, Known("instrument", kind, [.. Mixing.Mixer.Kinds, .. sheet.Shelf.Keys.Where(static name => !name.Contains('.'))]),
                new InstrumentSettings(settings));
        Mixing.Mixer.Check(hired);
        sheet.Instruments.RemoveAll(i => i.Name == name);
        sheet.Instruments.Add(hired);
    }

    /// <summary>Returns the name if it is a known one. Otherwise throws, with a list of those that are.</summary>
    public static string Known(string kind, string name, IEnumerable<string> all) => all.Contains(name) ? name
        : throw new FormatException($"There is no {kind} \"{name}\". There are {string.Join(", ", all)}");

    static Draft Open(Sheet sheet, Match head)
    {
        var name = head.Groups["name"].Value;
        var bars = int.Parse(head.Groups["bars"].Value);
        if (sheet.Drafts.ContainsKey(name)) throw new FormatException($"There is a section [{name}] already: call this one {name}2, say");
        return sheet.Drafts[name] = head.Groups["model"] is { Success: true } model
            ? new Draft(name, bars, sheet.Drafts[Known("section", model.Value, sheet.Drafts.Keys)])
            : new Draft(name, bars);
    }

    static void ReadLine(Sheet sheet, Draft section, string line)
    {
        if (MusicLine().Match(line) is not { Success: true } match)
        {
            if (Words(line) is [var silent, "off"])
            {
                Known("player or direction", silent,
                    [.. sheet.Instruments.Select(static i => i.Name), "chords", .. Charts, .. Directive.Names]);
                section.Silence(silent);
                section.Forget(silent);
            }
            else if (Words(line) is ["groove", var groove, .. var part])
            {
                if (part.Length > 0) Directive.CheckBars(string.Join(' ', part), section, ranges: 1);
                int[] range = part.Length == 0 ? [1, section.Bars] : [.. part[0].Split('-').Select(int.Parse)];
                var pattern = sheet.Grooves[Known("groove", groove, sheet.Grooves.Keys)];
                section.Follow(pattern, sheet.Instruments.Select(i => i.Name), range[0], range[^1]);
            }
            else
            {
                Directive.Check(Words(line), sheet, section);
                section.Direct(line);
            }
            return;
        }

        var track = match.Groups["track"].Value;
        var player = sheet.Instruments.Find(i => i.Name == track);
        if (track != "chords" && !Charts.Contains(track) && sheet.Instruments.Count > 0 && player == null)
            throw new FormatException(
                $"Nobody plays '{track}'. There are {string.Join(", ", sheet.Instruments.Select(static i => i.Name))}");
        List<string> bars = [.. match.Groups["music"].Value.Trim().Trim('|').Split('|').Select(bar => bar.Trim())];
        for (var i = 1; i < bars.Count; i++)
            if (bars[i] == "%") bars[i] = bars[i - 1];
        foreach (var written in bars)
            if (track == "chords") BarReader.CheckChords(written);
            else if (player != null) BarReader.Check(player, written, sheet.Metre);
            else if (Charts.Contains(track) && written is not "" and not "=")
                _ = Composer.Charts.HandBar.Read(written, 0, sheet.Metre.BeatsPerBar).Count();
        if (match.Groups["bar"] is not { Success: true } bar)
        {
            section.Write(track, bars);
            if (section.Lines[track].Count is var written && written > section.Bars)
                throw new FormatException($"[{section.Name}] has {section.Bars} bars, and {track} {written}: is there a | too many?");
            return;
        }
        Directive.CheckBars(match.Groups["last"] is { Success: true } end ? $"{bar.Value}-{end.Value}" : bar.Value, section, ranges: 1);
        var first = int.Parse(bar.Value);
        // With "bass 5-8:", the written bars are repeated until bar 8 is full.
        if (match.Groups["last"] is { Success: true } last)
            bars = [.. Enumerable.Range(0, int.Parse(last.Value) - first + 1).Select(i => bars[i % bars.Count])];
        if (first - 1 + bars.Count > section.Bars)
            throw new FormatException($"[{section.Name}] has {section.Bars} bars, fewer than '{track} {first}:' asks for");
        section.Replacements.Add((track, first, bars));
    }

    static string[] Words(string line) => line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
}

using Vantor.Sound;

namespace Composer.Scores;

/// <summary>A score as it is written: sections that may be played in any order, or not at all.</summary>
sealed class Sheet
{
    public readonly List<Instrument> Instruments = [];
    public readonly Dictionary<string, double> Master = [];
    public readonly Dictionary<string, Draft> Drafts = [];
    public double Tempo;
    public Metre Metre = Metre.Common;
    public int Level = 3;
    public MusicalKey Key = new(0, []);
    public Colour Colour = Colour.Plain;
    public Swing Swing = new(0.5, 0.5);
    public string[] Order = [];
    public int OrderLine;

    /// <summary>Ready-made instruments and drum patterns that all songs may use.</summary>
    public Dictionary<string, Instrument> Shelf = [];
    public Dictionary<string, Draft> Grooves = [];
}

/// <summary>One section: a line of bars for each track, bars that replace some of these, and directives.</summary>
sealed class Draft(string name, int bars)
{
    public readonly string Name = name;
    public readonly int Bars = bars;
    /// <summary>The line of the file at which the section begins.</summary>
    public int Line;
    public readonly Dictionary<string, List<string>> Lines = [];
    public readonly List<(string Track, int Bar, List<string> Music)> Replacements = [];
    public readonly List<string> Directives = [];
    readonly HashSet<string> inherited = [];

    public Draft(string name, int bars, Draft model) : this(name, bars)
    {
        foreach (var (track, music) in model.Lines) Lines[track] = [.. music];
        // Leaves out replacements of bars that a shorter repeat doesn't have.
        Replacements.AddRange(model.Replacements.Where(r => r.Bar - 1 + r.Music.Count <= bars));
        Directives.AddRange(model.Directives);
        inherited.UnionWith(model.Lines.Keys);
    }

    public void Write(string track, List<string> music)
    {
        if (inherited.Contains(track)) Silence(track);
        if (Lines.TryGetValue(track, out var already)) already.AddRange(music);
        else Lines[track] = music;
    }

    /// <summary>
    /// Copies a drum pattern's lines, but only for instruments that the song has. Later lines of the section replace the copied ones.
    /// </summary>
    public void Follow(Draft groove, IEnumerable<string> band, int first, int last)
    {
        foreach (var track in groove.Lines.Keys.Intersect(band))
        {
            if (first == 1 && last == Bars)
            {
                Silence(track);
                Lines[track] = [.. groove.Lines[track]];
                inherited.Add(track);
            }
            else Replacements.Add(
                (track, first, [.. Enumerable.Range(0, last - first + 1).Select(i => groove.Lines[track][i % groove.Lines[track].Count])]));
        }
    }

    public void Silence(string track)
    {
        inherited.Remove(track);
        Lines.Remove(track);
        Replacements.RemoveAll(r => r.Track == track);
    }

    /// <summary>Removes inherited directives of one kind, as "stop off" or "push off" asks for.</summary>
    public void Forget(string kind) => Directives.RemoveAll(line => line.Split(' ')[0] == kind);

    /// <summary>Adds a directive. If only one of this kind can apply, removes the earlier one, which is usually inherited.</summary>
    public void Direct(string line)
    {
        var words = line.Split(' ');
        // Replaces an earlier directive of this kind: a section has one "play" and one "only", and one phrasing of each kind for each tune.
        var same = words[0] switch { "play" or "only" => 1, "breathe" or "late" or "push" or "upbeat" => 2, _ => 0 };
        if (same > 0) Directives.RemoveAll(old => old.Split(' ').Take(same).SequenceEqual(words.Take(same)));
        Directives.Add(line);
    }
}

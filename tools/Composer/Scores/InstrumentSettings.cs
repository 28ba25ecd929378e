namespace Composer.Scores;

/// <summary>
/// The "name=value" words after an instrument's kind. Reading a setting marks its name as known, so that mistyped names can be reported.
/// </summary>
public sealed class InstrumentSettings
{
    readonly Dictionary<string, string> values = [];
    readonly HashSet<string> known = [];

    public InstrumentSettings(IEnumerable<string> words)
    {
        foreach (var word in words)
        {
            var halves = word.Split('=');
            if (halves.Length != 2) throw new FormatException($"Expected name=value, not '{word}'");
            values[halves[0]] = halves[1];
        }
    }

    /// <summary>Returns a copy of the settings, with those in the given words replaced or added.</summary>
    public InstrumentSettings With(IEnumerable<string> words)
    {
        var changed = new InstrumentSettings(words);
        foreach ((var name, var value) in values) changed.values.TryAdd(name, value);
        return changed;
    }

    public string Text(string name, string otherwise)
    {
        known.Add(name);
        return values.GetValueOrDefault(name, otherwise);
    }

    public double this[string name, double otherwise]
    {
        get
        {
            known.Add(name);
            return values.TryGetValue(name, out var text) ? ScoreReader.Number(text) : otherwise;
        }
    }

    public void RejectUnknown(string owner)
    {
        if (values.Keys.FirstOrDefault(name => !known.Contains(name)) is { } stranger)
            throw new FormatException($"{owner} knows no setting '{stranger}'. There are {string.Join(", ", known)}");
    }
}

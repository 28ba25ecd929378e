namespace Composer.Scores;

/// <summary>Checks directives, which are a score's lines without music, so that a mistake is reported where it stands.</summary>
static class Directive
{
    const int HighestLift = 24; // semitones
    const double Softest = -60, Loudest = 12, Deepest = 20, Highest = 20000; // decibels, hertz

    /// <summary>
    /// The words that follow each directive's name. "who" is an instrument, "who+" are several, "bars" are like "2,4,6-8", "range" is like
    /// "6-8", and what follows a "?" may be left out.
    /// </summary>
    static readonly Dictionary<string, string> forms = new()
    {
        ["play"] = "who+",
        ["calm"] = "",
        ["up"] = "semitones",
        ["fade"] = "all gain|filter|thin number number ? range",
        ["double"] = "who who interval",
        ["counter"] = "who who ? note",
        ["walk"] = "who",
        ["octaves"] = "who",
        ["words"] = "singer syllables",
        ["stop"] = "bar number ? who+",
        ["only"] = "who+ ? bars",
        ["quote"] = "text who ? who",
        ["push"] = "who ? bars",
        ["late"] = "who ? bars",
        ["upbeat"] = "who ? bars",
        ["breathe"] = "who ? bars",
    };

    /// <summary>The names of all directives, each of which can be cancelled with "off".</summary>
    public static IEnumerable<string> Names => forms.Keys;

    public static void Check(string[] words, Sheet sheet, Draft section)
    {
        ScoreReader.Known("direction", words[0], forms.Keys);
        var at = 1;
        var mayEnd = false;
        foreach (var place in forms[words[0]].Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (place == "?") mayEnd = true;
            else if (at == words.Length && mayEnd) break;
            else if (at == words.Length) throw new FormatException($"'{words[0]}' wants more: {forms[words[0]]}");
            else if (place == "who+")
                do if (words[at++] is var name && (name != "/" || words[0] != "play")) CheckWord("who", name, sheet, section);
                while (at < words.Length && !char.IsAsciiDigit(words[at][0]));
            else CheckWord(place, words[at++], sheet, section);
        }

        if (at < words.Length) throw new FormatException($"'{words[0]}' doesn't know what to do with '{words[at]}'");
        if (words[0] == "fade") CheckFade(words);
        if (words[0] == "stop") CheckStop(int.Parse(words[1]) * sheet.Metre.BeatsPerBar, words[2]);
    }

    static void CheckWord(string place, string word, Sheet sheet, Draft section)
    {
        var band = sheet.Instruments.Select(static i => i.Name);
        switch (place)
        {
            case "who": ScoreReader.Known("player", word, band); break;
            case "all": ScoreReader.Known("player", word, [.. band, "all"]); break;
            case "singer":
                ScoreReader.Known("singer", word, sheet.Instruments.Where(static i => i.Kind == "sung").Select(static i => i.Name));
                break;
            case "syllables": Synthesis.Singer.Check(word); break;
            case "gain|filter|thin": ScoreReader.Known("fade", word, place.Split('|')); break;
            case "number": ScoreReader.Number(word); break;
            case "interval": if (word != "under") ScoreReader.Number(word); break;
            case "note": ScoreReader.Within("The middle of a counter melody", ScoreReader.Whole(word), Mixing.Mixer.LimitsOfNotes); break;
            case "semitones":
                if (Math.Abs(ScoreReader.Whole(word)) > HighestLift)
                    throw new FormatException($"'up' goes by {HighestLift} semitones at most, not {word}");
                break;
            case "bar": CheckBars(word, section, ranges: 1, ends: 1); break;
            case "range": CheckBars(word, section, ranges: 1); break;
            case "bars": CheckBars(word, section); break;
        }
    }

    /// <summary>Checks that a text names bars of the section, and that no range ends before it begins.</summary>
    public static void CheckBars(string text, Draft section, int ranges = int.MaxValue, int ends = 2)
    {
        var stretches = text.Split(',');
        foreach (var stretch in stretches)
        {
            int[] bars = [.. stretch.Split('-').Select(static bar => int.TryParse(bar, out var number) ? number : 0)];
            if (stretches.Length > ranges || bars.Length > ends || bars.Contains(0) || bars[0] > bars[^1])
            {
                var advice =
                    ends == 1 ? "is no bar: write 8"
                    : ranges == 1 ? "are no bars: write 5-8"
                    : "are no bars: write 2,4,6-8";
                throw new FormatException($"'{text}' {advice}");
            }
            if (bars[^1] > section.Bars) throw new FormatException($"[{section.Name}] has {section.Bars} bars, and no bar {bars[^1]}");
        }
    }

    static void CheckFade(string[] words)
    {
        (var least, var most, var unit) = words[2] == "gain" ? (Softest, Loudest, "decibels") : (Deepest, Highest, "hertz");
        foreach (var value in words[3..5])
            if (ScoreReader.Number(value) < least || ScoreReader.Number(value) > most)
                throw new FormatException(FormattableString.Invariant(
                    $"'fade {words[1]} {words[2]}' goes from {least} to {most} {unit}, and {value} lies outside"));
    }

    static void CheckStop(double until, string beats)
    {
        if (ScoreReader.Number(beats) <= 0 || ScoreReader.Number(beats) > until)
            throw new FormatException(
                $"'stop' silences the last beats of that bar, and {beats} of them would reach beyond the section's beginning");
    }
}

namespace Composer.Scores;

/// <summary>What a line without music may say, so that a slip of the pen is found where it stands.</summary>
static class Directive
{
    /// <summary>
    /// "who" is somebody in the band, "who+" several, "bars" are "2,4,6-8", and what stands behind a "?" may be left out.
    /// </summary>
    static readonly Dictionary<string, string> forms = new()
    {
        ["play"] = "who+",
        ["calm"] = "",
        ["up"] = "number",
        ["fade"] = "all gain|filter|thin number number ? bars",
        ["double"] = "who who interval",
        ["counter"] = "who who ? number",
        ["walk"] = "who",
        ["octaves"] = "who",
        ["words"] = "who text",
        ["stop"] = "number number ? who+",
        ["only"] = "who+",
        ["quote"] = "text who ? who",
        ["push"] = "who ? bars",
        ["late"] = "who ? bars",
        ["upbeat"] = "who ? bars",
        ["breathe"] = "who ? bars",
    };

    public static void Check(string[] words, Sheet sheet)
    {
        ScoreReader.Known("direction", words[0], forms.Keys);
        string[] form = forms[words[0]].Split(' ', StringSplitOptions.RemoveEmptyEntries),
            band = [.. sheet.Instruments.Select(static i => i.Name)];
        var at = 1;
        var mayEnd = false;
        foreach (var place in form)
        {
            if (place == "?") mayEnd = true;
            else if (at == words.Length && mayEnd) return;
            else if (at == words.Length) throw new FormatException($"'{words[0]}' wants more: {forms[words[0]]}");
            else if (place == "who+")
            {
                foreach (var word in words[at..].Where(static word => word != "/" && !IsBars(word)))
                    ScoreReader.Known("player", word, band);
                return;
            }
            else CheckWord(place, words[at++], band);
        }
        if (at < words.Length) throw new FormatException($"'{words[0]}' doesn't know what to do with '{words[at]}'");
    }

    static void CheckWord(string place, string word, string[] band)
    {
        if (place == "who") ScoreReader.Known("player", word, band);
        else if (place == "all") ScoreReader.Known("player", word, [.. band, "all"]);
        else if (place.Contains('|')) ScoreReader.Known("fade", word, place.Split('|'));
        else if (place == "number" || place == "interval" && word != "under") ScoreReader.Number(word);
        else if (place == "bars" && !IsBars(word)) throw new FormatException($"'{word}' are no bars: write 2,4,6-8");
    }

    static bool IsBars(string word) => word.Split(',', '-').All(static number => int.TryParse(number, out _));
}

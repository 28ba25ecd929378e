using System.Globalization;

namespace Kestrine.Game.Social;

/// <summary>Generates names from two parts, which are stored among the game's texts. The names are the same in every language.</summary>
public sealed class NameGen(LangConfig langConfig)
{
    const string PREFIX_KEY = "namegen-prefix-", SUFFIX_KEY = "namegen-suffix-";

    int maxPrefix = -1, maxSuffix = -1;
    QLRandom? random;

    /// <param name="postfixNumber">The number that follows the name. Negative for none.</param>
    public string GetName(int seed, int postfixNumber = -1)
    {
        random ??= new();
        random.SetSeed(seed);
        var prefix = GetMaxPrefix() < 1 ? null : GetPrefixString(random.Range(0, maxPrefix));
        var suffix = GetMaxSuffix() < 1 ? null : GetSuffixString(random.Range(0, maxSuffix));
        if (string.IsNullOrEmpty(prefix) || string.IsNullOrEmpty(suffix))
            return "Player" + (random.Range(0, 9900) + 100).ToString(CultureInfo.InvariantCulture);
        return prefix + suffix + (postfixNumber < 0 ? "" : postfixNumber.ToString(CultureInfo.InvariantCulture));
    }

    public int GetMaxPrefix() => maxPrefix < 0 ? maxPrefix = GetCount(PREFIX_KEY) : maxPrefix;
    public int GetMaxSuffix() => maxSuffix < 0 ? maxSuffix = GetCount(SUFFIX_KEY) : maxSuffix;
    public string? GetPrefixString(int index) => GetPart(PREFIX_KEY, index);
    public string? GetSuffixString(int index) => GetPart(SUFFIX_KEY, index);

    string? GetPart(string stem, int index) =>
        langConfig.GetTranslationById(stem + index.ToString(CultureInfo.InvariantCulture))?.translations is [var first, ..]
            ? first.value : null;

    /// <summary>Counts the texts whose ids begin with the stem. They are numbered from 0, without gaps.</summary>
    int GetCount(string stem)
    {
        var count = 0;
        while (langConfig.GetTranslationById(stem + count.ToString(CultureInfo.InvariantCulture)) != null) count++;
        return count;
    }
}

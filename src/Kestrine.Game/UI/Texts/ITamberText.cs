namespace Kestrine.Game.UI.Texts;

/// <summary>Shows a text of the game in the player's language: a label, or a text in the scene.</summary>
public interface ITamberText
{
    /// <summary>The id of the text that it shows, or empty. Setting it alone writes nothing.</summary>
    string LocalisedKey { get; set; }

    /// <summary>Shows the text of this key, which is written anew, with these values, when the language changes.</summary>
    /// <param name="isFound">It is one in the player's language. Otherwise a new label looks for that again as it gets its fonts.</param>
    void ShowTextOf(string key, ReadOnlySpan<char> text, CharReplacer? values = null, bool isFound = true);

    /// <summary>Shows what is translated already, or needs no translation. It stays as it is in every language.</summary>
    void SetLocalisedText(ReadOnlySpan<char> text);
}

/// <summary>What a text can be set to. Numbers and texts with values come in buffers, so that setting them allocates nothing.</summary>
public static class TamberTextExtensions
{
    extension(ITamberText text)
    {
        /// <param name="fallback">What is shown without such a text; otherwise that is the id itself.</param>
        public void SetLoc(string id, string? fallback = null) =>
            text.ShowTextOf(id, Lang.Tran(id, fallback), isFound: Lang.HasTran(id));

        public void SetLoc(Translation? entry)
        {
            if (entry is null) text.ClearLoc();
            else text.ShowTextOf(entry.id, Lang.Tran(entry));
        }

        public void SetLoc(TamberLangTranslator? translator)
        {
            if (translator is not null)
            {
                text.ShowTextOf(translator.TranslationId ?? "", translator.Write().Span, translator.Values);
                return;
            }
            text.LocalisedKey = "";
            text.ClearLoc();
        }

        // What follows is no text of a key alone, and stays as it is in every language

        public void SetLoc(LangParamTranslation translation)
        {
            text.LocalisedKey = translation.TranslationId;
            text.SetLoc(translation.Write());
        }

        public void SetLoc(CharArray buffer) => text.SetLocalisedText(buffer.Span);
        public void SetLoc(int value, int padWithZeroesTo = 0) => text.SetLoc(Lang.Number(value, padWithZeroesTo));
        public void SetLoc(uint value, int padWithZeroesTo = 0) => text.SetLoc(Lang.Number(value, padWithZeroesTo));
        public void SetLoc(long value, int padWithZeroesTo = 0) => text.SetLoc(Lang.Number(value, padWithZeroesTo));
        public void SetLoc(float value, int maxDecimalPlaces = 2, int minDecimalPlaces = 0) =>
            text.SetLoc(Lang.Number(value, maxDecimalPlaces, minDecimalPlaces));
        public void SetLocOrdinal(int value) => text.SetLoc(Lang.Ordinal(value));
        public void SetLocPercent(float value, int maxDecimalPlaces = 2, int minDecimalPlaces = 0) =>
            text.SetLoc(Lang.Percent(value, maxDecimalPlaces, minDecimalPlaces));
        public void SetLoc(TimeSpan value, TimeFormat timeFormat = TimeFormat.Friendly) => text.SetLoc(Lang.Timespan(value, timeFormat));
        public void ClearLoc() => text.SetLocalisedText("");
    }
}

namespace Kestrine.Game.UI.Texts;

/// <summary>Shows a text of the game in the player's language: a label, or a text in the scene.</summary>
public interface ITamberText
{
    /// <summary>The id of the text that it shows, or empty. Setting it alone writes nothing.</summary>
    string LocalisedKey { get; set; }

    /// <summary>Shows the text of this key, which is written anew, with these values, when the language changes.</summary>
    /// <param name="isFound">
    /// Whether the text is in the player's language. If not, a new label looks it up again once it is injected.
    /// </param>
    void ShowTextOf(string key, ReadOnlySpan<char> text, CharReplacer? values = null, bool isFound = true);

    /// <summary>Shows a text that is translated already or needs no translation. It stays the same in every language.</summary>
    void SetLocalisedText(ReadOnlySpan<char> text);
}

/// <summary>What a text can be set to. Numbers and texts with values come in buffers, so that setting them allocates nothing.</summary>
public static class TamberTextExtensions
{
    extension(ITamberText text)
    {
        /// <param name="fallback">Shown if there is no text with this id. If null, the id itself is shown.</param>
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

        // The texts below consist of more than a key, and stay the same in every language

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

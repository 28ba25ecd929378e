namespace Kestrine.Game.UI.Texts;

/// <summary>A label, or a text in the scene, that shows the game's texts in the player's language.</summary>
public interface ITamberText
{
    /// <summary>The id of the text to show, or empty. Setting it doesn't change the visible text.</summary>
    string LocalisedKey { get; set; }

    /// <summary>Shows the text with this key and these values. The text is written again when the language changes.</summary>
    /// <param name="isFound">
    /// Whether the text is in the player's language. If not, a new label looks it up again after it is injected.
    /// </param>
    void ShowTextOf(string key, ReadOnlySpan<char> text, CharReplacer? values = null, bool isFound = true);

    /// <summary>Shows a text that is translated already or needs no translation. It stays the same in every language.</summary>
    void SetLocalisedText(ReadOnlySpan<char> text);
}

/// <summary>Sets the content of a text. Numbers and texts with values are passed in buffers, so that nothing is allocated.</summary>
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

        // These methods show a value or a finished text, which stays the same in every language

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

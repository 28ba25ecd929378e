using Vantor.Text;

namespace Kestrine.Game.UI.Texts;

/// <summary>Translates the 3D text on the same object, and updates its text and font when the language changes.</summary>
public sealed class TamberText3D : Component, ITamberText
{
    [Inject(Optional = true)] LocalisedFonts? localisedFonts = null;
    [Inject(Optional = true)] readonly Signal<LocalisationChangedEvent>? localisationChangedListener = null;

    [Authored] WorldText text = null!;
    [Authored] string formatTranslation = "";
    [Authored] bool dontLocalise = false;

    // Authored, so that these fields are copied with the object. Otherwise, a copy of a translated text would take the translation's font
    // for its original one.
    [Authored] Font? originalFont;
    [Authored] Material? originalMaterial;
    [Authored] bool hasOriginals;
    /// <summary>Whether a fixed text is shown instead of the key's text. A fixed text stays the same in every language.</summary>
    [Authored] bool isReady;
    /// <summary>Values for the placeholders in the key's text. They are used again when the language changes.</summary>
    [Authored] CharReplacer? values;

    public bool HasLocalisedKey => formatTranslation != "";
    public string LocalisedKey { get => formatTranslation; set => Follow(value); }
    public bool DontLocalise => dontLocalise;
    public bool HasLocalisationObject => GetTranslationObject is not null;
    public Translation? GetTranslationObject => Lang.IsReady ? Lang.Config.GetTranslationById(formatTranslation) : null;

    [Inject]
    void Listen()
    {
        // A copied text shares the values of its original until it gets its own here.
        values = values is { IsEmpty: false } ? new CharReplacer().Bind(values) : null;

        if (!hasOriginals)
        {
            originalFont = text.Font;
            originalMaterial = text.SharedMaterial;
            hasOriginals = true;
        }

        UpdateFont();
        if (!dontLocalise) Refresh();

        localisationChangedListener?.Add(change =>
        {
            localisedFonts = change.LocalisedFonts;
            UpdateFont();
            Refresh();
        }, this);
    }

    void UpdateFont()
    {
        if (localisedFonts is null) return;
        text.Font = localisedFonts.GetLocalisedFontAsset(originalFont);
        text.SharedMaterial = localisedFonts.GetLocalisedFontMaterial(originalMaterial, originalFont);
    }

    /// <summary>Rewrites the key's text with its values, unless a fixed text is shown by now.</summary>
    public void Refresh()
    {
        if (isReady || GetTranslationObject is not { translations: [var first, ..] } entry) return;
        if (values is { IsEmpty: false }) Draw(TamberLang.GetTranslator(entry).Bind(values).Write().Span);
        else Draw(Lang.HasTran(entry.id) ? Lang.Tran(entry.id) : first.value);
    }

    void ITamberText.ShowTextOf(string key, ReadOnlySpan<char> shown, CharReplacer? newValues, bool isFound)
    {
        Follow(key, newValues);
        Draw(shown);
    }

    public void SetLocalisedText(ReadOnlySpan<char> shown)
    {
        isReady = true;
        Draw(shown);
    }

    void Draw(ReadOnlySpan<char> shown) =>
        text.SetText(LabelDebugging.Texts == LocTextOverrideType.NoOverride ? shown : GetDebugOverriddenText(shown.ToString()));

    /// <summary>Returns what the translators' debug settings show in place of this text.</summary>
    public string GetDebugOverriddenText(string shown) => LabelDebugging.Override(shown, formatTranslation);

    /// <summary>Sets the key and the values of the text that is shown from now on.</summary>
    void Follow(string key, CharReplacer? newValues = null)
    {
        formatTranslation = key;
        isReady = false;
        values?.Clear();
        if (newValues is { IsEmpty: false }) (values ??= new()).Bind(newValues);
    }
}

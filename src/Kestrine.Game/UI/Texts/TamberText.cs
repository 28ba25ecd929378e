using Vantor.Text;

namespace Kestrine.Game.UI.Texts;

/// <summary>
/// A label that translates itself, and updates its text and font when the language changes. <see cref="TamberTextExtensions"/> has the
/// methods that set its content.
/// </summary>
public class TamberText : TextLabel, ITamberText
{
    [Inject(Optional = true)] LocalisedFonts? localisedFonts = null;
    [Inject(Optional = true)] readonly Signal<LocalisationChangedEvent>? localisationChangedListener = null;

    [Authored] string formatTranslation = "";
    [Authored] bool dontLocalise = false;
    [Authored] bool dontLocaliseFont = false;
    // Authored, so that a copy of a translated label starts from the same font as its original.
    [Authored] Font? originalFont;
    [Authored] Material? originalMaterial;
    [Authored] bool hasOriginals;
    /// <summary>Whether the label already shows a translation or a value, which must not be overwritten.</summary>
    [Authored] bool localised;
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
        // A copied label shares the values of its original until it gets its own here.
        values = values is { IsEmpty: false } ? new CharReplacer().Bind(values) : null;
        if (!hasOriginals)
        {
            originalFont = Font;
            originalMaterial = Material;
            hasOriginals = true;
        }
        UpdateFont();
        if (!dontLocalise && !localised)
            Refresh();
        localisationChangedListener?.Add(HandleLocalisationChanged, this);
        if (LabelDebugging.Boxes != LocShowBoxSetting.DontShow) Object.AddMissingComponent<TamberTextDebugOutlineComponent>();
    }

    void HandleLocalisationChanged(LocalisationChangedEvent change)
    {
        localisedFonts = change.LocalisedFonts;
        UpdateFont();
        Refresh();
    }

    // Always starts from the template's font, so that the label gets it back when a language needs no other font.
    void UpdateFont()
    {
        if (localisedFonts is null || dontLocaliseFont) return;
        Font = localisedFonts.GetLocalisedFontAsset(originalFont);
        Material = localisedFonts.GetLocalisedFontMaterial(originalMaterial, originalFont);
    }

    /// <summary>Rewrites the text of the label's key with its values, unless the label shows a fixed text by now.</summary>
    public void Refresh()
    {
        if (isReady || !HasLocalisedKey || !Lang.IsReady) return;
        if (GetTranslationObject is not { } entry)
        {
            Logger.WarnCh("Lang", "There is no text called ", formatTranslation);
            // A text that is already shown tells the player more than the key would.
            if (Text == "") SetText(formatTranslation);
            return;
        }
        if (values is { IsEmpty: false })
            Write(TamberLang.GetTranslator(entry).Bind(values).Write().Span);
        else if (Lang.HasTran(formatTranslation))
            Write(TamberLang.GetTranslator(entry).Write().Span);
        else if (entry.translations is [var first, ..])
            Write(first.value);
    }

    void ITamberText.ShowTextOf(string key, ReadOnlySpan<char> text, CharReplacer? values, bool isFound)
    {
        Follow(key, values);
        Draw(text);
        localised = isFound;
    }

    public void SetLocalisedText(ReadOnlySpan<char> text)
    {
        isReady = true;
        Write(text);
    }

    void Write(ReadOnlySpan<char> text)
    {
        localised = true;
        Draw(text);
    }

    void Draw(ReadOnlySpan<char> text)
    {
        if (LabelDebugging.Texts == LocTextOverrideType.NoOverride) SetText(text);
        else SetText(GetDebugOverriddenText(text.ToString()));
    }

    /// <summary>Returns what the translators' debug settings show in place of this text.</summary>
    public string GetDebugOverriddenText(string text) => LabelDebugging.Override(text, formatTranslation);

    /// <summary>Sets the key and the values of the text that the label shows from now on.</summary>
    void Follow(string key, CharReplacer? values = null)
    {
        formatTranslation = key;
        isReady = false;
        this.values?.Clear();
        if (values is { IsEmpty: false })
            (this.values ??= new()).Bind(values);
    }
}

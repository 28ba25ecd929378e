using Vantor.Text;

namespace Kestrine.Game.UI.Texts;

/// <summary>Gives the text in the scene beside it the player's language and fonts.</summary>
public sealed class TamberText3D : Component
{
    [Inject(Optional = true)] LocalisedFonts? localisedFonts = null;
    [Inject(Optional = true)] readonly Signal<LocalisationChangedEvent>? localisationChangedListener = null;

    [Authored] WorldText text = null!;
    [Authored] string formatTranslation = "";

    Font? originalFont;

    [Inject]
    void OnInject()
    {
        originalFont = text.Font;
        Refresh();
        localisationChangedListener?.Add(change =>
        {
            localisedFonts = change.LocalisedFonts;
            Refresh();
        }, this);
    }

    void Refresh()
    {
        if (localisedFonts is not null)
            text.Font = localisedFonts.GetLocalisedFontAsset(originalFont);
        if (formatTranslation != "" && Lang.IsReady)
            text.Text = Lang.Tran(formatTranslation);
    }

    public void SetLoc(string id)
    {
        formatTranslation = id;
        Refresh();
    }

    public void SetLoc(int value) => SetLoc(Lang.Number(value));

    public void SetLoc(CharArray buffer)
    {
        formatTranslation = "";
        text.SetText(buffer.Span);
    }
}

namespace Kestrine.Game.UI.Popups;

/// <summary>Asks for a popup with a title, a text and a way to close it.</summary>
public readonly record struct ShowPopupEvent(
    VantorAsset? PrefabAsset, Translation? TranslationTitle, Translation? TranslationDescription, Action? OnAcknowledged = null,
    bool DisableBlurBackground = false);

/// <summary>Asks for a popup with up to three buttons. Texts can be plain or translators.</summary>
public record struct ShowPopupWithButtonsEvent
{
    public VantorAsset? PrefabAsset;
    public string? Title, Description;
    public TamberLangTranslator? TitleLoc, DescriptionLoc;
    public string? ButtonA;
    public TamberLangTranslator? ButtonALoc;
    public Action? ActionA;
    public bool ActionAAfterClose;
    public string? ButtonB;
    public TamberLangTranslator? ButtonBLoc;
    public Action? ActionB;
    public bool ActionBAfterClose;
    public string? ButtonC;
    public TamberLangTranslator? ButtonCLoc;
    public Action? ActionC;
    public bool ActionCAfterClose;
    /// <summary>Called when the popup begins to close, however the player leaves it.</summary>
    public Action? OnClose;
    public bool DisableBlurBackground;
    public string? AnalayticsTrackingName;
    public int ErrorCode;
    public bool DisableBackButton;

    /// <summary>Tells the player what didn't work, by a text's id.</summary>
    public static ShowPopupWithButtonsEvent Apology(string textId) => new()
    {
        TitleLoc = TamberLang.GetTranslator("sorry"), DescriptionLoc = TamberLang.GetTranslator(textId),
        ButtonALoc = TamberLang.GetTranslator("ok"),
        // The popup may open before the screen below it, and there would be nothing to blur.
        DisableBlurBackground = true,
    };

    /// <summary>
    /// Tells the player in which folder something was saved. Copies its path to the clipboard, since this machine can't open the folder by
    /// itself.
    /// </summary>
    public static ShowPopupWithButtonsEvent WithCopiedPath(string titleId, string folder)
    {
        Clipboard.Text = folder;
        return new()
        {
            TitleLoc = TamberLang.GetTranslator(titleId), ButtonALoc = TamberLang.GetTranslator("ok"),
            DescriptionLoc = TamberLang.GetTranslator("support-report-copied").Bind("folder", folder).Bind("new-line", "\n"),
        };
    }
}

/// <summary>Asks for the information dialog with a configured text.</summary>
public readonly record struct ShowInfoPopup(PopupText PopupText);

namespace Kestrine.Game.UI.Popups;

/// <summary>Requests a popup with a title, a text and a way to close it.</summary>
public readonly record struct ShowPopupEvent(
    VantorAsset? PrefabAsset, Translation? TranslationTitle, Translation? TranslationDescription, Action? OnAcknowledged = null,
    bool DisableBlurBackground = false);

/// <summary>Requests a popup with up to three buttons. Each text is a plain string or a translator.</summary>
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

    /// <summary>Creates a popup that apologises for something that didn't work, with the text that has this id.</summary>
    public static ShowPopupWithButtonsEvent Apology(string textId) => new()
    {
        TitleLoc = TamberLang.GetTranslator("sorry"), DescriptionLoc = TamberLang.GetTranslator(textId),
        ButtonALoc = TamberLang.GetTranslator("ok"),
        // No blurred background, since the popup may open before there is a screen below it.
        DisableBlurBackground = true,
    };

    /// <summary>
    /// Tells the player in which folder something was saved. Copies the folder's path to the clipboard, since this machine can't open the
    /// folder by itself.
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

/// <summary>Requests the information dialog with a configured text.</summary>
public readonly record struct ShowInfoPopup(PopupText PopupText);

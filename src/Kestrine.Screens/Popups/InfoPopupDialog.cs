namespace Kestrine.Screens.Popups;

/// <summary>Shows a text that the player only has to close.</summary>
public sealed class InfoPopupDialog : UIDialog
{
    [Authored] TamberText titleLabel = null!;
    [Authored] TamberText textLabel = null!;
    [Authored] UIButtonText? okButton = null;
    [Authored] UIButton[] closeButtons = [];

    [Inject]
    void Listen() => AddExits(OnClose, closeButtons);

    public void Setup(Translation? title, Translation? text)
    {
        titleLabel.SetLoc(title);
        textLabel.SetLoc(text);
        if (okButton) okButton.SetLoc("ok");
    }

    /// <summary>Shows texts with bound values.</summary>
    public void SetupBound(TamberLangTranslator title, TamberLangTranslator text, string buttonId)
    {
        titleLabel.SetLoc(title);
        textLabel.SetLoc(text);
        if (okButton) okButton.SetLoc(buttonId);
    }

    /// <summary>Shows a message that was written to the player, and isn't translated.</summary>
    public void SetupMessage(string titleId, string message)
    {
        titleLabel.SetLoc(titleId);
        textLabel.SetLocalisedText(message);
        if (okButton) okButton.SetLoc("ok");
    }

    public void OnClose() => TryClose();
}

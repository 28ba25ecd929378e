namespace Kestrine.Screens.Popups;

/// <summary>Shows a title and a text, with buttons that close the dialog.</summary>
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

    /// <summary>Shows texts whose placeholders have already been filled in.</summary>
    public void SetupBound(TamberLangTranslator title, TamberLangTranslator text, string buttonId)
    {
        titleLabel.SetLoc(title);
        textLabel.SetLoc(text);
        if (okButton) okButton.SetLoc(buttonId);
    }

    /// <summary>Shows a message as it was written, without translating it.</summary>
    public void SetupMessage(string titleId, string message)
    {
        titleLabel.SetLoc(titleId);
        textLabel.SetLocalisedText(message);
        if (okButton) okButton.SetLoc("ok");
    }

    public void OnClose() => TryClose();
}

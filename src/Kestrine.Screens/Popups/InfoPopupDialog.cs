namespace Kestrine.Screens.Popups;

/// <summary>Says something, and is closed.</summary>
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

    /// <summary>For texts with something in them.</summary>
    public void SetupBound(TamberLangTranslator title, TamberLangTranslator text, string buttonId)
    {
        titleLabel.SetLoc(title);
        textLabel.SetLoc(text);
        if (okButton) okButton.SetLoc(buttonId);
    }

    /// <summary>For what somebody has written to the player.</summary>
    public void SetupMessage(string titleId, string message)
    {
        titleLabel.SetLoc(titleId);
        textLabel.SetLocalisedText(message);
        if (okButton) okButton.SetLoc("ok");
    }

    public void OnClose() => TryClose();
}

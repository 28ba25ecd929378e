namespace Kestrine.Screens.Popups;

/// <summary>Says something, and is closed.</summary>
public sealed class InfoPopupDialog : UIDialog
{
    [Authored] TamberText titleLabel = null!;
    [Authored] TamberText textLabel = null!;
    [Authored] UIButton[] closeButtons = [];

    [Inject]
    void Listen() => AddExits(OnClose, closeButtons);

    public void Setup(Translation? title, Translation? text)
    {
        titleLabel.SetLoc(title);
        textLabel.SetLoc(text);
    }

    /// <summary>For texts with something in them.</summary>
    public void SetupBound(TamberLangTranslator title, TamberLangTranslator text)
    {
        titleLabel.SetLoc(title);
        textLabel.SetLoc(text);
    }

    /// <summary>For what somebody has written to the player.</summary>
    public void SetupMessage(string titleId, string message)
    {
        titleLabel.SetLoc(titleId);
        textLabel.SetLocalisedText(message);
    }

    void OnClose() => Close();
}

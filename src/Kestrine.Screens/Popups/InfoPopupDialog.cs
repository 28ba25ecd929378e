namespace Kestrine.Screens.Popups;

/// <summary>Says something, and is closed.</summary>
public sealed class InfoPopupDialog : UIDialog
{
    [Authored] TamberText titleLabel = null!;
    [Authored] TamberText textLabel = null!;
    [Authored] UIButton[] closeButtons = [];

    [Inject]
    void PostInject()
    {
        foreach (var button in closeButtons)
            button.AddListener(OnClose);
    }

    public void Setup(Translation? title, Translation? text)
    {
        titleLabel.SetLoc(title);
        textLabel.SetLoc(text);
    }

    void OnClose() => Close();
}

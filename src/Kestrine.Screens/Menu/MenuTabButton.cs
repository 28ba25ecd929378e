namespace Kestrine.Screens.Menu;

/// <summary>One tab of the menu bar. The open one rises.</summary>
public sealed class MenuTabButton : UIElement
{
    [Authored] MainMenuModel.Tab tab = MainMenuModel.Tab.None;
    [Authored] string titleLoc = "";
    [Authored] TamberText titleLabel = null!;
    [Authored] Image[] icons = [];
    [Authored] Sprite iconSprite = null!;
    [Authored] UIToggle uiToggle = null!;
    [Authored] ToggleGroup? toggleGroup = null;

    public MainMenuModel.Tab Tab => tab;
    public bool IsOn { get => uiToggle.IsOn; set => uiToggle.IsOn = value; }
    public UIRect TabIcon => icons[0].Object.Rect!;

    public void Setup(Action onSelected, bool isOn)
    {
        uiToggle.IsOn = isOn;
        titleLabel.SetLoc(TamberLang.GetTranslator(titleLoc));
        foreach (var icon in icons) icon.Sprite = iconSprite;
        uiToggle.SetGroup(toggleGroup);
        uiToggle.AddToggleChangedEvent(change =>
        {
            if (change is { LastOn: false, NowOn: true }) onSelected();
        });
    }

    public void EnableRooster(bool enabled, int count) => uiToggle.EnableNewRooster(enabled, count);
}

namespace Kestrine.Screens.Menu;

public enum MenuTabLook { Off, On, Locked, Claimable }

public sealed class MenuTabButtonState : TypedFlowMultiToggle<MenuTabLook>;

/// <summary>
/// A tab of the menu bar, or of a page. The open tab rises, a tab with something to claim glows, and a locked tab has a lock.
/// </summary>
public sealed class MenuTabButton : UIElement
{
    [Authored] MainMenuModel.Tab tab = MainMenuModel.Tab.None;
    [Authored] string titleLoc = "";
    [Authored] TamberText titleLabel = null!;
    [Authored] Image[] icons = [];
    [Authored] Sprite? iconSprite = null;
    [Authored] UIToggle uiToggle = null!;
    [Authored] ToggleGroup? toggleGroup = null;
    [Authored] MenuTabButtonState states = null!;

    bool isLocked, isClaimable;

    public MainMenuModel.Tab Tab => tab;
    public bool IsOn { get => uiToggle.IsOn; set => uiToggle.IsOn = value; }
    public UIRect TabIcon => icons[0].Object.Rect!;

    public void Setup(Action onSelected, bool isOn, bool isLocked = false, bool isClaimable = false)
    {
        uiToggle.IsOn = isOn;
        SetLook(isLocked, isClaimable);
        titleLabel.SetLoc(TamberLang.GetTranslator(titleLoc));
        foreach (var icon in icons) icon.TrySetSprite(iconSprite);
        uiToggle.SetGroup(toggleGroup);
        uiToggle.AddToggleChangedEvent(change =>
        {
            ShowLook(change.NowOn);
            if (change is { LastOn: false, NowOn: true }) onSelected();
        });
    }

    /// <summary>Sets the tab's look. A locked tab can still be tapped, to read what unlocks it.</summary>
    public void SetLook(bool isLocked, bool isClaimable)
    {
        this.isLocked = isLocked;
        this.isClaimable = isClaimable;
        ShowLook(IsOn);
    }

    public void SetClaimable(bool claimable) => SetLook(isLocked, claimable);

    void ShowLook(bool isOn)
    {
        states[MenuTabLook.On] = isOn;
        states[MenuTabLook.Off] = !isOn;
        states[MenuTabLook.Locked] = isLocked;
        states[MenuTabLook.Claimable] = isClaimable && !isOn;
    }

    public void EnableRooster(bool enabled, int count) => uiToggle.EnableNewRooster(enabled, count);
}

/*
 * Reports presses of the console's menu buttons and passes the open menu back to them. On creation
 * the toolbar subscribes to the authored buttons and, if it has a template, copies it for menus
 * that none of them covers. A press runs from the button through the toolbar to OnToolbarChanged,
 * and changes no button by itself. The open menu arrives later through UpdateState, which sets
 * IsActive, and a button subclass can turn that into a colour.
 */
namespace Quillon.UI.Console.Window;

/// <summary>Shows a button for each of the console's menus. Some buttons are authored, the others are copies of a template.</summary>
public sealed class ZephConsoleUIToolbar : Component
{
    [Authored] ZephConsoleUIToolbarButton[] premadeToolbarButtons = [];
    [Authored] ZephConsoleUIToolbarButton? toolbarButtonPrefab;

    readonly Dictionary<ConsoleMenu, ZephConsoleUIToolbarButton> createdToolbarButtons = [];
    /// <summary>
    /// The menu last given to UpdateState. Null, also the starting value, means that none is open.
    /// </summary>
    ConsoleMenu? currentConsoleMenu;

    public event Action<ConsoleMenu?>? OnToolbarChanged;

    protected override void OnCreated()
    {
        foreach (var button in premadeToolbarButtons) button.OnButton += OnButton;
        if (!toolbarButtonPrefab) return;
        foreach (var menu in Enum.GetValues<ConsoleMenu>())
        {
            // A menu with an authored button gets no copy, so it isn't offered twice.
            if (premadeToolbarButtons.Any(button => button.ConsoleMenuType == menu)) continue;
            var created = toolbarButtonPrefab.Object.Instantiate(toolbarButtonPrefab.Object.Parent);
            created.Name = menu + "_Toolbar";
            created.Active = true;
            var button = created.Get<ZephConsoleUIToolbarButton>()!;
            button.Setup(menu);
            button.OnButton += OnButton;
            createdToolbarButtons.Add(menu, button);
        }
    }

    void OnButton(ConsoleMenu menu) => OnToolbarChanged?.Invoke(menu);

    public void UpdateState(ZephConsoleState state)
    {
        if (state.CurrentConsoleMenu == currentConsoleMenu) return;
        currentConsoleMenu = state.CurrentConsoleMenu;
        foreach (var (menu, button) in createdToolbarButtons) button.IsActive = menu == currentConsoleMenu;
        foreach (var button in premadeToolbarButtons) button.IsActive = false;
    }
}

public class ZephConsoleUIToolbarButton : Component
{
    [Authored] protected Button button = null!;
    [Authored] ConsoleMenu menuType;
    [Authored] TextLabel? label;

    public event Action<ConsoleMenu>? OnButton;

    public ConsoleMenu ConsoleMenuType => menuType;

    public bool IsActive
    {
        get;
        set
        {
            field = value;
            IsActiveChanged();
        }
    }

    protected override void OnCreated()
    {
        // The menu is read at the press, not now, so a later Setup also changes what the button
        // reports.
        button.Clicked += () => OnButton?.Invoke(menuType);
        Setup(menuType);
    }

    public void Setup(ConsoleMenu menuType)
    {
        this.menuType = menuType;
        if (label) label.Text = menuType.ToString().ToUpperInvariant();
    }

    protected virtual void IsActiveChanged() { }
}

public sealed class ZephConsoleUIToolbarButtonColor : ZephConsoleUIToolbarButton
{
    [Authored] Image? imageToColor;
    [Authored] Color activeColor = ZephConsoleUIMenuButton.Lit;
    [Authored] Color inactiveColor = Color.White;

    protected override void OnCreated()
    {
        base.OnCreated();
        // Paints the starting colour, since UpdateState returns early while no menu has been
        // opened and so sets no IsActive.
        IsActiveChanged();
    }

    protected override void IsActiveChanged()
    {
        if (imageToColor) imageToColor.Color = IsActive ? activeColor : inactiveColor;
    }
}

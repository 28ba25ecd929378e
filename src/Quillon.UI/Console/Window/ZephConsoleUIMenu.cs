namespace Quillon.UI.Console.Window;

/// <summary>Shows the entries of the open menu: channels and levels on small buttons, all others on large ones.</summary>
public sealed class ZephConsoleUIMenuController : Component
{
    /// <summary>The prefabs of the menus, which are inactive in the template.</summary>
    [Authored] ZephConsoleUIMenu? smallButtonMenuPrefab, largeButtonMenuPrefab;

    ConsoleMenu? currentConsoleMenu;
    ZephConsoleUIMenu? loadedMenu;

    public event Action<ZephConsoleStateMenuItem>? OnMenuItemSelected;

    public void SetState(ZephConsoleState state)
    {
        if (state.CurrentConsoleMenu == currentConsoleMenu)
        {
            if (loadedMenu) loadedMenu.Refresh(state.Menu);
            return;
        }

        currentConsoleMenu = state.CurrentConsoleMenu;
        if (loadedMenu) loadedMenu.Object.Destroy();
        loadedMenu = null;

        var prefab = currentConsoleMenu switch
        {
            ConsoleMenu.Channels or ConsoleMenu.Levels => smallButtonMenuPrefab,
            ConsoleMenu.Menu => largeButtonMenuPrefab,
            _ => null,
        };
        if (!prefab) return;

        var menu = prefab.Object.Instantiate(prefab.Object.Parent);
        menu.Active = true;
        loadedMenu = menu.Get<ZephConsoleUIMenu>()!;
        loadedMenu.Refresh(state.Menu);
        loadedMenu.OnMenuItemSelected += item => OnMenuItemSelected?.Invoke(item);
    }

    public void MenuRemoved()
    {
        if (loadedMenu) loadedMenu.MenuRemoved();
    }
}

/// <summary>The buttons of a menu. Unused ones are kept for the next page.</summary>
public sealed class ZephConsoleUIMenu : Component
{
    [Authored] ZephConsoleUIMenuButton buttonPrefab = null!;
    [Authored] ZephConsoleUIMenuButton? toggleButtonPrefab, folderButtonPrefab;

    readonly List<(ZephConsoleStateMenuItem.VisualType Visual, ZephConsoleUIMenuButton Button)> loadedButtons = [];
    readonly Dictionary<ZephConsoleStateMenuItem.VisualType, Queue<ZephConsoleUIMenuButton>> cachedButtons = [];

    public event Action<ZephConsoleStateMenuItem>? OnMenuItemSelected;

    public void Refresh(ZephConsoleStateMenuItem[]? items)
    {
        foreach (var (visual, button) in loadedButtons)
        {
            button.SetActive(false);
            button.ClearMenuItemLink();
            GetCached(visual).Enqueue(button);
        }
        loadedButtons.Clear();

        foreach (var item in items ?? [])
        {
            var button = GetCached(item.Visual).TryDequeue(out var cached) ? cached : Create(item.Visual);
            loadedButtons.Add((item.Visual, button));
            button.SetActive(true);
            // The button is moved to the end, so that the buttons are in the order of the entries.
            button.Object.SiblingIndex = int.MaxValue;
            button.Setup(item);
        }
    }

    public void MenuRemoved()
    {
        foreach (var (_, button) in loadedButtons) button.ClearMenuItemLink();
    }

    Queue<ZephConsoleUIMenuButton> GetCached(ZephConsoleStateMenuItem.VisualType visual) =>
        cachedButtons.TryGetValue(visual, out var cached) ? cached : cachedButtons[visual] = new();

    ZephConsoleUIMenuButton Create(ZephConsoleStateMenuItem.VisualType visual)
    {
        var prefab = visual switch
        {
            ZephConsoleStateMenuItem.VisualType.Toggle => toggleButtonPrefab,
            ZephConsoleStateMenuItem.VisualType.Folder or ZephConsoleStateMenuItem.VisualType.ParentFolder => folderButtonPrefab,
            _ => null,
        };
        if (!prefab) prefab = buttonPrefab;
        var button = prefab.Object.Instantiate(prefab.Object.Parent).Get<ZephConsoleUIMenuButton>()!;
        button.OnButton += item => OnMenuItemSelected?.Invoke(item);
        return button;
    }
}

public sealed class ZephConsoleUIMenuButton : Component
{
    public static readonly Color Lit = new(1, 235 / 255f, 4 / 255f);

    [Authored] Button button = null!;
    [Authored] TextLabel[] labels = [];

    public event Action<ZephConsoleStateMenuItem>? OnButton;
    public event Action? OnRefreshVisuals;

    public ZephConsoleStateMenuItem MenuItem { get; private set; }
    public bool ToggleValue => MenuItem.ToggleValue;
    public Button Button => button;

    protected override void OnCreated() => button.Clicked += () => OnButton?.Invoke(MenuItem);

    public void Setup(ZephConsoleStateMenuItem item)
    {
        MenuItem = item;
        foreach (var label in labels) label.Text = item.Text;
        OnRefreshVisuals?.Invoke();
    }

    public void SetActive(bool active) => Object.Active = active;
    /// <summary>Releases the menu item, so that removed menus can be garbage-collected.</summary>
    public void ClearMenuItemLink() => MenuItem = MenuItem with { MenuItem = null };
}

/// <summary>A part of a menu button that shows whether the button is ticked.</summary>
public abstract class ZephConsoleUIMenuButtonVisual : Component
{
    /// <summary>The button whose state is shown. Null for the one on the same object.</summary>
    [Authored] protected ZephConsoleUIMenuButton? menuButton;

    protected override void OnCreated()
    {
        if (!menuButton) menuButton = Get<ZephConsoleUIMenuButton>()!;
        menuButton.OnRefreshVisuals += () => Show(menuButton.ToggleValue);
        Show(menuButton.ToggleValue);
    }

    protected abstract void Show(bool isOn);
}

public sealed class ZephConsoleUIMenuButtonActivator : ZephConsoleUIMenuButtonVisual
{
    [Authored] SceneObject[] turnOn = [], turnOff = [];

    protected override void Show(bool isOn)
    {
        foreach (var o in turnOn) o.Active = isOn;
        foreach (var o in turnOff) o.Active = !isOn;
    }
}

public sealed class ZephConsoleUIMenuButtonColorer : ZephConsoleUIMenuButtonVisual
{
    [Authored] Image[] imagesToColor = [];
    [Authored] Color activeColor = ZephConsoleUIMenuButton.Lit;
    [Authored] Color inactiveColor = Color.White;

    protected override void Show(bool isOn)
    {
        foreach (var image in imagesToColor) image.Color = isOn ? activeColor : inactiveColor;
    }
}

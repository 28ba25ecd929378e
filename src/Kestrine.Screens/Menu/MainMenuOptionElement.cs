namespace Kestrine.Screens.Menu;

/// <summary>An option of a list in the menus. While the option isn't chosen, a badge shows whether it leads to something new.</summary>
public sealed class MainMenuOptionElement : Component
{
    [Authored] Image img = null!;
    [Authored] Toggle toggle = null!;
    [Authored] Rooster? rooster = null;

    Action? onToggled;
    Func<bool>? checkRooster;

    public bool Toggled { get => toggle.IsOn; set => toggle.IsOn = value; }

    protected override void OnCreated() => toggle.Changed += isOn =>
    {
        RefreshRooster();
        if (isOn) onToggled?.Invoke();
    };

    /// <param name="onToggled">Called whenever the option is chosen from now on.</param>
    /// <param name="checkRooster">Returns whether the option leads to something new, which a badge then shows.</param>
    public void Setup(Sprite? sprite, Action? onToggled, bool toggled, Func<bool>? checkRooster = null)
    {
        this.onToggled = null;
        toggle.IsOn = toggled;
        this.onToggled = onToggled;
        this.checkRooster = checkRooster;
        img.Sprite = sprite;
        RefreshRooster();
    }

    void RefreshRooster()
    {
        if (rooster && checkRooster != null) rooster.SetAlertRooster(checkRooster() && !Toggled, 0);
    }
}

namespace Kestrine.Screens.Menu;

/// <summary>One choice of a list in the menus. While another is open, it says whether something waits there.</summary>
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

    /// <param name="onToggled">Whenever it is chosen from now on.</param>
    /// <param name="checkRooster">Whether something waits there.</param>
    public void Setup(Sprite? sprite, Action? onToggled, bool toggled, Func<bool>? checkRooster = null)
    {
        this.onToggled = null;
        toggle.IsOn = toggled;
        (this.onToggled, this.checkRooster) = (onToggled, checkRooster);
        img.Sprite = sprite;
        RefreshRooster();
    }

    void RefreshRooster()
    {
        if (rooster && checkRooster != null) rooster.SetAlertRooster(checkRooster() && !Toggled, 0);
    }
}

namespace Kestrine.Game.UI.Controls;

/// <summary>Lets so many of its toggles be on. While they are, the others wait.</summary>
public sealed class MultiToggleGroup : Component
{
    [Authored] int maxActive = 1;
    /// <summary>Those that its template has; others can be added.</summary>
    [Authored] Toggle[] toggles = [];

    public event Action<Toggle>? OnToggleChange;

    public IReadOnlyList<Toggle> GetSelected() => Array.FindAll(toggles, static toggle => toggle.IsOn);

    protected override void OnCreated()
    {
        foreach (var toggle in toggles) Watch(toggle);
    }

    public void AddToggle(Toggle toggle)
    {
        if (toggles.Contains(toggle)) return;
        toggles = [.. toggles, toggle];
        Watch(toggle);
    }

    void Watch(Toggle toggle)
    {
        toggle.IsOn = false;
        toggle.Changed += _ => HandleChange(toggle);
    }

    void HandleChange(Toggle changed)
    {
        var active = GetSelected().Count;
        if (changed.IsOn && active > maxActive)
        {
            changed.IsOn = false;
            return;
        }
        foreach (var toggle in toggles)
            if (!toggle.IsOn) toggle.Interactable = active < maxActive;
        OnToggleChange?.Invoke(changed);
    }
}

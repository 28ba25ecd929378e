namespace Kestrine.Game.UI.Controls;

/// <summary>Lets so many of its toggles be on. While they are, the others wait.</summary>
public sealed class MultiToggleGroup : Component
{
    readonly List<Toggle> toggles = [];

    [Authored] int maxActive = 1;

    public event Action<Toggle>? OnToggleChange;

    public IReadOnlyList<Toggle> GetSelected() => toggles.FindAll(static toggle => toggle.IsOn);

    public void AddToggle(Toggle toggle)
    {
        if (toggles.Contains(toggle)) return;
        toggle.IsOn = false;
        toggle.Changed += _ => HandleChange(toggle);
        toggles.Add(toggle);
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

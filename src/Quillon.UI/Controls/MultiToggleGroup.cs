namespace Quillon.UI.Controls;

/// <summary>Limits how many of its toggles can be on. When the limit is reached, the toggles that are off are disabled.</summary>
public sealed class MultiToggleGroup : Component
{
    [Authored] int maxActive = 1;
    /// <summary>The group's toggles. Whether each is on at first depends on the template.</summary>
    [Authored] Toggle[] toggles = [];

    readonly List<Toggle> added = [];

    public event Action<Toggle>? OnToggleChange;

    public IReadOnlyList<Toggle> GetSelected() => [.. All.Where(static toggle => toggle.IsOn)];

    IEnumerable<Toggle> All => toggles.Concat(added);

    protected override void OnCreated()
    {
        foreach (var toggle in toggles) Watch(toggle);
    }

    public void AddToggle(Toggle toggle)
    {
        if (All.Contains(toggle)) return;
        toggle.IsOn = false;
        added.Add(toggle);
        Watch(toggle);
    }

    void Watch(Toggle toggle) => toggle.Changed += _ => HandleChange(toggle);

    void HandleChange(Toggle changed)
    {
        var active = GetSelected().Count;
        if (changed.IsOn && active > maxActive)
        {
            changed.IsOn = false;
            return;
        }
        foreach (var toggle in All)
            if (!toggle.IsOn) toggle.Interactable = active < maxActive;
        OnToggleChange?.Invoke(changed);
    }
}

namespace Vantor.UI;

/// <summary>A group of toggles of which at most one is on.</summary>
public sealed class ToggleGroup : Component
{
    /// <summary>The group's active toggles.</summary>
    readonly List<Toggle> toggles = [];

    /// <summary>Whether the toggle that is on can be switched off, so that none is on.</summary>
    [Authored] public bool AllowNone { get; set; }

    internal void Add(Toggle toggle)
    {
        if (toggles.Contains(toggle)) return;
        toggles.Add(toggle);
        if (toggle.IsOn) SwitchOthersOff(toggle);
    }

    internal void Remove(Toggle toggle) => toggles.Remove(toggle);

    internal bool Holds(Toggle toggle) => !AllowNone && toggle.IsOn && toggles.Contains(toggle);

    internal void SwitchOthersOff(Toggle on)
    {
        for (var i = toggles.Count - 1; i >= 0; i--)
        {
            if (i < toggles.Count && toggles[i] != on) toggles[i].GiveWay();
        }
    }
}

namespace Kestrine.Game.UI.Controls;

/// <summary>Sets which tab is open at first.</summary>
public sealed class DefaultTab : Component
{
    [Authored] Toggle? defaultTab = null;
    [Authored] bool activateOnAwake = false, activateOnStart = true, activateOnEnable = false;

    protected override void OnCreated() => Activate(activateOnAwake);
    protected override void OnStarted() => Activate(activateOnStart);
    protected override void OnEnabled() => Activate(activateOnEnable);

    void Activate(bool now)
    {
        if (now && defaultTab)
            defaultTab.IsOn = true;
    }
}

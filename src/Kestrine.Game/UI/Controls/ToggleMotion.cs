namespace Kestrine.Game.UI.Controls;

/// <summary>Plays an animation forwards when a toggle goes on, and backwards when it goes off.</summary>
public sealed class ToggleMotion : Component
{
    [Authored] Toggle toggle = null!;
    [Authored] FlowMotion on = null!;

    protected override void OnCreated() => toggle.Changed += Play;

    protected override void OnStarted()
    {
        on.Create(false);
        if (toggle.IsOn)
            on.SetPosition(on.Duration);
        else
            on.Prepare();
    }

    void Play(bool isOn)
    {
        if (isOn)
            on.PlayForward();
        else
            on.PlayBackwards();
    }
}

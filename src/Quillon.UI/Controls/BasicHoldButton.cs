namespace Quillon.UI.Controls;

/// <summary>A short press, or one that repeats for as long as it is held.</summary>
public sealed class BasicHoldButton : Component, IPointerDown, IPointerUp
{
    const double HoldTime = 0.5;

    double? timer;
    bool hold;

    public Action? ButtonPress, ButtonHold;

    public void OnPointerDown(PointerEvent e) => timer = Time.Now;

    protected override void OnUpdate()
    {
        if (timer is not { } start || Time.Now - start <= HoldTime) return;
        ButtonHold?.Invoke();
        timer = Time.Now;
        hold = true;
    }

    public void OnPointerUp(PointerEvent e)
    {
        if (!hold)
            ButtonPress?.Invoke();
        hold = false;
        timer = null;
    }
}

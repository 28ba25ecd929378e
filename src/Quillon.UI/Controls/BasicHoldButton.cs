namespace Quillon.UI.Controls;

/// <summary>
/// A button for short presses and long ones. While it is held, it repeats the action for long presses. Other fingers are ignored until the
/// first one is lifted.
/// </summary>
public sealed class BasicHoldButton : Component, IPointerDown, IPointerUp
{
    const double HoldTime = 0.5;

    int? finger;
    double timer;
    bool hold;

    public Action? ButtonPress, ButtonHold;

    public void OnPointerDown(PointerEvent e)
    {
        if (finger is not null) return;
        finger = e.Id;
        timer = Time.Now;
        hold = false;
    }

    protected override void OnUpdate()
    {
        if (finger is null || Time.Now - timer <= HoldTime) return;
        ButtonHold?.Invoke();
        timer = Time.Now;
        hold = true;
    }

    public void OnPointerUp(PointerEvent e)
    {
        if (finger != e.Id) return;
        finger = null;
        if (!hold)
            ButtonPress?.Invoke();
    }

    protected override void OnDisabled() => finger = null;
}

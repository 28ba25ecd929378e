namespace Kestrine.Workshop.Controls;

/// <summary>A round button that can be dragged anywhere. A tap shows or hides the panels that belong to it.</summary>
public class ToolWidget : Component, IPointerDown, IPointerClick, IBeginDrag, IDrag, IEndDrag
{
    const float TapThreshold = 0.3f;

    /// <summary>The first state is set while the button is on, the second while it is dragged.</summary>
    [Authored] FlowMultiToggle widgetState = null!;

    double tapStartTime;
    Vector2 heldAt;

    /// <summary>Whether the panels that belong to the button are shown.</summary>
    public bool IsOn { get; private set; } = true;

    /// <summary>Canvas units per pixel, the same in both directions.</summary>
    public float ScaleX => Rect.Canvas is { } canvas && canvas ? 1 / canvas.ScaleFactor : 1;
    public float ScaleY => ScaleX;

    /// <summary>Whether the press was short enough for a tap. Measured by the events' own times, since frames may be slow.</summary>
    protected bool IsTap(PointerEvent e) => e.Time - tapStartTime <= TapThreshold;

    protected override void OnStarted() => RefreshState();

    public void RefreshState() => widgetState[0] = IsOn;

    public void ToggleState()
    {
        IsOn = !IsOn;
        RefreshState();
    }

    public void HideVisuals(bool hide)
    {
        IsOn = !hide;
        RefreshState();
    }

    /// <summary>Moves the button, but never out of its parent. Its template has to anchor it at the parent's centre.</summary>
    public void Move(Vector2 delta)
    {
        var room = Vector2.Max(default, (Object.Parent!.Rect!.Area.Size - Rect.Area.Size) / 2);
        Rect.AnchoredPosition = Vector2.Clamp(Rect.AnchoredPosition + delta * new Vector2(ScaleX, ScaleY), -room, room);
    }

    /// <summary>
    /// Moves the button by the finger's distance since the last call, not by the event's delta: the finger's first move arrives twice, as
    /// OnBeginDrag and as OnDrag.
    /// </summary>
    void Follow(PointerEvent e)
    {
        Move(e.Position - heldAt);
        heldAt = e.Position;
    }

    public void OnPointerDown(PointerEvent e)
    {
        tapStartTime = e.Time;
        heldAt = e.Position;
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (IsTap(e)) ToggleState();
    }

    public void OnBeginDrag(PointerEvent e)
    {
        widgetState[1] = true;
        Follow(e);
    }

    public void OnDrag(PointerEvent e) => Follow(e);

    public virtual void OnEndDrag(PointerEvent e)
    {
        widgetState[1] = false;
        Follow(e);
    }
}

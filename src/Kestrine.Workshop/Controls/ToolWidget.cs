namespace Kestrine.Workshop.Controls;

/// <summary>A round button that lies where it is dragged. A tap shows and hides what belongs to it.</summary>
public class ToolWidget : Component, IPointerDown, IPointerClick, IBeginDrag, IDrag, IEndDrag
{
    const float TapThreshold = 0.3f;

    /// <summary>The first of its states is being on, the second being dragged.</summary>
    [Authored] FlowMultiToggle widgetState = null!;

    double tapStartTime;
    Vector2 heldAt;

    /// <summary>Whether what belongs to it is shown.</summary>
    public bool IsOn { get; private set; } = true;

    /// <summary>Units of the canvas in a pixel, whatever the window's shape.</summary>
    public float ScaleX => Rect.Canvas is { } canvas && canvas ? 1 / canvas.ScaleFactor : 1;
    public float ScaleY => ScaleX;

    /// <summary>By the finger's own times: frames may be slow.</summary>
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

    /// <summary>Never out of reach. Its template puts it at the centre.</summary>
    public void Move(Vector2 delta)
    {
        var room = Vector2.Max(default, (Object.Parent!.Rect!.Area.Size - Rect.Area.Size) / 2);
        Rect.AnchoredPosition = Vector2.Clamp(Rect.AnchoredPosition + delta * new Vector2(ScaleX, ScaleY), -room, room);
    }

    /// <summary>The first move is told twice, as the beginning of a drag and as the drag itself.</summary>
    void Follow(PointerEvent e)
    {
        Move(e.Position - heldAt);
        heldAt = e.Position;
    }

    public void OnPointerDown(PointerEvent e) => (tapStartTime, heldAt) = (e.Time, e.Position);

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

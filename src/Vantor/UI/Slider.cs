namespace Vantor.UI;

/// <summary>
/// A slider, whose value the player changes by dragging from left to right. The fill and the handle are moved by their anchors, within
/// their parents.
/// </summary>
public sealed class Slider : Control, IPotentialDrag, IDrag
{
    float min, max = 1, value;
    bool wholeNumbers;
    UIRect? fill, handle;
    float grip;

    [Authored] public float Min { get => min; set { min = value; Value = this.value; Show(); } }
    [Authored] public float Max { get => max; set { max = value; Value = this.value; Show(); } }

    [Authored]
    public float Value
    {
        get => value;
        set
        {
            if (wholeNumbers) value = MathF.Round(value);
            value = Math.Max(min, Math.Min(max, value));
            if (this.value == value) return;
            this.value = value;
            Show();
            Changed?.Invoke(value);
        }
    }

    [Authored] public bool WholeNumbers { get => wholeNumbers; set { wholeNumbers = value; Value = this.value; } }
    [Authored] public UIRect? Fill { get => fill; set { fill = value; Show(); } }
    [Authored] public UIRect? Handle { get => handle; set { handle = value; Show(); } }

    public event Action<float>? Changed;

    float Fraction => max > min ? (value - min) / (max - min) : 0;

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        if (!IsInteractable) return;
        // Pressing the handle itself doesn't change the value. If another place is pressed, the handle jumps there.
        grip = 0;
        if (handle && handle.ContainsScreenPoint(e.Position) && handle.ScreenToLocal(e.Position, out var inHandle))
            grip = inHandle.X - handle.Area.Center.X;
        else Follow(e);
    }

    public void OnPotentialDrag(PointerEvent e) => e.UseDragThreshold = false;

    public void OnDrag(PointerEvent e)
    {
        if (IsActiveAndEnabled && IsInteractable) Follow(e);
    }

    void Follow(PointerEvent e)
    {
        var moving = handle ? handle : fill;
        var track = moving && moving.Object.Parent is { } parent && parent && parent.Rect is { } rect && rect ? rect : Rect;
        if (track.Width > 0 && track.ScreenToLocal(e.Position, out var local))
            Value = float.Lerp(min, max, Math.Clamp((local.X - grip - track.Area.X) / track.Width, 0, 1));
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Show();
    }

    void Show()
    {
        var at = Fraction;
        if (fill)
        {
            fill.AnchorMin = fill.AnchorMin with { X = 0 };
            fill.AnchorMax = fill.AnchorMax with { X = at };
        }
        if (handle)
        {
            handle.AnchorMin = handle.AnchorMin with { X = at };
            handle.AnchorMax = handle.AnchorMax with { X = at };
        }
    }
}

namespace Vantor.UI;

/// <summary>A value that is dragged from left to right. Fill and handle follow it by their anchors, within their parents.</summary>
public sealed class Slider : Control, IPotentialDrag, IDrag
{
    float _min, _max = 1, _value;
    bool _wholeNumbers;
    UIRect? _fill, _handle;
    float _grip;

    [Authored] public float Min { get => _min; set { _min = value; Value = _value; Show(); } }
    [Authored] public float Max { get => _max; set { _max = value; Value = _value; Show(); } }

    [Authored]
    public float Value
    {
        get => _value;
        set
        {
            if (_wholeNumbers) value = MathF.Round(value);
            value = Math.Max(_min, Math.Min(_max, value));
            if (_value == value) return;
            _value = value;
            Show();
            Changed?.Invoke(value);
        }
    }

    [Authored] public bool WholeNumbers { get => _wholeNumbers; set { _wholeNumbers = value; Value = _value; } }
    [Authored] public UIRect? Fill { get => _fill; set { _fill = value; Show(); } }
    [Authored] public UIRect? Handle { get => _handle; set { _handle = value; Show(); } }

    public event Action<float>? Changed;

    float Fraction => _max > _min ? (_value - _min) / (_max - _min) : 0;

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        if (!IsInteractable) return;
        // Taken by its handle, the value stays; elsewhere it jumps to the finger.
        _grip = 0;
        if (_handle && _handle.ContainsScreenPoint(e.Position) && _handle.ScreenToLocal(e.Position, out var inHandle))
            _grip = inHandle.X - _handle.Area.Center.X;
        else Follow(e);
    }

    public void OnPotentialDrag(PointerEvent e) => e.UseDragThreshold = false;

    public void OnDrag(PointerEvent e)
    {
        if (IsActiveAndEnabled && IsInteractable) Follow(e);
    }

    void Follow(PointerEvent e)
    {
        var moving = _handle ? _handle : _fill;
        var track = moving && moving.Object.Parent is { } parent && parent && parent.Rect is { } rect && rect ? rect : Rect;
        if (track.Width > 0 && track.ScreenToLocal(e.Position, out var local))
            Value = float.Lerp(_min, _max, Math.Clamp((local.X - _grip - track.Area.X) / track.Width, 0, 1));
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Show();
    }

    void Show()
    {
        var at = Fraction;
        if (_fill)
        {
            _fill.AnchorMin = _fill.AnchorMin with { X = 0 };
            _fill.AnchorMax = _fill.AnchorMax with { X = at };
        }
        if (_handle)
        {
            _handle.AnchorMin = _handle.AnchorMin with { X = at };
            _handle.AnchorMax = _handle.AnchorMax with { X = at };
        }
    }
}

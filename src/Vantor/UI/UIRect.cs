namespace Vantor.UI;

/// <summary>
/// An object's rectangle in the UI, given relative to its parent's: anchors are fractions of the parent, offsets are from the anchors.
/// </summary>
public sealed class UIRect : Component
{
    public Vector2 AnchorMin { get => throw null!; set => throw null!; }
    public Vector2 AnchorMax { get => throw null!; set => throw null!; }
    public Vector2 Pivot { get => throw null!; set => throw null!; }
    /// <summary>The pivot's place relative to the anchors' middle, weighted by the pivot.</summary>
    public Vector2 AnchoredPosition { get => throw null!; set => throw null!; }
    /// <summary>How much larger than the anchors' area it is.</summary>
    public Vector2 SizeDelta { get => throw null!; set => throw null!; }
    public Vector2 OffsetMin { get => throw null!; set => throw null!; }
    public Vector2 OffsetMax { get => throw null!; set => throw null!; }
    /// <summary>Around the pivot, in local units. Valid at any time, also before the first layout.</summary>
    public Rect Area => throw null!;
    public float Width { get => Area.Width; set => SetSize(0, value); }
    public float Height { get => Area.Height; set => SetSize(1, value); }
    /// <summary>Keeps the anchors and makes the rectangle this long along an axis (0 is x).</summary>
    public void SetSize(int axis, float length) => throw null!;
    /// <summary>Bottom left, top left, top right, bottom right.</summary>
    public void GetWorldCorners(Span<Vector3> corners) => throw null!;
    /// <summary>The rectangle on the screen, in pixels.</summary>
    public Rect ScreenArea => throw null!;
    public bool ContainsScreenPoint(Vector2 screen) => throw null!;
    public bool ScreenToLocal(Vector2 screen, out Vector2 local) => throw null!;
    public Canvas? Canvas => throw null!;
    /// <summary>Stretches over the parent with these distances.</summary>
    public void Fill(float left = 0, float bottom = 0, float right = 0, float top = 0) => throw null!;
}

using Vantor.Graphics;

namespace Vantor.UI;

/// <summary>
/// An object's rectangle in the UI, relative to that of its parent. Anchors are fractions of the parent's size, and offsets are distances
/// from the anchors.
/// </summary>
/// <remarks>
/// The rectangle is placed again at each change, so that its size is always valid. Its children are placed again only if the size has
/// changed.
/// </remarks>
public sealed class UIRect : Component, IPlacement
{
    Vector2 anchorMin = new(0.5f), anchorMax = new(0.5f), pivot = new(0.5f), position, sizeDelta = new(100);
    Vector3 local;
    Rect area;
    bool placed;

    /// <summary>The renderer that draws this object, or null.</summary>
    internal CanvasRenderer? Renderer;
    /// <summary>The graphic on this object, or null.</summary>
    internal Graphic? Drawn;
    /// <summary>
    /// Whether this object and its descendants must have meshes of their own, so that moving the rectangle costs nothing. Set for the
    /// content of scroll views.
    /// </summary>
    internal bool MovesAsOne;
    /// <summary>
    /// Whether this object and its descendants have meshes of their own. This applies to canvases and to the content of scroll views.
    /// </summary>
    internal bool IsFrame;
    internal bool LayoutWaits;
    /// <summary>The <see cref="Layouts.Version"/> at which this rectangle was last the root of a layout.</summary>
    internal int LaidOut;

    [Authored] public Vector2 AnchorMin { get => anchorMin; set => Set(ref anchorMin, value); }
    [Authored] public Vector2 AnchorMax { get => anchorMax; set => Set(ref anchorMax, value); }
    [Authored] public Vector2 Pivot { get => pivot; set => Set(ref pivot, value); }
    /// <summary>
    /// The pivot's offset from the corresponding point of the anchors' area. If the pivot is 0.5, this point is the area's middle.
    /// </summary>
    [Authored] public Vector2 AnchoredPosition { get => position; set => Set(ref position, value); }
    /// <summary>The rectangle's size, minus that of the anchors' area.</summary>
    [Authored] public Vector2 SizeDelta { get => sizeDelta; set => Set(ref sizeDelta, value); }

    public Vector2 OffsetMin
    {
        get => position - sizeDelta * pivot;
        set
        {
            var by = value - OffsetMin;
            position += by * (Vector2.One - pivot);
            Set(ref sizeDelta, sizeDelta - by);
        }
    }

    public Vector2 OffsetMax
    {
        get => position + sizeDelta * (Vector2.One - pivot);
        set
        {
            var by = value - OffsetMax;
            position += by * pivot;
            Set(ref sizeDelta, sizeDelta + by);
        }
    }

    /// <summary>The rectangle around the pivot, in local units. It is always valid, even before the first layout.</summary>
    public Rect Area
    {
        get
        {
            if (!placed) Place();
            return area;
        }
    }

    public float Width { get => Area.Width; set => SetSize(0, value); }
    public float Height { get => Area.Height; set => SetSize(1, value); }

    /// <summary>Sets the length along an axis (0 is x) without changing the anchors.</summary>
    public void SetSize(int axis, float length)
    {
        var delta = sizeDelta;
        delta[axis] = length - OuterArea.Size[axis] * (anchorMax[axis] - anchorMin[axis]);
        SizeDelta = delta;
    }

    /// <summary>Stretches the rectangle over its parent, with these distances from the parent's edges.</summary>
    public void Fill(float left = 0, float bottom = 0, float right = 0, float top = 0)
    {
        anchorMin = Vector2.Zero;
        anchorMax = Vector2.One;
        sizeDelta = new(-left - right, -bottom - top);
        position = new Vector2(left, bottom) + sizeDelta * pivot;
        Place();
    }

    public Canvas? Canvas => Object.GetInParents<Canvas>(true);

    /// <summary>Writes the corners' positions: bottom left, top left, top right, bottom right.</summary>
    public void GetWorldCorners(Span<Vector3> corners) => GetWorldCorners(Area, corners);

    /// <summary>The rectangle on the screen, in pixels.</summary>
    public Rect ScreenArea => ToScreen(Area);

    public bool ContainsScreenPoint(Vector2 screen) => ScreenToLocal(screen, out var point) && Area.Contains(point);

    public bool ScreenToLocal(Vector2 screen, out Vector2 point)
    {
        var camera = ViewingCamera;
        var ray = camera ? camera.ScreenToRay(screen) : new Ray(new(screen, 0), Vector3.UnitZ);
        var normal = Object.Forward;
        var slope = Vector3.Dot(ray.Direction, normal);
        point = default;
        if (MathF.Abs(slope) < 1e-6f || !Matrix4x4.Invert(Object.LocalToWorld, out var toLocal)) return false;
        var hit = Vector3.Transform(ray.At(Vector3.Dot(Object.Position - ray.Origin, normal) / slope), toLocal);
        point = new(hit.X, hit.Y);
        return true;
    }

    /// <summary>Converts a point in local units to pixels of the screen.</summary>
    public Vector2 LocalToScreen(Vector2 point) => ToScreen(new(point.X, point.Y, 0, 0)).Min;

    /// <summary>Places the rectangle along one axis, at a distance from the parent's top left corner, and with a length.</summary>
    internal void PutInLayout(int axis, float at, float length)
    {
        var top = axis;
        if (anchorMin[axis] == top && anchorMax[axis] == top && sizeDelta[axis] == length
            && position[axis] == (axis == 0 ? at + length * pivot.X : -at - length * (1 - pivot.Y))) return;
        anchorMin[axis] = top;
        anchorMax[axis] = top;
        sizeDelta[axis] = length;
        position[axis] = axis == 0 ? at + length * pivot.X : -at - length * (1 - pivot.Y);
        Place();
    }

    /// <summary>Returns the bounds on the screen of an area in local units.</summary>
    internal Rect ToScreen(Rect area)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        GetWorldCorners(area, corners);
        var camera = ViewingCamera;
        Vector2 min = new(float.PositiveInfinity), max = new(float.NegativeInfinity);
        foreach (var corner in corners)
        {
            var p = camera ? camera.WorldToScreen(corner) : corner;
            min = Vector2.Min(min, new(p.X, p.Y));
            max = Vector2.Max(max, new(p.X, p.Y));
        }
        return Vantor.Rect.FromMinMax(min, max);
    }

    Rect OuterArea
    {
        get
        {
            var parent = Object.Parent;
            return parent && parent.Rect is { } outer && outer ? outer.Area : default;
        }
    }

    Camera? ViewingCamera
    {
        get
        {
            var canvas = Canvas;
            return canvas ? canvas.Root.ViewingCamera : null;
        }
    }

    // The object's position is calculated from the anchors. Moving the object moves the rectangle.
    Vector3 IPlacement.LocalPosition
    {
        get
        {
            if (!placed) Place();
            return local;
        }
        set
        {
            if (!placed) Place();
            position += new Vector2(value.X - local.X, value.Y - local.Y);
            SetLocal(value);
        }
    }

    void IPlacement.ParentChanged() => Place();

    void IPlacement.Moved()
    {
        if (Renderer != null && !IsFrame) Renderer.Move(this);
    }

    protected override void OnEnabled() => Layouts.Mark(this);
    protected override void OnDisabled() => Layouts.Mark(this);

    protected override void OnChildrenChanged()
    {
        if (Renderer != null) Renderer.OrderChanged = true;
    }

    void Place()
    {
        if (!Object) return;
        var outer = OuterArea;
        var size = outer.Size * (anchorMax - anchorMin) + sizeDelta;
        var area = new Rect(-size.X * pivot.X, -size.Y * pivot.Y, size.X, size.Y);
        var isNew = !placed || area != this.area;
        placed = true;
        this.area = area;
        var place = outer.Min + outer.Size * (anchorMin + (anchorMax - anchorMin) * pivot) + position;
        SetLocal(new(place, local.Z));
        if (!isNew) return;

        var children = Object.Children;
        for (var i = 0; i < children.Count; i++)
        {
            if (children[i].Rect is { } child && child) child.Place();
        }
        Object.TellRectChanged();
        Layouts.SizeChanged(this);
    }

    void SetLocal(Vector3 local)
    {
        if (local == this.local) return;
        this.local = local;
        Object.MarkMoved();
    }

    void GetWorldCorners(Rect area, Span<Vector3> corners)
    {
        ref readonly var world = ref Object.LocalToWorld;
        corners[0] = Vector3.Transform(new Vector3(area.Min, 0), world);
        corners[1] = Vector3.Transform(new Vector3(area.X, area.Max.Y, 0), world);
        corners[2] = Vector3.Transform(new Vector3(area.Max, 0), world);
        corners[3] = Vector3.Transform(new Vector3(area.Max.X, area.Y, 0), world);
    }

    void Set(ref Vector2 field, Vector2 value)
    {
        if (field == value) return;
        field = value;
        Place();
    }
}

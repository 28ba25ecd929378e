namespace Vantor.UI;

/// <summary>Scrolls content within a viewport, with inertia and elastic ends. A vertical position of 1 is the top.</summary>
public class ScrollView : Component, IPotentialDrag, IBeginDrag, IDrag, IEndDrag, IScroll
{
    /// <summary>The speed in units per second below which the content stops.</summary>
    const float Standstill = 1;

    UIRect? content;
    Vector2 velocity, lastPosition, grabbedAt, positionAtGrab;
    /// <summary>The fingers that drag the content. The content follows the first finger and, after that is lifted, the next one.</summary>
    readonly List<PointerEvent> fingers = [];

    [Authored]
    public UIRect? Content
    {
        get => content;
        set
        {
            content = value;
            if (!value) return;
            value.MovesAsOne = true;
            lastPosition = value.AnchoredPosition;
            if (value.Object) Canvas.MarkOrder(value.Object);
        }
    }

    /// <summary>The rectangle in which the content is visible. Null for the scroll view's own rectangle.</summary>
    [Authored] public UIRect? Viewport { get; set; }
    [Authored] public bool Horizontal { get; set; } = true;
    [Authored] public bool Vertical { get; set; } = true;
    /// <summary>Whether the content can be pulled beyond its ends. It then springs back.</summary>
    [Authored] public bool Elastic { get; set; } = true;
    /// <summary>Content that was pulled beyond its end springs most of the way back within this many seconds.</summary>
    [Authored] public float Elasticity { get; set; } = 0.1f;
    [Authored] public bool Inertia { get; set; } = true;
    /// <summary>The fraction of its speed that released content still has after a second.</summary>
    [Authored] public float DecelerationRate { get; set; } = 0.135f;
    /// <summary>The distance by which each notch of the wheel moves the content, in units.</summary>
    [Authored] public float ScrollSensitivity { get; set; } = 120;

    public Vector2 Velocity { get => velocity; set => velocity = value; }
    protected bool IsDragged => fingers.Count > 0;
    protected bool IsDraggedBy(PointerEvent finger) => fingers.Contains(finger);
    PointerEvent? Followed => IsDragged ? fingers[0] : null;
    /// <summary>The corner in which content is placed if it is smaller than the viewport: 0 is left and bottom, 1 right and top.</summary>
    protected virtual Vector2 HomeCorner => new(0, 1);
    public UIRect Window => Viewport ? Viewport : Rect;

    public Vector2 NormalizedPosition
    {
        get
        {
            if (!content) return Vector2.Zero;
            var window = Window.Area;
            var contentArea = GetContentArea();
            return new(Normalize(0), Normalize(1));

            float Normalize(int axis)
            {
                var hidden = contentArea.Size[axis] - window.Size[axis];
                var before = window.Min[axis] - contentArea.Min[axis];
                if (hidden > 0.01f) return before / hidden;
                return axis == 1 ? 1 : 0;
            }
        }
        set
        {
            if (!content) return;
            var window = Window.Area;
            var contentArea = GetContentArea();
            var hidden = contentArea.Size - window.Size;
            // If all of the content fits into the view, its position is fixed.
            if (hidden.Y <= 0)
            {
                value.Y = HomeCorner.Y;
                if (!Vertical) hidden.Y = 0;
            }
            if (hidden.X <= 0)
            {
                value.X = HomeCorner.X;
                if (!Horizontal) hidden.X = 0;
            }
            SetContentPosition(content.AnchoredPosition + window.Min - value * hidden - contentArea.Min);
        }
    }

    /// <summary>Raised in the late update of a frame in which the content moved.</summary>
    public event Action<Vector2>? Moved;

    public virtual void StopMoving() => velocity = Vector2.Zero;

    public virtual void OnPotentialDrag(PointerEvent e) => velocity = Vector2.Zero;

    public virtual void OnBeginDrag(PointerEvent e)
    {
        if (!IsActiveAndEnabled || !content) return;
        if (!IsDraggedBy(e)) fingers.Add(e);
        if (Followed == e) Grab(e);
    }

    /// <summary>
    /// Begins a drag at the finger's current position. Lists repeat this after they have moved their content under the finger.
    /// </summary>
    void Grab(PointerEvent e)
    {
        if (content && Window.ScreenToLocal(e.Position, out grabbedAt)) positionAtGrab = content.AnchoredPosition;
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (Followed != e || !content || !Window.ScreenToLocal(e.Position, out var at)) return;
        var position = positionAtGrab + at - grabbedAt;
        var beyond = GetOvershoot(position - content.AnchoredPosition);
        position -= beyond;
        if (Elastic) position += new Vector2(Stretch(beyond.X, Window.Width), Stretch(beyond.Y, Window.Height));
        SetContentPosition(position);
    }

    public virtual void OnEndDrag(PointerEvent e)
    {
        var followed = Followed;
        fingers.Remove(e);
        if (Followed is { } next && next != followed) Grab(next);
    }

    /// <summary>Scrolls by the wheel. If the content is at its end, the event is passed to the scroll view around this one.</summary>
    public void OnScroll(PointerEvent e)
    {
        var by = -e.Scroll * ScrollSensitivity;
        if (Horizontal && !Vertical && by.X == 0) by.X = -by.Y;
        if (!ScrollBy(by) && Object.Parent is { } parent && parent && parent.GetInParents<ScrollView>() is { } outer) outer.OnScroll(e);
    }

    /// <summary>Moves the content as far as its ends allow. Returns false if it can't move in this direction.</summary>
    public virtual bool ScrollBy(Vector2 by)
    {
        if (!content || !IsActiveAndEnabled) return false;
        var before = content.AnchoredPosition;
        SetContentPosition(before + by - GetOvershoot(by));
        return Vector2.Distance(before, content.AnchoredPosition) > 0.01f;
    }

    protected virtual void SetContentPosition(Vector2 position)
    {
        if (!content) return;
        var current = content.AnchoredPosition;
        content.AnchoredPosition = new(Horizontal ? position.X : current.X, Vertical ? position.Y : current.Y);
    }

    /// <summary>Moves the content. If it is being dragged, the drag continues from the new position at the same speed.</summary>
    protected void ShiftContent(Vector2 by)
    {
        if (!content) return;
        content.AnchoredPosition += by;
        if (!IsDragged) return;
        positionAtGrab += by;
        lastPosition += by;
    }

    protected override void OnDisabled()
    {
        fingers.Clear();
        velocity = Vector2.Zero;
    }

    protected override void OnLateUpdate()
    {
        if (!content) return;
        var seconds = Time.UnscaledDelta;
        if (seconds > 0)
        {
            if (!IsDragged) Glide(seconds);
            else if (Inertia)
                velocity = Vector2.Lerp(velocity, (content.AnchoredPosition - lastPosition) / seconds, Math.Min(1, seconds * 10));
        }
        if (content.AnchoredPosition == lastPosition) return;
        lastPosition = content.AnchoredPosition;
        Moved?.Invoke(NormalizedPosition);
    }

    void Glide(float seconds)
    {
        var beyond = GetOvershoot(Vector2.Zero);
        if (beyond == Vector2.Zero && velocity == Vector2.Zero) return;

        var position = content!.AnchoredPosition;
        for (var axis = 0; axis < 2; axis++)
        {
            var speed = velocity[axis];
            if (Elastic && MathF.Abs(beyond[axis]) > 0.01f) position[axis] -= beyond[axis] - Spring(beyond[axis], ref speed, seconds);
            else if (Inertia)
            {
                speed *= MathF.Pow(DecelerationRate, seconds);
                position[axis] += speed * seconds;
            }
            else speed = 0;
            velocity[axis] = MathF.Abs(speed) < Standstill ? 0 : speed;
        }

        if (!Elastic)
        {
            var over = GetOvershoot(position - content.AnchoredPosition);
            position -= over;
            if (over.X != 0) velocity.X = 0;
            if (over.Y != 0) velocity.Y = 0;
        }

        SetContentPosition(position);
    }

    /// <summary>
    /// Returns the remaining offset after some time, as with a critically damped spring. The frame rate doesn't affect it.
    /// </summary>
    float Spring(float offset, ref float speed, float seconds)
    {
        var pull = 2 / Math.Max(0.0001f, Elasticity);
        var decay = MathF.Exp(-pull * seconds);
        var push = (speed + pull * offset) * seconds;
        speed = (speed - pull * push) * decay;
        var after = (offset + push) * decay;
        if (MathF.Abs(after) >= 0.1f || MathF.Abs(speed) >= Standstill * 10) return after;
        speed = 0;
        return 0;
    }

    /// <summary>
    /// Returns how far the content moves when it is pulled beyond an end. The further it is pulled, the less it follows the finger.
    /// </summary>
    static float Stretch(float beyond, float window) =>
        beyond == 0 || window <= 0 ? 0 : (1 - 1 / (MathF.Abs(beyond) * 0.55f / window + 1)) * window * MathF.Sign(beyond);

    /// <summary>Returns how far the content would be beyond its ends after a move.</summary>
    Vector2 GetOvershoot(Vector2 move)
    {
        var window = Window.Area;
        var contentArea = GetContentArea();
        var min = contentArea.Min + move;
        var max = contentArea.Max + move;
        return new(Horizontal ? Beyond(0) : 0, Vertical ? Beyond(1) : 0);

        float Beyond(int axis)
        {
            var low = min[axis] - window.Min[axis];
            var high = max[axis] - window.Max[axis];
            if (contentArea.Size[axis] <= window.Size[axis]) return HomeCorner[axis] == 0 ? low : high;
            return low > 0 ? low : Math.Min(high, 0);
        }
    }

    /// <summary>Returns the content's area in the viewport's units.</summary>
    Rect GetContentArea()
    {
        var min = content!.Area.Min;
        var max = content.Area.Max;
        var window = Window.Object;
        for (var o = content.Object; o != null && !ReferenceEquals(o, window); o = o.Parent)
        {
            var scale = o.LocalScale;
            var place = o.LocalPosition;
            min = min * new Vector2(scale.X, scale.Y) + new Vector2(place.X, place.Y);
            max = max * new Vector2(scale.X, scale.Y) + new Vector2(place.X, place.Y);
        }
        return Vantor.Rect.FromMinMax(min, max);
    }
}

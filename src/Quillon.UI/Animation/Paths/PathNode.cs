namespace Quillon.UI.Animation.Paths;

/// <summary>A node of a path: the position of an object, which may be found by name, plus a random offset; or a fixed position.</summary>
public sealed class PathNode
{
    public enum RandomOffsetShapes { Circle, Square, HorizontalLine, VerticalLine }

    public readonly record struct Placement(Vector3 Position, Quaternion Rotation, Vector3 Scale, Vector2 Size);

    /// <summary>Whether the object is found by its name. See <see cref="FlowTransformProxy"/>.</summary>
    [Authored] bool useProxyIdentifier;
    [Authored] SceneObject? targetTransform = null;
    [Authored] string proxyIdentifier = "";
    [Authored] Vector3 fallbackPosition = default;
    [Authored] RandomOffsetShapes shape = default;
    [Authored] float radius = 0;
    /// <summary>Whether the node keeps the position that its object had when the sequence was built.</summary>
    [Authored] bool cacheValuesOnPlay = false;

    SceneObject? found;
    Placement cached;

    /// <summary>The random offset from the object, in world space.</summary>
    public Vector3 Offset { get; private set; }

    public bool UseProxyIdentifier => useProxyIdentifier;
    /// <summary>Whether the node's object has been found.</summary>
    public bool HasTarget => found != null;
    public bool HasRectTarget => RectTarget != null;
    public SceneObject? Target => found != null ? found : null;
    public UIRect? RectTarget => found != null ? found.Rect : null;

    /// <summary>Finds the node's object if it hasn't been found yet, or if the one found before was destroyed.</summary>
    public void Refresh() => Find();

    public void SetTarget(SceneObject? target)
    {
        targetTransform = target;
        useProxyIdentifier = false;
        found = null;
    }

    public void SetTarget(string identifier)
    {
        proxyIdentifier = identifier;
        useProxyIdentifier = true;
        found = null;
    }

    public void SetRadius(float value) => radius = value;

    internal void Cache()
    {
        found = null;
        var o = Find();
        // Fixed positions get no random offset.
        Offset = o == null ? default : GetWorldOffset(o);
        cached = GetLivePlacement();
    }

    /// <summary>Returns the placement of the node's object, without the random offset.</summary>
    public Placement GetPlacement() => cacheValuesOnPlay ? cached : GetLivePlacement();

    Placement GetLivePlacement()
    {
        var o = Find();
        if (o == null) return new(fallbackPosition, Quaternion.Identity, Vector3.One, new(100));
        return new(o.Position, o.Rotation, o.LocalScale, o.Rect != null ? o.Rect.SizeDelta : new(100));
    }

    SceneObject? Find()
    {
        if (found == null) found = UseProxyIdentifier ? FlowTransformProxy.GetTransform(proxyIdentifier) : targetTransform;
        return Target;
    }

    Vector3 GetWorldOffset(SceneObject o)
    {
        var offset = GetOffset();
        return o.Parent is { } parent && parent != null ? Vector3.TransformNormal(offset, parent.LocalToWorld) : offset;
    }

    Vector3 GetOffset()
    {
        float x = Draw(), y = Draw();
        switch (shape)
        {
            case RandomOffsetShapes.HorizontalLine: return new(x * radius, 0, 0);
            case RandomOffsetShapes.VerticalLine: return new(0, y * radius, 0);
            case RandomOffsetShapes.Square: return new(x * radius, y * radius, 0);
        }
        while (x * x + y * y > 1)
        {
            x = Draw();
            y = Draw();
        }
        return new(x * radius, y * radius, 0);
    }

    static float Draw() => Random.Shared.NextSingle() * 2 - 1;
}

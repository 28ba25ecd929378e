namespace Quillon.UI.Animation.Paths;

/// <summary>A place on a path: where an object stands, one known by name, or a fixed one; and somewhere around it.</summary>
public sealed class PathNode
{
    public enum RandomOffsetShapes { Circle, Square, HorizontalLine, VerticalLine }

    public readonly record struct Placement(Vector3 Position, Quaternion Rotation, Vector3 Scale, Vector2 Size);

    /// <summary>Finds its object by name, see <see cref="FlowTransformProxy"/>.</summary>
    [Authored] bool useProxyIdentifier;
    [Authored] SceneObject? targetTransform = null;
    [Authored] string proxyIdentifier = "";
    [Authored] Vector3 fallbackPosition = default;
    [Authored] RandomOffsetShapes shape = default;
    [Authored] float radius = 0;
    /// <summary>Stays where the object was when the sequence was built.</summary>
    [Authored] bool cacheValuesOnPlay = false;

    SceneObject? found;
    Placement cached;

    /// <summary>Away from the object, in the world.</summary>
    public Vector3 Offset { get; private set; }

    public bool UseProxyIdentifier => useProxyIdentifier;
    /// <summary>Whether it found its object, and one of the UI.</summary>
    public bool HasTarget => found != null;
    public bool HasRectTarget => RectTarget != null;
    public SceneObject? Target => found != null ? found : null;
    public UIRect? RectTarget => found != null ? found.Rect : null;

    /// <summary>Looks again for an object that has gone.</summary>
    public void Refresh() => Find();

    public void SetTarget(SceneObject? target) => (targetTransform, useProxyIdentifier, found) = (target, false, null);
    public void SetTarget(string identifier) => (proxyIdentifier, useProxyIdentifier, found) = (identifier, true, null);
    public void SetRadius(float value) => radius = value;

    internal void Cache()
    {
        found = null;
        var o = Find();
        // Fixed places are met exactly.
        Offset = o == null
            ? default : o.Parent is { } parent && parent != null ? Vector3.TransformNormal(GetOffset(), parent.LocalToWorld) : GetOffset();
        cached = GetLivePlacement();
    }

    /// <summary>What the path passes through, without the offset.</summary>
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

    Vector3 GetOffset()
    {
        float x = Draw(), y = Draw();
        switch (shape)
        {
            case RandomOffsetShapes.HorizontalLine: return new(x * radius, 0, 0);
            case RandomOffsetShapes.VerticalLine: return new(0, y * radius, 0);
            case RandomOffsetShapes.Square: return new(x * radius, y * radius, 0);
        }
        while (x * x + y * y > 1) (x, y) = (Draw(), Draw());
        return new(x * radius, y * radius, 0);
    }

    static float Draw() => Random.Shared.NextSingle() * 2 - 1;
}

namespace Vantor;

// This part contains the object's position, rotation and scale. If the object has a rectangle, LocalPosition is the position of its pivot
// relative to the parent's pivot, and setting it moves the rectangle.
public sealed partial class SceneObject
{
    Vector3 localPosition, localScale = Vector3.One;
    Quaternion localRotation = Quaternion.Identity;
    Matrix4x4 toWorld;
    // Whether toWorld must be calculated again. If this is set, it is also set for all descendants.
    bool isStale = true;
    bool placementChanged = true;

    /// <summary>The component that determines the local position, if there is one.</summary>
    internal IPlacement? Placement { get; private set; }

    public Vector3 LocalPosition
    {
        get => Placement is null ? localPosition : Placement.LocalPosition;
        set
        {
            if (Placement is not null) Placement.LocalPosition = value;
            else if (localPosition == value) return;
            else localPosition = value;
            MarkMoved();
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            if (localRotation == value) return;
            localRotation = value;
            MarkMoved();
        }
    }

    /// <summary>The local rotation as angles in degrees around x, y and z, from 0 to 360. They are applied in the order z, x, y.</summary>
    public Vector3 LocalAngles
    {
        get => Angles.FromRotation(localRotation);
        set => LocalRotation = Angles.ToRotation(value);
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            if (localScale == value) return;
            localScale = value;
            MarkMoved();
        }
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        set => LocalPosition = parent is null ? value : parent.ToLocal(value);
    }

    public Quaternion Rotation
    {
        get => parent is null ? localRotation : parent.Rotation * localRotation;
        set => LocalRotation = parent is null ? value : Quaternion.Conjugate(parent.Rotation) * value;
    }

    /// <summary>
    /// The product of all scales from this object to the root. It is exact unless an object in between is both rotated and stretched.
    /// </summary>
    public Vector3 WorldScale => parent is null ? localScale : parent.WorldScale * localScale;

    public ref readonly Matrix4x4 LocalToWorld
    {
        get
        {
            if (isStale)
            {
                toWorld = Matrix4x4.CreateScale(localScale) * Matrix4x4.CreateFromQuaternion(localRotation);
                toWorld.Translation = LocalPosition;
                if (parent is not null) toWorld *= parent.LocalToWorld;
                isStale = false;
            }
            return ref toWorld;
        }
    }

    public Matrix4x4 WorldToLocal => Matrix4x4.Invert(LocalToWorld, out var inverse) ? inverse : Matrix4x4.Identity;

    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);
    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 ToWorld(Vector3 localPoint) => Vector3.Transform(localPoint, LocalToWorld);
    public Vector3 ToLocal(Vector3 worldPoint) => Vector3.Transform(worldPoint, WorldToLocal);

    /// <summary>Whether the world placement has changed since this flag was last cleared.</summary>
    public bool PlacementChanged
    {
        get => placementChanged;
        set
        {
            // The matrix is updated first: while it is outdated, further movements aren't noticed.
            if (!value) _ = LocalToWorld;
            placementChanged = value;
        }
    }

    /// <summary>Marks the world matrices of this object and its descendants as outdated.</summary>
    internal void MarkMoved()
    {
        Placement?.Moved();
        MarkStale();
    }

    void MarkStale()
    {
        if (isStale) return;
        isStale = true;
        placementChanged = true;
        foreach (var child in children) child.MarkStale();
    }
}

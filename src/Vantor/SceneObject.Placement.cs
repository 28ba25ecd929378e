namespace Vantor;

// Where the object stands. On objects with a rectangle, LocalPosition is the pivot's place relative to the parent's pivot,
// and setting it moves the rectangle.
public sealed partial class SceneObject
{
    Vector3 _localPosition, _localScale = Vector3.One;
    Quaternion _localRotation = Quaternion.Identity;
    Matrix4x4 _toWorld;
    // Where this is set, it is set on everything below as well.
    bool _isStale = true;
    bool _placementChanged = true;

    /// <summary>What decides the local position in this object's stead, if anything does.</summary>
    internal IPlacement? Placement { get; private set; }

    public Vector3 LocalPosition
    {
        get => Placement is null ? _localPosition : Placement.LocalPosition;
        set
        {
            if (Placement is not null) Placement.LocalPosition = value;
            else if (_localPosition == value) return;
            else _localPosition = value;
            MarkMoved();
        }
    }

    public Quaternion LocalRotation
    {
        get => _localRotation;
        set
        {
            if (_localRotation == value) return;
            _localRotation = value;
            MarkMoved();
        }
    }

    /// <summary>Degrees about x, y and z from 0 to 360, applied in the order z, x, y.</summary>
    public Vector3 LocalAngles
    {
        get => Angles.FromRotation(_localRotation);
        set => LocalRotation = Angles.ToRotation(value);
    }

    public Vector3 LocalScale
    {
        get => _localScale;
        set
        {
            if (_localScale == value) return;
            _localScale = value;
            MarkMoved();
        }
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        set => LocalPosition = _parent is null ? value : _parent.ToLocal(value);
    }

    public Quaternion Rotation
    {
        get => _parent is null ? _localRotation : _parent.Rotation * _localRotation;
        set => LocalRotation = _parent is null ? value : Quaternion.Conjugate(_parent.Rotation) * value;
    }

    /// <summary>The scales from here to the root, multiplied: exact unless something between is both turned and stretched.</summary>
    public Vector3 WorldScale => _parent is null ? _localScale : _parent.WorldScale * _localScale;

    public ref readonly Matrix4x4 LocalToWorld
    {
        get
        {
            if (_isStale)
            {
                _toWorld = Matrix4x4.CreateScale(_localScale) * Matrix4x4.CreateFromQuaternion(_localRotation);
                _toWorld.Translation = LocalPosition;
                if (_parent is not null) _toWorld *= _parent.LocalToWorld;
                _isStale = false;
            }
            return ref _toWorld;
        }
    }

    public Matrix4x4 WorldToLocal => Matrix4x4.Invert(LocalToWorld, out var inverse) ? inverse : Matrix4x4.Identity;

    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);
    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 ToWorld(Vector3 localPoint) => Vector3.Transform(localPoint, LocalToWorld);
    public Vector3 ToLocal(Vector3 worldPoint) => Vector3.Transform(worldPoint, WorldToLocal);

    /// <summary>Raised by any change of world placement since the flag was last cleared.</summary>
    public bool PlacementChanged
    {
        get => _placementChanged;
        set
        {
            // A stale matrix would keep the next move from being noticed.
            if (!value) _ = LocalToWorld;
            _placementChanged = value;
        }
    }

    /// <summary>World matrices from here down no longer hold.</summary>
    internal void MarkMoved()
    {
        Placement?.Moved();
        MarkStale();
    }

    void MarkStale()
    {
        if (_isStale) return;
        _isStale = _placementChanged = true;
        foreach (var child in _children) child.MarkStale();
    }
}

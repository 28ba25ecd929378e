namespace Vantor.Graphics;

public sealed class MeshRenderer : Renderer
{
    Mesh? _mesh;
    bool _ownsMesh;

    [Authored] public Mesh? SharedMesh { get => _mesh; set => (_mesh, _ownsMesh) = (value, false); }

    /// <summary>The renderer's own copy, made when first asked for.</summary>
    public Mesh Mesh
    {
        get
        {
            if (!_ownsMesh || !_mesh) (_mesh, _ownsMesh) = (_mesh ? _mesh.Clone() : new(), true);
            return _mesh;
        }
        set => (_mesh, _ownsMesh) = (value, true);
    }

    public override Bounds WorldBounds => _mesh ? Place(_mesh.Bounds, Object.LocalToWorld) : new(Object.Position, default);

    protected internal override void Draw(Camera camera, List<DrawItem> into)
    {
        if (_mesh) into.Add(ItemOf(_mesh));
    }
}

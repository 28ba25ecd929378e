/*
 * Draws one mesh at its object's place. The ownsMesh flag says whether that mesh belongs to this
 * renderer alone: reading Mesh clones a shared one first, while assigning SharedMesh gives the
 * ownership up.
 */
namespace Vantor.Graphics;

public class MeshRenderer : Renderer
{
    Mesh? mesh;
    bool ownsMesh;

    [Authored]
    public Mesh? SharedMesh
    {
        get => mesh;
        set
        {
            mesh = value;
            ownsMesh = false;
        }
    }

    /// <summary>The renderer's own copy of the mesh, created at the first access.</summary>
    public Mesh Mesh
    {
        get
        {
            // An owned mesh can be missing too, after Mesh was set to null; the getter then makes
            // an empty one.
            if (!ownsMesh || !mesh)
            {
                mesh = mesh ? mesh.Clone() : new();
                ownsMesh = true;
            }
            return mesh;
        }
        set
        {
            mesh = value;
            ownsMesh = true;
        }
    }

    public override Bounds WorldBounds => mesh ? Place(mesh.Bounds, Object.LocalToWorld) : new(Object.Position, default);

    protected internal override void Draw(Camera camera, List<DrawItem> into)
    {
        if (mesh) into.Add(ItemOf(mesh));
    }
}

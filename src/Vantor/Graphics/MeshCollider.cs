namespace Vantor.Graphics;

/// <summary>Lets ray casts hit a mesh.</summary>
public sealed class MeshCollider : Component
{
    [Authored] public Mesh? SharedMesh { get; set; }

    /// <summary>Finds where a ray in the world first hits the mesh.</summary>
    public bool IsHitBy(Ray ray, out float distance, out Vector3 normal)
    {
        distance = float.MaxValue;
        normal = default;
        if (!IsActiveAndEnabled || !SharedMesh || !Matrix4x4.Invert(Object.LocalToWorld, out var toLocal)) return false;
        // The direction isn't normalised in local space, so that distances are the same as in the world.
        Ray local = new(Vector3.Transform(ray.Origin, toLocal), Vector3.TransformNormal(ray.Direction, toLocal));
        if (!SharedMesh.IsHitBy(local, out distance, out normal)) return false;
        normal = Vector3.Normalize(Vector3.TransformNormal(normal, Matrix4x4.Transpose(toLocal)));
        return true;
    }
}

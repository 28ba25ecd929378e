namespace Vantor.Graphics;

/// <summary>A mesh's bones and blend shapes. Immutable, so that copies of the mesh can share it.</summary>
/// <param name="BindPoses">
/// For each bone, the transformation from the mesh's space into that of the bone, at the time when the mesh was created.
/// </param>
/// <param name="Vertices">The bones of each vertex. Empty if no vertex follows a bone.</param>
public sealed record MeshSkin(Matrix4x4[] BindPoses, VertexBones[] Vertices, BlendShape[] BlendShapes);

/// <summary>The indices of the bones that a vertex follows, and their weights, whose sum is 1.</summary>
public readonly record struct VertexBones(int First, int Second, int Third, int Fourth, Vector4 Weights)
{
    public VertexBones(int bone) : this(bone, 0, 0, 0, Vector4.UnitX) { }
}

/// <param name="Moves">The offsets of the vertices at the shape's full weight.</param>
public sealed record BlendShape(string Name, Vector3[] Moves);

namespace Vantor.Graphics;

/// <summary>A mesh's bones and blend shapes. Immutable, so that copies of the mesh can share it.</summary>
/// <param name="BindPoses">
/// For each bone, the transform from the mesh's space into the bone's own, as both stood when the mesh was made.
/// </param>
/// <param name="Vertices">Empty where no vertex follows a bone.</param>
public sealed record MeshSkin(Matrix4x4[] BindPoses, VertexBones[] Vertices, BlendShape[] BlendShapes);

/// <summary>The bones that one vertex follows, by their number, and how far each; the four weights add up to 1.</summary>
public readonly record struct VertexBones(int First, int Second, int Third, int Fourth, Vector4 Weights)
{
    public VertexBones(int bone) : this(bone, 0, 0, 0, Vector4.UnitX) { }
}

/// <param name="Moves">Each vertex's offset at the shape's full weight.</param>
public sealed record BlendShape(string Name, Vector3[] Moves);

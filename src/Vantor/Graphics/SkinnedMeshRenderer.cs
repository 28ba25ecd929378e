namespace Vantor.Graphics;

/// <summary>Draws a mesh in the pose of its bones. A vertex whose bone is missing follows the object.</summary>
public sealed class SkinnedMeshRenderer : MeshRenderer
{
    readonly Mesh posed = new() { Name = "Posed" };
    readonly Dictionary<int, float> blendShapeWeights = [];
    Matrix4x4[] places = [];
    int posedAt = -1;

    /// <summary>The common ancestor of all bones.</summary>
    [Authored] public SceneObject? RootBone { get; set; }
    /// <summary>The bones, in the order of the mesh's bind poses.</summary>
    [Authored] public SceneObject?[] Bones { get; set; } = [];

    public float GetBlendShapeWeight(int index) => blendShapeWeights.GetValueOrDefault(index);

    /// <param name="weight">The weight in percent: at 100, the shape has its full effect.</param>
    public void SetBlendShapeWeight(int index, float weight) => blendShapeWeights[index] = weight;

    public override Bounds WorldBounds => SharedMesh is { Skin: not null } mesh && mesh ? Pose(mesh).Bounds : base.WorldBounds;

    protected internal override void Draw(Camera camera, List<DrawItem> into)
    {
        if (SharedMesh is not { Skin: not null } mesh || !mesh) base.Draw(camera, into);
        else into.Add(ItemOf(Pose(mesh)) with { World = Matrix4x4.Identity });
    }

    /// <summary>Returns the posed mesh in world space, computed once per frame for all cameras.</summary>
    Mesh Pose(Mesh mesh)
    {
        if (posedAt == Drawing.FrameNumber) return posed;
        posedAt = Drawing.FrameNumber;

        var skin = mesh.Skin!;
        FindPlaces(skin.BindPoses);
        posed.Clear();
        posed.Vertices.AddRange(mesh.Vertices.Span);
        posed.Indices.AddRange(mesh.Indices.Span);

        var vertices = posed.Vertices.Span;
        foreach (var (index, weight) in blendShapeWeights)
        {
            if (weight == 0) continue;
            var moves = skin.BlendShapes[index].Moves;
            for (var i = 0; i < vertices.Length; i++) vertices[i].Position += moves[i] * (weight / 100);
        }

        for (var i = 0; i < vertices.Length; i++)
        {
            var place = skin.Vertices.Length > i ? PlaceOf(skin.Vertices[i]) : Object.LocalToWorld;
            ref var vertex = ref vertices[i];
            vertex.Position = Vector3.Transform(vertex.Position, place);
            var normal = Vector3.TransformNormal(vertex.Normal, place);
            vertex.Normal = normal == default ? default : Vector3.Normalize(normal);
        }

        posed.Apply();
        return posed;
    }

    void FindPlaces(Matrix4x4[] bindPoses)
    {
        if (places.Length != bindPoses.Length) places = new Matrix4x4[bindPoses.Length];
        for (var i = 0; i < places.Length; i++)
            places[i] = i < Bones.Length && Bones[i] is { } bone && bone ? bindPoses[i] * bone.LocalToWorld : Object.LocalToWorld;
    }

    Matrix4x4 PlaceOf(in VertexBones bones) => places[bones.First] * bones.Weights.X + places[bones.Second] * bones.Weights.Y
        + places[bones.Third] * bones.Weights.Z + places[bones.Fourth] * bones.Weights.W;
}

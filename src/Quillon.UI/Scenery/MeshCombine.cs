namespace Quillon.UI.Scenery;

/// <summary>Combines meshes that have the same material, up to a maximum size, so that a scene is drawn in fewer calls.</summary>
public static class MeshCombine
{
    const int MostVertices = 65000, MostDecimalPlaces = 5;

    sealed class Batch(string name, Material? material)
    {
        public readonly string Name = name;
        public readonly Material? Material = material;
        public readonly List<MeshRenderer> Meshes = [];
        public int Vertices;
    }

    /// <summary>
    /// Divides the meshes of an object and its children into <paramref name="chunkCount"/> groups, and combines each group. The combined
    /// meshes become siblings of the object.
    /// </summary>
    public static void MeshCombiner(SceneObject root, int chunkCount, int decimalPlaces)
    {
        if (chunkCount <= 0) return;
        var meshes = Array.FindAll(root.GetAllInChildren<MeshRenderer>(), static renderer => renderer is not SkinnedMeshRenderer);
        // If the meshes can't be divided equally, the last group is larger.
        for (var i = 0; i < chunkCount; i++)
            Combine(meshes[(meshes.Length / chunkCount * i)..(i == chunkCount - 1 ? meshes.Length : meshes.Length / chunkCount * (i + 1))],
                root.Parent, decimalPlaces);
    }

    public static IReadOnlyList<SceneObject> Combine(IEnumerable<MeshRenderer> meshFilters, SceneObject? parent, int decimalPlaces)
    {
        List<Batch> batches = [];
        foreach (var source in meshFilters)
        {
            if (!source || source.SharedMesh is not { } mesh || !mesh) continue;
            var name = source.SharedMaterial is { } material && material ? material.Name : "";
            var batch = batches.FindLast(known => known.Name == name);
            if (batch == null || batch.Vertices + mesh.Vertices.Count >= MostVertices)
                batches.Add(batch = new(name, source.SharedMaterial));
            batch.Meshes.Add(source);
            batch.Vertices += mesh.Vertices.Count;
        }
        return [.. batches.Select((batch, i) => Create(batch, i, parent, decimalPlaces))];
    }

    static SceneObject Create(Batch batch, int index, SceneObject? parent, int decimalPlaces)
    {
        Mesh combined = new();
        foreach (var source in batch.Meshes)
        {
            var mesh = source.SharedMesh!;
            var world = source.Object.LocalToWorld;
            var first = combined.Vertices.Count;
            foreach (var vertex in mesh.Vertices.Span)
            {
                var place = Vector3.Transform(vertex.Position, world);
                var normal = Vector3.TransformNormal(vertex.Normal, world);
                combined.Vertices.Add(vertex with
                {
                    Position = decimalPlaces <= MostDecimalPlaces ? RoundedVector(decimalPlaces, place) : place,
                    Normal = normal == default ? default : Vector3.Normalize(normal),
                });
            }
            foreach (var at in mesh.Indices.Span) combined.Indices.Add(first + at);
        }
        combined.Apply();

        SceneObject made = new($"CombinedMesh-{index}");
        made.Add<MeshRenderer>(renderer =>
        {
            renderer.SharedMesh = combined;
            renderer.SharedMaterial = batch.Material;
        });

        if (parent) made.SetParent(parent);
        return made;
    }

    public static Vector3 RoundedVector(int decimalPlaces, Vector3 vector)
    {
        var scale = MathF.Pow(10, decimalPlaces);
        return new(MathF.Round(vector.X * scale) / scale, MathF.Round(vector.Y * scale) / scale, MathF.Round(vector.Z * scale) / scale);
    }
}

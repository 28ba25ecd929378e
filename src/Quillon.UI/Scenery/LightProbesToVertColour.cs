namespace Quillon.UI.Scenery;

/// <summary>
/// Writes the light of the scene's probes into the colours of a mesh's vertices, so that objects that never move look lit without further
/// calculations.
/// </summary>
public sealed class LightProbesToVertColour : Component
{
    public enum BlendMode { overWrite, multiply, smartBlend }

    const float ShortestNormal = 1e-5f;

    /// <summary>How the light is combined with the mesh's own colours.</summary>
    [Authored] BlendMode blendMode = BlendMode.overWrite;
    /// <summary>Whether each vertex gets the light at its own position, instead of the object's.</summary>
    [Authored] bool perVertProbeRef = true;
    [Authored] Mesh? srcMesh = null;

    Mesh? mesh;
    MeshCollider? mCollider;
    Vector3 worldPos;
    LightProbe[] probes = [];

    MeshRenderer Rend => Object.Get<MeshRenderer>()!;

    /// <summary>Gives the renderer its original mesh again.</summary>
    public void LinkMesh()
    {
        if (!srcMesh) srcMesh = Rend.SharedMesh;
        Rend.SharedMesh = srcMesh;
    }

    /// <summary>Adds a collider, so that ray casts can hit the mesh while the scene is edited.</summary>
    public void AssignCollider() => mCollider = Object.Add<MeshCollider>(collider => collider.SharedMesh = Rend.SharedMesh);

    public void DestroyAssignedCollider()
    {
        if (mCollider) mCollider.Destroy();
        mCollider = null;
    }

    public void Bake()
    {
        worldPos = Object.Position;
        probes = SceneObject.FindAll<LightProbe>();
        LinkMesh();
        if (!srcMesh) return;
        mesh = srcMesh.Clone();
        foreach (ref var vertex in mesh.Vertices.Span)
        {
            var normal = Vector3.TransformNormal(vertex.Normal, Object.LocalToWorld);
            normal = normal.Length() > ShortestNormal ? Vector3.Normalize(normal) : default;
            vertex.Color = Blend(VertCol(Object.ToWorld(vertex.Position), normal), vertex.Color);
        }
        mesh.Apply();
        Rend.SharedMesh = mesh;
    }

    Color Blend(Color light, Color own) => blendMode switch
    {
        BlendMode.multiply => light * own,
        BlendMode.smartBlend => new(
            light.R * ClampValue(light.R + own.R), light.G * ClampValue(light.G + own.G), light.B * ClampValue(light.B + own.B), own.A),
        _ => light.WithAlpha(own.A),
    };

    /// <summary>Returns the light at a point of a surface, as a gamma-corrected colour.</summary>
    public Color VertCol(Vector3 place, Vector3 normal)
    {
        var light = LightProbe.Interpolate(probes, perVertProbeRef ? place : worldPos).Towards(normal) * 0.5f;
        return new(ToGamma(light.X), ToGamma(light.Y), ToGamma(light.Z));
    }

    /// <summary>Blends two arrays of the baked mesh's colours. The result is written into <paramref name="destination"/>.</summary>
    public Color[] BlendColorArrays(Color[] source, Color[] destination, float t)
    {
        for (var i = 0; i < mesh!.Vertices.Count; i++) destination[i] = Color.Lerp(source[i], destination[i], t);
        return destination;
    }

    static float ToGamma(float linear) => ClampValue(linear) is var value and > 0.0031308f
        ? 1.055f * MathF.Pow(value, 1 / 2.4f) - 0.055f : ClampValue(linear) * 12.92f;

    static float ClampValue(float value) => Math.Clamp(value, 0, 1);
}

/// <summary>Bakes the light into all meshes with a <see cref="LightProbesToVertColour"/> at once.</summary>
public sealed class LightProbeToVertColourManager : Component
{
    public List<LightProbesToVertColour> p2V { get; } = [];

    public void ListAll()
    {
        p2V.Clear();
        p2V.AddRange(SceneObject.FindAll<LightProbesToVertColour>());
    }

    public void LinkAll()
    {
        ListAll();
        foreach (var each in p2V) each.LinkMesh();
    }

    public void BakeAll()
    {
        ListAll();
        foreach (var each in p2V) each.Bake();
    }

    public void DoBakeSequence()
    {
        LinkAll();
        BakeAll();
    }

    /// <summary>Adds colliders to the meshes that <see cref="ListAll"/> has found.</summary>
    public void AssignColliders()
    {
        DestroyAssignedColliders();
        foreach (var each in p2V) each.AssignCollider();
    }

    public void DestroyAssignedColliders()
    {
        foreach (var each in p2V) each.DestroyAssignedCollider();
    }
}

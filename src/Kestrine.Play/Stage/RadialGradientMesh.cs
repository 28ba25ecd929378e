using Vantor.Animation;

namespace Kestrine.Play.Stage;

/// <summary>
/// A rectangle around its object's position, with a radial gradient. The gradient's centre can be any point of the rectangle.
/// </summary>
public sealed class RadialGradientMesh : Component
{
    const int TextureWidth = 64;

    static readonly int AlphaId = Shader.Property("_Alpha"), CenterId = Shader.Property("_Center");

    [Authored] MeshRenderer? meshRenderer = null;
    /// <summary>Whether the mesh gets a copy of the material. Meshes that share a material always look the same.</summary>
    [Authored] bool cloneMesh = true;

    Gradient gradient = new();
    Vector2 radialCenterFraction = new(0.5f);
    float alpha = 1;

    /// <summary>The alpha. It is only applied if the mesh has its own material, since a shared one would fade other meshes, too.</summary>
    public float Alpha
    {
        get => alpha;
        set
        {
            alpha = value;
            if (meshRenderer) GetMaterial(meshRenderer).Properties.Set(AlphaId, cloneMesh ? value : 1);
        }
    }

    public void CreateMesh(Vector2 size, Gradient gradient, Vector2 radialCenterFraction)
    {
        this.gradient = gradient;
        this.radialCenterFraction = radialCenterFraction;
        CreateMesh(size);
    }

    /// <summary>Creates the rectangle with the current gradient.</summary>
    public void CreateMesh(Vector2 size)
    {
        if (!meshRenderer) return;
        var mesh = meshRenderer.Mesh;
        mesh.Clear();
        foreach (var corner in (ReadOnlySpan<Vector2>)[new(0, 0), new(0, 1), new(1, 1), new(1, 0)])
            mesh.Vertices.Add(new() { Position = new((corner - new Vector2(0.5f)) * size, 0), Color = Color.White, UV0 = corner });
        mesh.Indices.AddRange([0, 1, 2, 2, 3, 0]);
        mesh.Apply();

        var farthest = size * Vector2.Max(radialCenterFraction, Vector2.One - radialCenterFraction);
        var material = GetMaterial(meshRenderer);
        material.MainTexture = GradientTexture.Make(gradient, TextureWidth);
        material.Properties.Set(
            CenterId, new Vector4((radialCenterFraction - new Vector2(0.5f)) * size, 1 / Math.Max(farthest.Length(), 1e-6f), 0));
        Alpha = alpha;
    }

    Material GetMaterial(MeshRenderer renderer) => (cloneMesh ? renderer.Material : renderer.SharedMaterial)!;
}

namespace Vantor.Graphics;

/// <summary>A program written in GLSL under content/shaders/, compiled when first drawn with.</summary>
public sealed class Shader : Asset
{
    /// <summary>The number that stands for a property's name in every material.</summary>
    public static int Property(string name) => throw null!;
    public static string PropertyName(int id) => throw null!;

    // Values that all shaders see; a material's own of the same name wins.
    public static void SetGlobal(int property, float value) => throw null!;
    public static void SetGlobal(int property, Vector4 value) => throw null!;
    public static void SetGlobal(int property, Texture? value) => throw null!;
    public static Vector4 GetGlobal(int property) => throw null!;
    public static void SetKeyword(string name, bool on) => throw null!;
    public static bool GetKeyword(string name) => throw null!;
}

public static class RenderQueue
{
    public const int Background = 1000, Geometry = 2000, Transparent = 3000, Overlay = 4000;
}

public enum BlendMode : byte { Opaque, Alpha, Additive, Multiply, Premultiplied }
public enum CullMode : byte { Back, Front, None }

/// <summary>Named values; on a renderer they override its material's.</summary>
public class PropertyBlock
{
    public void Set(int property, float value) => throw null!;
    public void Set(int property, Vector4 value) => throw null!;
    public void Set(int property, ReadOnlySpan<Vector4> values) => throw null!;
    public void Set(int property, Texture? value) => throw null!;
    public float GetFloat(int property) => throw null!;
    public Vector4 GetVector(int property) => throw null!;
    public Color GetColor(int property) => (Color)GetVector(property);
    public Texture? GetTexture(int property) => throw null!;
    public bool Has(int property) => throw null!;
    public void Clear() => throw null!;
}

/// <summary>A shader with its values and its place in the order of drawing.</summary>
public sealed class Material : Asset
{
    public Material(Shader? shader) => throw null!;
    public Material(Material copyOf) => throw null!;

    public Shader? Shader { get => throw null!; set => throw null!; }
    public PropertyBlock Properties => throw null!;
    public int Queue { get => throw null!; set => throw null!; }
    public BlendMode Blend { get => throw null!; set => throw null!; }
    public CullMode Cull { get => throw null!; set => throw null!; }
    public bool WritesDepth { get => throw null!; set => throw null!; }
    public bool TestsDepth { get => throw null!; set => throw null!; }
    /// <summary>"_Color".</summary>
    public Color Color { get => throw null!; set => throw null!; }
    /// <summary>"_MainTex".</summary>
    public Texture? MainTexture { get => throw null!; set => throw null!; }
    /// <summary>Scale in x and y, offset in z and w: "_MainTex_ST".</summary>
    public Vector4 MainTextureScaleOffset { get => throw null!; set => throw null!; }
}

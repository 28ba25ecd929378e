using System.Collections.Immutable;

namespace Vantor.Graphics;

public static class RenderQueue
{
    public const int Background = 1000, Geometry = 2000, Transparent = 3000, Overlay = 4000;
}

/// <summary>
/// How drawn colours are blended with the target's. Shaders write colours that are already multiplied by their alpha, so <c>Alpha</c> and
/// <c>Premultiplied</c> are the same.
/// </summary>
public enum BlendMode : byte { Opaque, Alpha, Additive, Multiply, Premultiplied }
public enum CullMode : byte { Back, Front, None }

/// <summary>A shader with its values and its position in the drawing order.</summary>
public sealed class Material : Asset
{
    static readonly int ColorId = Shader.Property("_Color"), ScaleOffsetId = Shader.Property("_MainTex_ST");
    internal static readonly int MainTextureId = Shader.Property("_MainTex");
    static Material? plain;

    static Material() => Assets.Register<Material>(MaterialLoader.Load, "materials", ".xml");

    Shader? shader;

    /// <summary>Creates a material with the shader's default settings for the queue, blending, culling and depth.</summary>
    public Material(Shader? shader)
    {
        Color = Color.White;
        MainTextureScaleOffset = new(1, 1, 0, 0);
        Shader = shader;
        if (!shader) return;
        Queue = shader.Queue;
        Blend = shader.Blend;
        Cull = shader.Cull;
        TestsDepth = shader.TestsDepth;
        WritesDepth = shader.WritesDepth;
    }

    public Material(Material copyOf)
    {
        Name = copyOf.Name;
        Properties.CopyFrom(copyOf.Properties);
        shader = copyOf.shader;
        Keywords = copyOf.Keywords;
        Queue = copyOf.Queue;
        Blend = copyOf.Blend;
        Cull = copyOf.Cull;
        TestsDepth = copyOf.TestsDepth;
        WritesDepth = copyOf.WritesDepth;
    }

    /// <summary>The default material. It multiplies the texture by the colour, and is visible from both sides.</summary>
    public static Material Plain => plain ? plain : plain = new(Assets.Load<Shader>("plain"));
    internal static void Forget() => plain = null;

    public Shader? Shader { get => shader; set => shader = value; }
    public PropertyBlock Properties { get; } = new();
    /// <summary>The keywords that are defined in the shader only for this material, in addition to the global ones.</summary>
    public ImmutableArray<string> Keywords { get; set; } = [];
    public int Queue { get; set; } = RenderQueue.Transparent;
    public BlendMode Blend { get; set; } = BlendMode.Alpha;
    public CullMode Cull { get; set; } = CullMode.None;
    public bool WritesDepth { get; set; }
    public bool TestsDepth { get; set; } = true;
    /// <summary>Returns the material's value or, if it has none, the shader's initial one.</summary>
    public Vector4 GetValue(int property) =>
        Properties.Has(property) ? Properties.GetVector(property)
        : shader ? shader.GetInitial(property)
        : default;
    /// <summary>The value of the shader's "_Color".</summary>
    public Color Color { get => Properties.GetColor(ColorId); set => Properties.Set(ColorId, value); }
    /// <summary>The value of the shader's "_MainTex".</summary>
    public Texture? MainTexture { get => Properties.GetTexture(MainTextureId); set => Properties.Set(MainTextureId, value); }
    /// <summary>The scale (x, y) and offset (z, w) of the main texture: the shader's "_MainTex_ST".</summary>
    public Vector4 MainTextureScaleOffset { get => Properties.GetVector(ScaleOffsetId); set => Properties.Set(ScaleOffsetId, value); }
}

using System.Collections.Immutable;

namespace Vantor.Graphics;

public static class RenderQueue
{
    public const int Background = 1000, Geometry = 2000, Transparent = 3000, Overlay = 4000;
}

/// <summary>Shaders write colours already multiplied by their alpha, so <c>Alpha</c> and <c>Premultiplied</c> are one.</summary>
public enum BlendMode : byte { Opaque, Alpha, Additive, Multiply, Premultiplied }
public enum CullMode : byte { Back, Front, None }

/// <summary>A shader with its values and its place in the order of drawing.</summary>
public sealed class Material : Asset
{
    static readonly int ColorId = Shader.Property("_Color"), ScaleOffsetId = Shader.Property("_MainTex_ST");
    internal static readonly int MainTextureId = Shader.Property("_MainTex");
    static Material? plain;

    static Material() => Assets.Register<Material>(MaterialLoader.Load, "materials", ".xml");

    Shader? shader;

    /// <summary>Takes its queue, blending, culling and depth settings from the shader.</summary>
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

    /// <summary>The default material: texture times colour, visible from both sides.</summary>
    public static Material Plain => plain ? plain : plain = new(Assets.Load<Shader>("plain"));
    internal static void Forget() => plain = null;

    public Shader? Shader { get => shader; set => shader = value; }
    public PropertyBlock Properties { get; } = new();
    /// <summary>Keywords defined in the shader for this material alone, besides the global ones.</summary>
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
    /// <summary>The shader's "_Color".</summary>
    public Color Color { get => Properties.GetColor(ColorId); set => Properties.Set(ColorId, value); }
    /// <summary>The shader's "_MainTex".</summary>
    public Texture? MainTexture { get => Properties.GetTexture(MainTextureId); set => Properties.Set(MainTextureId, value); }
    /// <summary>Scale in x and y, offset in z and w: "_MainTex_ST".</summary>
    public Vector4 MainTextureScaleOffset { get => Properties.GetVector(ScaleOffsetId); set => Properties.Set(ScaleOffsetId, value); }
}

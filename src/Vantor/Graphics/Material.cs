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

    /// <summary>Starts as the shader's text says that it is drawn.</summary>
    public Material(Shader? shader)
    {
        Color = Color.White;
        MainTextureScaleOffset = new(1, 1, 0, 0);
        Shader = shader;
        if (!shader) return;
        (Queue, Blend, Cull) = (shader.Queue, shader.Blend, shader.Cull);
        (TestsDepth, WritesDepth) = (shader.TestsDepth, shader.WritesDepth);
    }

    public Material(Material copyOf)
    {
        Name = copyOf.Name;
        Properties.CopyFrom(copyOf.Properties);
        (shader, Keywords) = (copyOf.shader, copyOf.Keywords);
        (Queue, Blend, Cull) = (copyOf.Queue, copyOf.Blend, copyOf.Cull);
        (TestsDepth, WritesDepth) = (copyOf.TestsDepth, copyOf.WritesDepth);
    }

    /// <summary>What is drawn without a material of its own: texture times colour, seen from both sides.</summary>
    public static Material Plain => plain ? plain : plain = new(Assets.Load<Shader>("plain"));
    internal static void Forget() => plain = null;

    public Shader? Shader { get => shader; set => shader = value; }
    public PropertyBlock Properties { get; } = new();
    /// <summary>Defined in its shader's text for it alone, besides those that are on for all.</summary>
    public ImmutableArray<string> Keywords { get; set; } = [];
    public int Queue { get; set; } = RenderQueue.Transparent;
    public BlendMode Blend { get; set; } = BlendMode.Alpha;
    public CullMode Cull { get; set; } = CullMode.None;
    public bool WritesDepth { get; set; }
    public bool TestsDepth { get; set; } = true;
    /// <summary>Its own value or, where it has none, the one that its shader begins with.</summary>
    public Vector4 GetValue(int property) =>
        Properties.Has(property) ? Properties.GetVector(property) : shader ? shader.GetInitial(property) : default;
    /// <summary>"_Color".</summary>
    public Color Color { get => Properties.GetColor(ColorId); set => Properties.Set(ColorId, value); }
    /// <summary>"_MainTex".</summary>
    public Texture? MainTexture { get => Properties.GetTexture(MainTextureId); set => Properties.Set(MainTextureId, value); }
    /// <summary>Scale in x and y, offset in z and w: "_MainTex_ST".</summary>
    public Vector4 MainTextureScaleOffset { get => Properties.GetVector(ScaleOffsetId); set => Properties.Set(ScaleOffsetId, value); }
}

namespace Quillon.UI.Shading;

/// <summary>Changes the picture's colours by a curve for each channel, and darkens its edges.</summary>
public sealed class PostEffects : OverlayEffect
{
    const int CurveTexturesize = 256;

    static readonly int CurveTex = Vantor.Graphics.Shader.Property("_CurveTex");
    static readonly int VignetteTex = Vantor.Graphics.Shader.Property("_VignetteTex");

    /// <summary>The curves of the channels, from 0 to 1. If one is null, its channel isn't changed.</summary>
    [Authored] Curve? Red = null, Green = null, Blue = null;
    [Authored] Texture? VignetteImage = null;

    /// <summary>The colour table in use, and the table that was created from the curves.</summary>
    Texture? curveTexture, built;

    public void SetCurves(Curve? red, Curve? green, Curve? blue)
    {
        Red = red;
        Green = green;
        Blue = blue;
        RebuildTexture();
    }

    /// <summary>Discards the colour table, which is built again for the next picture.</summary>
    public void RebuildTexture()
    {
        CreateMaterial();
        DropTexture();
    }

    void DropTexture()
    {
        if (built) built.Destroy();
        curveTexture = null;
        built = null;
    }

    /// <summary>Uses this table instead of the curves. Red and blue change from column to column, green from row to row.</summary>
    public void SetTexture(Texture tex)
    {
        curveTexture = tex;
        tex.Wrap = WrapMode.Clamp;
        tex.Smooth = false;
    }

    protected override void Draw(Material material)
    {
        if (!curveTexture) SetTexture(built = new(CurveTexturesize, CurveTexturesize, MakeTable(MakeCurves(Red, Green, Blue))));
        material.Properties.Set(CurveTex, curveTexture);
        material.Properties.Set(VignetteTex, VignetteImage);
        base.Draw(material);
    }

    /// <summary>Returns a row of pixels: for each brightness, the resulting red, green and blue.</summary>
    public static byte[] MakeCurves(params ReadOnlySpan<Curve?> channels)
    {
        var pixels = new byte[CurveTexturesize * 4];
        for (var i = 0; i < pixels.Length; i++)
        {
            var brightness = i / 4 / (CurveTexturesize - 1f);
            var value = i % 4 == 3 ? 1 : channels[i % 4]?.Evaluate(brightness) ?? brightness;
            pixels[i] = (byte)MathF.Round(255 * Math.Clamp(value, 0, 1));
        }
        return pixels;
    }

    /// <summary>Returns the table's pixels. Each row contains the curves for red and blue, with a single value of green.</summary>
    static byte[] MakeTable(byte[] curves)
    {
        var table = new byte[CurveTexturesize * curves.Length];
        for (var i = 0; i < table.Length; i++)
            table[i] = curves[i % 4 == 1 ? i / curves.Length * 4 + 1 : i % curves.Length];
        return table;
    }

    protected override void OnDestroyed() => DropTexture();
}

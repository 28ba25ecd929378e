namespace Quillon.UI.Flow;

public static class VertexColors
{
    /// <summary>Colours of vertices have 256 steps, and nothing beyond black and white.</summary>
    public static Color ToVertexColor(this Color color)
    {
        var steps = Vector4.Clamp(color, Vector4.Zero, Vector4.One) * 255;
        return new(MathF.Round(steps.X) / 255, MathF.Round(steps.Y) / 255, MathF.Round(steps.Z) / 255, MathF.Round(steps.W) / 255);
    }
}

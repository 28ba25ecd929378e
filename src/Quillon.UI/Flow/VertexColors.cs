namespace Quillon.UI.Flow;

public static class VertexColors
{
    /// <summary>Rounds a colour to the 256 steps of a vertex colour, and clamps it to 0 to 1.</summary>
    public static Color ToVertexColor(this Color color)
    {
        var steps = Vector4.Clamp(color, Vector4.Zero, Vector4.One) * 255;
        return new(MathF.Round(steps.X) / 255, MathF.Round(steps.Y) / 255, MathF.Round(steps.Z) / 255, MathF.Round(steps.W) / 255);
    }
}

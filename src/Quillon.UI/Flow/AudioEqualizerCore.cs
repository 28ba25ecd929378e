namespace Quillon.UI.Flow;

/// <summary>Draws a bar for each part of a sound's spectrum, side by side or around a circle. Each bar shows the whole sprite.</summary>
public class AudioEqualizerCore : FlowImageCore
{
    public enum EqualizerShape { Rectangle = 0, Line = 1, Circle = 2 }

    public sealed class EqualizerInfo
    {
        [Authored] public EqualizerShape shape;
        /// <summary>The total width of the gaps between bars, as a fraction of the row's width or the circumference.</summary>
        [Authored] public float gapFraction;
        /// <summary>If the bars are arranged around a circle: the length of a full bar, as a multiple of the circle's radius.</summary>
        [Authored] public float shapeOffsetMultiplier;
    }

    [Authored(Inline = true)] EqualizerInfo equalizerInfo = new();
    float[]? samples;

    public float[]? Samples => samples;

    /// <summary>
    /// Sets the heights of the bars, from 0 to 1. The array isn't copied: to change heights, callers can change it and set it again.
    /// </summary>
    public void SetSamples(float[]? samples)
    {
        this.samples = samples;
        MarkMesh();
    }

    public override void OnPopulateMesh(MeshBuilder toFill)
    {
        toFill.Clear();
        if (samples is not { Length: > 0 }) return;
        var uv = Sprite is { } sprite && sprite ? sprite.OuterUV : new(0, 0, 1, 1);
        if (equalizerInfo.shape == EqualizerShape.Circle) AddAround(toFill, samples, uv);
        else AddAlong(toFill, samples, uv);
    }

    void AddAlong(MeshBuilder toFill, float[] samples, Vector4 uv)
    {
        var area = Area;
        var width = area.Width * (1 - equalizerInfo.gapFraction) / samples.Length;
        var step = samples.Length > 1 ? (area.Width - width) / (samples.Length - 1) : 0;
        for (var i = 0; i < samples.Length; i++)
        {
            var height = area.Height * samples[i];
            var min = new Vector2(
                area.X + step * i, area.Y + (equalizerInfo.shape == EqualizerShape.Line ? (area.Height - height) / 2 : 0));
            toFill.AddQuad(min, min + new Vector2(width, height), Color.ToVertexColor(), uv);
        }
    }

    void AddAround(MeshBuilder toFill, float[] samples, Vector4 uv)
    {
        var radius = Math.Min(Size.X, Size.Y) / 2;
        var halfWidth = MathF.PI * radius * (1 - equalizerInfo.gapFraction) / samples.Length;
        var color = Color.ToVertexColor();

        for (var i = 0; i < samples.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * i / samples.Length);
            Vector2 outwards = new(sin, cos), across = halfWidth * new Vector2(cos, -sin);
            var foot = radius * outwards;
            var tip = radius * (1 + equalizerInfo.shapeOffsetMultiplier * samples[i]) * outwards;

            var first = toFill.Add(new(foot + across, 0), color, new(uv.X, uv.Y));
            toFill.Add(new(tip + across, 0), color, new(uv.X, uv.W));
            toFill.Add(new(tip - across, 0), color, new(uv.Z, uv.W));
            toFill.Add(new(foot - across, 0), color, new(uv.Z, uv.Y));
            toFill.AddTriangle(first, first + 1, first + 2);
            toFill.AddTriangle(first + 2, first + 3, first);
        }
    }
}

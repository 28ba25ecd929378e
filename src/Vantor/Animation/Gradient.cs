namespace Vantor.Animation;

public record struct ColorKey(Color Color, float Time);
public record struct AlphaKey(float Alpha, float Time);

/// <summary>Colours and alphas over 0 to 1, at most eight keys of each.</summary>
public sealed class Gradient
{
    public Gradient() => throw null!;
    public Gradient(ReadOnlySpan<ColorKey> colors, ReadOnlySpan<AlphaKey> alphas) => throw null!;
    public IReadOnlyList<ColorKey> ColorKeys => throw null!;
    public IReadOnlyList<AlphaKey> AlphaKeys => throw null!;
    /// <summary>Steps from key to key instead of blending.</summary>
    public bool Fixed { get; set; }
    public void SetKeys(ReadOnlySpan<ColorKey> colors, ReadOnlySpan<AlphaKey> alphas) => throw null!;
    public Color Evaluate(float time) => throw null!;
    /// <summary>As in templates: "0 #1B1030FF, 1 #3A1C66FF".</summary>
    public static Gradient Parse(string text) => throw null!;
}

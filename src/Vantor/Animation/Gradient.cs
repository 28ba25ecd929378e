using System.Globalization;

namespace Vantor.Animation;

public record struct ColorKey(Color Color, float Time);
public record struct AlphaKey(float Alpha, float Time);

/// <summary>Colours and alphas that change over the time from 0 to 1, with at most eight keys of each.</summary>
public sealed class Gradient
{
    const int MaxKeys = 8;

    ColorKey[] colors = [new(Color.White, 0), new(Color.White, 1)];
    AlphaKey[] alphas = [new(1, 0), new(1, 1)];

    public Gradient() { }
    public Gradient(ReadOnlySpan<ColorKey> colors, ReadOnlySpan<AlphaKey> alphas) => SetKeys(colors, alphas);

    public IReadOnlyList<ColorKey> ColorKeys => colors;
    public IReadOnlyList<AlphaKey> AlphaKeys => alphas;
    /// <summary>Whether the gradient steps from key to key, instead of blending.</summary>
    public bool Fixed { get; set; }

    public void SetKeys(ReadOnlySpan<ColorKey> colors, ReadOnlySpan<AlphaKey> alphas)
    {
        if (colors.Length > MaxKeys || alphas.Length > MaxKeys)
            throw new ArgumentException($"A gradient has at most {MaxKeys} keys of each kind.");
        this.colors = colors.Length == 0 ? [new(Color.White, 0)] : colors.ToArray();
        this.alphas = alphas.Length == 0 ? [new(1, 0)] : alphas.ToArray();
        Array.Sort(this.colors, static (a, b) => a.Time.CompareTo(b.Time));
        Array.Sort(this.alphas, static (a, b) => a.Time.CompareTo(b.Time));
    }

    public Color Evaluate(float time)
    {
        var i = 0;
        while (i < colors.Length && colors[i].Time < time) i++;
        var color = i == 0 ? colors[0].Color
            : i == colors.Length ? colors[^1].Color
            : Fixed ? colors[i].Color
            : Color.Lerp(colors[i - 1].Color, colors[i].Color, (time - colors[i - 1].Time) / (colors[i].Time - colors[i - 1].Time));
        i = 0;
        while (i < alphas.Length && alphas[i].Time < time) i++;
        var alpha = i == 0 ? alphas[0].Alpha
            : i == alphas.Length ? alphas[^1].Alpha
            : Fixed ? alphas[i].Alpha
            : float.Lerp(alphas[i - 1].Alpha, alphas[i].Alpha, (time - alphas[i - 1].Time) / (alphas[i].Time - alphas[i - 1].Time));
        return color.WithAlpha(alpha);
    }

    /// <summary>Parses a gradient as it is written in templates: "0 #1B1030FF, 1 #3A1C66FF".</summary>
    public static Gradient Parse(string text)
    {
        var entries = text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        var colors = new ColorKey[entries.Length];
        for (var i = 0; i < entries.Length; i++)
        {
            var parts = entries[i].Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (parts.Length != 2 || !float.TryParse(parts[0], CultureInfo.InvariantCulture, out var time)
                || !Color.TryParse(parts[1], out var color))
                throw new FormatException($"A gradient's key is a time and a colour, not \"{entries[i]}\".");
            colors[i] = new(color, time);
        }
        return new(colors, Array.ConvertAll(colors, c => new AlphaKey(c.Color.A, c.Time)));
    }
}

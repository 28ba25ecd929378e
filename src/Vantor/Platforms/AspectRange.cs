namespace Vantor.Platforms;

/// <summary>The narrowest and widest aspect ratio (width divided by height) of the picture that a window shows.</summary>
public readonly record struct AspectRange(float Narrowest, float Widest)
{
    public static readonly AspectRange Any = new(0, float.PositiveInfinity);

    public static AspectRange Of(int width, int height) => new(width / (float)height, width / (float)height);

    public (int Width, int Height) FitInto(int width, int height) =>
        ((int)MathF.Min(width, MathF.Round(height * Widest)), (int)MathF.Min(height, MathF.Round(width / Narrowest)));
}

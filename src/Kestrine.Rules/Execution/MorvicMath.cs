namespace Kestrine.Rules.Execution;

/// <summary>Rounding and clamping with the same results on device and server.</summary>
public static class MorvicMath
{
    /// <summary>Rounds to the nearest whole number, and halves to the nearest even one.</summary>
    public static int RoundToInt(float value) => (int)MathF.Round(value);
    public static int CeilToInt(float f) => (int)MathF.Ceiling(f);
    public static int FloorToInt(float f) => (int)MathF.Floor(f);
    public static int Clamp(int value, int min, int max) => value < min ? min : value > max ? max : value;
    public static float Clamp01(float value) => value < 0 ? 0 : value > 1 ? 1 : value;
    public static float Pow(float f, float p) => (float)Math.Pow(f, p);
    public static float Lerp(float a, float b, float t) => (b - a) * Clamp01(t) + a;
}

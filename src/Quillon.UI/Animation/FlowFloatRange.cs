namespace Quillon.UI.Animation;

/// <summary>A range between two numbers. Max may be smaller than Min.</summary>
public record struct FlowFloatRange(float Min, float Max)
{
    public readonly float Size => Math.Abs(Max - Min);

    /// <summary>
    /// Interpolates from <see cref="Min"/> at 0 to <see cref="Max"/> at 1. Other values of t give numbers beyond these two.
    /// </summary>
    public readonly float Evaluate(float t) => Min + (Max - Min) * t;
    public readonly float Clamp(float value) => value < Min ? Min : value > Max ? Max : value;
    public readonly bool InBounds(float value) => Min <= value && value <= Max;
    public readonly float GetRatio(float value) => Math.Clamp(GetRatioUnclamped(value), 0, 1);
    public readonly float GetRatioUnclamped(float value) => (value - Min) / (Max - Min);
    public readonly float Random(Random random) => (float)(random.NextDouble() * (Max - Min) + Min);
    public readonly int RandomInt(Random random) => (int)MathF.Floor(Random(random));

    public static FlowFloatRange Multiply(FlowFloatRange range, float factor) => new(range.Min * factor, range.Max * factor);
    public static FlowFloatRange Div(FlowFloatRange range, float factor) => new(range.Min / factor, range.Max / factor);
    public static FlowFloatRange Plus(FlowFloatRange a, FlowFloatRange b) => new(a.Min + b.Min, a.Max + b.Max);
    public static FlowFloatRange Minus(FlowFloatRange a, FlowFloatRange b) => new(a.Min - b.Min, a.Max - b.Max);
}

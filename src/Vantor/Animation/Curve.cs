namespace Vantor.Animation;

public record struct CurveKey(float Time, float Value, float InTangent = 0, float OutTangent = 0);
public enum CurveWrap : byte { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 }

/// <summary>A value over time through keys with tangents (cubic Hermite between them).</summary>
public sealed class Curve
{
    public Curve(params ReadOnlySpan<CurveKey> keys) => throw null!;
    public IReadOnlyList<CurveKey> Keys => throw null!;
    public CurveWrap Before { get; set; }
    public CurveWrap After { get; set; }
    public float Duration => throw null!;
    public float Evaluate(float time) => throw null!;
    public static Curve Linear(float t0, float v0, float t1, float v1) => throw null!;
    /// <summary>Through these points with smooth tangents, or as written in templates: "0,0 0.6,1.1 1,1".</summary>
    public static Curve Parse(string text) => throw null!;
}

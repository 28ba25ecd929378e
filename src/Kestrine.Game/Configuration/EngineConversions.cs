using Vantor.Animation;

namespace Kestrine.Game.Configuration;

/// <summary>Makes engine values of configured ones.</summary>
public static class EngineConversions
{
    /// <summary>A new curve with each call: keep what is used every frame.</summary>
    public static Curve ToCurve(this AnimationCurveTO curve) =>
        new([.. curve.keyFrames.Select(key => new CurveKey(key.time, key.value, key.inTangent, key.outTangent))])
        {
            Before = (CurveWrap)curve.preWrapMode,
            After = (CurveWrap)curve.postWrapMode,
        };
}

namespace Kestrine.Rules.Tools;

public static class AnimationCurveTOExtensions
{
    /// <summary>Returns the curve's value at a time. After its last key, the curve keeps that key's value.</summary>
    public static float Evaluate(this AnimationCurveTO? curveTO, float t)
    {
        if (curveTO == null) return 0;
        var keys = curveTO.keyFrames;
        for (var i = 0; i + 1 < keys.Length; i++)
            if (keys[i].time <= t && t < keys[i + 1].time) return Evaluate(t, keys[i], keys[i + 1]);
        return keys[^1].value;
    }

    // The order of these operations must stay: it affects the last bits of the result, which must be the same on device and server.
    public static float Evaluate(float time, AnimationCurveKeyFrameTO keyframe0, AnimationCurveKeyFrameTO keyframe1)
    {
        var dt = keyframe1.time - keyframe0.time;
        var u = MorvicMath.Clamp01((time - keyframe0.time) / dt);
        float u2 = u * u, u3 = u * u2;
        float h00 = u3 + u3 - 3 * u2 + 1, h10 = u + (u3 - (u2 + u2)), h01 = 3 * u2 - (u3 + u3), h11 = u3 - u2;
        return h10 * (dt * keyframe0.outTangent) + h00 * keyframe0.value + h11 * (dt * keyframe1.inTangent) + h01 * keyframe1.value;
    }
}

/// <summary>Picks random times from a curve. The higher the curve is at a time, the more often that time is picked.</summary>
public sealed class AnimationCurveWeight
{
    public const int DefaultIntervalBuckets = 30;

    readonly float[] limits;
    readonly float start, end, delta;

    public AnimationCurveWeight(AnimationCurveTO? curveTO, int numBuckets)
    {
        if (numBuckets < 2) throw new ArgumentOutOfRangeException(nameof(numBuckets), "numBuckets must be larger than 2.");
        if (curveTO is not { keyFrames: { Length: > 0 } keys })
        {
            limits = [];
            return;
        }
        limits = new float[numBuckets];
        start = keys[0].time;
        end = keys[^1].time;
        delta = (end - start) / (numBuckets - 1);
        float time = start, total = 0;
        for (var i = 0; i < numBuckets; i++, time += delta) limits[i] = total += curveTO.Evaluate(time);
    }

    /// <summary>Returns the time at which the area below the curve reaches this fraction of the total area.</summary>
    public float EvaluateArea(float percent)
    {
        if (limits.Length == 0) return 0;
        var target = limits[0] + MorvicMath.Clamp01(percent) * (limits[^1] - limits[0]);
        for (var i = 0; i + 1 < limits.Length; i++)
        {
            if (target >= limits[i + 1]) continue;
            var height = limits[i + 1] - limits[i];
            return start + delta * ((height > float.Epsilon ? (target - limits[i]) / height : 0) + i);
        }
        return end;
    }

    public float GetWeightedRandom(MorvicRandom random) => EvaluateArea(random.GetFloat());
    public float GetWeightedRandom(Random random) => EvaluateArea((float)random.NextDouble());
}

public sealed class AnimationCurveWeightsCache
{
    readonly Dictionary<AnimationCurveTO, AnimationCurveWeight> cache = [];

    public AnimationCurveWeight Get(AnimationCurveTO curveTO)
    {
        if (!cache.TryGetValue(curveTO, out var weights))
            cache[curveTO] = weights = new(curveTO, AnimationCurveWeight.DefaultIntervalBuckets);
        return weights;
    }
}

namespace Quillon.UI.Animation.Actions;

/// <summary>Shakes the target by random offsets. They are chosen when the sequence is built, not each time it is played.</summary>
public sealed class UIAnimShakeAction : UIAnimSwingAction
{
    /// <summary>Whether all axes have the same strength, or each has its own.</summary>
    public enum ValueTypes { Combined, Individual }
    /// <summary>Whether the strength falls, rises, or follows a curve.</summary>
    public enum IntensityTypes { Default, DefaultReverse, CustomCurve }

    [Authored] public ValueTypes Values;
    [Authored] public float Strength = 1;
    [Authored] public Vector3 Strengths = Vector3.One;
    /// <summary>The number of random offsets per second.</summary>
    [Authored] public int Vibrato = 10;
    /// <summary>Each offset points away from the previous one, turned at random by up to this many degrees.</summary>
    [Authored] public float Randomness = 90;
    [Authored] public IntensityTypes Intensity;
    [Authored] public Curve? IntensityCurve;

    protected override Tween Animate(float duration)
    {
        var isIndividual = Values == ValueTypes.Individual;
        var strength = isIndividual ? Strengths : new(Strength);
        // With one strength for all axes, positions and scales shake in x and y only. Rotations use all axes, since a turn around only one
        // looks stiff.
        var ignoreZ = !isIndividual && Control != ControlTypes.Rotation;
        var shake = Intensity == IntensityTypes.CustomCurve
            ? Shake(() => Value, v => Value = v, duration, strength, Vibrato, Randomness, ignoreZ, isIndividual, IntensityCurve)
            : Shake(
                () => Value, v => Value = v, duration, strength, Vibrato, Randomness, ignoreZ, isIndividual,
                reversed: Intensity == IntensityTypes.DefaultReverse);
        return SetStepSettings(shake, Ease.Linear);
    }

    /// <summary>Creates a shake that fades, or grows if reversed. Each offset takes longer than the one before.</summary>
    /// <param name="vectorBased">Whether each axis has its own strength. Otherwise, x is used for all.</param>
    public static Tween Shake(
        Func<Vector3> getter, Action<Vector3> setter, float duration, Vector3 strength, int vibrato, float randomness, bool ignoreZ,
        bool vectorBased, bool reversed)
    {
        // Calculated in single precision: in double precision, ten offsets per second would give six in 0.7 s, instead of seven.
        var count = CountPoints((float)(vibrato * duration));
        var points = Throw(count, strength, randomness, ignoreZ, vectorBased, k => 1 - (float)k / count, fadesLimits: true);
        if (reversed) Array.Reverse(points, 0, count - 1);
        return Pass(getter, setter, points, i => duration * 2 * (i + 1) / (count * (count + 1f)));
    }

    /// <summary>Creates a shake whose strength follows a curve. All offsets take equally long.</summary>
    public static Tween Shake(
        Func<Vector3> getter, Action<Vector3> setter, float duration, Vector3 strength, int vibrato, float randomness, bool ignoreZ,
        bool vectorBased, Curve? curve)
    {
        var count = CountPoints((double)vibrato * duration);
        var points = Throw(
            count, strength, randomness, ignoreZ, vectorBased, k => curve?.Evaluate((float)k / count) ?? 1, fadesLimits: false);
        return Pass(getter, setter, points, _ => duration / count);
    }

    static int CountPoints(double wanted) => (int)Math.Clamp(wanted, 2, 10_000);

    static Tween Pass(Func<Vector3> getter, Action<Vector3> setter, Vector3[] offsets, Func<int, float> getTime)
    {
        var start = getter();
        return Tweens.Through(
            getter, setter, Array.ConvertAll(offsets, offset => start + offset), [.. Enumerable.Range(0, offsets.Length).Select(getTime)]);
    }

    /// <summary>Returns random offsets from the target's original value; the last one is 0.</summary>
    static Vector3[] Throw(
        int count, Vector3 strength, float randomness, bool ignoreZ, bool vectorBased, Func<int, float> getShare, bool fadesLimits)
    {
        var points = new Vector3[count];
        var magnitude = vectorBased ? strength.Length() : strength.X;
        var angle = Random.Shared.NextSingle() * 360;
        for (var k = 0; k < count - 1; k++)
        {
            if (k > 0) angle += Spread() - 180;
            var share = getShare(k);
            var point = new Vector3(magnitude * share, 0, 0).RotateInZ(float.DegreesToRadians(angle));
            if (vectorBased || !ignoreZ)
                point = Vector3.Transform(point, Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(Spread())));
            if (vectorBased) point = Limit(point, fadesLimits ? strength * share : strength);
            points[k] = point;
        }
        return points;

        float Spread() => (Random.Shared.NextSingle() * 2 - 1) * randomness;
    }

    static Vector3 Limit(Vector3 v, Vector3 limits)
    {
        for (var axis = 0; axis < 3; axis++)
        {
            var length = v.Length();
            if (length > MathF.Abs(limits[axis])) v[axis] *= limits[axis] / length;
        }
        return v;
    }
}

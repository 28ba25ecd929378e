namespace Quillon.UI.Animation.Actions;

/// <summary>Throws the target to random places around its own. Its way is chosen when the sequence is built, and stays the same.</summary>
public sealed class UIAnimShakeAction : UIAnimSwingAction
{
    /// <summary>One strength for all axes, or one for each.</summary>
    public enum ValueTypes { Combined, Individual }
    /// <summary>Fades, grows, or follows a curve.</summary>
    public enum IntensityTypes { Default, DefaultReverse, CustomCurve }

    [Authored] public ValueTypes Values;
    [Authored] public float Strength = 1;
    [Authored] public Vector3 Strengths = Vector3.One;
    /// <summary>Points a second.</summary>
    [Authored] public int Vibrato = 10;
    /// <summary>Degrees by which each throw may miss the opposite side of the one before.</summary>
    [Authored] public float Randomness = 90;
    [Authored] public IntensityTypes Intensity;
    [Authored] public Curve? IntensityCurve;

    // A turn around one axis alone looks stiff; places and scales stay in the plane.
    bool StaysInPlane => Values == ValueTypes.Combined && Control != ControlTypes.Rotation;

    protected override Tween Animate(float duration)
    {
        // Ten a second for 0.7 s are seven only in single precision; along a curve it was always counted in double.
        var count = Intensity == IntensityTypes.CustomCurve ? (double)Vibrato * duration : (float)(Vibrato * duration);
        var points = new Vector3[(int)Math.Clamp(count, 2, 10_000)];
        Throw(points);
        var start = Value;
        for (var i = 0; i < points.Length; i++) points[i] += start;
        return SetStepSettings(Tweens.Through(() => Value, v => Value = v, points, GetTimes(points.Length, duration)), Ease.Linear);
    }

    float[] GetTimes(int count, float duration)
    {
        var times = new float[count];
        // By a curve all last equally long, otherwise each longer than the one before.
        for (var i = 0; i < count; i++)
            times[i] = Intensity == IntensityTypes.CustomCurve ? duration / count : duration * 2 * (i + 1) / (count * (count + 1f));
        return times;
    }

    /// <summary>Fills in the distances from the target's place; the last one stays 0.</summary>
    void Throw(Vector3[] points)
    {
        var limits = Values == ValueTypes.Individual ? Strengths : new(Strength);
        var strength = Values == ValueTypes.Individual ? limits.Length() : Strength;
        var decay = Intensity == IntensityTypes.CustomCurve ? 0 : strength / points.Length;
        var angle = Random.Shared.NextSingle() * 360;
        for (var k = 0; k < points.Length - 1; k++)
        {
            if (k > 0) angle += Spread() - 180;
            var length = Intensity == IntensityTypes.CustomCurve
                ? strength * (IntensityCurve?.Evaluate((float)k / points.Length) ?? 1) : strength;
            var point = new Vector3(length, 0, 0).RotateInZ(float.DegreesToRadians(angle));
            if (!StaysInPlane)
                point = Vector3.Transform(point, Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(Spread())));
            if (Values == ValueTypes.Individual) point = Limit(point, limits);
            points[Intensity == IntensityTypes.DefaultReverse ? points.Length - 2 - k : k] = point;

            strength -= decay;
            if (decay > 0 && limits.Length() > strength) limits = Vector3.Normalize(limits) * strength;
        }
    }

    float Spread() => (Random.Shared.NextSingle() * 2 - 1) * Randomness;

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

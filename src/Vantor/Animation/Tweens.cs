namespace Vantor.Animation;

/// <summary>Creates tweens, and updates them once per frame in the order of their creation.</summary>
public static class Tweens
{
    static readonly List<Tween> all = [];

    static Tweens() => Engine.Resetting += all.Clear;

    public static ValueTween<float> To(Func<float> get, Action<float> set, float end, float seconds) =>
        new(get, set, float.Lerp, end, seconds);
    public static ValueTween<double> To(Func<double> get, Action<double> set, double end, float seconds) =>
        new(get, set, static (a, b, t) => double.Lerp(a, b, t), end, seconds);
    public static ValueTween<Vector2> To(Func<Vector2> get, Action<Vector2> set, Vector2 end, float seconds) =>
        new(get, set, Vector2.Lerp, end, seconds);
    public static ValueTween<Vector3> To(Func<Vector3> get, Action<Vector3> set, Vector3 end, float seconds) =>
        new(get, set, Vector3.Lerp, end, seconds);
    // Color.Lerp can't be used, since it stops at the end colours: eases can overshoot, and loops can add up.
    public static ValueTween<Color> To(Func<Color> get, Action<Color> set, Color end, float seconds) =>
        new(get, set, static (a, b, t) => (Color)Vector4.Lerp(a, b, t), end, seconds);

    /// <summary>Animates angles in degrees around each axis, the shorter way round.</summary>
    public static ValueTween<Vector3> Turn(Func<Vector3> get, Action<Vector3> set, Vector3 end, float seconds) =>
        new(get, set, static (a, b, t) => a + t * new Vector3(
            MathF.IEEERemainder(b.X - a.X, 360), MathF.IEEERemainder(b.Y - a.Y, 360), MathF.IEEERemainder(b.Z - a.Z, 360)), end, seconds);

    /// <summary>
    /// Swings around the start value and returns to it. Vibrato is the number of swings per second. Elasticity, from 0 to 1, is how far the
    /// value swings to the other side.
    /// </summary>
    public static ValueTween<Vector3> Punch(
        Func<Vector3> get, Action<Vector3> set, Vector3 by, float seconds, int vibrato = 10, float elasticity = 1)
    {
        var swings = Math.Max((int)(vibrato * seconds), 2);
        return new(get, set, Vector3.Lerp, default, seconds, (start, t) =>
        {
            if (t is <= 0 or >= 1) return start;
            var swing = MathF.Sin(t * swings * MathF.PI) * (1 - t);
            return start + by * (swing < 0 ? swing * elasticity : swing);
        });
    }

    /// <summary>Animates a value through these points. The time for each point is counted from the previous one.</summary>
    public static ValueTween<Vector3> Through(Func<Vector3> get, Action<Vector3> set, Vector3[] points, float[] seconds)
    {
        if (points.Length == 0 || points.Length != seconds.Length) throw new ArgumentException("Each point needs its seconds.");
        var total = seconds.Sum();
        var tween = new ValueTween<Vector3>(get, set, Vector3.Lerp, points[^1], total, (start, t) =>
        {
            var time = t * total;
            for (var i = 0; i < points.Length; i++)
            {
                if (time < seconds[i]) return Vector3.Lerp(i == 0 ? start : points[i - 1], points[i], time / seconds[i]);
                time -= seconds[i];
            }
            return points[^1];
        });
        tween.SetEase(Ease.Linear);
        return tween;
    }

    public static TweenSequence Sequence() => new();

    /// <summary>
    /// Calls the action after some seconds, but not before the next frame. By default, the seconds are real time, and ignore
    /// <see cref="Time.Scale"/>.
    /// </summary>
    public static Tween Delay(float seconds, Action action, bool unscaled = true) =>
        new TweenSequence { Unscaled = unscaled }.InsertCallback(Math.Max(seconds, 0), action);

    /// <param name="complete">Whether the end values are applied first, without raising callbacks.</param>
    public static void KillAll(EngineObject owner, bool complete = false)
    {
        for (var i = 0; i < all.Count; i++)
        {
            if (!all[i].IsOwnedBy(owner)) continue;
            if (complete) all[i].Complete(withCallbacks: false);
            all[i].Kill();
        }
    }

    internal static void Add(Tween tween) => all.Add(tween);

    internal static void Update() => Update(isLate: false);
    internal static void UpdateLate() => Update(isLate: true);

    static void Update(bool isLate)
    {
        // Tweens that are added by callbacks start in the next frame.
        int count = all.Count, kept = 0;
        for (var i = 0; i < count; i++)
        {
            var tween = all[i];
            if (tween.IsNested || !tween.IsAlive) continue;

            try
            {
                if (tween.IsLate == isLate) tween.Advance(tween.Unscaled ? Time.UnscaledDelta : Time.Delta);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, "A tween ended by an exception");
                tween.Kill();
            }
            if (tween.IsAlive) all[kept++] = tween;
        }

        all.RemoveRange(kept, count - kept);
    }
}

namespace Vantor.Animation;

public enum Ease : byte
{
    Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic,
    InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce,
}

public static class Easing
{
    public static float Evaluate(this Ease ease, float t, float overshoot = 1.70158f) => throw null!;
}

public enum LoopMode : byte { Restart, Yoyo, Incremental }

/// <summary>
/// A change over time whose state is a function of its position, so that playing, seeking, reversing and looping share one path.
/// Killed at its end unless kept.
/// </summary>
public abstract class Tween : IWait
{
    public bool IsDone => throw null!;
    public bool IsPlaying => throw null!;
    public bool IsAlive => throw null!;
    /// <summary>One loop, start delay included.</summary>
    public float Duration => throw null!;
    /// <summary>All loops; infinite ones answer infinity.</summary>
    public float FullDuration => throw null!;
    /// <summary>Where it stands in all loops together. Setting it applies the values at once, paused or not.</summary>
    public float FullPosition { get => throw null!; set => throw null!; }
    public int CompletedLoops => throw null!;
    public float TimeScale { get => throw null!; set => throw null!; }
    /// <summary>True when it stops for good at its end; false keeps it for another run.</summary>
    public bool KillAtEnd { get => throw null!; set => throw null!; }
    /// <summary>Ignores <see cref="Time.Scale"/>.</summary>
    public bool Unscaled { get => throw null!; set => throw null!; }

    public Tween SetEase(Ease ease, float overshoot = 1.70158f) => throw null!;
    public Tween SetEase(Curve curve) => throw null!;
    public Tween SetDelay(float seconds) => throw null!;
    /// <summary>−1 loops without end.</summary>
    public Tween SetLoops(int count, LoopMode mode = LoopMode.Restart) => throw null!;
    /// <summary>The end value is added to the start value.</summary>
    public Tween SetRelative(bool relative = true) => throw null!;
    /// <summary>Runs from the given end value to the current one.</summary>
    public Tween From() => throw null!;
    /// <summary>Ends with this object, without callbacks.</summary>
    public Tween SetOwner(EngineObject owner) => throw null!;

    public Tween OnStart(Action action) => throw null!;
    public Tween OnUpdate(Action action) => throw null!;
    public Tween OnStep(Action action) => throw null!;
    public Tween OnComplete(Action action) => throw null!;
    public Tween OnKill(Action action) => throw null!;
    public Tween OnRewind(Action action) => throw null!;

    public Tween Play() => throw null!;
    public Tween PlayBackwards() => throw null!;
    public Tween PlayForward() => throw null!;
    public Tween Pause() => throw null!;
    public void Restart(bool withDelay = true) => throw null!;
    public void Rewind(bool withDelay = true) => throw null!;
    public void Complete(bool withCallbacks = true) => throw null!;
    public void Kill(bool complete = false) => throw null!;
}

public sealed class ValueTween<T> : Tween where T : struct
{
    public T StartValue { get => throw null!; set => throw null!; }
    public T EndValue { get => throw null!; set => throw null!; }
}

/// <summary>Tweens and callbacks laid out on one line of time.</summary>
public sealed class TweenSequence : Tween
{
    public TweenSequence Append(Tween tween) => throw null!;
    public TweenSequence Join(Tween tween) => throw null!;
    public TweenSequence Prepend(Tween tween) => throw null!;
    public TweenSequence Insert(float at, Tween tween) => throw null!;
    public TweenSequence AppendDelay(float seconds) => throw null!;
    public TweenSequence PrependDelay(float seconds) => throw null!;
    public TweenSequence AppendCallback(Action action) => throw null!;
    public TweenSequence PrependCallback(Action action) => throw null!;
    public TweenSequence InsertCallback(float at, Action action) => throw null!;
}

public static class Tweens
{
    public static ValueTween<float> To(Func<float> get, Action<float> set, float end, float seconds) => throw null!;
    public static ValueTween<double> To(Func<double> get, Action<double> set, double end, float seconds) => throw null!;
    public static ValueTween<Vector2> To(Func<Vector2> get, Action<Vector2> set, Vector2 end, float seconds) => throw null!;
    public static ValueTween<Vector3> To(Func<Vector3> get, Action<Vector3> set, Vector3 end, float seconds) => throw null!;
    public static ValueTween<Vector4> To(Func<Vector4> get, Action<Vector4> set, Vector4 end, float seconds) => throw null!;
    public static ValueTween<Color> To(Func<Color> get, Action<Color> set, Color end, float seconds) => throw null!;
    /// <summary>Swings around the start value and comes back to it.</summary>
    public static ValueTween<Vector3> Punch(Func<Vector3> get, Action<Vector3> set, Vector3 by, float seconds, int vibrato = 10, float elasticity = 1) => throw null!;
    public static TweenSequence Sequence() => throw null!;
    /// <summary>Calls after real seconds, whatever the time scale, unless told otherwise.</summary>
    public static Tween Delay(float seconds, Action action, bool unscaled = true) => throw null!;
    public static void KillAll(EngineObject owner) => throw null!;
    internal static void Update() => throw null!;
}

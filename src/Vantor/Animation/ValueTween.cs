namespace Vantor.Animation;

/// <summary>Animates a value towards an end value. The start value is read when the tween begins, unless it was set.</summary>
public sealed class ValueTween<T> : Tween where T : struct
{
    readonly Func<T> get;
    readonly Action<T> set;
    readonly Func<T, T, float, T> mix;
    // If set, this replaces the linear interpolation: it returns the value for a given start and an eased fraction.
    readonly Func<T, float, T>? path;
    readonly T end;
    T start;
    bool startKnown;

    internal ValueTween(Func<T> get, Action<T> set, Func<T, T, float, T> mix, T end, float seconds, Func<T, float, T>? path = null)
    {
        this.get = get;
        this.set = set;
        this.mix = mix;
        this.end = end;
        this.path = path;
        Span = Math.Max(seconds, 0);
    }

    public T StartValue
    {
        get => start;
        set
        {
            start = value;
            startKnown = true;
        }
    }

    private protected override void Begin()
    {
        if (!startKnown) StartValue = get();
    }

    private protected override void Render(int loop, double time, bool heard)
    {
        var fraction = Span > 0 ? (float)(time / Span) : 1;
        if (Mode == LoopMode.Yoyo && (loop & 1) == 1) fraction = 1 - fraction;
        var eased = EaseCurve is null ? EaseKind.Evaluate(fraction, Overshoot) : EaseCurve.Evaluate(fraction * EaseCurve.Duration);
        if (path is null) set(mix(start, end, eased + Increments(loop)));
        else set(path(start, eased));
    }

    private protected override void Leave() => set(Lift == 0 ? start : mix(start, end, Increments(0)));

    int Increments(int loop) => Mode == LoopMode.Incremental ? loop + Lift * Loops : Lift;
}

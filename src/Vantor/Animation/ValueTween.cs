namespace Vantor.Animation;

/// <summary>One value on its way to another. What it starts from is read when it begins, unless it was given.</summary>
public sealed class ValueTween<T> : Tween where T : struct
{
    readonly Func<T> _get;
    readonly Action<T> _set;
    readonly Func<T, T, float, T> _mix;
    // Replaces the straight way from start to end: the value at an eased fraction, seen from the start.
    readonly Func<T, float, T>? _path;
    readonly T _end;
    T _start;
    bool _startKnown;

    internal ValueTween(Func<T> get, Action<T> set, Func<T, T, float, T> mix, T end, float seconds, Func<T, float, T>? path = null)
    {
        (_get, _set, _mix, _end, _path) = (get, set, mix, end, path);
        Span = Math.Max(seconds, 0);
    }

    public T StartValue { get => _start; set => (_start, _startKnown) = (value, true); }

    private protected override void Begin()
    {
        if (!_startKnown) StartValue = _get();
    }

    private protected override void Render(int loop, double time, bool heard)
    {
        var fraction = Span > 0 ? (float)(time / Span) : 1;
        if (Mode == LoopMode.Yoyo && (loop & 1) == 1) fraction = 1 - fraction;
        var eased = EaseCurve is null ? EaseKind.Evaluate(fraction, Overshoot) : EaseCurve.Evaluate(fraction * EaseCurve.Duration);
        if (_path is null) _set(_mix(_start, _end, eased + Increments(loop)));
        else _set(_path(_start, eased));
    }

    private protected override void Leave() => _set(Lift == 0 ? _start : _mix(_start, _end, Increments(0)));

    int Increments(int loop) => Mode == LoopMode.Incremental ? loop + Lift * Loops : Lift;
}

namespace Vantor.Animation;

/// <summary>One value on its way to another. What it starts from is read when it begins, unless it was given.</summary>
public sealed class ValueTween<T> : Tween where T : struct
{
    readonly Func<T> _get;
    readonly Action<T> _set;
    readonly Func<T, T, float, T> _mix;
    // Replaces the straight way from start to end: the value at an eased fraction, seen from the start.
    readonly Func<T, float, T>? _path;
    T _start, _end;
    bool _startKnown, _relative;

    internal ValueTween(Func<T> get, Action<T> set, Func<T, T, float, T> mix, T end, float seconds, Func<T, float, T>? path = null)
    {
        (_get, _set, _mix, _end, _path) = (get, set, mix, end, path);
        Span = Math.Max(seconds, 0);
    }

    public T StartValue { get => _start; set => (_start, _startKnown) = (value, true); }
    public T EndValue { get => _end; set => _end = value; }

    public override Tween SetRelative(bool relative = true) { _relative = relative; return this; }

    public override Tween From()
    {
        var now = _get();
        StartValue = _relative ? Add(now, _end) : _end;
        (_end, _relative) = (now, false);
        _set(_start);
        return this;
    }

    private protected override void Begin()
    {
        if (!_startKnown) StartValue = _get();
        if (_relative) (_end, _relative) = (Add(_start, _end), false);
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

    // The sum, by the one operation that every kind of value has: twice the middle.
    T Add(T a, T b) => _mix(default, _mix(a, b, 0.5f), 2);
}

namespace Vantor.Animation;

/// <summary>
/// Plays tweens and callbacks at given times. Callbacks are called in both directions. A callback at the very start is called when the
/// sequence leaves its start, and a callback at the very end when the sequence reaches its end.
/// </summary>
public sealed class TweenSequence : Tween
{
    readonly record struct Item(double Start, Tween? Tween, Action? Call);

    readonly List<Item> items = [];
    // The position that has been reached: the loop, and the time within it. −1 is before the start: callbacks at 0 haven't been called yet.
    int reachedLoop;
    double reachedTime = -1;
    // The number of passes over the items so far. If a callback starts another pass, the earlier pass sees that this number has changed,
    // and stops.
    int run;

    public TweenSequence Append(Tween tween) => Insert(Span, tween);
    public TweenSequence Insert(float at, Tween tween) => Insert((double)at, tween);
    public TweenSequence AppendDelay(float seconds) { Span += seconds; return this; }
    public TweenSequence AppendCallback(Action action) => Add(new(Span, null, action));
    public TweenSequence PrependCallback(Action action) => Add(new(0, null, action), first: true);
    public TweenSequence InsertCallback(float at, Action action) => Add(new(at, null, action));

    /// <summary>
    /// Inserts a tween that starts <paramref name="at"/> seconds after the sequence. An endless tween makes the sequence endless.
    /// </summary>
    TweenSequence Insert(double at, Tween tween)
    {
        if (tween.IsNested) throw new InvalidOperationException("This tween is in a sequence already.");
        tween.IsNested = true;
        Span = Math.Max(Span, at + tween.FullLength);
        return Add(new(at, tween, null));
    }

    TweenSequence Add(Item item, bool first = false)
    {
        Span = Math.Max(Span, item.Start);
        var i = first ? 0 : items.Count;
        while (!first && i > 0 && items[i - 1].Start > item.Start) i--;
        items.Insert(i, item);
        return this;
    }

    private protected override void Render(int loop, double time, bool heard)
    {
        var run = ++this.run;
        // After a jump over many loops, only the last two or three are applied: an even number if the jump is even, so that yoyo loops keep
        // their directions.
        var far = loop - reachedLoop;
        if (Math.Abs(far) > (heard ? 1000 : 3))
        {
            var last = far % 2 == 0 ? 2 : 3;
            reachedLoop = loop - last * Math.Sign(far);
        }

        while (reachedLoop != loop)
        {
            var forward = reachedLoop < loop;
            Sweep(forward != IsReversed(reachedLoop) ? Span : 0, heard);
            if (run != this.run) return;
            reachedLoop += forward ? 1 : -1;
            CompletedLoops = reachedLoop;
            if (Mode == LoopMode.Yoyo) continue;
            Sweep(-1, false);
            if (Mode == LoopMode.Incremental) SetLift(Lift + reachedLoop);
            if (!forward) Sweep(Span, false);
        }
        Sweep(IsReversed(loop) ? Span - time : time, heard);
    }

    private protected override void Leave()
    {
        run++;
        Sweep(-1, false);
        if (Mode == LoopMode.Incremental && reachedLoop > 0)
        {
            SetLift(Lift);
            // The items are moved from the end backwards: if several tweens change the same value, the start value of the first one must
            // remain.
            Sweep(Span, false);
            Sweep(-1, false);
        }
        reachedLoop = 0;
    }

    bool IsReversed(int loop) => Mode == LoopMode.Yoyo && (loop & 1) == 1;

    void SetLift(int lift)
    {
        foreach (var item in items)
        {
            if (item.Tween is null) continue;
            item.Tween.Lift = lift;
            (item.Tween as TweenSequence)?.SetLift(lift);
        }
    }

    /// <summary>Moves all tweens to another time, and calls the callbacks in between, in the order in which they are reached.</summary>
    void Sweep(double to, bool heard)
    {
        var from = reachedTime;
        var run = this.run;
        reachedTime = to <= 0 && (to < from || !heard) ? -1 : to;

        if (to >= from)
        {
            for (var i = 0; i < items.Count && items[i].Start <= to && run == this.run && IsAlive; i++)
            {
                var item = items[i];
                if (item.Tween is not null) item.Tween.MoveTo(to - item.Start, heard);
                else if (heard && item.Start > from) item.Call!();
            }
            return;
        }

        for (var i = items.Count - 1; i >= 0 && run == this.run && IsAlive; i--)
        {
            var item = items[i];
            if (item.Tween is not null) item.Tween.MoveTo(to - item.Start, heard);
            else if (heard && item.Start > 0 && item.Start >= to && item.Start < from) item.Call!();
        }
    }
}

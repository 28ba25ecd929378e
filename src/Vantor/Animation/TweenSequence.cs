namespace Vantor.Animation;

/// <summary>
/// Tweens and callbacks laid out on one line of time. Callbacks are heard in both directions: one at the very start when the
/// sequence leaves it, one at the very end when it arrives.
/// </summary>
public sealed class TweenSequence : Tween
{
    readonly record struct Item(double Start, Tween? Tween, Action? Call);

    readonly List<Item> items = [];
    // Where the items stand: the loop and the time in it. −1 is before the start, where callbacks at 0 are still to come.
    int reachedLoop;
    double reachedTime = -1;
    // Increased by each pass over the items. So a pass notices that a callback has started another one, and stops.
    int run;

    public TweenSequence Append(Tween tween) => Insert(Span, tween);
    public TweenSequence Insert(float at, Tween tween) => Insert((double)at, tween);
    public TweenSequence AppendDelay(float seconds) { Span += seconds; return this; }
    public TweenSequence AppendCallback(Action action) => Add(new(Span, null, action));
    public TweenSequence PrependCallback(Action action) => Add(new(0, null, action), first: true);
    public TweenSequence InsertCallback(float at, Action action) => Add(new(at, null, action));

    /// <summary>A tween without end makes the sequence endless.</summary>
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
        // A jump over many loops needs only the last of them, as long as the direction of each stays what it was.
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
            // From the end backwards, so that the first of several tweens of one value has the last word.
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

    /// <summary>Moves the items from where they stand to a time, in the order in which it passes them.</summary>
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

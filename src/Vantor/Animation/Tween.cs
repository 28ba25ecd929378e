namespace Vantor.Animation;

public enum LoopMode : byte { Restart, Yoyo, Incremental }

/// <summary>
/// A change over time whose state is a function of its position, so that playing, seeking, reversing and looping share one path.
/// Plays from the next frame on; killed at its end unless kept.
/// </summary>
public abstract class Tween : IWait
{
    double position, delay;
    // Past its start delay. Before that it has touched nothing, or has put the start state back.
    bool begun;
    bool endHeard;
    EngineObject? owner;
    Action? onStart, onComplete, onRewind;

    /// <summary>One loop without the start delay.</summary>
    private protected double Span;
    private protected LoopMode Mode { get; private set; }
    private protected Ease EaseKind { get; private set; } = Ease.OutQuad;
    private protected float Overshoot { get; private set; } = 1.70158f;
    private protected Curve? EaseCurve { get; private set; }
    /// <summary>Number of completed incremental loops of the sequences that contain this tween. They shift its values.</summary>
    internal int Lift;
    /// <summary>Part of a sequence, which moves it.</summary>
    internal bool IsNested;

    private protected Tween() => Tweens.Add(this);

    /// <summary>At its end, or killed.</summary>
    public bool IsDone => !IsAlive || IsComplete;
    public bool IsComplete => begun && position >= FullLength;
    public bool IsPlaying { get; private set; } = true;
    public bool IsBackwards { get; private set; }
    public bool IsAlive { get; private set; } = true;
    /// <summary>One loop, start delay included.</summary>
    public float Duration => (float)(delay + Span);
    /// <summary>All loops and the start delay; infinite ones answer infinity.</summary>
    public float FullDuration => (float)FullLength;
    /// <summary>
    /// Where it stands in all loops together, start delay included. Setting it applies the values at once, paused or not,
    /// and calls nothing that lies on the way.
    /// </summary>
    public float FullPosition
    {
        get => (float)position;
        // Positions come back as floats: the end as a float means the end.
        set { if (IsAlive) MoveTo(value >= FullDuration ? FullLength : Math.Max(value, 0), false); }
    }
    /// <summary>−1 is without end.</summary>
    public int Loops { get; private set; } = 1;
    public int CompletedLoops { get; private protected set; }
    public float TimeScale { get; set; } = 1;
    /// <summary>True when it stops for good at its end; false keeps it for another run.</summary>
    public bool KillAtEnd { get; set; } = true;
    /// <summary>
    /// Whether the tween moves after the late updates instead of before them: for values that follow an object which moves in those.
    /// </summary>
    public bool IsLate { get; set; }
    /// <summary>Ignores <see cref="Time.Scale"/>.</summary>
    public bool Unscaled { get; set; }

    internal double FullLength => Loops < 0 ? double.PositiveInfinity : delay + Span * Loops;
    internal bool IsOwnedBy(EngineObject owner) => ReferenceEquals(this.owner, owner);

    /// <summary>OutQuad unless set.</summary>
    public Tween SetEase(Ease ease, float overshoot = 1.70158f)
    {
        EaseKind = ease;
        Overshoot = overshoot;
        EaseCurve = null;
        return this;
    }
    /// <summary>The curve's whole length spans the tween.</summary>
    public Tween SetEase(Curve curve)
    {
        EaseKind = Ease.Custom;
        EaseCurve = curve;
        return this;
    }
    public Tween SetDelay(float seconds) { delay = Math.Max(seconds, 0); return this; }
    /// <summary>−1 loops without end.</summary>
    public Tween SetLoops(int count, LoopMode mode = LoopMode.Restart)
    {
        Loops = count < 0 ? -1 : Math.Max(count, 1);
        Mode = mode;
        return this;
    }
    /// <summary>Ends the tween with this object, without callbacks.</summary>
    public Tween SetOwner(EngineObject owner) { this.owner = owner; return this; }

    /// <summary>Calls the action each time the tween leaves its start, after the delay.</summary>
    public Tween OnStart(Action action) { onStart += action; return this; }
    public Tween OnComplete(Action action) { onComplete += action; return this; }
    /// <summary>Calls the action when the tween is back at its start, rewound or played backwards.</summary>
    public Tween OnRewind(Action action) { onRewind += action; return this; }

    /// <summary>Goes on in its direction; at that direction's end it stays where it is.</summary>
    public Tween Play()
    {
        IsPlaying = IsAlive && (IsBackwards ? position > 0 : !IsComplete);
        return this;
    }

    public Tween PlayBackwards() { IsBackwards = true; return Play(); }
    public Tween PlayForward() { IsBackwards = false; return Play(); }
    public Tween Pause() { IsPlaying = false; return this; }

    public void Restart(bool withDelay = true)
    {
        if (!IsAlive) return;
        Reset(withDelay);
        IsBackwards = false;
        IsPlaying = true;
    }

    /// <summary>Puts the start state back and pauses.</summary>
    public void Rewind(bool withDelay = true)
    {
        if (!IsAlive) return;
        var moved = position > 0;
        Reset(withDelay);
        IsPlaying = false;
        if (moved) onRewind?.Invoke();
    }

    void Reset(bool withDelay)
    {
        MoveTo(-1, false);
        if (!withDelay) position = delay;
    }

    /// <summary>Jumps to the end. One that loops without end has none, and plays on.</summary>
    public void Complete(bool withCallbacks = true)
    {
        if (!IsAlive || IsComplete || double.IsInfinity(FullLength)) return;
        IsPlaying = IsBackwards = false;
        MoveTo(FullLength, withCallbacks);
        KillIfOver();
    }

    public void Kill(bool complete = false)
    {
        if (complete) Complete();
        if (!IsAlive) return;
        IsAlive = IsPlaying = false;
    }

    internal void Advance(double delta)
    {
        if (!ReferenceEquals(owner, null) && owner.IsDestroyed)
        {
            IsAlive = IsPlaying = false;
            return;
        }
        if (!IsPlaying) return;

        delta *= TimeScale;
        if (!IsBackwards)
        {
            MoveTo(position + delta, true);
            if (!IsComplete || IsBackwards) return;
            KillIfOver();
            return;
        }

        // A start delay isn't waited for on the way back.
        var back = position - delta;
        MoveTo(Math.Max(back, delay), true);
        if (back > delay || !IsPlaying || !IsBackwards) return;

        MoveTo(-1, false);
        IsPlaying = false;
        onRewind?.Invoke();
    }

    void KillIfOver()
    {
        // Its callbacks may have restarted it.
        if (IsAlive && IsComplete && !IsPlaying && KillAtEnd) Kill();
    }

    /// <summary>
    /// Applies the state at a position. A negative one restores the state before the start. If heard is true, callbacks in between are
    /// called.
    /// </summary>
    internal void MoveTo(double position, bool heard)
    {
        var end = FullLength;
        position = Math.Min(position, end);
        var time = position - delay;
        if (time < 0)
        {
            this.position = Math.Max(position, 0);
            if (!begun) return;
            begun = endHeard = false;
            CompletedLoops = 0;
            Leave();
            return;
        }

        if (!begun || position != this.position)
        {
            var starts = !begun;
            this.position = position;
            begun = true;
            if (starts) Begin();
            if (starts && heard) onStart?.Invoke();

            var loop = Span > 0 ? (int)Math.Min(time / Span, int.MaxValue) : 0;
            if (position >= end)
            {
                loop = Loops - 1;
                time = Span;
            }
            else if (loop > 0) time -= loop * Span;
            Render(loop, time, heard);
            // A callback on the way has moved it elsewhere, or ended it.
            if (this.position != position || !IsAlive) return;
            CompletedLoops = position >= end ? Loops : loop;
        }

        if (position < end)
        {
            endHeard = false;
            return;
        }
        // If other code has set a playing tween to its end, it is only completed in the next frame.
        if (endHeard || !heard && IsPlaying && !IsNested) return;
        endHeard = true;
        if (!IsNested) IsPlaying = false;
        if (heard) onComplete?.Invoke();
    }

    /// <summary>Called when the start delay is over, to read the start values.</summary>
    private protected virtual void Begin() { }
    /// <summary>Takes on the state at a time within a loop.</summary>
    private protected abstract void Render(int loop, double time, bool heard);
    /// <summary>Puts back the state before the start.</summary>
    private protected abstract void Leave();
}

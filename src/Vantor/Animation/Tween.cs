namespace Vantor.Animation;

public enum LoopMode : byte { Restart, Yoyo, Incremental }

/// <summary>
/// A change over time. Its state depends only on its position, so that playing, seeking, reversing and looping use the same code. It starts
/// in the next frame, and is killed at its end unless <see cref="KillAtEnd"/> is false.
/// </summary>
public abstract class Tween : IWait
{
    double position, delay;
    // Whether the start delay is over. False again when the start state has been restored.
    bool begun;
    bool endHeard;
    EngineObject? owner;
    Action? onStart, onComplete, onRewind;

    /// <summary>The length of one loop, without the start delay.</summary>
    private protected double Span;
    private protected LoopMode Mode { get; private set; }
    private protected Ease EaseKind { get; private set; } = Ease.OutQuad;
    private protected float Overshoot { get; private set; } = 1.70158f;
    private protected Curve? EaseCurve { get; private set; }
    /// <summary>
    /// The number of completed incremental loops of the sequences that contain this tween. Each of these loops shifts the tween's values.
    /// </summary>
    internal int Lift;
    /// <summary>Whether the tween is part of a sequence, which then sets its position.</summary>
    internal bool IsNested;

    private protected Tween() => Tweens.Add(this);

    /// <summary>Whether the tween is at its end, or was killed.</summary>
    public bool IsDone => !IsAlive || IsComplete;
    public bool IsComplete => begun && position >= FullLength;
    public bool IsPlaying { get; private set; } = true;
    public bool IsBackwards { get; private set; }
    public bool IsAlive { get; private set; } = true;
    /// <summary>The start delay plus the length of one loop, in seconds.</summary>
    public float Duration => (float)(delay + Span);
    /// <summary>The start delay plus the length of all loops, in seconds. Infinite for endless loops.</summary>
    public float FullDuration => (float)FullLength;
    /// <summary>
    /// The position in seconds, counted over the start delay and all loops. Setting it applies the values at once, even if the tween is
    /// paused, and calls no callbacks.
    /// </summary>
    public float FullPosition
    {
        get => (float)position;
        // Callers only know the end as a float, which may be a little less than the exact one.
        set { if (IsAlive) MoveTo(value >= FullDuration ? FullLength : Math.Max(value, 0), false); }
    }
    /// <summary>The number of loops; −1 if they are endless.</summary>
    public int Loops { get; private set; } = 1;
    public int CompletedLoops { get; private protected set; }
    public float TimeScale { get; set; } = 1;
    /// <summary>Whether the tween is killed at its end. Otherwise, it can be played again.</summary>
    public bool KillAtEnd { get; set; } = true;
    /// <summary>
    /// Whether the tween is updated after the late updates instead of before them. Needed if its values depend on objects that move in late
    /// updates.
    /// </summary>
    public bool IsLate { get; set; }
    /// <summary>Whether the tween ignores <see cref="Time.Scale"/>.</summary>
    public bool Unscaled { get; set; }

    internal double FullLength => Loops < 0 ? double.PositiveInfinity : delay + Span * Loops;
    internal bool IsOwnedBy(EngineObject owner) => ReferenceEquals(this.owner, owner);

    /// <summary>Sets the ease. By default, it is OutQuad.</summary>
    public Tween SetEase(Ease ease, float overshoot = 1.70158f)
    {
        EaseKind = ease;
        Overshoot = overshoot;
        EaseCurve = null;
        return this;
    }
    /// <summary>Eases the tween by a curve, whose whole length is stretched to the tween's duration.</summary>
    public Tween SetEase(Curve curve)
    {
        EaseKind = Ease.Custom;
        EaseCurve = curve;
        return this;
    }
    public Tween SetDelay(float seconds) { delay = Math.Max(seconds, 0); return this; }
    /// <summary>Sets the number of loops; −1 for endless ones.</summary>
    public Tween SetLoops(int count, LoopMode mode = LoopMode.Restart)
    {
        Loops = count < 0 ? -1 : Math.Max(count, 1);
        Mode = mode;
        return this;
    }
    /// <summary>Kills the tween when this object is destroyed, without calling callbacks.</summary>
    public Tween SetOwner(EngineObject owner) { this.owner = owner; return this; }

    /// <summary>Calls the action each time the tween leaves its start, after the delay.</summary>
    public Tween OnStart(Action action) { onStart += action; return this; }
    public Tween OnComplete(Action action) { onComplete += action; return this; }
    /// <summary>Calls the action when the tween has returned to its start, because it was rewound or played backwards.</summary>
    public Tween OnRewind(Action action) { onRewind += action; return this; }

    /// <summary>
    /// Continues to play, forwards or backwards as before. Does nothing if the tween has already reached its end in this direction.
    /// </summary>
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

    /// <summary>Restores the start state, and pauses.</summary>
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

    /// <summary>Jumps to the end. An endless tween has no end, and continues to play.</summary>
    public void Complete(bool withCallbacks = true)
    {
        if (!IsAlive || IsComplete || double.IsInfinity(FullLength)) return;
        IsPlaying = false;
        IsBackwards = false;
        MoveTo(FullLength, withCallbacks);
        KillIfOver();
    }

    public void Kill(bool complete = false)
    {
        if (complete) Complete();
        if (!IsAlive) return;
        IsAlive = false;
        IsPlaying = false;
    }

    internal void Advance(double delta)
    {
        if (!ReferenceEquals(owner, null) && owner.IsDestroyed)
        {
            IsAlive = false;
            IsPlaying = false;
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

        // The start delay is skipped when playing backwards.
        var back = position - delta;
        MoveTo(Math.Max(back, delay), true);
        if (back > delay || !IsPlaying || !IsBackwards) return;

        MoveTo(-1, false);
        IsPlaying = false;
        onRewind?.Invoke();
    }

    void KillIfOver()
    {
        // A callback may have restarted the tween.
        if (IsAlive && IsComplete && !IsPlaying && KillAtEnd) Kill();
    }

    /// <summary>
    /// Applies the state at a position. A negative position restores the state before the start. If <paramref name="heard"/> is true, the
    /// callbacks in between are called.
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
            begun = false;
            endHeard = false;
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
            // A callback may have moved the tween elsewhere, or ended it.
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
    /// <summary>Applies the state at a time within a loop.</summary>
    private protected abstract void Render(int loop, double time, bool heard);
    /// <summary>Restores the state before the start.</summary>
    private protected abstract void Leave();
}

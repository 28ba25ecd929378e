using System.Collections;

namespace Quillon.UI.Animation;

/// <summary>Builds a sequence from authored steps once, and plays it: from the start or the end, in either direction.</summary>
public abstract partial class AnimSequencer : Component
{
    [Authored(Inline = true)] public UIAnimSequencerSettings Settings = new();

    protected bool isCached, isCreated, isSkipped;
    /// <summary>The length in seconds, including the delay and all loops. Endless loops count as ten.</summary>
    [Authored] protected float duration;
    /// <summary>The length of one loop in seconds, including the delay.</summary>
    [Authored] protected float durationOneLoop;

    Routine? skipping;

    public TweenSequence? Sequence { get; protected set; }
    public bool IsCached => isCached;
    public bool IsCreated => isCreated;
    public bool IsSkipped => isSkipped;
    public float Time => Sequence?.FullPosition ?? 0;
    public float Duration => duration;
    public float DurationOneLoop => durationOneLoop;
    /// <summary>The position as a share of the duration, from 0 up to 1. At the very end, it is 0 again.</summary>
    public float Progress => Time / duration % 1;
    public float ProgressOneLoop => Time / durationOneLoop % 1;
    public bool IsPlaying => Sequence is { IsPlaying: true };
    public bool IsPlayingForwards => IsPlaying && !Sequence!.IsBackwards;
    public bool IsPlayingBackwards => IsPlaying && Sequence!.IsBackwards;

    /// <summary>Stores the targets' state, so that it can be restored later.</summary>
    public abstract void Cache(bool force);
    /// <summary>Builds the sequence, in place of one built before.</summary>
    public abstract void Create(bool invokeReset);
    /// <summary>Puts the targets into their start state.</summary>
    public abstract void Prepare();
    /// <summary>Restores the targets, and removes the sequence.</summary>
    public abstract void Clean();

    public void PlayFromStart() => PlayFromStart(1);
    public void PlayFromEnd() => PlayFromEnd(1);
    public void PlayForward() => PlayForward(1);
    public void PlayBackwards() => PlayBackwards(1);

    /// <summary>Plays from the start. If the sequence is already playing, it is completed first, with its callbacks.</summary>
    public virtual void PlayFromStart(float timeScale)
    {
        // This is read first: activating the object may start the sequence, which then mustn't be completed.
        var wasPlaying = IsPlaying;
        if (!Begin(timeScale)) return;
        if (wasPlaying)
        {
            Sequence!.Complete();
            // Completing the sequence may have hidden the object, which must be visible now.
            if (!Begin(timeScale)) return;
        }
        Sequence!.Restart();
    }

    public virtual void PlayFromEnd(float timeScale)
    {
        if (!Begin(timeScale)) return;
        SetPosition(duration);
        Sequence!.PlayBackwards();
    }

    public virtual void PlayForward(float timeScale)
    {
        if (Begin(timeScale)) Sequence!.PlayForward();
    }

    public virtual void PlayBackwards(float timeScale)
    {
        if (Begin(timeScale, activate: false)) Sequence!.PlayBackwards();
    }

    /// <summary>Builds the sequence if necessary, and activates the object. Returns false if there is nothing to play.</summary>
    bool Begin(float timeScale, bool activate = true)
    {
        if (IsDestroyed) return false;
        if (!isCreated || Sequence is null) Create(false);
        if (activate && Settings.ActivateOnBegin) Object.Active = true;
        if (Sequence is null) return false;
        isSkipped = false;
        Sequence.TimeScale = timeScale;
        return true;
    }

    public virtual void Pause() => Sequence?.Pause();

    /// <summary>Jumps to a time in seconds, which is counted from the start of the delay, and through all loops.</summary>
    public virtual void SetPosition(float t)
    {
        if (Sequence is not null) Sequence.FullPosition = t;
    }

    public virtual void Rewind(bool includeDelay) => Sequence?.Rewind(includeDelay);

    /// <summary>Jumps to the animation's end, and calls its callbacks.</summary>
    public virtual void Skip()
    {
        if (!IsPlaying) return;
        isSkipped = true;
        Sequence!.Complete();
    }

    public virtual void Skip(bool waitForEndOfLoop)
    {
        if (!waitForEndOfLoop)
        {
            Skip();
            return;
        }
        if (!IsPlaying) return;
        StopRoutine(skipping);
        skipping = StartRoutine(SkipAfterLoop(Sequence!));
    }

    IEnumerator SkipAfterLoop(TweenSequence sequence)
    {
        // If the sequence is paused or restarted meanwhile, the wait continues until the same loop has been played to its end.
        var loop = sequence.CompletedLoops;
        while (sequence is { IsAlive: true, IsComplete: false } && sequence.CompletedLoops <= loop) yield return null;
        if (!sequence.IsAlive) yield break;
        sequence.Pause();
        isSkipped = true;
        sequence.Complete();
    }

    /// <summary>Plays the sequence up to a position, within <paramref name="duration"/> seconds.</summary>
    public virtual Tween? DOPosition(float position, float duration) =>
        Sequence is null ? null : Tweens.To(() => Time, SetPosition, position, duration).SetOwner(this);

    /// <summary>Plays the sequence. The routine ends when the sequence has ended.</summary>
    public IEnumerator PlayCoroutine(SequenceEventActions eventAction, float speed = 1)
    {
        TriggerFromEvent(this, eventAction, speed);
        while (IsPlaying) yield return null;
    }
}

using System.Collections;

namespace Quillon.UI.Transitions;

public enum QLUITranstionState { FadingIn = 0, FadedIn = 1, FadingOut = 2, FadedOut = 3 }

/// <summary>Covers the screen until all locks on it have been released.</summary>
public abstract class QLUITransition : QLUISceneLoadPersisted
{
    readonly QLLocker<QLUITransitionLock> locker = new();
    QLLocker.LockToken? interactionLock;
    float delayedBeforeRelease;

    /// <summary>
    /// The time between the last release and the fade-out, in seconds. If a new lock is taken within this time, the screen stays covered.
    /// </summary>
    [Authored] public float DelayBeforeRelease { get; set; } = 0.05f;
    [Authored] public TextLabel? TextLbl { get; set; }
    [Authored] public Slider? ProgressSlider { get; set; }
    public QLUITranstionState State { get; protected set; }
    public bool FadingIn => State == QLUITranstionState.FadingIn;
    public bool FadedIn => State == QLUITranstionState.FadedIn;
    public bool FadingOut => State == QLUITranstionState.FadingOut;
    public bool FadedOut => State == QLUITranstionState.FadedOut;
    public bool Transitioning => FadingIn || FadedIn;

    /// <summary>The progress bar's value, from 0 to 1. If it is negative, the bar is hidden.</summary>
    public virtual float Progress
    {
        get;
        set
        {
            field = value;
            UpdateVisualProgress();
        }
    }

    protected abstract void DoFadeIn(bool instantly);
    protected abstract void DoFadeOut(bool instantly);
    public virtual void FastForward() { }

    public QLUITransitionLock Retain()
    {
        var hold = locker.Retain();
        hold.Parent = this;
        return hold;
    }

    public void ReleaseAll() => locker.ReleaseAll();

    protected override void OnStarted() => FadeIn(false);

    protected void FadeIn(bool instantly)
    {
        State = QLUITranstionState.FadingIn;
        DoFadeIn(instantly);
    }

    protected void FadeOut(bool instantly)
    {
        State = QLUITranstionState.FadingOut;
        DoFadeOut(instantly);
    }

    protected override void OnLateUpdate()
    {
        if (!locker.Unlocked || !Transitioning) delayedBeforeRelease = 0;
        else if (delayedBeforeRelease >= DelayBeforeRelease) FadeOut(false);
        // This counts real time, since the screen must also be uncovered while the game is paused.
        else delayedBeforeRelease += Time.UnscaledDelta;
    }

    public virtual void OnFadedIn()
    {
        if (IsDestroyed || FadedIn) return;
        State = QLUITranstionState.FadedIn;
        locker.ForEachLockToken(static hold => hold.TellFadedIn());
    }

    public virtual void OnFadedOut()
    {
        if (IsDestroyed || FadedOut) return;
        State = QLUITranstionState.FadedOut;
        locker.ForEachLockToken(static hold => hold.TellFadedOut());
        UnlockInteraction();
        Object.Destroy();
    }

    protected override void OnDestroyed() => UnlockInteraction();

    public void LockInteraction(QLRootUI rootUi) => interactionLock ??= rootUi.LockInteraction();

    public void UnlockInteraction()
    {
        interactionLock?.Release();
        interactionLock = null;
    }

    public virtual void SetText(string text, int index = 0)
    {
        if (TextLbl) TextLbl.Text = text;
    }

    protected virtual void UpdateVisualProgress()
    {
        if (!ProgressSlider) return;
        ProgressSlider.Object.Active = Progress >= 0;
        ProgressSlider.Value = Progress;
    }

    public Routine? WaitForFadeIn() => StartRoutine(WaitWhileFadingIn());
    public Routine? WaitForFadeOut() => StartRoutine(WaitUntilFadedOut());

    IEnumerator WaitWhileFadingIn()
    {
        while (FadingIn) yield return null;
    }

    IEnumerator WaitUntilFadedOut()
    {
        do yield return null;
        while (!FadedOut);
    }
}

/// <summary>A lock on a transition, which keeps the screen covered until it is released.</summary>
public sealed class QLUITransitionLock : QLLocker.LockToken
{
    Action? fadedIn, fadedOut;

    public QLUITransition? Parent { get; internal set; }
    public bool Transitioning => Parent && Parent.Transitioning;
    public bool FadingIn => Parent && Parent.FadingIn;
    public bool FadingOut => Parent && Parent.FadingOut;
    public bool FadedIn => !Parent || Parent.FadedIn;
    public bool FadedOut => !Parent || Parent.FadedOut;

    public QLUITransitionLock SetOnFadedIn(Action action)
    {
        fadedIn = action;
        return this;
    }

    public QLUITransitionLock SetOnFadedOut(Action action)
    {
        fadedOut = action;
        return this;
    }

    public QLUITransitionLock FastForward()
    {
        if (Parent) Parent.FastForward();
        return this;
    }

    public Routine? WaitForFadeIn() => Parent ? Parent.WaitForFadeIn() : null;
    public Routine? WaitForFadeOut() => Parent ? Parent.WaitForFadeOut() : null;
    internal void TellFadedIn() => fadedIn?.Invoke();
    internal void TellFadedOut() => fadedOut?.Invoke();
}

/*
 * Moves one currency icon along its flight by setting the position of an authored animation each
 * frame. Setup stores the timing and callbacks, adds the icon's chain step to the flock's parallel
 * step and rebuilds the animation for the new endpoints. When that step runs, it calls
 * PlayCoroutine, whose clock covers both the wait and the flight. Setup must therefore come before
 * the chain plays.
 */
using System.Collections;
using Kestrine.Game.UI.Animation.Chains;
using Quillon.UI.Flow;

namespace Kestrine.Game.Widgets.Currencies;

/// <summary>One of the flying icons of a <see cref="FlyingCurrenciesAnimator"/>.</summary>
public sealed class FlyingCurrencyElement : UIElement
{
    [Authored] UIRect visual = null!;
    [Authored] CoroutineChainStep flyAnimationChainStep = null!;
    [Authored] FlowMotion flyAnimation = null!;
    [Authored] FlowMotion? oneShotAnimation = null;
    [Authored] MoveCurveCustomAction moveCustomAction = null!;
    [Authored] ResizeRectCustomAction? resizeRectCustomAction = null;
    [Authored] AnimatedExtension? animatedIcon = null;

    Vector2 startingSize;
    float delay, duration, skipMultiplier = 1;
    Action? onStart, onComplete;

    /// <summary>
    /// Measured from the start of the chain, not of the flight; the animator times its progress
    /// reports by the last icon's value.
    /// </summary>
    public float EndTime => delay + duration;

    protected override void OnCreated()
    {
        startingSize = visual.SizeDelta;
        if (resizeRectCustomAction) resizeRectCustomAction.Setup(startingSize, startingSize);
        flyAnimationChainStep.ActionCall = PlayCoroutine;
        flyAnimationChainStep.SkipCallback = skip =>
        {
            // Fast-forward scales the clock, while other skip types make it infinite, so the
            // flight ends on its next step. Null settings leave the speed unchanged.
            if (skip is { } settings)
                skipMultiplier = settings.SkipType == BaseChainStep.SkipType.FastForward ? settings.SkipSpeed : float.PositiveInfinity;
        };
        if (!animatedIcon) return;
        animatedIcon.SetFrame(Random.Shared.NextSingle());
        animatedIcon.Play();
    }

    /// <param name="side">How far the flight bends to either side, from 0 to 1. At 0.5 it is a straight line.</param>
    public void Setup(
        MultiChainStep flock, UIRect from, UIRect to, float side, float delay, float duration, Action? onStart, Action? onComplete)
    {
        this.delay = delay;
        this.duration = duration;
        this.onStart = onStart;
        this.onComplete = onComplete;
        skipMultiplier = 1;

        // Icons are pooled, so the size from an earlier flight may remain.
        visual.SizeDelta = startingSize;
        moveCustomAction.From = from.Object;
        moveCustomAction.To = to.Object;

        flock.Steps.Add(flyAnimationChainStep);
        flyAnimation.Clean();
        flyAnimation.Create(true);
        moveCustomAction.ForceCache();
        moveCustomAction.SetOffsetLerpValue(side);

        // The icon waits at the start of its flight until its delay is over.
        flyAnimation.Prepare();
    }

    /// <summary>Puts the icon back to the start of its flight.</summary>
    public void Reset() => flyAnimation.Prepare();

    IEnumerator PlayCoroutine()
    {
        if (oneShotAnimation) oneShotAnimation.PlayFromStart();
        for (var time = 0f; time < EndTime;)
        {
            var next = time + Time.Delta * skipMultiplier;
            // True only in the step that crosses the delay, so onStart fires once, even if a skip
            // jumps past the whole flight.
            if (time <= delay && delay < next) onStart?.Invoke();
            time = next;
            // With delay 0.2 and duration 0.8, time 0.6 gives 0.5, half the animation. Clamping
            // holds the icon at the start while it waits.
            flyAnimation.SetPosition(flyAnimation.Duration * Math.Clamp((time - delay) / duration, 0, 1));
            yield return null;
        }
        flyAnimation.SetPosition(flyAnimation.Duration);
        onComplete?.Invoke();
    }
}

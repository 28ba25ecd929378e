using System.Collections;

namespace Quillon.UI.Animation.Controls;

/// <summary>
/// A button whose states are animations. It can click when it is touched or after a long press, and delays its click until its animation
/// has been played.
/// </summary>
public class FlowButton : Button
{
    /// <summary>The animations and objects that show the button's states. Each is optional.</summary>
    public sealed class AnimationStates
    {
        [Authored] public AnimSequencer? ClickHeld = null, Disabled = null;
        [Authored] public AnimSequencer? ClickReleased = null, ClickDisabled = null, ClickActivateDown = null, ClickActivateHold = null;
        [Authored] public SceneObject?[] ActiveWhileEnabled = [], ActiveWhileDisabled = [];

        internal IEnumerable<AnimSequencer?> All =>
            [Disabled, ClickDisabled, ClickHeld, ClickReleased, ClickActivateDown, ClickActivateHold];
    }

    [Authored(Inline = true)] AnimationStates states = new();
    /// <summary>The speed at which a state's animation is played backwards when the state ends.</summary>
    [Authored] float backwardsTimeScale = 1;
    [Authored] bool clickOnTouchDown = false;
    [Authored] bool clickOnTouchHold = false;
    [Authored] float touchHoldDuration = 1;
    [Authored] bool waitForHeldAnim = false;
    [Authored] bool waitForReleasedAnim = true;
    [Authored] bool animateOnTouchExit = false;

    AnimSequencer? currentState;
    Routine? holding, clicking;

    /// <summary>Raised immediately at a click, while <see cref="Button.Clicked"/> may wait for an animation.</summary>
    public event Action? OnClickImmediate;
    public event Action? OnClickDisabled;
    public event Action? OnClickDown;
    public event Action? OnClickHeld;

    bool IsAnimating => clicking is { IsDone: false };

    protected override void OnValidate()
    {
        foreach (var state in states.All)
            if (state != null && state.Settings.Activation != ActivationTriggers.Never) state.Settings.PlayOnRequest(buildAhead: false);
    }

    protected override void OnCreated()
    {
        // All sequences are built before the first is prepared. Otherwise, a sequence would store the start state of another as the
        // button's normal look.
        foreach (var state in states.All) if (state != null && !state.IsCreated) state.Create(true);
        foreach (var state in states.All) if (state != null) state.Prepare();
    }

    protected override void OnEnabled()
    {
        // Resets the animations of states that ended while the button was hidden: they weren't played backwards then.
        if (states.ClickHeld is { Time: > 0 }) Rest(states.ClickHeld);
        if (states.Disabled is { Time: > 0 } && IsInteractable) Rest(states.Disabled);
        base.OnEnabled();
    }

    protected override void OnStateChanged(ControlState state, bool instant)
    {
        base.OnStateChanged(state, instant);
        if (IsAnimating) return;
        var isDisabled = state == ControlState.Disabled;
        Show(state switch
        {
            ControlState.Disabled => states.Disabled,
            ControlState.Pressed => states.ClickHeld,
            _ => null,
        });
        foreach (var o in states.ActiveWhileEnabled) if (o != null) o.Active = !isDisabled;
        foreach (var o in states.ActiveWhileDisabled) if (o != null) o.Active = isDisabled;
    }

    void Show(AnimSequencer? state)
    {
        if (currentState != null && currentState != state) currentState.PlayBackwards(backwardsTimeScale);
        currentState = state;
        // Playing an animation activates its object, which may be the button that is just being hidden.
        if (state != null && (IsActiveAndEnabled || state.Object.Active)) state.PlayForward();
    }

    static void PlayOnce(AnimSequencer? animation)
    {
        if (animation != null) animation.PlayFromStart();
    }

    static void Rest(AnimSequencer? state)
    {
        if (state == null) return;
        state.SetPosition(0);
        state.Pause();
    }

    static bool IsSeen(AnimSequencer? animation) => animation != null && animation.IsPlaying;

    public override void OnPointerDown(PointerEvent e)
    {
        if (clickOnTouchDown)
        {
            OnClickDown?.Invoke();
            PlayOnce(states.ClickActivateDown);
            Click();
        }
        if (clickOnTouchHold && holding is not { IsDone: false }) holding = StartRoutine(Hold());
        base.OnPointerDown(e);
    }

    IEnumerator Hold()
    {
        yield return new WaitSeconds(touchHoldDuration);
        OnClickHeld?.Invoke();
        PlayOnce(states.ClickActivateHold);
        Click();
    }

    public override void OnPointerUp(PointerEvent e)
    {
        base.OnPointerUp(e);
        // Another finger may still hold the button.
        if (State != ControlState.Pressed) StopRoutine(holding);
    }

    public override void OnPointerExit(PointerEvent e)
    {
        base.OnPointerExit(e);
        if (animateOnTouchExit && IsInteractable) Show(null);
    }

    public override void OnPointerClick(PointerEvent e)
    {
        if (!clickOnTouchDown && !clickOnTouchHold) Click();
    }

    public override void OnSubmit() => Click();

    void Click()
    {
        if (IsAnimating) return;
        if (IsInteractable)
        {
            OnClickImmediate?.Invoke();
            clicking = StartRoutine(ClickWhenSeen());
            return;
        }
        OnClickDisabled?.Invoke();
        PlayOnce(states.ClickDisabled);
    }

    /// <summary>Raises the click when its animations have been played. If the button is disabled before that, it never clicks.</summary>
    IEnumerator ClickWhenSeen()
    {
        if (waitForHeldAnim && IsSeen(states.ClickHeld))
        {
            states.ClickHeld!.PlayForward();
            while (IsSeen(states.ClickHeld)) yield return null;
            currentState = states.ClickHeld;
        }
        Rest(currentState);
        currentState = null;
        PlayOnce(states.ClickReleased);
        while (waitForReleasedAnim && IsSeen(states.ClickReleased)) yield return null;
        clicking = null;
        // If the button was disabled after the tap, its look couldn't change during the animation. The tap still counts.
        if (State == ControlState.Disabled) OnStateChanged(State, false);
        RaiseClicked();
    }

    protected override void OnDisabled()
    {
        StopRoutine(holding);
        StopRoutine(clicking);
        base.OnDisabled();
        currentState = null;
    }
}

/// <summary>Alias of <see cref="FlowButton"/>, used by templates.</summary>
public sealed class AnimSequencerButton : FlowButton;

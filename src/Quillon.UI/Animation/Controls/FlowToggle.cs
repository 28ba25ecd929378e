namespace Quillon.UI.Animation.Controls;

/// <summary>
/// A toggle that animates between its states and shows objects in some of them. During an animation, the objects of both states are shown.
/// </summary>
public class FlowToggle : Toggle
{
    /// <summary>The animations of the toggle's states. Each is optional.</summary>
    public sealed class AnimationStates
    {
        [Authored] public AnimSequencer? Selected = null, Disabled = null, Pressed = null;
    }

    /// <summary>A state that is on or off, with the animation between the two.</summary>
    sealed class Side(AnimSequencer? animation, bool isOn)
    {
        public bool IsOn { get; private set; } = isOn;
        public bool IsMoving { get; private set; }

        public void Begin()
        {
            if (animation == null) return;
            if (!animation.IsCreated) animation.Create(false);
            animation.SetPosition(IsOn ? animation.Duration : 0);
            if (!IsOn) animation.Prepare();
        }

        /// <summary>Plays the animation towards the wanted state. Returns whether the toggle must update which objects are shown.</summary>
        public bool Follow(bool wanted, float forwards, float backwards)
        {
            var wasMoving = IsMoving;
            if (wanted == IsOn)
            {
                IsMoving &= animation != null && animation.IsPlaying;
                return wasMoving != IsMoving;
            }
            IsOn = wanted;
            IsMoving = animation != null;
            if (animation == null) return true;
            if (wanted) animation.PlayForward(forwards);
            else animation.PlayBackwards(backwards);
            return true;
        }
    }

    [Authored(Inline = true)] AnimationStates states = new();
    [Authored] float forwardsTimeScale = 1, backwardsTimeScale = 1;
    [Authored] SceneObject?[] activeWhileOn = [], activeWhileOff = [], activeWhileEnabled = [], activeWhileDisabled = [];

    Side selected = null!, disabled = null!;
    bool isPressed;

    /// <summary>Raised at each tap, even if the toggle can't be switched.</summary>
    public event Action? OnClick;

    protected override void OnValidate()
    {
        foreach (var state in new[] { states.Selected, states.Disabled, states.Pressed })
            if (state != null) state.Settings.PlayOnRequest(buildAhead: true);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (states.Pressed != null && !states.Pressed.IsCreated) states.Pressed.Create(true);
        // If the toggle was hidden while it was pressed, it wasn't notified of the release.
        Release();
        selected = new(states.Selected, IsOn);
        disabled = new(states.Disabled, !Interactable);
        selected.Begin();
        disabled.Begin();
        ShowObjects();
    }

    protected override void OnLateUpdate()
    {
        var changes = disabled.Follow(!Interactable, forwardsTimeScale, backwardsTimeScale);
        if (selected.Follow(IsOn, forwardsTimeScale, backwardsTimeScale) || changes) ShowObjects();
    }

    /// <summary>Shows and hides the states' objects. An object in several lists is shown if any of these lists requires it.</summary>
    void ShowObjects()
    {
        foreach (var o in activeWhileOn.Concat(activeWhileOff).Concat(activeWhileEnabled).Concat(activeWhileDisabled))
        {
            if (o == null) continue;
            o.Active = (selected.IsOn || selected.IsMoving) && activeWhileOn.Contains(o)
                || (!selected.IsOn || selected.IsMoving) && activeWhileOff.Contains(o)
                || (!disabled.IsOn || disabled.IsMoving) && activeWhileEnabled.Contains(o)
                || (disabled.IsOn || disabled.IsMoving) && activeWhileDisabled.Contains(o);
        }
    }

    public override void OnPointerDown(PointerEvent e)
    {
        if (!isPressed && states.Pressed != null) states.Pressed.PlayFromStart();
        isPressed = true;
        base.OnPointerDown(e);
    }

    public override void OnPointerUp(PointerEvent e)
    {
        base.OnPointerUp(e);
        if (State != ControlState.Pressed) Release();
    }

    void Release()
    {
        if (isPressed && states.Pressed != null) states.Pressed.Rewind(true);
        isPressed = false;
    }

    public override void OnPointerClick(PointerEvent e)
    {
        base.OnPointerClick(e);
        OnClick?.Invoke();
    }
}

/// <summary>Alias of <see cref="FlowToggle"/>, used by templates.</summary>
public sealed class AnimSequencerToggle : FlowToggle;

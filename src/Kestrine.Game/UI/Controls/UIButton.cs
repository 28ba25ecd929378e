using State = Kestrine.Game.UI.Controls.UIButtonState.State;

namespace Kestrine.Game.UI.Controls;

/// <summary>
/// A button that is enabled, disabled or locked. A locked button still reacts to taps, to tell why it is locked. While input is locked,
/// enabled buttons count as disabled.
/// </summary>
public class UIButton : Component, IFtueTaggableUi
{
    /// <summary>Sent when an enabled button was tapped.</summary>
    public readonly record struct ClickedEvent(UIButton Button);

    [Inject(Optional = true)] readonly EventBus? eventBus = null;
    [Inject(Optional = true)] readonly InteractionLocker? interactionLocker = null;
    [Inject(Optional = true)] readonly ConfigHandle<AudioConfig>? audioConfig = null;
    [Inject(Optional = true)] readonly Signal<ClickedEvent>? clickedDispatcher = null;
    [Inject(Optional = true)] readonly FtueTaggedUis? ftueTaggables = null;
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? ftueTriggerDispatcher = null;

    [Authored] UIButtonState? states = null;
    [Authored] UIInteractionComponent? inputComponent = null;
    [Authored] bool playTapSounds = true;
    /// <summary>The id by which tutorials know the button. Empty for most.</summary>
    [Authored] string ftueTriggerId = "";
    [Authored] Rooster? rooster = null;
    [Authored] CurrencyElement? currencyElement = null;
    [Authored] bool shiney = false;
    [Authored] FlowMotion? tappedAnimation = null;
    [Authored] FlowMotion? lockedTappedAnimation = null;
    // Ids of sounds in the audio configuration. 0 for no sound.
    [Authored] uint tapAudioTrigger = 0, touchEnterAudioTrigger = 0, touchExitAudioTrigger = 0;
    [Authored] uint disabledTapAudioTrigger = 0, disabledTouchEnterAudioTrigger = 0, disabledTouchExitAudioTrigger = 0;
    [Authored] uint lockedTapAudioTrigger = 0, lockedTouchEnterAudioTrigger = 0, lockedTouchExitAudioTrigger = 0;
    [Authored] bool disableAnimationsWhenDisabled = false;
    [Authored] bool disableAnimationsWhenLocked = false;
    /// <summary>
    /// Whether the keyboard's focus begins on another control if there is one. Set where there are several prices, and for buttons that
    /// only show information.
    /// </summary>
    [Authored] public bool ComesLast { get; set; }

    Action? enabledTapped, enabledEnter, enabledExit, lockedTapped;
    bool locked, interactable = true, loadingSpinner;

    public virtual string FtueTaggableId => ftueTriggerId;
    public virtual SceneObject FtueTaggableGameObject => Object;

    public virtual bool Interactable
    {
        get => interactable;
        set
        {
            interactable = value;
            Show(State.Disabled, !value);
        }
    }

    public bool Locked
    {
        get => locked;
        set
        {
            locked = value;
            Show(State.Locked, value);
        }
    }

    public bool LoadingSpinner
    {
        get => loadingSpinner;
        set
        {
            loadingSpinner = value;
            Show(State.LoadingSpinner, value);
        }
    }

    public bool FullyInteractable => Interactable && interactionLocker is not { Locked: true };

    bool IsDisabled => !locked && !FullyInteractable;

    /// <summary>Sets the id under which taps are reported to tutorials.</summary>
    public void SetFtueTriggerId(string id) => ftueTriggerId = id;

    public void SetShiney(bool enabled)
    {
        shiney = enabled;
        Show(State.Shiney, enabled);
    }

    public void EnableNewRooster(bool enabled, int count)
    {
        if (!rooster) return;
        rooster.SetNewRooster(enabled, count);
        Show(State.Roostered, rooster.Roostering);
    }

    public void EnableAlertRooster(bool enabled, int count)
    {
        if (!rooster) return;
        rooster.SetAlertRooster(enabled, count);
        Show(State.Roostered, rooster.Roostering);
    }

    public void SetCurrency(CurrencyDefinition? currency)
    {
        if (currencyElement)
            currencyElement.Setup(currency);
    }

    public void ShowCurrencyIcon(bool show)
    {
        if (currencyElement)
            currencyElement.ShowIcon(show);
    }

    public void AddListener(Action listener) => enabledTapped += listener;
    public void RemoveListener(Action listener) => enabledTapped -= listener;
    public void ClearListener() => enabledTapped = null;
    public void AddEnterListener(Action listener) => enabledEnter += listener;
    public void AddExitListener(Action listener) => enabledExit += listener;
    public void AddLockedListener(Action listener) => lockedTapped += listener;
    public void RemoveLockedListener(Action listener) => lockedTapped -= listener;

    public void SetupStates()
    {
        if (states)
            states.Setup();
    }

    void Show(State state, bool on)
    {
        if (states)
            states[(int)state] = on;
    }

    protected override void OnCreated()
    {
        if (inputComponent)
        {
            inputComponent.AddEnterListener(OnTouchEnter);
            inputComponent.AddExitListener(OnTouchExit);
            inputComponent.AddTapListener(OnTapped);
        }
        Show(State.Shiney, shiney);
        if (rooster)
            rooster.DisableAll();
    }

    protected override void OnStarted()
    {
        SetupStates();
        if (ftueTriggerId != "")
            ftueTaggables?.Register(this);
    }

    protected override void OnDestroyed()
    {
        if (ftueTriggerId != "")
            ftueTaggables?.Unregister(this);
    }

    State PressedState =>
        locked ? State.LockedPressed
        : IsDisabled ? State.DisabledPressed
        : State.Pressed;

    uint ByMode(uint whenEnabled, uint whenDisabled, uint whenLocked) =>
        !playTapSounds ? 0
        : locked ? whenLocked
        : IsDisabled ? whenDisabled
        : whenEnabled;

    public void SetTapSound(AudioEvent sound) => tapAudioTrigger = sound.id;

    /// <summary>
    /// Sets the sounds for a finger that touches the button, and for one that leaves it without a tap. Null keeps the template's sound.
    /// </summary>
    public void SetTouchSounds(AudioEvent? enter, AudioEvent? exit)
    {
        touchEnterAudioTrigger = enter?.id ?? touchEnterAudioTrigger;
        touchExitAudioTrigger = exit?.id ?? touchExitAudioTrigger;
    }

    uint TapSound => ByMode(tapAudioTrigger, disabledTapAudioTrigger, lockedTapAudioTrigger);

    void Post(uint sound)
    {
        if (sound != 0 && audioConfig?.Data.GetAudioEventById(sound) is { } audioEvent)
            eventBus.TryFire(new PostAudioEvent(audioEvent));
    }

    void OnTouchEnter()
    {
        Post(ByMode(touchEnterAudioTrigger, disabledTouchEnterAudioTrigger, lockedTouchEnterAudioTrigger));
        var isStill = locked && disableAnimationsWhenLocked || !Interactable && disableAnimationsWhenDisabled;
        Show(PressedState, !isStill);
        if (PressedState == State.Pressed)
            enabledEnter?.Invoke();
    }

    void OnTouchExit(bool eligible)
    {
        enabledExit?.Invoke();
        // Buttons with a tap sound play the exit sound only when the finger slides away. Other buttons play it only for taps.
        if (TapSound != 0 != eligible)
            Post(ByMode(touchExitAudioTrigger, disabledTouchExitAudioTrigger, lockedTouchExitAudioTrigger));
        // Every pressed state ends, since the button's mode may have changed under the finger.
        Show(State.Pressed, false);
        Show(State.DisabledPressed, false);
        Show(State.LockedPressed, false);
    }

    /// <summary>Taps the button as a finger would, so nothing happens while it doesn't react to touches.</summary>
    public void Tap()
    {
        if (inputComponent) inputComponent.Tap();
        else OnTapped();
    }

    /// <summary>Handles a tap. Can also be called from code, to press the button.</summary>
    public void OnTapped()
    {
        if (!FullyInteractable) return;
        var animation = locked ? lockedTappedAnimation : tappedAnimation;
        if (animation)
            animation.PlayFromStart();
        Post(TapSound);

        if (locked)
        {
            lockedTapped?.Invoke();
            return;
        }

        clickedDispatcher?.Dispatch(new(this));
        if (ftueTriggerId != "" && ftueTriggerDispatcher is not null)
        {
            var result = new FtueTriggerEvent.Result();
            ftueTriggerDispatcher.Dispatch(new(FtueTriggerEventType.OnTriggerableClicked, ftueTriggerId, result));
            if (result.ShouldCancelNormalFlow) return;
        }

        enabledTapped?.Invoke();
    }
}

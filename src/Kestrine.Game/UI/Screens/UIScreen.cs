using System.Collections;

namespace Kestrine.Game.UI.Screens;

/// <summary>Active must be 0, the default. That way, a screen that was never injected counts as active, and can't be entered.</summary>
public enum ScreenState { Active, TransitioningIn, Inactive, TransitioningOut }

/// <summary>
/// Base class for screens and dialogs: the component on the root of their templates. Other classes get a screen from the screen manager.
/// Input is locked while a screen enters or closes.
/// </summary>
public abstract class UIScreen : Component
{
    protected const string Channel = "UI";

    [Inject] protected readonly VantorFactory vantorFactory = null!;
    [Inject] protected readonly GameCanvas gameCanvas = null!;
    [Inject] protected readonly EventBus eventBus = null!;
    [Inject] protected readonly ICoroutineRunner coroutineRunner = null!;
    // Optional, since the first screens appear before there are sounds, a configuration, a screen manager or a session.
    [Inject(Optional = true)] protected readonly QuillAudio? quillAudio = null;
    [Inject(Optional = true)] protected readonly GameConfig? gameConfig = null;
    [Inject(Optional = true)] protected readonly ScreenManager? screenManager = null;
    [Inject(Optional = true)] readonly Signal<TrackAppViewSessionEvent>? trackAppViewEventDispatcher = null;
    [Inject(Optional = true)] readonly Signal<ContextDisabledEvent>? contextDisabledListener = null;
    [Inject(Optional = true)] protected readonly Signal<FtueTriggerEvent>? ftueTriggerDispatcher = null;
    [Inject(Optional = true)] protected readonly IBackButton? BackButton = null;
    [Inject(Optional = true)] readonly UIBlurrer? blurrer = null;

    /// <summary>The id by which tutorials know the screen. Empty for most.</summary>
    [Authored] protected string ftueTriggerable = "";
    /// <summary>
    /// The screen's own canvas, if it has one. The screen is then hidden by disabling the canvas, and its objects stay active.
    /// </summary>
    [Authored] Canvas? displayCanvas = null;
    [Authored] bool blurBackground = false;
    /// <summary>Whether the blurred background shows only the 3D scene, without the UI.</summary>
    [Authored] bool use3dSceneForBgBlur = false;
    [Authored] bool playOpenPopupSound = false;
    [Authored] bool playClosePopupSound = false;
    [Authored] bool destroyOnTransitionOut = false;

    readonly List<UIButton> exits = [];
    int initialising;
    bool backgroundBlurred;

    public event Action<UIScreen>? OnScreenEnter, OnScreenClose, OnScreenTransitionBegin, OnScreenTransitionEnd, OnScreenDestroy;

    public ScreenState State { get; protected set; }
    public bool Initialised { get; private set; }
    /// <summary>Whether the screen was asked to enter but is still inactive, since it is loading or a tutorial comes first.</summary>
    public bool IsAwaited { get; private set; }
    public virtual bool CanBePooled => false;
    public virtual bool ShouldLockInteractionDuringTransition => true;
    /// <summary>The screen's name in analytics.</summary>
    public virtual string? AnalayticsTrackingName => null;

    public bool HasDisplayCanvas => displayCanvas;
    public Canvas? DisplayCanvas => displayCanvas;

    /// <summary>The buttons that close the screen.</summary>
    public IReadOnlyList<UIButton> Exits => exits;

    public bool CanEnter() => State == ScreenState.Inactive;
    public bool CanClose() => State == ScreenState.Active;

    /// <summary>Waits until the screen's transition has ended.</summary>
    public IEnumerator WaitUntilReady()
    {
        while (this && State is ScreenState.TransitioningIn or ScreenState.TransitioningOut)
            yield return null;
    }

    public void SetShouldBlurBackground(bool blur) => blurBackground = blur;
    public bool GetShouldBlurBackground() => blurBackground;
    public bool ShouldUse3dSceneForBgBlur() => use3dSceneForBgBlur;
    public void SetDestroyOnTransitionOut(bool destroy) => destroyOnTransitionOut = destroy;

    [Inject]
    void Listen()
    {
        State = ScreenState.Inactive;
        contextDisabledListener?.Add(OnContextDisabled, this);
        // Uses the object's event, since OnDestroyed isn't called for a screen that was never shown.
        Object.Destroyed += _ => TellDestroyed();
    }

    void TellDestroyed()
    {
        OnScreenDestroy?.Invoke(this);
        DropListeners();
    }

    protected virtual void DropListeners()
    {
        OnScreenEnter = null;
        OnScreenClose = null;
        OnScreenTransitionBegin = null;
        OnScreenTransitionEnd = null;
        OnScreenDestroy = null;
    }

    void OnContextDisabled(ContextDisabledEvent _) => Deinitialise();

    // Before the first entry

    /// <summary>Hides a screen that was just built.</summary>
    public virtual void OnLoaded() => Hide();

    void Hide()
    {
        if (displayCanvas)
            displayCanvas.Enabled = false;
        else
            Object.Active = false;
    }

    public void Initialise() => coroutineRunner.StartCoroutine(InitialiseCoroutine());

    public IEnumerator InitialiseCoroutine()
    {
        if (Initialised)
            Logger.ErrorCh(Channel, 0, "Trying to initialise a screen that's already initialised - ", Name);
        return LoadAndMarkInitialised();
    }

    public IEnumerator EnsureInitialisedCoroutine()
    {
        if (!Initialised)
            yield return LoadAndMarkInitialised();
    }

    IEnumerator LoadAndMarkInitialised()
    {
        initialising++;
        try
        {
            if (InitialiseCoroutineInternal() is { } loading)
                yield return loading;
        }
        finally
        {
            // Counted down even after a failure, since input stays locked until the screen counts as initialised.
            initialising--;
            Initialised = true;
        }
    }

    /// <summary>Loads what the screen needs before it can enter. Null if it needs nothing.</summary>
    protected virtual IEnumerator? InitialiseCoroutineInternal() => null;

    public void Deinitialise()
    {
        OnDeinitialise();
        Initialised = false;
    }

    protected virtual void OnDeinitialise() { }

    // Entering

    public virtual void Enter(Action? onTransitionComplete = null)
    {
        if (State != ScreenState.Inactive)
        {
            Logger.ErrorCh(Channel, 0, "Trying to Enter screen ", Name, " whilst in invalid state ", State);
            return;
        }
        // No routine starts if the context was left while the screen was loading.
        if (coroutineRunner.StartCoroutine(EnterRoutine(onTransitionComplete)) is null) OnEnterCancelled();
        TrackAppView(AnalayticsTrackingName);
    }

    public virtual IEnumerator EnterCoroutine() => EnterRoutine(null);

    IEnumerator EnterRoutine(Action? onTransitionComplete)
    {
        IsAwaited = true;
        try
        {
            if (!Initialised)
            {
                // Needed if the screen's context was left in the meantime, since that deinitialises the screen.
                if (initialising == 0)
                    Initialise();
                using (eventBus.LockInteraction("ScreenInitialising"))
                    while (this && !Initialised)
                        yield return null;
            }
            if (ftueTriggerable != "" && ftueTriggerDispatcher is not null)
            {
                var result = new FtueTriggerEvent.Result();
                ftueTriggerDispatcher.Dispatch(new(FtueTriggerEventType.OnTriggerableTransitionIn, ftueTriggerable, result));
                if (result.ActionCoroutine is { } action)
                    yield return action;
                if (result.ShouldCancelNormalFlow)
                    yield break;
            }
            if (!this)
                yield break;
            Appear();
        }
        finally
        {
            IsAwaited = false;
            if (this && State == ScreenState.Inactive)
                OnEnterCancelled();
        }

        TransitionBegin();
        // The transition is ended even if the routine is stopped or throws. Otherwise input would stay locked.
        try
        {
            if (playOpenPopupSound && gameConfig is not null)
                SendAudioTrigger(GetOpenPopupSound());
            yield return TransitionIn();
            if (!this)
                yield break;
            State = ScreenState.Active;
            OnTransitionInComplete();
            onTransitionComplete?.Invoke();
        }
        finally
        {
            if (State == ScreenState.TransitioningIn)
                State = ScreenState.Active;
            TransitionEnd();
        }
    }

    /// <summary>Called when the screen doesn't open after all, because a tutorial took its place or its context was left.</summary>
    protected virtual void OnEnterCancelled()
    {
        // The screen is destroyed here, since nothing else would do it, and a caller may be waiting for that.
        if (destroyOnTransitionOut)
            Object.Destroy();
    }

    void Appear()
    {
        Object.Active = true;
        if (blurBackground)
            EnableBackgroundBlur();
        if (displayCanvas)
            displayCanvas.Enabled = true;
        Logger.LogCh(Channel, "Screen Set to transitioning in: " + GetType().Name);
        State = ScreenState.TransitioningIn;
        OnScreenEnter?.Invoke(this);
        BackButton?.AddScreen(this);
    }

    protected virtual IEnumerator TransitionIn() { yield break; }

    protected virtual void OnTransitionInComplete() => TryTriggerFtue(FtueTriggerEventType.OnTriggerableEntered);

    // Closing

    /// <summary>Closes the screen if it is open. For buttons, which may be tapped twice.</summary>
    public void TryClose() => TryClose(null);

    public void TryClose(Action? onComplete)
    {
        if (CanClose()) Close(onComplete);
    }

    /// <summary>Makes these buttons close the screen. Tests find them in <see cref="Exits"/>.</summary>
    protected void AddExits(params IEnumerable<UIButton?> buttons) => AddExits(TryClose, buttons);

    /// <param name="leave">Called when one of the buttons is tapped. It has to close the screen.</param>
    protected void AddExits(Action leave, params IEnumerable<UIButton?> buttons)
    {
        foreach (var button in buttons)
        {
            if (!button) continue;
            button.AddListener(leave);
            if (!exits.Contains(button)) exits.Add(button);
        }
    }

    public virtual void Close(Action? onComplete = null) => coroutineRunner.StartCoroutine(CloseCoroutine(onComplete));

    public virtual IEnumerator CloseCoroutine(Action? onComplete = null)
    {
        switch (State)
        {
            case ScreenState.Inactive:
                onComplete?.Invoke();
                yield break;
            case ScreenState.TransitioningOut:
                yield break;
            case ScreenState.TransitioningIn:
                Logger.ErrorCh(Channel, 0, "Trying to Close screen ", Name, " whilst in invalid state ", State);
                yield break;
        }

        State = ScreenState.TransitioningOut;
        OnScreenClose?.Invoke(this);
        if (backgroundBlurred)
            blurrer?.FadeOut(Object);
        if (playClosePopupSound && gameConfig is not null)
            SendAudioTrigger(GetClosePopupSound());
        TransitionBegin();

        try
        {
            yield return TransitionOut();
        }
        finally
        {
            FinishClosing();
        }

        onComplete?.Invoke();
    }

    void FinishClosing()
    {
        State = ScreenState.Inactive;
        try { if (this) OnTransitionOutComplete(); }
        finally { TransitionEnd(); }
    }

    protected virtual IEnumerator TransitionOut() { yield break; }

    protected virtual void OnTransitionOutComplete()
    {
        Hide();
        DisableBackgroundBlur();
        if (destroyOnTransitionOut)
            Object.Destroy();
        TryTriggerFtue(FtueTriggerEventType.OnTriggerableLeft);
    }

    /// <summary>Closes without a transition.</summary>
    public void Debug_CloseImmediate(Action? onComplete = null)
    {
        State = ScreenState.TransitioningOut;
        OnScreenClose?.Invoke(this);
        FinishClosing();
        onComplete?.Invoke();
    }

    // Shared by entering and closing

    protected void TransitionBegin() => OnScreenTransitionBegin?.Invoke(this);

    protected virtual void TransitionEnd() => OnScreenTransitionEnd?.Invoke(this);

    protected virtual void TryTriggerFtue(FtueTriggerEventType eventType)
    {
        if (ftueTriggerable != "")
            ftueTriggerDispatcher?.Dispatch(new(eventType, ftueTriggerable));
    }

    protected void SendAudioTrigger(AudioTrigger? trigger)
    {
        if (trigger is not null)
            eventBus.Fire(new PostAudioTrigger(trigger));
    }

    protected virtual AudioTrigger? GetOpenPopupSound() => gameConfig?.Audio.UIGenericPopupAppear;
    protected virtual AudioTrigger? GetClosePopupSound() => gameConfig?.Audio.UIGenericPopupDisappear;

    protected void TrackAppView(string? viewName)
    {
        if (!string.IsNullOrEmpty(viewName))
            trackAppViewEventDispatcher?.Dispatch(new(viewName));
    }

    /// <summary>Blurs the background. Returns the canvas group of the blurred picture, or null when there is none.</summary>
    public CanvasGroup? EnableBackgroundBlur()
    {
        backgroundBlurred = blurrer is not null;
        blurrer?.StartBlurBehindObject(Object);
        return blurrer?.GetBlurrerCanvasGroup(Object);
    }

    public void DisableBackgroundBlur()
    {
        if (backgroundBlurred)
            blurrer?.StopBlur(Object);
        backgroundBlurred = false;
    }

    protected override void OnDisabled() => DisableBackgroundBlur();
}

/// <summary>Base class for the smaller parts of screens.</summary>
public abstract class UIElement : Component;

public readonly record struct TrackAppViewSessionEvent(string AppViewArea);

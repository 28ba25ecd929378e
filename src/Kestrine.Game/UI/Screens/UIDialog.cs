using System.Collections;

namespace Kestrine.Game.UI.Screens;

public readonly record struct UIDialogEnterEvent(UIDialog Dialog);
public readonly record struct UIDialogCloseEvent(UIDialog Dialog);
public readonly record struct UIDialogShowEvent(UIDialog Dialog);
public readonly record struct UIDialogHideEvent(UIDialog Dialog);

/// <summary>A screen that opens above the others. Several dialogs can be open: the one that entered last is on top.</summary>
public abstract class UIDialog : UIAnimationScreen
{
    [Inject(Optional = true)] readonly EventDispatcher? eventDispatcher = null;

    [Authored] FlowMotion? ShowAnimation = null;
    [Authored] FlowMotion? HideAnimation = null;

    public event Action<UIDialog>? OnDialogEnter, OnDialogClose;

    public override string? AnalayticsTrackingName => GetType().Name;

    protected override void DropListeners()
    {
        OnDialogEnter = null;
        OnDialogClose = null;
        base.DropListeners();
    }

    public override void Enter(Action? onTransitionComplete = null)
    {
        Logger.LogCh(Channel, "Screen Enter: ", GetType());
        if (State == ScreenState.Inactive)
            eventBus.Fire(new UIDialogEnterEvent(this));
        // What the player types from now on isn't meant for a text field behind the dialog.
        if (eventDispatcher) eventDispatcher.Selected = null;
        OnDialogEnter?.Invoke(this);
        base.Enter(onTransitionComplete);
    }

    // Overridden here rather than in Close, since callers that wait until the dialog has closed call this method directly.
    public override IEnumerator CloseCoroutine(Action? onComplete = null)
    {
        TellClosing();
        return base.CloseCoroutine(onComplete);
    }

    protected override void OnEnterCancelled()
    {
        // Enter has already sent its event, so the dialog is on the list of open dialogs.
        TellClosing();
        base.OnEnterCancelled();
    }

    void TellClosing()
    {
        eventBus.Fire(new UIDialogCloseEvent(this));
        OnDialogClose?.Invoke(this);
    }

    /// <summary>
    /// Shows the dialog without adding it to the open <see cref="UIDialogs"/>: sends a <see cref="UIDialogShowEvent"/>, not a
    /// <see cref="UIDialogEnterEvent"/>.
    /// </summary>
    public virtual void Show()
    {
        if (!Expect(ScreenState.Inactive, "Show")) return;
        eventBus.Fire(new UIDialogShowEvent(this));
        Object.Active = true;
        StartRoutine(Change(ScreenState.TransitioningIn, ShowAnimation, ScreenState.Active));
    }

    public virtual void Hide()
    {
        if (!Expect(ScreenState.Active, "Hide")) return;
        eventBus.Fire(new UIDialogHideEvent(this));
        StartRoutine(Change(ScreenState.TransitioningOut, HideAnimation, ScreenState.Inactive));
    }

    bool Expect(ScreenState expected, string what)
    {
        if (State == expected) return true;
        Logger.ErrorCh(Channel, 0, $"Trying to {what} screen ", Name, " whilst in invalid state ", State);
        return false;
    }

    IEnumerator Change(ScreenState meanwhile, FlowMotion? animation, ScreenState then)
    {
        State = meanwhile;
        TransitionBegin();
        try
        {
            if (animation)
                yield return animation.PlayCoroutine(SequenceEventActions.PlayFromStart);
        }
        finally
        {
            State = then;
            TransitionEnd();
        }
        if (then == ScreenState.Inactive)
            Object.Active = false;
    }
}

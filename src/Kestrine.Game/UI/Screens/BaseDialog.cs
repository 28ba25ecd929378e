using System.Collections;
using Quillon.UI;
using Vantor.Animation;

namespace Kestrine.Game.UI.Screens;

/// <summary>Base class for simple dialogs that aren't screens. They fade in, and are destroyed after they have faded out.</summary>
public abstract class BaseDialog : QLBaseDialog
{
    const float FadeTime = 0.2f;

    /// <summary>Runs routines that outlive the dialog.</summary>
    [Inject(Optional = true)] protected readonly ICoroutineRunner? coroutineRunner = null;

    [Authored] FlowMotion? TransitionInAnim_New = null;
    [Authored] FlowMotion? TransitionOutAnim_New = null;

    Action? afterTransitionIn;

    public bool Closing { get; private set; }
    protected virtual bool DestroyOnClose => true;

    /// <summary>Sets a callback for whenever the dialog has faded in.</summary>
    public void SetAfterTransitionIn(Action? callback) => afterTransitionIn = callback;

    public void TransitionIn() => TransitionDialogIn();
    public void TransitionOut() => TransitionDialogOut();

    protected override void TransitionDialogIn() => TransitionDialogIn(null);

    public void TransitionDialogIn(Action? onComplete)
    {
        Object.Active = true;
        IsClosed = false;
        Closing = false;
        StartRoutine(Transition(TransitionInAnim_New, 1, () =>
        {
            if (Get<CanvasGroup>() is { } group && group)
                group.Interactable = true;
            onComplete?.Invoke();
            afterTransitionIn?.Invoke();
        }));
    }

    protected override void TransitionDialogOut()
    {
        // Routines don't run on a hidden dialog, so callers would wait for the end of the transition for ever.
        if (Object.ActiveInHierarchy) StartRoutine(Transition(TransitionOutAnim_New, 0, TransitionOutComplete));
        else TransitionOutComplete();
    }

    IEnumerator Transition(FlowMotion? animation, float alpha, Action onComplete)
    {
        if (animation)
            yield return animation.PlayCoroutine(SequenceEventActions.PlayFromStart);
        else if (Get<CanvasGroup>() is { } group && group)
        {
            // The fade-out begins at the present alpha, since the dialog may not have faded in completely.
            if (alpha > 0) group.Alpha = 0;
            yield return Tweens.To(() => group.Alpha, now => group.Alpha = now, alpha, FadeTime);
        }
        onComplete();
    }

    protected virtual void TransitionOutComplete()
    {
        IsClosed = true;
        if (DestroyOnClose)
            Object.Destroy();
        else
            Object.Active = false;
        InformClosedListeners();
    }

    public override void Close()
    {
        if (IsClosed || Closing) return;
        Closing = true;
        TransitionDialogOut();
    }

    /// <summary>Closes the dialog. The callback is called once, when the dialog has faded out.</summary>
    public void Close(Action? onComplete)
    {
        if (onComplete is not null && !IsClosed)
        {
            void Tell(QLBaseDialog _)
            {
                Closed -= Tell;
                onComplete();
            }
            Closed += Tell;
        }
        Close();
    }

    public IEnumerator CloseAsync()
    {
        Close();
        while (this && !IsClosed)
            yield return null;
    }

    // Both do nothing, since only the dialog's own buttons close it.
    public override void CloseFromBackground() { }
    public override void CloseFromEscKey() { }
}

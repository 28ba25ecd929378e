namespace Quillon.UI;

/// <summary>What every dialog has: it comes, can wait beneath another one, and closes once.</summary>
public class QLBaseDialog : Component
{
    /// <summary>What a dialog does to the one shown when it opens.</summary>
    public enum QueueBehaviours { QueueHideCurrent = 0, QueueShowCurrent = 1, ForceCloseCurrent = 2 }

    [Authored] public QueueBehaviours QueueBehaviour { get; set; }
    public bool IsClosed { get; protected set; }
    public event Action<QLBaseDialog>? Closed;

    protected override void OnUpdate() => CheckForEscKey();

    protected virtual void CheckForEscKey()
    {
        if (!IsClosed && Input.WentUp(Key.Escape)) CloseFromEscKey();
    }

    /// <summary>Whether it is on its way in or out.</summary>
    public virtual bool IsTransitionActive() => false;

    public virtual void DialogShown()
    {
        if (Object) TransitionDialogIn();
    }

    /// <summary>Called when another dialog has opened above this one.</summary>
    public virtual void MovedToDialogQueue(bool playTransition)
    {
        if (Object && playTransition) TransitionDialogOut();
    }

    public virtual void MovedDialogToTop(bool playTransition)
    {
        if (Object && playTransition) TransitionDialogIn();
    }

    protected virtual void TransitionDialogIn() => Object.Active = true;

    /// <summary>Destroys the dialog if it is closed; otherwise hides it until it comes back.</summary>
    protected virtual void TransitionDialogOut()
    {
        if (IsClosed) Object.Destroy();
        else Object.Active = false;
    }

    protected virtual void CloseClicked() => Close();
    protected virtual void BackClicked() => Close();

    public virtual void Close()
    {
        if (IsClosed) return;
        IsClosed = true;
        TransitionDialogOut();
        InformClosedListeners();
    }

    protected virtual void InformClosedListeners() => Closed?.Invoke(this);
    public virtual void CloseFromBackground() => Close();
    public virtual void CloseFromEscKey() => CloseFromBackground();
}

namespace Quillon.UI;

/// <summary>The base of all dialogs. A dialog can be hidden while another one is open, and is closed only once.</summary>
public class QLBaseDialog : Component
{
    /// <summary>Determines what happens to the current dialog when this one is opened.</summary>
    public enum QueueBehaviours { QueueHideCurrent = 0, QueueShowCurrent = 1, ForceCloseCurrent = 2 }

    [Authored] public QueueBehaviours QueueBehaviour { get; set; }
    public bool IsClosed { get; protected set; }
    public event Action<QLBaseDialog>? Closed;

    protected override void OnUpdate() => CheckForEscKey();

    protected virtual void CheckForEscKey()
    {
        if (!IsClosed && Input.WentUp(Key.Escape)) CloseFromEscKey();
    }

    /// <summary>Whether the dialog is just appearing or disappearing.</summary>
    public virtual bool IsTransitionActive() => false;

    public virtual void DialogShown()
    {
        if (Object) TransitionDialogIn();
    }

    /// <summary>Called when another dialog has been opened above this one.</summary>
    public virtual void MovedToDialogQueue(bool playTransition)
    {
        if (Object && playTransition) TransitionDialogOut();
    }

    public virtual void MovedDialogToTop(bool playTransition)
    {
        if (Object && playTransition) TransitionDialogIn();
    }

    protected virtual void TransitionDialogIn() => Object.Active = true;

    /// <summary>Destroys the dialog if it was closed. Otherwise, hides it until the dialog above it is closed.</summary>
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

using Kestrine.Workshop.Controls;

namespace Kestrine.Automation.Dialogs;

/// <summary>Asks the tester a question that no script can answer. The dialog stays until its owner destroys it.</summary>
public sealed class TrialwickRequiresUserInputDialog : TrialwickDialog
{
    [Authored] TextLabel DisplayTextLabel = null!;
    [Authored] UIButton SuccessButton = null!;
    [Authored] UIButton FailButton = null!;

    Action? onSuccess, onFail;

    protected override void OnCreated()
    {
        SuccessButton.AddListener(HandleSuccess);
        FailButton.AddListener(HandleFail);
    }

    public void Setup(string displayText, Action? onSuccess, Action? onFail)
    {
        this.onSuccess = onSuccess;
        this.onFail = onFail;
        DisplayTextLabel.Text = displayText;
    }

    public void HandleSuccess() => onSuccess?.Invoke();
    public void HandleFail() => onFail?.Invoke();
}

public sealed class TrialwickRequiresUserInputVisualsWidgetState : TypedFlowMultiToggle<TrialwickRequiresUserInputVisualsWidgetState.State>
{
    public enum State { On = 0, Dragging = 1 }
}

/// <summary>A button that hides the question and shows it again, so that the tester can see what is behind it.</summary>
public sealed class TrialwickRequiresUserInputVisualsWidget : ToolWidget;

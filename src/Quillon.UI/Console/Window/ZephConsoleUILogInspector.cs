namespace Quillon.UI.Console.Window;

/// <summary>Shows a log entry in full, with its call stack.</summary>
public sealed class ZephConsoleUILogInspector : Component
{
    [Authored] Button? backButton, copyButton;
    [Authored] TextLabel? messageTextField, callstackTextField;
    [Authored] UIRect? scrollingContent;

    LogEntry entry;
    string stack = "";

    public event Action? OnLogInspectorClosed;

    protected override void OnCreated()
    {
        if (backButton) backButton.Clicked += CloseInspector;
        if (copyButton) copyButton.Clicked += () => Clipboard.Text = entry.message + "\n" + stack;
    }

    public void ShowForLog(LogEntryReference consoleLog)
    {
        if (!Logger.Ring.TryRead(consoleLog.LogIndex, ref entry))
        {
            Object.Active = false;
            return;
        }
        if (scrollingContent) scrollingContent.AnchoredPosition = Vector2.Zero;
        stack = entry.DescribeStack() ?? "Stack trace disabled";
        if (messageTextField)
        {
            messageTextField.Text = entry.GetVantorLimitedMessage();
            messageTextField.Color = entry.GetColorForLevel();
        }
        if (callstackTextField) callstackTextField.Text = stack;
        Object.Active = true;
    }

    public void CloseInspector()
    {
        OnLogInspectorClosed?.Invoke();
        Object.Active = false;
    }
}

/*
 * Reads a selected log entry from the logger's ring into a field and gives the console a drawing
 * method, which shows the entry from that field and offers buttons to go back or copy it.
 */
namespace Quillon.UI.Console.Plugins;

/// <summary>Shows a log entry in full in the built-in view. The console window has an inspector of its own.</summary>
public sealed class ZephCInspector : Component
{
    ZephConsole console = null!;
    LogEntry focusedLog;
    double scrollPosition;

    protected override void OnCreated()
    {
        console = Get<ZephConsole>()!;
        console.OnLogSelectedHandler += OnLogSelectedHandler;
    }

    void OnLogSelectedHandler(LogEntryReference log)
    {
        // If the entry can't be read, the view stays as it is.
        if (console.HasExternalUI() || !Logger.Ring.TryRead(log.LogIndex, ref focusedLog)) return;
        scrollPosition = 0;
        console.Focus(DrawGuiBodyHandler);
    }

    void DrawGuiBodyHandler(ImmediateGui gui)
    {
        var stack = focusedLog.DescribeStack() ?? "Stack trace not captured";
        gui.Row(2);
        if (gui.Button("Back", Color.White)) console.Defocus();
        // Copies the whole message, while the label below shows at most 16,000 characters.
        if (gui.Button("Copy", Color.White)) Clipboard.Text = focusedLog.message + "\n" + stack;
        gui.BeginScroll(ref scrollPosition);
        gui.Label(focusedLog.GetVantorLimitedMessage(), focusedLog.GetColorForLevel());
        gui.Label(stack, Color.White);
        gui.EndScroll();
    }
}

namespace Quillon.UI.Console;

/// <summary>A view of the log. It is notified of changes on the main thread.</summary>
public interface ILogResponder
{
    void HandleLogsCleared();
    void HandleLogRemoved(int index);
    void HandleLogAdded(int index, LogEntry entry);
    void HandleLogRepeated();
}

public interface IChannelResponder
{
    void HandleChannelAdded(string newChannel);
}

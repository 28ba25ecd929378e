namespace Quillon.Base.Logging;

/// <summary>Sees every entry of a log ring, on the thread that logged. It must copy what it keeps: the message buffer is reused.</summary>
public interface ILogHandler
{
    void Init();
    void Destroy();
    void HandleLog(int entryIndex, LogEntry entry);
}

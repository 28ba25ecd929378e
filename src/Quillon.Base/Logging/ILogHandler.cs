namespace Quillon.Base.Logging;

/// <summary>
/// Gets every entry of a log ring, on the thread that logged it. Entries that are kept must be copied, since their message buffers are
/// reused.
/// </summary>
public interface ILogHandler
{
    void Init();
    void Destroy();
    void HandleLog(int entryIndex, LogEntry entry);
}

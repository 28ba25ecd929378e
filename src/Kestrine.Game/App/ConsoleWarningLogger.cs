namespace Kestrine.Game.App;

/// <summary>Prints only what went wrong: who plays needs no more in a terminal, and the rest stands in the log file.</summary>
sealed class ConsoleWarningLogger : ILogHandler
{
    readonly ConsoleLogger console = new();

    public void Init() => console.Init();

    public void Destroy() => console.Destroy();

    public void HandleLog(int entryIndex, LogEntry entry)
    {
        if (entry.level >= LogLevel.Warn) console.HandleLog(entryIndex, entry);
    }
}

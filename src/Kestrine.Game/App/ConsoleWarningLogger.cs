namespace Kestrine.Game.App;

/// <summary>Prints only warnings and errors to the terminal. Players find everything else in the log file.</summary>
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

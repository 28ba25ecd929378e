using System.Globalization;
using System.Text;
using Quillon.Hosting.Logging;
using Quillon.UI.Console;

namespace Kestrine.Game.App;

/// <summary>Sets up the game's log, and classifies the errors in it.</summary>
public static class GameLogging
{
    static bool isInitialised;
    static PlayerPrefKeyItem<bool>? stackTrace;

    /// <summary>The remote log. Null if no log collector is configured.</summary>
    public static GameLogstashLogger? Remote { get; set; }

    /// <summary>
    /// Sets up the log. Called as soon as the engine runs. From then on, the log contains the errors of all threads, including those of
    /// tasks that weren't awaited. Further calls do nothing.
    /// </summary>
    public static void Initialise()
    {
        if (isInitialised) return;
        isInitialised = true;

        if (AppConfig.LogCollectorHost.Length > 0) Remote = new(AppConfig.LogCollectorHost, AppConfig.LogCollectorPort);
        // The terminal shows the whole log to developers, and in runs without a window, which have nothing else to show.
        var isWatched = DeveloperRun.IsOn || !Engine.Platform.HasScreen;
        List<ILogHandler> handlers = [isWatched ? new ConsoleLogger() : new ConsoleWarningLogger(), new LogFile()];
        if (Remote != null) handlers.Add(Remote.LogstashLogger);

        // Developers get a longer log, and a console that opens on errors.
        if (DeveloperRun.IsOn) Logger.Init([.. handlers, new ZephConsoleLogger { ShowConsoleOnError = true }], 100_000);
        else Logger.Init([.. handlers]);

        Quillon.Base.Logging.Channels.VantorLogger.Init();
        VantorLogHandler.Install();
        AppDomain.CurrentDomain.UnhandledException += static (_, fatal) =>
            Logger.Error(0, "The game ends by an exception:", fatal.ExceptionObject);

        var facts = Engine.Platform.Facts;
        Logger.Info(
            $"Kestrine {AppConfig.AppVersion}, {facts.OperatingSystem}, {facts.Model}, {facts.GraphicsName}, {facts.MemoryMegabytes} MB, {facts.Locale}");
    }

    /// <summary>Whether the console opens over the game when an error is logged.</summary>
    public static bool ShowsConsoleOnError { get; private set; } = true;

    /// <summary>
    /// Keeps the console closed after errors. For bots and automatic recordings, since an open console would cover the game.
    /// </summary>
    public static void HideConsoleOnError()
    {
        ShowsConsoleOnError = false;
        if (ZephConsoleLogger.Instance is { } console) console.ShowConsoleOnError = false;
    }

    static PlayerPrefKeyItem<bool> StackTrace => stackTrace ??= new(false, "DebugSettings_StackTrace");

    /// <summary>
    /// Whether a stack trace is recorded for all log entries except debug ones, not only for errors. Since that is slow, it has to be set
    /// again in each run.
    /// </summary>
    public static bool StackTraceEnabled
    {
        get => StackTrace.Value;
        set
        {
            StackTrace.Value = value;
            Logger.Ring.ShouldRecordStack = value
                ? static entry => entry.level != LogLevel.Debug : static entry => entry.level == LogLevel.Error;
        }
    }

    /// <summary>Returns all entries that the log still holds, the newest first, below a description of the machine.</summary>
    public static string GetFormattedLogs()
    {
        StringBuilder text = new();
        try
        {
            var facts = Engine.Platform.Facts;
            text.AppendLine("Device Type: Desktop")
                .AppendLine("Device Name: " + facts.Model)
                .AppendLine("Device OS: " + facts.OperatingSystem)
                .AppendLine("Environment: " + AppConfig.EndPointName)
                .AppendLine("App Version: " + AppConfig.AppVersion)
                .AppendLine("CMS Version: " + Config.GameConfig.version)
                .AppendLine("*****");
        }
        // The log is returned even if the device's data can't be read.
        catch (Exception) { text.AppendLine("FAILED TO GET DEVICE INFO."); }

        text.Append('\n');
        LogEntry entry = default;
        for (var i = Logger.Ring.GetLatestIndex(); Logger.Ring.TryRead(i, ref entry); i--)
            text.Append(CultureInfo.InvariantCulture, $"{entry.timestamp:HH:mm:ss.fff} - {entry.channel} {entry.level} {entry.message}\n");

        return text.ToString();
    }

    /// <summary>Whether an error is ignored, since a new session wouldn't fix it.</summary>
    public static bool IsIgnoredError(string message) =>
        message.StartsWith("Stale touch detected") || message.Contains("invalid seek position") || message.StartsWith("No bytes downloaded")
        || message.StartsWith("Checksum invalid ") || message.StartsWith("Wwise: Voice Starvation") || message.StartsWith("Patch failed ");

    // Only the first line is searched. The stack trace below it may name other exceptions, such as an IOException for a lost connection.
    static bool Tells(string message, string what) => message.Split('\n', 2)[0].Contains(what);

    public static bool IsAppIntegrityError(string message) => Tells(message, "Inflate Error:");
    public static bool IsWriteError(string message) =>
        Tells(message, "IOException: ") || Tells(message, "UnauthorizedAccessException: ") || Tells(message, "Failed to open file at path");
}

using System.Globalization;
using System.Text;
using Quillon.Hosting.Logging;
using Quillon.UI.Console;

namespace Kestrine.Game.App;

/// <summary>Where the game's log goes, and what its errors mean.</summary>
public static class GameLogging
{
    static bool isInitialised;
    static PlayerPrefKeyItem<bool>? stackTrace;

    /// <summary>Null where nobody collects logs.</summary>
    public static GameLogstashLogger? Remote { get; set; }

    /// <summary>
    /// Sets up the log, once, as soon as the engine runs. From then on it has the errors of all threads, also those of tasks that nobody
    /// awaited.
    /// </summary>
    public static void Initialise()
    {
        if (isInitialised) return;
        isInitialised = true;

        if (AppConfig.LogCollectorHost.Length > 0) Remote = new(AppConfig.LogCollectorHost, AppConfig.LogCollectorPort);
        // Without a window, the log is all there is to see.
        var isWatched = DeveloperRun.IsOn || !Engine.Platform.HasScreen;
        List<ILogHandler> handlers = [isWatched ? new ConsoleLogger() : new ConsoleWarningLogger(), new LogFile()];
        if (Remote != null) handlers.Add(Remote.LogstashLogger);

        // Developers look back further, and see an error at once.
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

    /// <summary>Whether an error may lay the console over the game.</summary>
    public static bool ShowsConsoleOnError { get; private set; } = true;

    /// <summary>For bots and automatic recordings: after an error they would only see the console.</summary>
    public static void HideConsoleOnError()
    {
        ShowsConsoleOnError = false;
        if (ZephConsoleLogger.Instance is { } console) console.ShowConsoleOnError = false;
    }

    static PlayerPrefKeyItem<bool> StackTrace => stackTrace ??= new(false, "DebugSettings_StackTrace");

    /// <summary>Whether all log entries record a stack trace, and not errors alone. That is slow, so a new run begins without it.</summary>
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
        // Missing device data mustn't cost the log, which is wanted most when little else works.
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

    // Only the first line counts. Below it is the stack, with the exceptions that led to this one: a broken connection has an IOException
    // there.
    static bool Tells(string message, string what) => message.Split('\n', 2)[0].Contains(what);

    public static bool IsAppIntegrityError(string message) => Tells(message, "Inflate Error:");
    public static bool IsWriteError(string message) =>
        Tells(message, "IOException: ") || Tells(message, "UnauthorizedAccessException: ") || Tells(message, "Failed to open file at path");
}

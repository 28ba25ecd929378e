using Kestrine.Game.Developer;
using Quillon.Hosting.Logging;
using Quillon.UI.Console;

namespace Kestrine.Game.App;

/// <summary>Where the game's log goes, and what its errors mean.</summary>
public static class GameLogging
{
    static bool isInitialised;

    /// <summary>
    /// Once, as soon as the engine runs. From then on errors of all threads are there, also those of tasks that nobody awaited.
    /// </summary>
    public static void Initialise()
    {
        if (isInitialised) return;
        isInitialised = true;
        // Developers look back further, and see an error at once.
        if (DeveloperRun.IsOn)
            Logger.Init([new ConsoleLogger(), new LogFile(), new ZephConsoleLogger { ShowConsoleOnError = true }], 100_000);
        else Logger.Init([new ConsoleLogger(), new LogFile()]);
        Quillon.Base.Logging.Channels.VantorLogger.Init();
        VantorLogHandler.Install();
        // The last words.
        AppDomain.CurrentDomain.UnhandledException += static (_, fatal) =>
            Logger.Error(0, "The game ends by an exception:", fatal.ExceptionObject);
        var facts = Engine.Platform.Facts;
        Logger.Info(
            $"Kestrine {AppConfig.AppVersion}, {facts.OperatingSystem}, {facts.Model}, {facts.GraphicsName}, {facts.MemoryMegabytes} MB, {facts.Locale}");
    }

    /// <summary>Nothing that a new session would mend.</summary>
    public static bool IsIgnoredError(string message) =>
        message.StartsWith("Stale touch detected") || message.Contains("invalid seek position") || message.StartsWith("No bytes downloaded")
        || message.StartsWith("Checksum invalid ") || message.StartsWith("Wwise: Voice Starvation") || message.StartsWith("Patch failed ");

    // The engine says first where an exception came from.

    public static bool IsAppIntegrityError(string message) => message.Contains("Inflate Error:");
    public static bool IsWriteError(string message) =>
        message.Contains("IOException: ") || message.Contains("UnauthorizedAccessException: ")
            || message.Contains("Failed to open file at path");
}

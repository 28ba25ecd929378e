using Quillon.Base.Logging.Remote;

namespace Quillon.Hosting.Logging;

public static class LogstashFolder
{
    /// <summary>Settings for a log whose messages wait in the player's data folder.</summary>
    public static LogstashLoggerSettings CreateSettings() => new(Path.Combine(Engine.Platform.DataFolder, "LogstashSender"));
}

/*
 * Joins the values of a message with spaces and writes them through LogConsole, while the factory
 * hands out one shared logger for names and a new generic one for each request by type.
 */
namespace Quillon.Base.Logging.Channels;

/// <summary>Prints messages on standard output.</summary>
public class ConsoleLogger : ILogger
{
    public void Info(params ReadOnlySpan<object?> values) => LogConsole.WriteLine(string.Join(' ', values));

    public void Debug(params ReadOnlySpan<object?> values) => LogConsole.WriteLine(string.Join(' ', values));

    public void Warn(params ReadOnlySpan<object?> values) => LogConsole.WriteLine(string.Join(' ', values));

    public void Error(IErrorCode errorCode, params ReadOnlySpan<object?> values) =>
        LogConsole.WriteLine($"Error {errorCode.Code} {errorCode.Name} {string.Join(' ', values)}");

    public void Error(IErrorCode errorCode, Exception exception, params ReadOnlySpan<object?> values)
    {
        Error(errorCode, values);
        LogConsole.WriteLine($"{exception.Message}:\n{exception.StackTrace}");
    }
}

public sealed class ConsoleLogger<T> : ConsoleLogger, ILogger<T>;

public sealed class ConsoleLoggerFactory : ILoggerFactory
{
    static readonly ConsoleLogger logger = new();

    public ILogger CreateLogger(string? source) => logger;

    /// <summary>
    /// The type is known only at run time, so the generic class is closed by reflection.
    /// Log.From&lt;T&gt; needs it, since its cast to ILogger&lt;T&gt; would give null for the
    /// shared logger.
    /// </summary>
    public ILogger CreateLogger(Type type) => (ILogger)Activator.CreateInstance(typeof(ConsoleLogger<>).MakeGenericType(type))!;
}

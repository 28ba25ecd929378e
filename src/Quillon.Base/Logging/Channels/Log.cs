namespace Quillon.Base.Logging.Channels;

/// <summary>A named log channel. Libraries keep theirs in static fields.</summary>
public sealed class Channel(string value)
{
    public string Value { get; } = value;
}

/// <summary>Provides loggers for channels. They print to the console until another factory is installed.</summary>
public static class Log
{
    static ILoggerFactory loggerFactory = new ConsoleLoggerFactory();

    /// <summary>Sets the factory for new loggers. Existing loggers aren't affected.</summary>
    public static void Init(ILoggerFactory factory) => loggerFactory = factory;

    public static ILogger From(Channel channel) => loggerFactory.CreateLogger(channel.Value);

    public static ILogger From(Type type) => loggerFactory.CreateLogger(type);

    public static ILogger<T>? From<T>() => From(typeof(T)) as ILogger<T>;

    public static ILogger Create() => loggerFactory.CreateLogger(source: null);
}

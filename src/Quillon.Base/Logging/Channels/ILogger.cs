namespace Quillon.Base.Logging.Channels;

/// <summary>
/// Logs values, with spaces between them. Any thread may call it. A class gets its logger from <see cref="Log"/> and keeps it.
/// </summary>
public interface ILogger
{
    void Info(params ReadOnlySpan<object?> values);
    void Debug(params ReadOnlySpan<object?> values);
    /// <summary>
    /// Logs a warning. If the first value is an error code, and the second an exception, some loggers store them separately instead of
    /// writing them into the text.
    /// </summary>
    void Warn(params ReadOnlySpan<object?> values);
    void Error(IErrorCode errorCode, params ReadOnlySpan<object?> values);
    void Error(IErrorCode errorCode, Exception exception, params ReadOnlySpan<object?> values);

    // Overloads for texts only. They turn null into an empty text, since some loggers would write it as NULL.
    void Info(params ReadOnlySpan<string?> texts) => Info(Fill(texts));
    void Debug(params ReadOnlySpan<string?> texts) => Debug(Fill(texts));
    void Warn(params ReadOnlySpan<string?> texts) => Warn(Fill(texts));
    void Error(IErrorCode errorCode, params ReadOnlySpan<string?> texts) => Error(errorCode, Fill(texts));
    void Error(IErrorCode errorCode, Exception exception, params ReadOnlySpan<string?> texts) => Error(errorCode, exception, Fill(texts));

    private static ReadOnlySpan<object?> Fill(ReadOnlySpan<string?> texts)
    {
        var filled = new object?[texts.Length];
        for (var i = 0; i < filled.Length; i++) filled[i] = texts[i] ?? "";
        return filled;
    }

    /// <summary>Adds a named value to the entries of loggers that support it. Others ignore it.</summary>
    void PushProperty<T>(string name, T value) { }
    void PullProperty(string name) { }
}

/// <summary>A logger made for the type <typeparamref name="T"/>.</summary>
public interface ILogger<out T> : ILogger;

public interface ILoggerFactory
{
    ILogger CreateLogger(string? source);
    /// <summary>Creates a logger that is also an <see cref="ILogger{T}"/> of the type.</summary>
    ILogger CreateLogger(Type type);
    void PushProperty<T>(string name, T value) { }
    void PullProperty(string name) { }
}

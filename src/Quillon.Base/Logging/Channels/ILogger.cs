namespace Quillon.Base.Logging.Channels;

/// <summary>
/// Logs values, which are written with spaces between them, without knowing where they go. Any thread may call it.
/// A class gets one from <see cref="Log"/> and keeps it.
/// </summary>
public interface ILogger
{
    void Info(params ReadOnlySpan<object?> values);
    void Debug(params ReadOnlySpan<object?> values);
    /// <summary>A leading error code, and an exception after it, may belong to the entry instead of its text.</summary>
    void Warn(params ReadOnlySpan<object?> values);
    void Error(IErrorCode errorCode, params ReadOnlySpan<object?> values);
    void Error(IErrorCode errorCode, Exception exception, params ReadOnlySpan<object?> values);

    // Overloads for texts only, in which null is an empty text. Among other values, null is written as such.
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
    /// <summary>A logger that is also an <see cref="ILogger{T}"/> of the type.</summary>
    ILogger CreateLogger(Type type);
    void PushProperty<T>(string name, T value) { }
    void PullProperty(string name) { }
}

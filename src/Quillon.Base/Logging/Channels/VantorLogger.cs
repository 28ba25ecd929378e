namespace Quillon.Base.Logging.Channels;

/// <summary>Turns each call into an entry of the process's log, on a channel.</summary>
public class VantorLogger(string channel) : ILogger
{
    static readonly bool debug =
#if DEBUG
        true;
#else
        false;
#endif

    /// <summary>Makes channel loggers write into the log from now on.</summary>
    public static void Init() => Log.Init(new VantorLoggerFactory());

    /// <summary>Written in debug builds only.</summary>
    public void Debug(params ReadOnlySpan<object?> values)
    {
        if (debug)
            Logger.Debug(Write(values), channel);
    }

    public void Info(params ReadOnlySpan<object?> values) => Logger.Info(Write(values), channel);

    public void Warn(params ReadOnlySpan<object?> values)
    {
        // At least one value stays for the text.
        var code = values.Length > 1 ? values[0] as IErrorCode : null;
        var exception = code != null && values.Length > 2 ? values[1] as Exception : null;
        var taken = (code == null ? 0 : 1) + (exception == null ? 0 : 1);
        Logger.EndMessage(
            Write(values[taken..]), LogLevel.Warn, channel, errorCode: code?.Code ?? 0, exception: exception, skipStackFrames: 2);
    }

    public void Error(IErrorCode errorCode, params ReadOnlySpan<object?> values) =>
        Logger.Error(Write(values), errorCode.Code, channel);

    public void Error(IErrorCode errorCode, Exception exception, params ReadOnlySpan<object?> values) =>
        Logger.Error(Write(values), errorCode.Code, exception, channel);

    static CharArray Write(ReadOnlySpan<object?> values)
    {
        var message = Logger.Start;
        for (var i = 0; i < values.Length; i++)
        {
            if (i > 0)
                message.Write(' ');
            _ = values[i] switch
            {
                int number => message.Write(number),
                uint number => message.Write(number),
                float number => message.Write(number),
                var value => message.Write(value),
            };
        }
        return message;
    }
}

public sealed class VantorLogger<T>() : VantorLogger(typeof(T).Name), ILogger<T>;

public sealed class VantorLoggerFactory : ILoggerFactory
{
    public ILogger CreateLogger(string? source) => new VantorLogger(source ?? "");

    public ILogger CreateLogger(Type type) => (ILogger)Activator.CreateInstance(typeof(VantorLogger<>).MakeGenericType(type))!;
}

using System.Runtime.CompilerServices;

namespace Quillon.Base.Logging.Channels;

/// <summary>Adds entries to the process's log, all with the same channel.</summary>
public class VantorLogger(string channel) : ILogger
{
    static readonly bool debug =
#if DEBUG
        true;
#else
        false;
#endif

    /// <summary>Makes the loggers of all channels write to the process's log from now on.</summary>
    public static void Init() => Log.Init(new VantorLoggerFactory());

    // The methods below are never inlined, since the caller that an entry records is found by skipping a fixed number of stack frames.

    /// <summary>Logs the values, but only in debug builds.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    public void Debug(params ReadOnlySpan<object?> values)
    {
        if (debug)
            End(Write(values), LogLevel.Debug);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    public void Info(params ReadOnlySpan<object?> values) => End(Write(values), LogLevel.Info);

    [MethodImpl(MethodImplOptions.NoInlining)]
    public void Warn(params ReadOnlySpan<object?> values)
    {
        // At least one value must remain for the text.
        var code = values.Length > 1 ? values[0] as IErrorCode : null;
        var exception = code != null && values.Length > 2 ? values[1] as Exception : null;
        var taken = (code == null ? 0 : 1) + (exception == null ? 0 : 1);
        End(Write(values[taken..]), LogLevel.Warn, code?.Code ?? 0, exception);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    public void Error(IErrorCode errorCode, params ReadOnlySpan<object?> values) =>
        End(Write(values), LogLevel.Error, errorCode.Code);

    [MethodImpl(MethodImplOptions.NoInlining)]
    public void Error(IErrorCode errorCode, Exception exception, params ReadOnlySpan<object?> values) =>
        End(Write(values), LogLevel.Error, errorCode.Code, exception);

    [MethodImpl(MethodImplOptions.NoInlining)]
    void End(CharArray message, LogLevel level, int errorCode = 0, Exception? exception = null) =>
        Logger.EndMessage(message, level, channel, errorCode: errorCode, exception: exception, skipStackFrames: 2);

    static CharArray Write(ReadOnlySpan<object?> values)
    {
        var message = Logger.Start;
        for (var i = 0; i < values.Length; i++)
        {
            if (i > 0)
                message.Write(' ');
            switch (values[i])
            {
                case int number: message.Write(number); break;
                case uint number: message.Write(number); break;
                case float number: message.Write(number); break;
                case var value: message.Write(value); break;
            }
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

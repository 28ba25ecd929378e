namespace Quillon.Hosting.Logging;

/// <summary>Gives an error of the engine's log its number.</summary>
public interface IVantorLogErrorCodeGenerator
{
    int GenerateErrorCode(CharArray msg, string? stacktrace, LogKind logType);
}

/// <summary>One number for graphics errors; for others, one that stays the same for the same call stack.</summary>
public sealed class DefaultVantorLogErrorCodeGenerator : IVantorLogErrorCodeGenerator
{
    public int GenerateErrorCode(CharArray msg, string? stacktrace, LogKind logType)
    {
        if (IsGraphicsError(msg)) return SharedErrorCodes.EGL_ERROR;
        return string.IsNullOrEmpty(stacktrace) ? 0 : stacktrace.GetStableMessageHash();
    }

    public static bool IsGraphicsError(CharArray message) =>
        message.ExistsIgnoreCase("EGL_BAD_NATIVE_WINDOW") || message.ExistsIgnoreCase("[EGL]")
            || message.ExistsIgnoreCase("GLSL link failed");
}

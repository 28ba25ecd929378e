namespace Quillon.Hosting.Logging;

/// <summary>Generates codes for errors in the engine's log.</summary>
public interface IVantorLogErrorCodeGenerator
{
    int GenerateErrorCode(CharArray msg, string? stacktrace, LogKind logType);
}

/// <summary>Gives all graphics errors the same code, and other errors a code that depends on their call stack.</summary>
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

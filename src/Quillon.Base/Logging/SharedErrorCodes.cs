namespace Quillon.Base.Logging;

public static class SharedErrorCodes
{
    public const int VANTOR_ERROR = -1;
    /// <summary>Graphics errors in the engine's log.</summary>
    public const int EGL_ERROR = 116;
    public const int BASE_64_CONVERSION = 20000;
    public const int LOGGING_ERROR = 20001;
    public const int RAND_ERROR = 20002;
    public const int SIGNAL = 20003;
}

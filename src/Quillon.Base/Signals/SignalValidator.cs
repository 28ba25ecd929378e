namespace Quillon.Base.Signals;

/// <summary>Reports two kinds of mistakes with signals while the game runs. Both checks take time, and are off by default.</summary>
public static class SignalValidator
{
    /// <summary>Logs an error at every dispatch to a listener whose object was destroyed.</summary>
    public static void EnableLeakValidationLogging() => BaseSignal.DebugPreDispatch = signal => signal.Validate(leaked => Logger.Error(
        SharedErrorCodes.SIGNAL,
        $"Signal validation failed for callback '{leaked.Method.Name}' by '{leaked.Method.DeclaringType?.FullName}'." +
        " Maybe the object got destroyed without calling Signal.Remove()."));

    /// <summary>Logs an error when a callback is added a second time.</summary>
    public static void EnableMultiAddValidationLogging() => BaseSignal.DebugPreAdd = (signal, callback) =>
    {
        if (signal.Contains(callback))
            Logger.Error(
                SharedErrorCodes.SIGNAL,
                $"Signal callback '{callback.Method.Name}' of '{callback.Method.DeclaringType?.FullName}'" +
                " was added multiple times. Use AddUnique if you want to lazy add once.");
    };
}

namespace Quillon.Base.Async;

// Handlers for the result of an operation that takes several frames. After an error inside a nested routine, both OnError and OnSuccess may
// be called: only the first call counts.

public interface IErrorHandler
{
    void OnError(IErrorIncident error);
}

public interface IResponseHandler : IErrorHandler
{
    void OnSuccess();
}

public interface IResponseHandler<in T> : IErrorHandler
{
    void OnSuccess(T result);
}

/// <summary>Passes a result to callbacks, and then to another handler.</summary>
public sealed class DelegateResponseHandler(
    Action? onSuccess, Action<IErrorIncident>? onError, IResponseHandler? passThroughSuccess, IErrorHandler? passThroughError)
    : IResponseHandler
{
    public static IResponseHandler Create(
        Action? onSuccess = null, Action<IErrorIncident>? onError = null, IResponseHandler? success = null, IErrorHandler? error = null) =>
        new DelegateResponseHandler(onSuccess, onError, success, error);

    public static IResponseHandler<T> Create<T>(
        Action<T>? onSuccess = null, Action<IErrorIncident>? onError = null, IResponseHandler<T>? success = null,
        IErrorHandler? error = null) =>
        new DelegateResponseHandler<T>(onSuccess, onError, success, error);

    public void OnSuccess()
    {
        onSuccess?.Invoke();
        passThroughSuccess?.OnSuccess();
    }

    public void OnError(IErrorIncident error)
    {
        onError?.Invoke(error);
        passThroughError?.OnError(error);
    }
}

public sealed class DelegateResponseHandler<T>(
    Action<T>? onSuccess, Action<IErrorIncident>? onError, IResponseHandler<T>? passThroughSuccess, IErrorHandler? passThroughError)
    : IResponseHandler<T>
{
    public void OnSuccess(T result)
    {
        onSuccess?.Invoke(result);
        passThroughSuccess?.OnSuccess(result);
    }

    public void OnError(IErrorIncident error)
    {
        onError?.Invoke(error);
        passThroughError?.OnError(error);
    }
}

/// <summary>Logs errors on a channel before it passes them on.</summary>
public class BaseErrorHandler(string logCh, IErrorHandler delegateHandler) : IErrorHandler
{
    public void OnError(IErrorIncident e)
    {
        Logger.ErrorCh(logCh, e.ErrorCode, e.FriendlyMessage, e.DebugMessage);
        delegateHandler.OnError(e);
    }
}

public sealed class ErrorHandler(
    string logCh, IResponseHandler delegateHandler) : BaseErrorHandler(logCh, delegateHandler), IResponseHandler
{
    public void OnSuccess() => delegateHandler.OnSuccess();
}

public sealed class ErrorHandler<T>(string logCh, IResponseHandler<T> delegateHandler)
    : BaseErrorHandler(logCh, delegateHandler), IResponseHandler<T>
{
    public void OnSuccess(T t) => delegateHandler.OnSuccess(t);
}

/// <summary>Stores the result of an operation, for a caller that waits until it is finished. Can be used only once.</summary>
public sealed class Response : IResponseHandler
{
    public bool Finished { get; private set; }
    /// <summary>The error that occurred. Null if the operation succeeded, or hasn't finished yet.</summary>
    public IErrorIncident? Error { get; private set; }

    public void OnSuccess() => Finished = true;

    public void OnError(IErrorIncident error)
    {
        Error = error;
        Finished = true;
    }
}

public sealed class Response<T> : IResponseHandler<T>
{
    public bool Finished { get; private set; }
    public IErrorIncident? Error { get; private set; }
    public T? Result { get; private set; }

    public void OnSuccess(T result)
    {
        Result = result;
        Finished = true;
    }

    public void OnError(IErrorIncident error)
    {
        Error = error;
        Finished = true;
    }
}

/*
 * Starts routines and turns their exceptions into errors for a response handler. The Start
 * overloads bind their arguments in a lambda and go through Run, which wraps the routine in a
 * CheckedEnumerator and gives it to the runner. ToErrorIncident logs an exception and converts it
 * on its way to the handler. Stop and StopAll just forward to the runner.
 */
using System.Collections;

namespace Quillon.Hosting.Routines;

/// <summary>
/// Starts routines that report their result to a response handler. If a routine fails, its exception is reported to the handler as an
/// error. If the runner is destroyed or inactive, nothing is started, and the handler is never called.
/// </summary>
public interface ICoroutineHandler
{
    /// <summary>
    /// The handler is also passed to the routine, which must report its own success: only
    /// exceptions are reported for it.
    /// </summary>
    Routine? Start(Func<IResponseHandler, IEnumerator> enumerator, IResponseHandler handler);
    Routine? Start<T1>(Func<T1, IResponseHandler, IEnumerator> enumerator, T1 t1, IResponseHandler handler);
    Routine? Start<T1, T2>(Func<T1, T2, IResponseHandler, IEnumerator> enumerator, T1 t1, T2 t2, IResponseHandler handler);
    Routine? Start<T>(Func<IResponseHandler<T>, IEnumerator> enumerator, IResponseHandler<T> handler);
    Routine? Start<T, T1>(Func<T1, IResponseHandler<T>, IEnumerator> enumerator, T1 t1, IResponseHandler<T> handler);
    Routine? Start<T, T1, T2>(Func<T1, T2, IResponseHandler<T>, IEnumerator> enumerator, T1 t1, T2 t2, IResponseHandler<T> handler);
    void Stop(Routine? routine);
    /// <summary>Stops all routines on the runner, including those that other code has started.</summary>
    void StopAll();
}

public class CoroutineHandler(string logCh, ICoroutineRunner runner, bool logExceptionBeforeHandling = true) : ICoroutineHandler
{
    public const int UnhandledCoroutineException = 500100;

    /// <summary>
    /// The call is deferred in a lambda so that an exception from enumerator itself is caught in
    /// Run.
    /// </summary>
    public Routine? Start(Func<IResponseHandler, IEnumerator> enumerator, IResponseHandler handler) =>
        Run(() => enumerator(handler), handler);

    public Routine? Start<T1>(Func<T1, IResponseHandler, IEnumerator> enumerator, T1 t1, IResponseHandler handler) =>
        Run(() => enumerator(t1, handler), handler);

    public Routine? Start<T1, T2>(Func<T1, T2, IResponseHandler, IEnumerator> enumerator, T1 t1, T2 t2, IResponseHandler handler) =>
        Run(() => enumerator(t1, t2, handler), handler);

    public Routine? Start<T>(Func<IResponseHandler<T>, IEnumerator> enumerator, IResponseHandler<T> handler) =>
        Run(() => enumerator(handler), handler);

    public Routine? Start<T, T1>(Func<T1, IResponseHandler<T>, IEnumerator> enumerator, T1 t1, IResponseHandler<T> handler) =>
        Run(() => enumerator(t1, handler), handler);

    public Routine? Start<T, T1, T2>(
        Func<T1, T2, IResponseHandler<T>, IEnumerator> enumerator, T1 t1, T2 t2, IResponseHandler<T> handler) =>
        Run(() => enumerator(t1, t2, handler), handler);

    public void Stop(Routine? routine) => runner.StopCoroutine(routine);

    public void StopAll() => runner.StopAllCoroutines();

    protected virtual IErrorIncident ToErrorIncident(Exception e)
    {
        // The flag decides only the level, error or warning; either way, the exception is logged
        // before the handler gets it.
        if (logExceptionBeforeHandling)
            Logger.ErrorCh(logCh, UnhandledCoroutineException, nameof(UnhandledCoroutineException), e.Message, e.StackTrace);
        else
            Logger.WarnWithCode(logCh, UnhandledCoroutineException, nameof(UnhandledCoroutineException), e.Message, e.StackTrace);
        return new ErrorIncident(UnhandledCoroutineException, friendlyMessage: null, "Uncaught Exception: " + e.Message);
    }

    Routine? Run(Func<IEnumerator> enumerator, IErrorHandler handler)
    {
        try
        {
            // An iterator method runs none of its body until the first step, so its errors surface
            // in CheckedEnumerator rather than in the catch below.
            return runner.StartCoroutine(new CheckedEnumerator(enumerator(), e => handler.OnError(ToErrorIncident(e))));
        }
        catch (Exception e)
        {
            handler.OnError(ToErrorIncident(e));
            // Null has two meanings for the caller: the start failed and the handler was told, or
            // the runner refused the routine and the handler heard nothing.
            return null;
        }
    }
}

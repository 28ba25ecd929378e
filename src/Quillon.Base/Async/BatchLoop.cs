using Quillon.Base.Logging.Channels;
using Log = Quillon.Base.Logging.Channels.Log;

namespace Quillon.Base.Async;

/// <summary>Sends one batch after another. Sending must not throw: report a failure as a result.</summary>
public interface IBatchSender
{
    void Start();
    Task<SendResult> Send(CancellationToken cancellationToken);

    enum SendResult { Success = 0, Error = 1, Offline = 2 }
}

/// <summary>
/// Sends batches until it is stopped. The wait after each batch depends on its result. A loop can be started only once, and continues in
/// the synchronisation context that started it.
/// </summary>
public sealed class BatchLoop(IBatchSender batcher, IBackoff okBackoff, IBackoff offlineBackoff, IBackoff errorBackoff)
{
    static readonly ErrorCode UnhandledBatchingException = new(40200, "UnhandledBatchingException");

    readonly ILogger logger = Log.From<BatchLoop>()!;
    CancellationTokenSource? tokenSource;

    /// <summary>Whether the loop has been started. This stays true after it has ended.</summary>
    public bool IsRunning => tokenSource != null;

    public void Start()
    {
        if (tokenSource != null)
            throw new InvalidOperationException("Loop is already running");
        tokenSource = new CancellationTokenSource();
        _ = RunLoopAsync(tokenSource.Token);
    }

    public void Stop() => tokenSource?.Cancel();

    /// <summary>Ends the current wait, so that the next batch is sent now.</summary>
    public void Flush()
    {
        offlineBackoff.Reset();
        errorBackoff.Reset();
        okBackoff.Reset();
    }

    async Task RunLoopAsync(CancellationToken token)
    {
        try
        {
            logger.Debug("batch loop started");
            batcher.Start();
            while (!token.IsCancellationRequested)
                await WaitAfter(await batcher.Send(token), token);
        }
        catch (OperationCanceledException)
        {
            logger.Debug("batch loop cancelled");
        }
        catch (Exception e)
        {
            logger.Error(UnhandledBatchingException, "Unhandled exception in batching", e.Message, "\n", e.StackTrace);
        }
    }

    Task WaitAfter(IBatchSender.SendResult result, CancellationToken token)
    {
        switch (result)
        {
            case IBatchSender.SendResult.Success:
                errorBackoff.Reset();
                offlineBackoff.Reset();
                return okBackoff.Wait(token);
            case IBatchSender.SendResult.Error:
                return errorBackoff.Wait(token);
            case IBatchSender.SendResult.Offline:
                return offlineBackoff.Wait(token);
            default:
                return Task.CompletedTask;
        }
    }
}

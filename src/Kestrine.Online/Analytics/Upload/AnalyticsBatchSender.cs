using Kestrine.Online.Rpc;
using static Quillon.Base.Async.IBatchSender;

namespace Kestrine.Online.Analytics.Upload;

/// <summary>
/// Sends queued events in batches, until the queue is empty or a batch fails. A failed batch is retried unchanged, with the same ids.
/// </summary>
public sealed class AnalyticsBatchSender<EVENT>(
    Func<EVENT[], CallOptions, Task<RpcStatus>> send, AnalyticsInMemoryQueue<EVENT> queue) : IBatchSender
    where EVENT : class, IEventStructure
{
    /// <summary>
    /// The number of errors after which a batch is dropped: the server will never accept it, and other events wait behind it.
    /// </summary>
    const int MaxErrors = 5;
    /// <summary>Timeout for a batch. Shorter than the connection's own, after which the server would count as gone.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    int errors;
    TaskCompletionSource? resumed;

    /// <summary>The number of events sent, retries included.</summary>
    public int SendTotal { get; private set; }
    public int SendSuccess { get; private set; }
    public int SendFailure { get; private set; }

    /// <summary>A paused sender first sends the queued events. After that, it does nothing until it resumes: no timer runs.</summary>
    public bool IsPaused
    {
        get => resumed != null;
        set
        {
            if (value) resumed ??= new();
            else
            {
                var waiting = resumed;
                resumed = null;
                waiting?.SetResult();
            }
        }
    }

    public void Start() { }

    public async Task<SendResult> Send(CancellationToken cancellationToken)
    {
        while (true)
        {
            var result = SendResult.Success;
            while (result == SendResult.Success && queue.Current is { } batch)
                result = await SendBatch(batch, cancellationToken);
            if (resumed is not { } pause) return result;
            await pause.Task.WaitAsync(cancellationToken);
        }
    }

    async Task<SendResult> SendBatch(EVENT[] batch, CancellationToken cancellationToken)
    {
        SendTotal += batch.Length;
        switch (await Ask(batch, cancellationToken))
        {
            case RpcStatus.Ok or RpcStatus.Mock:
                Forget();
                SendSuccess += batch.Length;
                return SendResult.Success;
            case RpcStatus.Offline:
                return SendResult.Offline;
            case RpcStatus.Error:
                errors++;
                if (errors != MaxErrors) break;
                Logger.WarnCh(AnalyticsLogChannels.Analytics, $"{batch.Length} events were refused {MaxErrors} times, and are lost");
                Forget();
                break;
        }

        SendFailure += batch.Length;
        return SendResult.Error;
    }

    async Task<RpcStatus> Ask(EVENT[] batch, CancellationToken cancellationToken)
    {
        using var waiting = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken);
        waiting.CancelAfter(Patience);
        try { return await send(batch, new(waiting.Token)); }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            // If the exception were thrown further, it would end the batch loop, and no more events would be sent in this session.
            Logger.WarnCh(AnalyticsLogChannels.Analytics, "Events weren't sent:", e);
            return RpcStatus.Error;
        }
    }

    void Forget()
    {
        queue.Forget();
        errors = 0;
    }
}

using Kestrine.Online.Rpc;
using static Quillon.Base.Async.IBatchSender;

namespace Kestrine.Online.Analytics.Upload;

/// <summary>
/// Sends what waits, a batch at a time, until nothing does or one fails. That one comes again as it was, with the same ids.
/// </summary>
public sealed class AnalyticsBatchSender<EVENT>(
    Func<EVENT[], CallOptions, Task<RpcStatus>> send, AnalyticsInMemoryQueue<EVENT> queue) : IBatchSender
    where EVENT : class, IEventStructure
{
    /// <summary>Of one batch. Whoever refuses it so often will never take it, and others wait behind it.</summary>
    const int MaxErrors = 5;
    /// <summary>Shorter than the connection's own, which would think the server away.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(10);

    int errors;
    TaskCompletionSource? resumed;

    /// <summary>Events, each time that they were sent.</summary>
    public int SendTotal { get; private set; }
    public int SendSuccess { get; private set; }
    public int SendFailure { get; private set; }

    /// <summary>What waits is still sent, and then nothing happens by itself: no timer runs.</summary>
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
            case RpcStatus.Error when ++errors == MaxErrors:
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
            // It would end the loop, and with it all reports of this session.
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

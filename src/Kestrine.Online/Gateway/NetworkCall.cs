namespace Kestrine.Online.Gateway;

/// <summary>One message, with all that it takes to send it again after a drop. Its listener hears of one end: the answer or a cancellation.</summary>
sealed class NetworkCall(
    QLNetwork network, ClientServerMessageHeader header, byte[] payload, INetworkResponseListener? listener, int uid, DateTime retryExpiryTime)
    : INetworkCall
{
    DateTime sendTime, receiveTime;
    /// <summary>Changed by comparison: it may be cancelled at any moment, on any thread.</summary>
    NetworkCallStatus status;

    public NetworkCallStatus Status => status;
    public NetworkCallCancelledReason CancelledReason { get; private set; }
    /// <summary>When its answer is overdue.</summary>
    public DateTime ExpiryTime { get; private set; }
    /// <summary>Until when it may be sent.</summary>
    public DateTime RetryExpiryTime => retryExpiryTime;
    public string Service => header.service;
    public TimeSpan RTT => receiveTime - sendTime;
    public bool HasListener => listener is not null;

    /// <summary>It keeps its token when it is sent again: so a server knows that it has seen it.</summary>
    public string Token
    {
        get
        {
            if (header.tokenid.Length == 0) header.tokenid = $"{listener?.GetType().Name ?? "unknown"}-{uid}-{DateTime.UtcNow.Ticks}";
            return header.tokenid;
        }
    }

    /// <summary>The frame; null when the call was cancelled meanwhile.</summary>
    public byte[]? PrepareToSend(TimeSpan timeout, bool supportsCompression)
    {
        if (!Change(NetworkCallStatus.Queued, NetworkCallStatus.Sent)) return null;
        _ = Token;
        sendTime = DateTime.UtcNow;
        ExpiryTime = sendTime + timeout;
        header.supportsCompression = supportsCompression;
        return Frames.Write(header, payload);
    }

    /// <summary>Whether it is to be sent again.</summary>
    public bool ResetStatus() => Change(NetworkCallStatus.Sent, NetworkCallStatus.Queued);

    /// <summary>The answer is here; the listener gets it later, on the main thread.</summary>
    public void Arrived() => receiveTime = DateTime.UtcNow;

    public void ProcessResponse(NetworkResponse response)
    {
        if (!End(NetworkCallStatus.Received)) return;
        listener?.OnNetworkResponse(response);
    }

    public void Cancel() => Cancel(NetworkCallCancelledReason.ApplicationRequestedCancellation);

    public void Cancel(NetworkCallCancelledReason reason)
    {
        if (!End(NetworkCallStatus.Cancelled)) return;
        CancelledReason = reason;
        network.CancelCall(this);
        listener?.OnCancelled(reason);
    }

    bool End(NetworkCallStatus end)
    {
        NetworkCallStatus status;
        while ((status = this.status) is NetworkCallStatus.Queued or NetworkCallStatus.Sent)
            if (Change(status, end)) return true;
        return false;
    }

    bool Change(NetworkCallStatus from, NetworkCallStatus to) => Interlocked.CompareExchange(ref status, to, from) == from;
}

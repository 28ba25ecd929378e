namespace Kestrine.Online.Gateway;

/// <summary>
/// A message that can be sent again after a lost connection. Its listener is called once: with the answer, or with the cancellation.
/// </summary>
sealed class NetworkCall(
    QLNetwork network, ClientServerMessageHeader header, byte[] payload, INetworkResponseListener? listener, int uid,
    DateTime retryExpiryTime)
    : INetworkCall
{
    DateTime sendTime, receiveTime;
    /// <summary>Changed by compare-and-swap only, since a call may be cancelled at any moment, on any thread.</summary>
    NetworkCallStatus status;

    public NetworkCallStatus Status => status;
    public NetworkCallCancelledReason CancelledReason { get; private set; }
    /// <summary>The time at which the call times out if there is no answer.</summary>
    public DateTime ExpiryTime { get; private set; }
    /// <summary>The time until which the message may be sent.</summary>
    public DateTime RetryExpiryTime => retryExpiryTime;
    public string Service => header.service;
    public TimeSpan RTT => receiveTime - sendTime;
    public bool HasListener => listener is not null;

    /// <summary>Identifies the message. It stays the same when the message is sent again, so that the server can recognise it.</summary>
    public string Token
    {
        get
        {
            if (header.tokenid.Length == 0) header.tokenid = $"{listener?.GetType().Name ?? "unknown"}-{uid}-{DateTime.UtcNow.Ticks}";
            return header.tokenid;
        }
    }

    /// <summary>Marks the call as sent and returns its frame; null when it was cancelled meanwhile.</summary>
    public byte[]? PrepareToSend(TimeSpan timeout, bool supportsCompression)
    {
        if (!Change(NetworkCallStatus.Queued, NetworkCallStatus.Sent)) return null;
        _ = Token;
        sendTime = DateTime.UtcNow;
        ExpiryTime = sendTime + timeout;
        header.supportsCompression = supportsCompression;
        return Frames.Write(header, payload);
    }

    /// <summary>Marks a sent call as queued again. False if it has been answered or cancelled.</summary>
    public bool ResetStatus() => Change(NetworkCallStatus.Sent, NetworkCallStatus.Queued);

    /// <summary>Records when the answer arrived. The listener gets it later, on the main thread.</summary>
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

namespace Kestrine.Online.Gateway;

/// <summary>A message on its way. Its answer bears the same token.</summary>
public interface INetworkCall
{
    NetworkCallStatus Status { get; }
    NetworkCallCancelledReason CancelledReason { get; }
    void Cancel();
    void Cancel(NetworkCallCancelledReason reason);
    /// <summary>From the sending to the answer.</summary>
    TimeSpan RTT { get; }
}

public enum NetworkCallStatus { Queued, Sent, Received, Cancelled }

public enum NetworkCallCancelledReason
{
    Unknown,
    DisconnectedBeforeSent,
    DisconnectedBeforeReceivedReply,
    DisconnectedBeforeProcessedReply,
    ApplicationRequestedCancellation,
}

/// <summary>Gets a call's answer, or hears that there will be none.</summary>
public interface INetworkResponseListener
{
    void OnNetworkResponse(NetworkResponse response);
    void OnCancelled(NetworkCallCancelledReason reason);
}

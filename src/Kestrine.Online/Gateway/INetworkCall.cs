namespace Kestrine.Online.Gateway;

/// <summary>A message that is queued or was sent. Its answer has the same token.</summary>
public interface INetworkCall
{
    NetworkCallStatus Status { get; }
    NetworkCallCancelledReason CancelledReason { get; }
    void Cancel();
    void Cancel(NetworkCallCancelledReason reason);
    /// <summary>The time between the message and its answer.</summary>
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

/// <summary>Receives a call's answer, or is told that there will be none.</summary>
public interface INetworkResponseListener
{
    void OnNetworkResponse(NetworkResponse response);
    void OnCancelled(NetworkCallCancelledReason reason);
}

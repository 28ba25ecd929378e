using Kestrine.Online.Gateway;

namespace Kestrine.Online.Rpc;

/// <summary>The client of one of the server's services. It sends its requests in batches.</summary>
public interface IRpcService
{
    RpcServices Parent { get; set; }
    void OnResume();
    void OnPause();
    /// <summary>Sends the queued requests.</summary>
    void Flush();
    /// <summary>Called once in each frame.</summary>
    void Update();
    /// <summary>The enumeration that names the service's requests, for logs.</summary>
    Type RpcEnumType { get; }
    string ServiceName { get; }
    void ReceivedUnhandledError(RpcError error);
    void OnPushMessage(NetworkResponse networkResponse);
    void CancelCalls();
}

/// <summary>When a command's request is sent: now, in the next frame, or together with later requests.</summary>
public enum FlushMode { Immediate, NextFrame, Batched }

/// <summary>One request to a service, and what to do with its answer.</summary>
public interface INetworkCommand
{
    /// <summary>The type of the request, as a number in the service's enumeration.</summary>
    int RpcTypeCode { get; }
    IRpcService? Service { get; set; }
    /// <summary>The call with which the command was sent. Null before that.</summary>
    INetworkCall? CallStatus { get; set; }
    void Cancel();
    bool WasCancelled { get; }
    bool HasReceived { get; }
    bool IsExecuting { get; }
    bool WasSuccess { get; }
    Action? OnSuccess { get; set; }
    Action? OnError { get; set; }
    Action? OnCancelled { get; set; }
    RpcError? Error { get; }
    /// <summary>Called instead of sending the command when there is no server. A command that expects data creates it here.</summary>
    void HandleMocked();
    void HandleComplete();
    void HandleCancelled();
    void ReceivedCancelled();
    void ReceivedError(RpcError error);
    FlushMode FlushMode { get; }
}

/// <summary>A report to a service, whose answer carries no data.</summary>
public interface IAuditCommand : INetworkCommand
{
    ProtoItem? GetRequestBody();
}

/// <summary>A request to a service, whose answer carries data.</summary>
public interface IRpcCommand : IAuditCommand
{
    void ReceivedResponseBody(byte[]? bytes);
    /// <summary>Returns a routine that sends the command, and ends when it is answered or cancelled.</summary>
    System.Collections.IEnumerator CoroutineExecution(Action<IRpcCommand> executeMethod);
}

/// <summary>Is notified of maintenance, and of newer versions of the game.</summary>
public interface IMaintenanceListener
{
    void OnSystemInMaintenance();
    void OnSystemOutOfMaintenance();
    void OnForceUpgrade(VersionInfoTO? info);
    void OnOptionalUpgrade(VersionInfoTO? info);
    /// <summary>Whether to send requests even during maintenance.</summary>
    bool IgnoreMaintenance { get; }
}

/// <summary>A listener that does nothing.</summary>
public sealed class SimpleMaintenanceListener : IMaintenanceListener
{
    public bool IgnoreMaintenance { get; set; }

    public void OnSystemInMaintenance() { }
    public void OnSystemOutOfMaintenance() { }
    public void OnForceUpgrade(VersionInfoTO? info) { }
    public void OnOptionalUpgrade(VersionInfoTO? info) { }
}

/// <summary>Is notified when the player has signed in on another device.</summary>
public interface IDuplicateConnectionListener
{
    void OnDuplicateConnection();
}

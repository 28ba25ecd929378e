using Kestrine.Online.Gateway;

namespace Kestrine.Online.Rpc;

/// <summary>The client's half of one service of the server. It sends its requests in batches.</summary>
public interface IRpcService
{
    RpcServices Parent { get; set; }
    void OnResume();
    void OnPause();
    /// <summary>Sends the queued requests.</summary>
    void Flush();
    /// <summary>Once a frame.</summary>
    void Update();
    /// <summary>The enumeration that names the service's requests, for logs.</summary>
    Type RpcEnumType { get; }
    string ServiceName { get; }
    void ReceivedUnhandledError(RpcError error);
    void OnPushMessage(NetworkResponse networkResponse);
    void CancelCalls();
}

/// <summary>When a command's request is sent: now, in the next frame, or with others.</summary>
public enum FlushMode { Immediate, NextFrame, Batched }

/// <summary>One request to a service, and what to do with its answer.</summary>
public interface INetworkCommand
{
    /// <summary>Which of the service's requests it is.</summary>
    int RpcTypeCode { get; }
    IRpcService? Service { get; set; }
    /// <summary>The call that carries it, once it has been sent.</summary>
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
    /// <summary>Answers in the place of a server, when there is none.</summary>
    void HandleMocked();
    void HandleComplete();
    void HandleCancelled();
    void ReceivedCancelled();
    void ReceivedError(RpcError error);
    FlushMode FlushMode { get; }
}

/// <summary>Reports something, and expects nothing back.</summary>
public interface IAuditCommand : INetworkCommand
{
    ProtoItem? GetRequestBody();
}

/// <summary>A request that expects an answer.</summary>
public interface IRpcCommand : IAuditCommand
{
    void ReceivedResponseBody(byte[]? bytes);
    /// <summary>A routine that sends it and ends with its answer.</summary>
    System.Collections.IEnumerator CoroutineExecution(Action<IRpcCommand> executeMethod);
}

/// <summary>Hears what the gateway says about the server and about this version of the game.</summary>
public interface IMaintenanceListener
{
    void OnSystemInMaintenance();
    void OnSystemOutOfMaintenance();
    void OnForceUpgrade(VersionInfoTO? info);
    void OnOptionalUpgrade(VersionInfoTO? info);
    /// <summary>Whether to send requests even during maintenance.</summary>
    bool IgnoreMaintenance { get; }
}

/// <summary>Ignores all notices.</summary>
public sealed class SimpleMaintenanceListener : IMaintenanceListener
{
    public bool IgnoreMaintenance { get; set; }

    public void OnSystemInMaintenance() { }
    public void OnSystemOutOfMaintenance() { }
    public void OnForceUpgrade(VersionInfoTO? info) { }
    public void OnOptionalUpgrade(VersionInfoTO? info) { }
}

/// <summary>Hears that the player has signed in elsewhere.</summary>
public interface IDuplicateConnectionListener
{
    void OnDuplicateConnection();
}

using Kestrine.Online.Gateway;

namespace Kestrine.Online.Rpc;

/// <summary>An example of a service, used by tests. No server of the game offers it.</summary>
public sealed class ExampleLegacyService
    : AbstractRpcService<ExampleBatchRequestHeader, ExampleBatchResponseHeader, ExampleRequestHeader, ExampleResponseHeader>
{
    public readonly List<RpcError> errors = [];
    public readonly List<NetworkResponse> pushMessages = [];

    public override string ServiceName => "exampleservice";
    public override Type RpcEnumType => typeof(ExampleRpcType);

    protected override void ReceivedBatchRespError(RpcError error) => errors.Add(error);
    public override void OnPushMessage(NetworkResponse networkResponse) => pushMessages.Add(networkResponse);
}

public sealed class ExampleAuditCommand(string input) : AbstractAuditCommand<ExampleGetReq>
{
    public bool isOffline;
    public bool unhandledError;

    public override int RpcTypeCode => (int)ExampleRpcType.ExampleGet;
    protected override void PopulateRequest(ExampleGetReq request) => request.input = input;

    protected override void HandleError(RpcError error)
    {
        if (unhandledError) base.HandleError(error);
    }

    public override void HandleCancelled() => isOffline = true;
}

public sealed class ExampleGetCommand(string input) : AbstractRpcCommand<ExampleGetReq, ExampleGetResp>
{
    public string output = "";
    public bool isOffline;
    public bool PassErrorToBaseClass;

    public override int RpcTypeCode => (int)ExampleRpcType.ExampleGet;
    protected override void PopulateRequest(ExampleGetReq request) => request.input = input;
    protected override void HandleResponse(ExampleGetResp? response) => output = response?.outputs ?? "";

    protected override void HandleError(RpcError error)
    {
        if (PassErrorToBaseClass) base.HandleError(error);
    }

    public override void HandleCancelled()
    {
        base.HandleCancelled();
        isOffline = true;
    }

    public override void HandleMocked() => output = "mocked";
}

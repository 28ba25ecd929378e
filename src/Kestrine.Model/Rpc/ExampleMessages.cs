namespace Kestrine.Model.Rpc;

/// <summary>
/// The types of requests to the example service. It only shows how a service's records look: no server of the game offers it.
/// </summary>
public enum ExampleRpcType { NA, ExampleGet }

[Record]
public partial class ExampleGetReq : ProtoItem
{
    [F(1)] public string input;
    [F(2)] public List<string> inputList;
}

[Record]
public partial class ExampleGetResp : ProtoItem
{
    [F(1)] public string outputs;
}

[Record]
public partial class ExampleBatchRequestHeader : ProtoItem;

[Record]
public partial class ExampleBatchResponseHeader : ProtoItem;

[Record]
public partial class ExampleRequestHeader : ProtoItem;

[Record]
public partial class ExampleResponseHeader : ProtoItem;

[Kind(10)]
public partial class ExampleGetReqV2 : BaseRequest
{
    [F(10, Always)] public string input;
}

[Kind(11)]
public partial class ExampleGetReq2V2 : BaseRequest
{
    [F(10, Always)] public string input;
}

[Kind(12)]
public partial class ExampleGetReq3V2 : BaseRequest
{
    [F(10, Always)] public string input;
}

[Kind(11)]
public partial class ExampleGetRespV2 : BaseResponse
{
    [F(1, Always)] public string output;
}

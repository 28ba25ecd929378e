/*
 * Wraps commands and their answers for the trip between device and server. A MorvicCmdAudit gets
 * an empty response, as the device has already run it, while a MorvicRpcRequest gets a result with
 * the server's response and an error number. PlayerMorvicDataTO holds the player's session and
 * save data, which StartSessionRequest carries.
 */
namespace Kestrine.Model.Commands;

[Record]
public partial class ExecuteMorvicAuditReq : TesselItem
{
    [F(1)] public MorvicCmdAudit? audit;
    [F(2)] public long defunctSeqId;
}

[Record]
public partial class ExecuteMorvicAuditResp : TesselItem;

[Record]
public partial class ExecuteMorvicRpcReq : TesselItem
{
    [F(1)] public MorvicRpcRequest? request;
}

[Record]
public partial class ExecuteMorvicRpcResp : TesselItem
{
    [F(1)] public MorvicRpcResultTO? result;
}

[Record]
public partial class MorvicRpcResultTO : TesselItem
{
    [F(1)] public MorvicRpcResponse? response;
    /// <summary>
    /// ZigZag encoding keeps negative numbers short, too: -1 is written as 1, and 1 as 2.
    /// </summary>
    [F(2, ZigZag)] public int error;
}

[Record]
public partial class PlayerMorvicDataTO : TesselItem
{
    [F(1)] public string clide;
    [F(2)] public partial DateTime creationTime { get; set; }
    [F(3)] public int version;
    [F(4)] public string sessionGuid;
    [F(5)] public int sessionCount;
    [F(6)] public partial DateTime sessionStartedTime { get; set; }
    [F(7)] public partial DateTime lastSavedTime { get; set; }
    [F(8)] public partial TimeSpan offsetFromUTC { get; set; }
    [F(9, ZigZag)] public int platform;
    [F(10)] public partial DateTime lastSessionStartTime { get; set; }
    [F(11)] public partial DateTime lastSessionLastSavedTime { get; set; }
    /// <summary>
    /// MorvicCmdHeader has a saveCount as well, which ties a command to a state of this data.
    /// </summary>
    [F(12)] public int saveCount;
    [F(13)] public string clientVersion;
    [F(14)] public string appId;
    [F(15)] public string installId;
    /// <summary>The time of the device's clock when it last saved. Servers don't store it.</summary>
    [F(100)] public partial DateTime deviceTime { get; set; }
}

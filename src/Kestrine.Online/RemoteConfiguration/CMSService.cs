using Kestrine.Model.RemoteConfiguration;
using Kestrine.Online.Rpc;

namespace Kestrine.Online.RemoteConfiguration;

/// <summary>The client of the service that knows the newest configuration and the running A/B tests.</summary>
public sealed class CMSService : AbstractRpcService<
    Model.RemoteConfiguration.BatchRequestHeader, Model.RemoteConfiguration.BatchResponseHeader,
    Model.RemoteConfiguration.RequestHeader, Model.RemoteConfiguration.ResponseHeader>
{
    public override string ServiceName => "cmsservice";
    public override Type RpcEnumType => typeof(CMSType);
}

public abstract class AbstractCMSServiceRpc<ReqType, RespType> : AbstractRpcCommand<ReqType, RespType>
    where ReqType : ProtoItem, new() where RespType : ProtoItem
{
    public abstract CMSType RpcEnumType { get; }
    public override int RpcTypeCode => (int)RpcEnumType;
}

public abstract class AbstractCMSServiceAudit<ReqType> : AbstractAuditCommand<ReqType> where ReqType : ProtoItem, new()
{
    public abstract CMSType RpcEnumType { get; }
    public override int RpcTypeCode => (int)RpcEnumType;
}

/// <summary>Tells the server which databases this device has, and asks for the newest ones.</summary>
public sealed class GetCMSMetaInfoCommand(CMSMetaInfo[] clientCmsInfo) : AbstractCMSServiceRpc<GetCMSMetaInfoReq, GetCMSMetaInfoResp>
{
    public override CMSType RpcEnumType => CMSType.GetCMSMetaInfo;
    public long PlayerRegistrationDate { get; set; }
    /// <summary>Null if unknown.</summary>
    public bool? IsNewUser { get; set; }

    protected override void PopulateRequest(GetCMSMetaInfoReq req)
    {
        req.clientCmsMetaInfos = clientCmsInfo;
        req.playerRegistrationDate = PlayerRegistrationDate;
        req.isNewUser = IsNewUser is { } isNew ? new() { value = isNew } : null;
    }

    protected override void HandleResponse(GetCMSMetaInfoResp? resp)
    {
        foreach (var info in resp?.serverCmsMetaInfos ?? [])
            Logger.DebugCh(CMSManager.LOG_CH,
                $"CMS Meta Info Received: {info.type} server version={info.version} url={info.contentUrl} patch={info.patchUrl}"
                + $" checksum={info.checksum}");
    }

    /// <summary>Does nothing: without a server, there is no newer configuration.</summary>
    public override void HandleMocked() { }
}

/// <summary>Requests the running A/B tests, for testers who want to choose their variants.</summary>
public sealed class GetAbTestsCommand : AbstractCMSServiceRpc<GetABTestsReq, GetABTestsResp>
{
    GetABTestsResp? mocked;

    public override CMSType RpcEnumType => CMSType.GetABTests;
    public long PlayerRegistrationDate { get; set; }
    public GetABTestsResp? Tests => Response ?? mocked;

    protected override void PopulateRequest(GetABTestsReq req) => req.playerRegistrationDate = PlayerRegistrationDate;
    protected override void HandleResponse(GetABTestsResp? resp) { }
    public override void HandleMocked() => mocked = new();
}

/// <summary>Assigns these test variants to the player.</summary>
public sealed class AllocateAbTestsCommand(ABTestUserAllocation[] allocations) : AbstractCMSServiceAudit<AllocateABTestAudit>
{
    public override CMSType RpcEnumType => CMSType.AllocateABTests;
    protected override void PopulateRequest(AllocateABTestAudit req) => req.allocation = allocations;
}

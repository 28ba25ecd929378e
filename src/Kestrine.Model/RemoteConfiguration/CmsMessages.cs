/*
 * Defines the messages exchanged with the configuration service. A client lists the builds it has
 * in GetCMSMetaInfoReq and gets the server's builds and its test allocations back; GetCMSReq asks
 * for the content of one database by its type, and GetABTestsReq asks for the tests. The databases
 * are named by strings, whereas CMSType names the requests, so the two mustn't be confused.
 */
namespace Kestrine.Model.RemoteConfiguration;

/// <summary>The types of requests to the configuration service.</summary>
public enum CMSType { NA, GetCMSMetaInfo, GetCMS, GetABTests, AllocateABTests }

public enum CMSRpcStatus { NA, OK, ERROR }

/// <summary>A build of one of the configuration's databases: the build that the client has, or the one that the server offers.</summary>
[Record]
public partial class CMSMetaInfo : ProtoItem
{
    [F(1, Always)] public string type;
    [F(2)] public string version;
    /// <summary>The MD5 checksum in lower-case hexadecimal digits.</summary>
    [F(3)] public string checksum;
    [F(4)] public string patchUrl;
    [F(5)] public string contentUrl;
    [F(7)] public string variant;
}

[Record]
public partial class GetCMSMetaInfoReq : ProtoItem
{
    /// <summary>
    /// An array, so one request can cover several databases, told apart by their type.
    /// </summary>
    [F(1, Repeated)] public CMSMetaInfo[] clientCmsMetaInfos;
    [F(2)] public long playerRegistrationDate;
    /// <summary>Whether the player is new. Null if unknown.</summary>
    [F(3)] public BoxedBoolean? isNewUser;
}

[Record]
public partial class GetCMSMetaInfoResp : ProtoItem
{
    [F(1, Repeated)] public CMSMetaInfo[] serverCmsMetaInfos;
    [F(2, Repeated)] public ABTestUserAllocation[] abTestUserAllocation;
}

[Record]
public partial class GetABTestsReq : ProtoItem
{
    [F(1)] public long playerRegistrationDate;
}

[Record]
public partial class GetABTestsResp : ProtoItem
{
    [F(1, Repeated)] public ABTest[] abTests;
    [F(2, Repeated)] public ABTestUserAllocation[] userAllocations;
    /// <summary>
    /// A plain bool, so unlike isNewUser in GetCMSMetaInfoReq it can't express that the answer is
    /// unknown.
    /// </summary>
    [F(3, Always)] public bool newUser;
}

[Record]
public partial class AllocateABTestAudit : ProtoItem
{
    [F(1, Repeated)] public ABTestUserAllocation[] allocation;
}

[Record]
public partial class GetCMSReq : ProtoItem
{
    [F(1, Always)] public string cmsType;
}

[Record]
public partial class GetCMSResp : ProtoItem
{
    /// <summary>
    /// Can be null, so check it before computing a checksum or reading the content.
    /// </summary>
    [F(1)] public byte[]? payload;
    [F(2)] public string checksum;
}

[Record]
public partial class PublishCMS : ProtoItem
{
    [F(1)] public string cmsType;
    [F(2)] public byte[]? cmsContent;
}

[Record]
public partial class BoxedBoolean : ProtoItem
{
    /// <summary>
    /// The wrapper gives a bool a third state: a null BoxedBoolean is unknown, while one that holds
    /// false is a definite no.
    /// </summary>
    [F(1)] public bool value;
}

[Record]
public partial class BatchRequestHeader : ProtoItem;

[Record]
public partial class BatchResponseHeader : ProtoItem
{
    [F(1)] public ulong lastLoginTime;
    /// <summary>
    /// Comes once for the whole batch, as ResponseHeader has no fields of its own.
    /// </summary>
    [F(2)] public string authenticationTicket;
}

[Record]
public partial class RequestHeader : ProtoItem
{
    [F(1)] public string clientVersion;
}

[Record]
public partial class ResponseHeader : ProtoItem;

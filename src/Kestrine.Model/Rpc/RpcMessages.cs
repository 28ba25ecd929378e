/*
 * Carries calls to the server in batches and holds the settings of the connection. A BatchRequest
 * wraps Request records and a BatchResponse wraps Response records, and each call keeps its body
 * as bytes beside a numeric rpcType. Typed messages derive from BaseRequest or BaseResponse. Their
 * Kind number identifies a class only within its family: 3 is UnusedReq3 among the requests and
 * EmptyResp among the responses. RpcServicesConfig contains a NetworkConfiguration, which stores
 * its durations as whole milliseconds, each with a TimeSpan property over the same field.
 */
namespace Kestrine.Model.Rpc;

[Kind(2)]
public partial class UnusedReq2 : BaseRequest;

[Kind(3)]
public partial class UnusedReq3 : BaseRequest;

[Kind(4)]
public partial class UnusedReq4 : BaseRequest;

[Kind(3)]
public partial class EmptyResp : BaseResponse;

[Kind(2)]
public partial class ErrorResp : BaseResponse
{
    /// <summary>
    /// Null until set, so a reader has to check it even in an ErrorResp.
    /// </summary>
    [F(1)] public RpcError? error;
}

[Kind(4)]
public partial class UnusedResp4 : BaseResponse;

[Kind(5)]
public partial class UnusedResp5 : BaseResponse;

[Kind(6)]
public partial class UnusedResp6 : BaseResponse;

[Record]
public partial class BatchRequest : ProtoItem
{
    [F(1, Always)] public int id;
    [F(2)] public string clientVersion;
    [F(3)] public partial DateTime timestamp { get; set; }
    [F(4)] public byte[]? batchHeader;
    /// <summary>
    /// One batch can mix calls of different types, since each Request has its own rpcType and body.
    /// </summary>
    [F(5, Repeated)] public Request[] requests;
    [F(6)] public string authenticationTicket;
}

[Record]
public partial class BatchResponse : ProtoItem
{
    [F(1, Always)] public int id;
    [F(2)] public partial DateTime serverTime { get; set; }
    /// <summary>
    /// Applies to the batch, while each Response has an error field of its own. A null here
    /// therefore doesn't show that the calls in the batch succeeded.
    /// </summary>
    [F(3)] public RpcError? error;
    [F(4)] public byte[]? batchHeader;
    [F(5, Repeated)] public Response[] responses;
}

[Record]
public partial class Request : ProtoItem
{
    [F(1, Always)] public int id;
    [F(2)] public byte[]? header;
    [F(3, Always)] public int rpcType;
    /// <summary>
    /// Field 4 here but field 5 in Response, where 4 is the error. The two records look alike, yet
    /// neither can be decoded as the other.
    /// </summary>
    [F(4)] public byte[]? body;
}

[Record]
public partial class Response : ProtoItem
{
    [F(1, Always)] public int id;
    [F(2)] public byte[]? header;
    [F(3, Always)] public int rpcType;
    [F(4)] public RpcError? error;
    [F(5)] public byte[]? body;
}

[Record]
public partial class RpcError : ProtoItem
{
    [F(1, Always)] public int code;
    [F(2, Always)] public string message;
    [F(3, Always)] public string tokenId;
    [F(4, Always)] public string name;
}

[Record]
public partial class RpcServicesConfig : ProtoItem
{
    [F(1, Always)] public partial TimeSpan connectionProbeTimeout { get; set; }
    [F(2, Always)] public string connectionProbeUrl;
    /// <summary>How long the game may still send queued messages after it was paused.</summary>
    [F(3, Always)] public partial TimeSpan TimeGivenToPause { get; set; }
    [F(4, Always)] public partial TimeSpan AutoReconnectWaitTime { get; set; }
    [F(5, Always)] public bool AutoReconnect;
    /// <summary>
    /// Null until set. The defaults in NetworkConfiguration, such as the read timeout of 25
    /// seconds, exist only once an instance has been created.
    /// </summary>
    [F(6)] public NetworkConfiguration? NetConfig;
    [F(7, Always)] public bool AutoPauseResume;
    /// <summary>
    /// Counted in seconds and may have a fraction, unlike ExpiryTimeMsecs, which counts whole
    /// milliseconds.
    /// </summary>
    [F(8)] public float FlushAuditDelaySeconds;
    [F(9)] public int FlushAuditsAtCount;
    /// <summary>
    /// 1,740,000 ms is 29 minutes. ExpiryTime has no storage of its own and converts this field on
    /// each access, so a change to either shows in both.
    /// </summary>
    [F(10)] public long ExpiryTimeMsecs = 1_740_000;
    public TimeSpan ExpiryTime
    {
        get => TimeSpan.FromMilliseconds(ExpiryTimeMsecs);
        // The cast drops fractions of a millisecond: 1.9 ms is stored as 1, and 0.5 ms as 0.
        set => ExpiryTimeMsecs = (long)value.TotalMilliseconds;
    }
    [F(11, Always)] public partial TimeSpan RefreshTicketTime { get; set; }
}

[Family]
public partial class BaseRequest : TesselItem;

[Family]
public partial class BaseResponse : TesselItem;

[Record]
public partial class NetworkConfiguration : ProtoItem
{
    [F(1, Always)] public bool useCompression = true;
    [F(2, Always)] public long soReadTimeoutMsecs = 25000;
    public TimeSpan soReadTimeout
    {
        // Throws if the field holds more milliseconds than a TimeSpan can represent, which is
        // about 922 trillion.
        get => TimeSpan.FromMilliseconds(soReadTimeoutMsecs);
        set => soReadTimeoutMsecs = (long)value.TotalMilliseconds;
    }
    [F(3, Always)] public long soWriteTimeoutMsecs = 25000;
    public TimeSpan soWriteTimeout
    {
        get => TimeSpan.FromMilliseconds(soWriteTimeoutMsecs);
        set => soWriteTimeoutMsecs = (long)value.TotalMilliseconds;
    }
    [F(4, Always)] public long connectionTimeoutMsecs = 5000;
    public TimeSpan connectionTimeout
    {
        get => TimeSpan.FromMilliseconds(connectionTimeoutMsecs);
        set => connectionTimeoutMsecs = (long)value.TotalMilliseconds;
    }
    [F(5, Always)] public long responseTimeoutMsecs = 5000;
    public TimeSpan responseTimeout
    {
        get => TimeSpan.FromMilliseconds(responseTimeoutMsecs);
        set => responseTimeoutMsecs = (long)value.TotalMilliseconds;
    }
    [F(6, Always)] public long retryTimeoutMsecs = 30000;
    public TimeSpan retryTimeout
    {
        get => TimeSpan.FromMilliseconds(retryTimeoutMsecs);
        set => retryTimeoutMsecs = (long)value.TotalMilliseconds;
    }
    [F(7, Always)] public long retryWaitTimeMsecs = 50;
    public TimeSpan retryWaitTime
    {
        get => TimeSpan.FromMilliseconds(retryWaitTimeMsecs);
        set => retryWaitTimeMsecs = (long)value.TotalMilliseconds;
    }
    /// <summary>
    /// 2 seconds, which is 40 times the 50 ms of retryWaitTimeMsecs. Nothing here keeps the maximum
    /// above the wait, so consider both when changing one.
    /// </summary>
    [F(8, Always)] public long retryMaxWaitTimeMsecs = 2000;
    public TimeSpan retryMaxWaitTime
    {
        get => TimeSpan.FromMilliseconds(retryMaxWaitTimeMsecs);
        set => retryMaxWaitTimeMsecs = (long)value.TotalMilliseconds;
    }
    [F(9, Always)] public long keepAliveTimerMsecs = 10000;
    public TimeSpan keepAliveTimer
    {
        get => TimeSpan.FromMilliseconds(keepAliveTimerMsecs);
        set => keepAliveTimerMsecs = (long)value.TotalMilliseconds;
    }
    [F(10, Always)] public long timeTravelToleranceMsecs = 500;
    public TimeSpan timeTravelTolerance
    {
        get => TimeSpan.FromMilliseconds(timeTravelToleranceMsecs);
        set => timeTravelToleranceMsecs = (long)value.TotalMilliseconds;
    }
    [F(11, Always)] public bool disconnectOnPause;
    [F(12, Always)] public int fastAttempts = 1;
    [F(13, Always)] public float slowMultiplier = 4;
    [F(14, Always)] public bool disableParallelServiceExecution;
    /// <summary>
    /// Separate from connectionTimeoutMsecs despite the similar name: 25 seconds here, 5 seconds
    /// there.
    /// </summary>
    [F(15, Always)] public long soConnectionTimeoutMsecs = 25000;
    public TimeSpan soConnectionTimeout
    {
        get => TimeSpan.FromMilliseconds(soConnectionTimeoutMsecs);
        set => soConnectionTimeoutMsecs = (long)value.TotalMilliseconds;
    }
    /// <summary>
    /// Has no initializer, unlike fastAttempts, so a new instance starts with 0 here and 1 there.
    /// </summary>
    [F(16, Always)] public int maxAttempts;
    [F(17, Always)] public bool skipFlushOnPause;
}

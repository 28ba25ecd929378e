using Kestrine.Online.Rpc;

namespace Kestrine.Online.Analytics.Upload;

/// <summary>The service that collects what players do. It takes events of both models.</summary>
public interface IAnalyticsServiceClient
{
    const string ServiceName = "analyticsproxyservicev2";

    Task<RpcResult<SendAnalyticEventResp>> SendAsync(SendAnalyticEventReq request, CallOptions callOptions);
    Task<RpcResult<Model.Analytics.SendAnalyticEventResp>> SendAsync(
        Model.Analytics.SendAnalyticEventReq request, CallOptions callOptions);
}

/// <param name="client">Must be registered for the analytics service.</param>
public sealed class AnalyticsServiceClient(IRpcClient client) : IAnalyticsServiceClient
{
    public Task<RpcResult<SendAnalyticEventResp>> SendAsync(SendAnalyticEventReq request, CallOptions callOptions) =>
        client.SendAsync<SendAnalyticEventResp>(request, callOptions);

    public Task<RpcResult<Model.Analytics.SendAnalyticEventResp>> SendAsync(
        Model.Analytics.SendAnalyticEventReq request, CallOptions callOptions) =>
        client.SendAsync<Model.Analytics.SendAnalyticEventResp>(request, callOptions);
}

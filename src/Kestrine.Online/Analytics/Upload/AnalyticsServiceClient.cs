using Kestrine.Online.Rpc;

namespace Kestrine.Online.Analytics.Upload;

/// <summary>Sends events to the analytics service, which accepts events of the second and of the third event model.</summary>
public interface IAnalyticsServiceClient
{
    const string ServiceName = "analyticsproxyservicev2";

    Task<RpcResult<SendAnalyticEventResp>> SendAsync(SendAnalyticEventReq request, CallOptions callOptions);
    Task<RpcResult<Model.Analytics.SendAnalyticEventResp>> SendAsync(
        Model.Analytics.SendAnalyticEventReq request, CallOptions callOptions);
}

/// <param name="client">A client of the service <see cref="IAnalyticsServiceClient.ServiceName"/>.</param>
public sealed class AnalyticsServiceClient(IRpcClient client) : IAnalyticsServiceClient
{
    public Task<RpcResult<SendAnalyticEventResp>> SendAsync(SendAnalyticEventReq request, CallOptions callOptions) =>
        client.SendAsync<SendAnalyticEventResp>(request, callOptions);

    public Task<RpcResult<Model.Analytics.SendAnalyticEventResp>> SendAsync(
        Model.Analytics.SendAnalyticEventReq request, CallOptions callOptions) =>
        client.SendAsync<Model.Analytics.SendAnalyticEventResp>(request, callOptions);
}

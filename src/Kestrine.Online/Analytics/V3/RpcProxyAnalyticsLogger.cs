using Kestrine.Online.Analytics.Upload;

namespace Kestrine.Online.Analytics.V3;

/// <summary>Uploads events of the third event model. The game itself only sends events of the second.</summary>
public sealed class RpcProxyAnalyticsLogger(
    IAnalyticsServiceClient client, int maxBatchSize, IBackoff okTimer, IBackoff offlineTimer, IBackoff errorTimer, int maxQueueSize)
    : UploadingLogger<Model.Analytics.AnalyticsEventBaseTO>(
        async (events, options) =>
            (await client.SendAsync(new Model.Analytics.SendAnalyticEventReq { analyticEvents = events }, options)).Status,
        maxBatchSize, okTimer, offlineTimer, errorTimer, maxQueueSize);

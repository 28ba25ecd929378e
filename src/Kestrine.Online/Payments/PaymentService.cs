using Kestrine.Online.Rpc;

namespace Kestrine.Online.Payments;

// This using is inside the namespace, so that its types take precedence over the game service's types of the same names.
using Kestrine.Model.Payments.Service;

/// <summary>The client's half of the service that checks payments.</summary>
public sealed class PaymentService : AbstractRpcService<BatchRequestHeader, BatchResponseHeader, RequestHeader, ResponseHeader>,
    IPaymentService
{
    IPaymentAnalytics? paymentAnalytics;
    IPaymentAnalyticsV3? paymentAnalyticsV3;

    public PaymentService(IPaymentAnalytics? analytics) => paymentAnalytics = analytics;
    public PaymentService(IPaymentAnalyticsV3? analytics) => paymentAnalyticsV3 = analytics;

    public override string ServiceName => "paymentservice";
    public override Type RpcEnumType => typeof(RpcType);
    public bool IsOnline => Parent is { IsOnline: true, Authentication.Authorised: true };

    public void SetAnalytics(IPaymentAnalytics? analytics) => paymentAnalytics = analytics;
    public void SetAnalytics(IPaymentAnalyticsV3? analytics) => paymentAnalyticsV3 = analytics;

    protected override void PopulateBatchRequestHeader(BatchRequestHeader header)
    {
        header.analyticsContext = paymentAnalytics?.ContextTO;
        header.analyticsContextV3 = paymentAnalyticsV3?.ContextTO;
    }

    /// <summary>Only logs the error, which the command reports to its caller. A failed payment is no reason to end the session.</summary>
    protected override void ReceivedBatchRespError(RpcError error) => IAPLog.Debug(error.code, "Rpc failed", error.message);
}

public sealed class PaymentServiceError(PaymentResponseCode code, string? explanation)
    : ErrorIncident((int)code, code.ToString(), explanation)
{
    public PaymentResponseCode Code { get; } = code;
}

namespace Kestrine.Online.Payments;

public sealed class PaymentSystemError(PaymentResponseCode code, string? friendlyMessage, string? debugMessage)
    : ErrorIncident((int)code, friendlyMessage, debugMessage)
{
    public PaymentResponseCode Code { get; } = code;
}

/// <summary>The error that a paid product is no longer in the game. The other paid products can still be granted.</summary>
public sealed class UnknownProductPaid<T>(PaymentSystemError error, List<PurchasedProduct<T>> others)
    : ErrorIncident(error.ErrorCode, error.FriendlyMessage, error.DebugMessage) where T : class, IGameProduct
{
    /// <summary>The other paid products, which are still to be granted.</summary>
    public List<PurchasedProduct<T>> Others => others;
}

/// <summary>An error that a store reports.</summary>
public sealed class PaymentsPlatformError : ErrorIncident
{
    /// <param name="localisedKey">Unused, since there are no localised texts for these errors.</param>
    public PaymentsPlatformError(PaymentResponseCode code, string? friendlyMessage, string? debugMessage, string? localisedKey)
        : base((int)code, friendlyMessage, debugMessage) => Code = code;

    public PaymentResponseCode Code { get; }
}

public sealed class AggregatedPaymentErrors(IEnumerable<IErrorIncident> errors)
    : ErrorIncident((int)PaymentResponseCode.MultipleErrors, "Multiple Errors", "See individual errors for explanation")
{
    public IEnumerable<IErrorIncident> Errors { get; } = errors;

    public bool AreAllErrorsTheSame(PaymentResponseCode responseCode) => Errors.All(error => error.ErrorCode == (int)responseCode);
}

public sealed class PaymentError(int errorCode, string? debugMessage) : ErrorIncident(errorCode, debugMessage, null)
{
    public PaymentResponseCode Code { get; set; }
    public string? Name { get; set; }
    public string? Explanation { get; set; }
}

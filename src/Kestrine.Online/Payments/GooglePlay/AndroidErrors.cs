/*
 * Defines the two kinds of error that the Google Play code hands to its callers. The library's own
 * small codes are moved by AndroidErrorCodeOffset, so that they share one number range with the
 * game's PaymentResponseCode, while message texts are still chosen by the unmoved code.
 */
namespace Kestrine.Online.Payments.GooglePlay;

/// <summary>An error that was found by the game, and not by the store's library.</summary>
public sealed class AndroidPaymentError(PaymentResponseCode responseCode, string? friendlyMessage, string? debugMessage)
    : ErrorIncident((int)responseCode, friendlyMessage, debugMessage)
{
    /// <summary>
    /// The same code that the base class gets as a number, kept as an enum value.
    /// </summary>
    public PaymentResponseCode Code { get; } = responseCode;
}

/// <summary>An error that the store's library reports, with the library's own code.</summary>
public sealed class AndroidInternalError(int androidErrorCode, string friendlyMessage, string? debugMessage) : ErrorIncident(
    androidErrorCode + (int)PaymentResponseCode.AndroidErrorCodeOffset, ToFriendlyMessage(androidErrorCode, friendlyMessage),
    ToDebugMessage(androidErrorCode, debugMessage))
{
    /// <summary>
    /// For codes that already contain the offset. It is taken off here and added again by the main
    /// constructor, so the incident ends up with the code that was passed in.
    /// </summary>
    public AndroidInternalError(PaymentResponseCode errorCode, string friendlyMessage, string? debugMessage)
        : this(errorCode - PaymentResponseCode.AndroidErrorCodeOffset, friendlyMessage, debugMessage) { }

    /// <summary>
    /// Uses the library's code without the offset: code 6 with the message "declined" gives
    /// "Android Internal Error: 6. declined". A null message leaves that part empty.
    /// </summary>
    static string ToDebugMessage(int androidErrorCode, string? debugMessage) =>
        $"Android Internal Error: {androidErrorCode}. {debugMessage}";

    /// <summary>
    /// The caller's text is used only for codes that aren't listed. With code 2, "Setup Failed" is
    /// replaced by "Network connection is down", so details that must survive belong in the debug
    /// message. The game's own codes are listed with the offset subtracted, to match the argument.
    /// </summary>
    static string ToFriendlyMessage(int responseCode, string fallback) => responseCode switch
    {
        0 => "Success",
        1 => "User pressed back or canceled a dialog",
        2 => "Network connection is down",
        3 => "User billing error occurred processing the purchase.",
        4 => "Requested product is not available for purchase",
        5 => "Invalid arguments provided to the API. This error can also indicate that the application was not correctly signed or "
            + "properly set up for In-app Billing in Google Play, or does not have the necessary permissions in its manifest",
        6 => "Purchase failed",
        7 => "Failure to purchase since item is already owned",
        8 => "Failure to consume since item is not owned",
        PaymentResponseCode.PurchaseAlreadyInProgress - PaymentResponseCode.AndroidErrorCodeOffset =>
            "Cannot start a new purchase while there is one in progress already",
        PaymentResponseCode.SkuTypeNotSupported - PaymentResponseCode.AndroidErrorCodeOffset =>
            "Invalid SKU Type (eg. InAppPurchase / Subscription)",
        -2 => "Requested feature is not supported by Play Store on the current device.",
        -1 => "Play Store service is not connected now - potentially transient state. Play Store could have been updated in the background "
            + "while your app was still running. Try reconnect.",
        _ => "Android Error: " + fallback,
    };
}

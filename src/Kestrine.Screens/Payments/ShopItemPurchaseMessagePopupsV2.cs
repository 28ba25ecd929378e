namespace Kestrine.Screens.Payments;

/// <summary>What players hear when a payment doesn't end at once with what they wanted.</summary>
public sealed class ShopItemPurchaseMessagePopupsV2
{
    const string ErrorTitle = "buyshopitem-error-title", ErrorBody = "buyshopitem-error-body";

    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;

    public void ShowPending() => ShowPopup("buyshopitem-iap-pending-title", "buyshopitem-iap-pending");
    public void ShowNotAvailable() => ShowPopup("buyshopitem-iaps-not-available-title", "buyshopitem-iaps-not-available-body");
    public void ShowOfferGone() => popupSignal.Dispatch(ShowPopupWithButtonsEvent.Apology("shop-offer-gone"));
    /// <summary>It was paid, and can't be given now.</summary>
    public void ShowNotGiven() => ShowPopup("buyshopitem-error-in-complete-title", "buyshopitem-error-in-complete-body");

    /// <summary>There may be a text for this very error.</summary>
    public void ShowError(IErrorIncident? error)
    {
        Logger.WarnCh("ShopV2", "Error with purchase. V2.", error?.ErrorCode, error?.FriendlyMessage, error?.DebugMessage);
        var own = $"{ErrorBody}-errorcode-{error?.ErrorCode}";
        ShowPopup(ErrorTitle, Lang.HasTran(own) ? own : ErrorBody);
    }

    void ShowPopup(string titleId, string bodyId) => popupSignal.Dispatch(new()
    {
        TitleLoc = TamberLang.GetTranslator(titleId), DescriptionLoc = TamberLang.GetTranslator(bodyId),
        ButtonALoc = TamberLang.GetTranslator("ok"), DisableBlurBackground = true,
    });
}

namespace Kestrine.Screens.Payments;

/// <summary>Messages for the player when a payment doesn't succeed at once.</summary>
public sealed class ShopItemPurchaseMessagePopupsV2
{
    const string ErrorTitle = "buyshopitem-error-title", ErrorBody = "buyshopitem-error-body";

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;

    /// <summary>
    /// Tells the player that the payment is pending: in a small box for configured offers, in the default popup for all others.
    /// </summary>
    public void ShowPending(IShopItem item) => ShowPopup("buyshopitem-iap-pending-title", "buyshopitem-iap-pending",
        template: item is LegacyShopItem ? gameConfig.UIConfig.Screens.PopupBoxScreen : null);
    public void ShowNotAvailable() => ShowPopup("buyshopitem-iaps-not-available-title", "buyshopitem-iaps-not-available-body");
    public void ShowOfferGone() => popupSignal.Dispatch(ShowPopupWithButtonsEvent.Apology("shop-offer-gone"));
    /// <summary>Tells the player that they have paid for the offer, but can't get it now.</summary>
    public void ShowNotGiven() => ShowPopup("buyshopitem-error-in-complete-title", "buyshopitem-error-in-complete-body");

    /// <summary>
    /// Shows an error from the store. There may be a specific text for the error's code or for the platform. In the texts, [errorMessage]
    /// stands for the store's own message.
    /// </summary>
    public void ShowError(IErrorIncident error)
    {
        Logger.WarnCh("ShopV2", "Error with purchase. V2.", error.ErrorCode, error.FriendlyMessage, error.DebugMessage);
        var platform = DeviceProfile.Platform == Platform.ANDROID ? "android" : "ios";
        string[] bodies =
        [
            $"{ErrorBody}-errorcode-{error.ErrorCode}", $"{ErrorBody}-{platform}-errorcode-{error.ErrorCode}",
            $"{ErrorBody}-descriptive-{platform}", $"{ErrorBody}-{platform}",
        ];
        var body = Array.Find(bodies, Lang.HasTran) ?? ErrorBody;
        ShowPopup(ErrorTitle, body, "buyshopitem-error-button", gameConfig.UIConfig.Screens.PopupBoxScreen, error.FriendlyMessage);
    }

    void ShowPopup(string titleId, string bodyId, string buttonId = "ok", VantorAsset? template = null, string? errorMessage = null) =>
        popupSignal.Dispatch(new()
        {
            PrefabAsset = template, TitleLoc = TamberLang.GetTranslator(titleId),
            DescriptionLoc = TamberLang.GetTranslator(bodyId).Bind("errorMessage", errorMessage ?? ""),
            ButtonALoc = TamberLang.GetTranslator(buttonId),
        });
}

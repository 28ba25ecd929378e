namespace Kestrine.Screens.Payments;

/// <summary>What players hear when a payment doesn't end at once with what they wanted.</summary>
public sealed class ShopItemPurchaseMessagePopupsV2
{
    const string ErrorTitle = "buyshopitem-error-title", ErrorBody = "buyshopitem-error-body";

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;

    /// <summary>The offers of the configuration's own list have the small box for it, all others the usual popup.</summary>
    public void ShowPending(IShopItem item) => ShowPopup("buyshopitem-iap-pending-title", "buyshopitem-iap-pending",
        template: item is LegacyShopItem ? gameConfig.UIConfig.Screens.PopupBoxScreen : null);
    public void ShowNotAvailable() => ShowPopup("buyshopitem-iaps-not-available-title", "buyshopitem-iaps-not-available-body");
    public void ShowOfferGone() => popupSignal.Dispatch(ShowPopupWithButtonsEvent.Apology("shop-offer-gone"));
    /// <summary>It was paid, and can't be given now.</summary>
    public void ShowNotGiven() => ShowPopup("buyshopitem-error-in-complete-title", "buyshopitem-error-in-complete-body");

    /// <summary>There may be a text for this very error, or for this kind of store. It may name what the store says: [errorMessage].</summary>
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

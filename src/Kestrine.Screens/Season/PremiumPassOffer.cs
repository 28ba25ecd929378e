using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Season;

/// <summary>Opens the offer of the season's pass in a dialog that shows all rewards of the pass.</summary>
sealed class PremiumPassOffer(
    ScreenManager screenManager, VantorFactory vantorFactory, ICoroutineRunner coroutineRunner, SeasonSettingsTemplate seasonSettings)
    : IOfferDialog
{
    public bool TryOpen(IShopItem item)
    {
        if (item is not PremiumSeasonPassShopItem pass) return false;
        coroutineRunner.StartCoroutine(screenManager.ShowDialog<SeasonPurchasePremiumPassDialog>(
            seasonSettings.premiumPassShopPreviewDialogAsset, vantorFactory, dialog => dialog.Setup(pass)));
        return true;
    }
}

using System.Collections;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Menu;
using Kestrine.Screens.MusicKit;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Promotions;

/// <summary>Runs the action of an announcement's button.</summary>
public sealed class InterstitialActionRunner(
    MainMenuController mainMenuController, ScreenManager screenManager, AccountServiceWindow accountService)
{
    /// <summary>
    /// Opens web pages and dialogs at once. For the shop and the account service, returns a routine that the caller has to run: the shop
    /// isn't visible until all dialogs have closed.
    /// </summary>
    public IEnumerator? RunAction(InterstitialActionTemplate? action)
    {
        switch (action)
        {
            case LinkInterstitialActionTemplate link:
                URLUtils.Open(URLUtils.GetURLForLinkInterstitial(link));
                return null;
            case GoToShopInterstitialActionTemplate:
                return mainMenuController.StartFlow(MainMenuModel.Tab.Shop);
            case HYIDInterstitialActionTemplate:
                return accountService.Open(null);
            case AppleMusicInterstitialActionTemplate:
                screenManager.RequestDialog<AppleMusicSyncDialog>(
                    static dialog => dialog.SetupForEntry(AppleMusicSyncDialog.EntryLocationType.Interstitial));
                return null;
            default:
                Logger.WarnWithCode("PromoInterstitials", ErrorCodes.PromoInterstitial_ActionHandleNotFound,
                    "Interstitial action handle not found for ", action);
                return null;
        }
    }
}

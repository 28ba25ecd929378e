/*
 * Registers the ad feature's parts by scope: ad signals for the app, the card offer, ladder client
 * and home popups for the menus, and the daily gift ad for a session. Both ad dialogs are added
 * with NeverPersist.
 */
using Kestrine.Game.Ads;
using Kestrine.Screens.Ads;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;

[assembly: Feature<AdsFeature>]

namespace Kestrine.Screens.Ads;

/// <summary>Ads that the player watches for a reward, and ads that appear by themselves.</summary>
public sealed class AdsFeature : Feature
{
    public override void BindApp(DiVantorContainer container)
    {
        container.BindSignal<VideoAdShownEvent>();
        container.BindSignal<VideoAdPaidRevenueEvent>();
        container.BindSignal<VideoAdDepletedEvent>();
    }

    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<BonusCards>();
        container.Bind<AdTotaliserClient>();
        // Goes through the BonusCards binding above instead of adding another, so the home popups
        // and the classes that inject BonusCards rely on the same one.
        container.BindCollection<IHomePopup>().FromMethod(static frontend => frontend.Resolve<BonusCards>()!);
        container.BindCollection<IHomePopup>().From<TotaliserBoosterAdSeen>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.AddDialog<AdChooseRewardDialog>(templates.AdChooseRewardDialog, ScreenPersistenceType.NeverPersist);
        screens.AddDialog<AdTotaliserDialog>(templates.AdTotaliserDialog, ScreenPersistenceType.NeverPersist);
    }

    public override void BindSession(DiVantorContainer container) => container.Bind<DailyGiftAd>().Lazy();
}

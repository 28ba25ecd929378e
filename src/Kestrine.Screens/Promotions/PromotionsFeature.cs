using Kestrine.Screens.Menu;
using Kestrine.Screens.Promotions;

[assembly: Feature<PromotionsFeature>]

namespace Kestrine.Screens.Promotions;

/// <summary>Adds gifts for returning players, and announcements on the home screen.</summary>
public sealed class PromotionsFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<InterstitialActionRunner>();
        container.Bind<ReactivationBundlesController>().AndCollection<IHomePopup>();
        container.BindCollection<IHomePopup>().From<PromoInterstitialController>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<ReactivationBundleDialog>(templates.ReactivationDlg, ScreenPersistenceType.NeverPersist);
}

/*
 * Registers what the star road needs: its signals, its screen model and controller, its home
 * popups and its screens. Classes such as the totalizer and ProfileScreen get these signals by
 * injection, so a signal they ask for has to be bound here.
 */
using Kestrine.Screens.Journey;
using Kestrine.Screens.Menu;

[assembly: Feature<JourneyFeature>]

namespace Kestrine.Screens.Journey;

/// <summary>The star road: from a cellar club to the stadium.</summary>
public sealed class JourneyFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.BindSignal<StarMilestoneClaimedEvent>();
        container.BindSignal<StarMilestoneTotalizerUpdated>();
        container.BindSignal<StarMilestoneVenueInfoDialogEvent>();
        container.BindSignal<VenueInfoDialogListChangedEvent>();
        container.BindSignal<EnableTabsEvent>();
        container.Bind<StarMilestonesScreenModel>();
        container.Bind<StarMilestonesScreenController>();
        // Both popups join one collection under IHomePopup, and each gives its place through its
        // own Order.
        container.BindCollection<IHomePopup>().From<VenueUnlocked>();
        container.BindCollection<IHomePopup>().From<StarRoadBoxes>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.Add<CurrencyHUDProfileElement>(templates.PlaySongProfileElement, ScreenLayer.Top, 1);
        screens.AddDialog<StarMilestoneVenueInfoDialog>(templates.StarMilestoneVenueInfoDialog);
    }
}

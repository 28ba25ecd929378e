using Kestrine.Screens.Menu;
using Kestrine.Screens.Season;
using Kestrine.Screens.Shop;

[assembly: Feature<SeasonFeature>]

namespace Kestrine.Screens.Season;

/// <summary>
/// Adds seasons. A season has levels that players reach over several weeks. Each level has a reward for everybody, and one for owners of
/// the season's pass.
/// </summary>
public sealed class SeasonFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<Signal<SeasonsFrontEnd.Season_ShowSeasonStartedSequenceEvent>>();
        container.Bind<SeasonReplacementRewards>();
        container.Bind<SeasonsFrontEnd>();
        container.BindCollection<IHomePopup>().From<NewSeasonPass>();
        container.BindCollection<IOfferDialog>().From<PremiumPassOffer>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.AddDialog<SeasonDialog>(templates.SeasonPassDialog);
        screens.AddDialog<SeasonEndedDialog>(templates.SeasonEndedDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<SeasonPurchasePremiumPassDialog>(
            templates.SeasonPassPurchasePremiumDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<SeasonBoxDetailsDialog>(templates.SeasonBoxDetailsDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
        screens.AddDialog<SkipSeasonLevelConfirmationDialog>(
            templates.SkipSeasonPassLevelConfirmationDialog, ScreenPersistenceType.DestroyWhenContextDisabled);
    }
}

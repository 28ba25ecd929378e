using Kestrine.Screens.Boxes;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;

[assembly: Feature<BoxesFeature>]

namespace Kestrine.Screens.Boxes;

/// <summary>Boxes: the slots that playing fills, and the show when one is opened.</summary>
public sealed class BoxesFeature : Feature
{
    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<Signal<CampaignGachaBoxOpenerEvent>>();
        container.Bind<Signal<GachaOpeningSequenceVisualChangedEvent>>();
    }

    public override void BindFrontend(DiVantorContainer container)
    {
        container.BindSignal<CaseSongInfoChangedEvent>();
        container.Bind<CampaignGachaBoxOpener>().And<IBoxOpener>();
        container.Bind<GachaBoxOpener>();
        container.Bind<CampaignGachaBoxesVisualController>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        // Made with the menus: a tap on a box is answered at once.
        screens.Add<OpenCaseFlow>(templates.OpenCaseFlow, ScreenLayer.Dialog, 0);
        if (templates.OpenRecordBoxDialog is { } ownForSongs) screens.AddDialog<OpenRecordBoxDialog>(ownForSongs);
        screens.AddDialog<CampaignGachaBoxSlotDialog>(templates.OpenCampaignGachaBoxConfirmationDialog);
        screens.AddDialog<CaseInventoryDialog>(templates.CaseInventoryDialog);
        screens.AddDialog<CaseSongInfoDialog>(templates.CaseSongInfoDialog);
    }
}

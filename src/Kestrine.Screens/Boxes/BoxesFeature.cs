using Kestrine.Screens.Boxes;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;

[assembly: Feature<BoxesFeature>]

namespace Kestrine.Screens.Boxes;

/// <summary>Record boxes: the slots that are filled by playing, and the opening of boxes.</summary>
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
        // Created together with the menus, so that a tap on a box opens it without delay.
        screens.Add<OpenCaseFlow>(templates.OpenCaseFlow, ScreenLayer.Dialog, 0);
        if (templates.OpenRecordBoxDialog is { } ownForSongs) screens.AddDialog<OpenRecordBoxDialog>(ownForSongs);
        screens.AddDialog<CampaignGachaBoxSlotDialog>(templates.OpenCampaignGachaBoxConfirmationDialog);
        screens.AddDialog<CaseInventoryDialog>(templates.CaseInventoryDialog);
        screens.AddDialog<CaseSongInfoDialog>(templates.CaseSongInfoDialog);
    }
}

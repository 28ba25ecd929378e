using Kestrine.Screens.Boxes;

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
        container.Bind<CampaignGachaBoxOpener>();
        container.Bind<CampaignGachaBoxesVisualController>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        // Made with the menus: a tap on a box is answered at once.
        screens.Add<OpenCaseFlow>(
            new() { id = "screens/boxes/open_case_flow", name = "screens/boxes/open_case_flow" }, ScreenLayer.Dialog, 0);
        screens.AddDialog<CampaignGachaBoxSlotDialog>("screens/boxes/slot_dialog");
        screens.AddDialog<CaseInventoryDialog>("screens/boxes/case_inventory_dialog");
        screens.AddDialog<CaseSongInfoDialog>("screens/boxes/case_song_info_dialog");
    }
}

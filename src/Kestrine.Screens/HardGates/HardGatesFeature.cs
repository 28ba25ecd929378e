using Kestrine.Screens.HardGates;

[assembly: Feature<HardGatesFeature>]

namespace Kestrine.Screens.HardGates;

/// <summary>Requires players to open a full box before the next song, if the configuration says so (<c>HardGateEnabled</c>).</summary>
public sealed class HardGatesFeature : Feature
{
    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<CampaignBoxesFullHardGateDialog>(templates.NoProgressWarningConfirmationDialog);

    public override void AddPlayScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<CampaignBoxesFullHardGateDialogRhythmGame>(
            templates.HardGateRhythmGameDlg, ScreenPersistenceType.DestroyWhenContextDisabled);
}

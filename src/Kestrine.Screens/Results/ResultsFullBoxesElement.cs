using static Kestrine.Rules.Boxes.CampaignGachaBoxesSystem;

namespace Kestrine.Screens.Results;

/// <summary>Says that no record box takes the coins of another song: whoever plays on should know.</summary>
public sealed class ResultsFullBoxesElement : ResultsBaseAddonElement
{
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxes = null!;

    public override void Setup(SongResultsScreen screen, GameResultPlayerData result) =>
        Object.Active = campaignGachaBoxes.CanContributeToSlotsState() == CanContributeState.CantContributeSlotsFull;
}

using static Kestrine.Rules.Boxes.CampaignGachaBoxesSystem;

namespace Kestrine.Screens.Results;

/// <summary>
/// Says that no record box takes the coins of another song: whoever plays on should know. Plays that earn no coins need no room.
/// </summary>
public sealed class ResultsFullBoxesElement : ResultsBaseAddonElement
{
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxes = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;

    public override void Setup(SongResultsScreen screen, GameResultPlayerData result) =>
        Object.Active = userLiveOpsEvents.CanReceiveCheckpointRewards(result.Setup.AssociatedLiveOpsEvent, result.GameResult.Beatmap)
            && campaignGachaBoxes.CanContributeToSlotsState() == CanContributeState.CantContributeSlotsFull;
}

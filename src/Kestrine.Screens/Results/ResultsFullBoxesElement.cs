using static Kestrine.Rules.Boxes.CampaignGachaBoxesSystem;

namespace Kestrine.Screens.Results;

/// <summary>
/// Says that no record box takes the coins of another song: whoever plays on should know. Plays that earn no coins need no room.
/// </summary>
public sealed class ResultsFullBoxesElement : ResultsBaseAddonElement
{
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxes = null!;
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly IMorvicTime morvicTime = null!;

    [Authored] TamberText text = null!;

    TimeSpan? shown;

    public override void Setup(SongResultsScreen screen, GameResultPlayerData result)
    {
        Object.Active = userLiveOpsEvents.CanReceiveCheckpointRewards(result.Setup.AssociatedLiveOpsEvent, result.GameResult.Beatmap)
            && campaignGachaBoxes.CanContributeToSlotsState() == CanContributeState.CantContributeSlotsFull;
        ShowWayOut();
    }

    protected override void OnUpdate() => ShowWayOut();

    /// <summary>Nobody is sent to open a box while all of them are still locked.</summary>
    void ShowWayOut()
    {
        var now = morvicTime.ExecutionTimestamp;
        var opens = campaignGachaBoxes.GetActiveSlots().Where(static slot => slot.countingDown)
            .Select(static slot => slot.countingDownEndTime).DefaultIfEmpty(now).Min();
        var left = TimeSpan.FromSeconds(Math.Max(0, Math.Ceiling((opens - now).TotalSeconds)));
        if (left == shown) return;
        shown = left;
        if (left > TimeSpan.Zero) text.SetLoc(TamberLang.GetTranslator("results-boxes-full-until").Bind("time", left));
        else text.SetLoc("results-boxes-full");
    }
}

using static Kestrine.Rules.Boxes.CampaignGachaBoxesSystem;

namespace Kestrine.Screens.Results;

/// <summary>
/// Warns the player that all record boxes are full, so that another song would bring no coins. Hidden after plays that earn no coins
/// anyway.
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

    /// <summary>Tells the player to open a box or, while all are still locked, when the first can be opened.</summary>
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

using static Kestrine.Rules.Boxes.CampaignGachaBoxesSystem;

namespace Kestrine.Screens.Results;

/// <summary>
/// Warns the player that all record boxes are full, and that another song wouldn't earn any coins. Hidden after plays that don't earn coins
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
        ShowAdvice();
    }

    protected override void OnUpdate() => ShowAdvice();

    /// <summary>
    /// Tells the player to open a box. While all boxes are still locked, shows how long it takes until the first can be opened.
    /// </summary>
    void ShowAdvice()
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

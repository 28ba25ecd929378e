namespace Kestrine.Screens.Results;

/// <summary>Shown after a play that could have earned coins, but didn't. Tells what it takes to earn the first ones.</summary>
public sealed class ResultsNoCoinsElement : ResultsBaseAddonElement
{
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;

    [Authored] TamberText text = null!;

    public override void Setup(SongResultsScreen screen, GameResultPlayerData result)
    {
        var play = result.GameResult;
        Object.Active = userLiveOpsEvents.CanReceiveCheckpointRewards(result.Setup.AssociatedLiveOpsEvent, play.Beatmap)
            && result.SongCompletedData != null && play.CheckpointsEarned == 0
            && result.GetAmountGained(Config.GameConfig.CommonCurrencies.SoftCurrency!.id) == 0;
        // A player who has hit a tile only has to reach the next checkpoint.
        text.SetLoc(play.CheckpointReached == 0 || play.ScoreForInteractions > 0 ? "results-no-coins-begun" : "results-no-coins-missed");
    }
}

namespace Kestrine.Screens.Results;

/// <summary>Tells the player how to earn coins. Shown after a play that could have earned some, but didn't.</summary>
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
        // A player who has passed a checkpoint without hitting a tile is told to hit one. Everybody else only has to play a bit longer.
        text.SetLoc(play.CheckpointReached == 0 || play.ScoreForInteractions > 0 ? "results-no-coins-begun" : "results-no-coins-missed");
    }
}

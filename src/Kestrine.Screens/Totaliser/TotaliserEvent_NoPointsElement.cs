using Kestrine.Screens.Results;

namespace Kestrine.Screens.Totaliser;

/// <summary>Says that the points from a song don't count because the player ended it early.</summary>
public sealed class TotaliserEvent_NoPointsElement : ResultsBaseAddonElement
{
    public override void Setup(SongResultsScreen screen, GameResultPlayerData result) =>
        Object.Active = result.Setup.AssociatedLiveOpsEvent is LiveOpsTotaliserEventTemplate
            && result.GameResult.ResultType != SongResultType.TotallyComplete;
}

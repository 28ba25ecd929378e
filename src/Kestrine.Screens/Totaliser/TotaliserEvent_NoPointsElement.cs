using Kestrine.Screens.Results;

namespace Kestrine.Screens.Totaliser;

/// <summary>After a song of the event that was ended early: what was collected in it doesn't count.</summary>
public sealed class TotaliserEvent_NoPointsElement : ResultsBaseAddonElement
{
    public override void Setup(SongResultsScreen screen, GameResultPlayerData result) =>
        Object.Active = result.Setup.AssociatedLiveOpsEvent is LiveOpsTotaliserEventTemplate
            && result.GameResult.ResultType != SongResultType.TotallyComplete;
}

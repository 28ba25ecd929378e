using Kestrine.Screens.Results;

namespace Kestrine.Screens.Showdown;

/// <summary>After a play for a showdown: the rival who was next, on the ring of the score.</summary>
public sealed class SongLeaderboardEvent_ResultElement : ResultsBaseAddonElement
{
    [Inject] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject] readonly LiveOpsLeaderboardEventsClient leaderboardEvents = null!;

    [Authored] ResultsScoreRadialElement radialElement = null!;
    [Authored] ResultsPlayerMarkerElement nextPlayerMarker = null!;

    public override void Setup(SongResultsScreen screen, GameResultPlayerData result)
    {
        nextPlayerMarker.Object.Active = false;
        if (result.Setup.AssociatedLiveOpsEvent is not { } played || userLiveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(played) is not { } game) return;
        // The rows are still those from before the play.
        var room = leaderboardEvents.GetDataProvider(game);
        var above = room.User.Position - 1;
        if (above < 1 || room.GetLatestLeaderboardUnSynced().Find(row => row.Score > 0 && row.Position == above) is not { Player: { } rival } next) return;
        nextPlayerMarker.Object.Active = true;
        nextPlayerMarker.Setup(rival, next.Score);
        radialElement.PlaceElementOnRadial(nextPlayerMarker, next.Score, nextPlayerMarker.DistanceFromCenter);
    }
}

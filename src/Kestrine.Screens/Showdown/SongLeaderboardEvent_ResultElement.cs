using Kestrine.Screens.Results;

namespace Kestrine.Screens.Showdown;

/// <summary>
/// Adds a mark to the ring of the results after a play for a showdown: the score of the rival who is directly above the player.
/// </summary>
public sealed class SongLeaderboardEvent_ResultElement : ResultsBaseAddonElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    // Events exist only if there is a session with a player.
    [Inject(Optional = true)] readonly UserLiveOpsEvents userLiveOpsEvents = null!;
    [Inject(Optional = true)] readonly LiveOpsLeaderboardEventsClient leaderboardEvents = null!;

    [Authored] ResultsScoreRadialElement? radialElement = null;
    [Authored] Template? nextPlayerMarker = null;

    public override void Setup(SongResultsScreen screen, GameResultPlayerData result)
    {
        if (!radialElement || !nextPlayerMarker) return;
        if (result.Setup.AssociatedLiveOpsEvent is not { } played
            || userLiveOpsEvents.FindTyped<LiveOpsLeaderboardEvent>(played) is not { } game) return;
        // The rows still show the ranking from before the play.
        var room = leaderboardEvents.GetDataProvider(game);
        var above = room.User.Position - 1;
        if (above < 1 || room.GetLatestLeaderboardUnSynced()
            .Find(row => row.Score > 0 && row.Position == above) is not { Player: { } rival } next) return;
        var marker = vantorFactory.InstantiateFromPrefab<ResultsPlayerMarkerElement>(nextPlayerMarker.Original, Object)!;
        marker.Setup(rival, next.Score);
        radialElement.PlaceElementOnRadial(marker, next.Score, marker.DistanceFromCenter);
        marker.KeepClearOf(radialElement);
    }
}

/*
 * Decides conditions about three live events: song shuffle, totaliser and song leaderboard. Each
 * handle looks up the event by its type and gets null if the player has none. The handles differ
 * in what a missing event means for the other criteria, so check that first when changing one.
 */
namespace Kestrine.Rules.Checks;

sealed class RequireEvent_SongShuffleHandle(UserLiveOpsEvents liveOpsEvents) : PredicateHandle<RequireEvent_SongShuffle>
{
    protected override bool IsMet(RequireEvent_SongShuffle item)
    {
        var shuffle = liveOpsEvents.FindAnyTyped<LiveOpsSongShuffleEvent>();
        // Without an event the number of attempts isn't checked, so an item that asks for no
        // active event can pass whatever its attempts say.
        return ComparisonUtils.Matches(item.requiresActive, shuffle != null)
            && (shuffle == null || ComparisonUtils.Compare(item.numAttemptsComparison, shuffle.NumAttemptsDone, item.numAttempts));
    }
}

sealed class RequireEvent_TotaliserHandle(UserLiveOpsEvents liveOpsEvents) : PredicateHandle<RequireEvent_Totaliser>
{
    protected override bool IsMet(RequireEvent_Totaliser item)
    {
        var totaliser = liveOpsEvents.FindAnyTyped<LiveOpsTotaliserEvent>();
        // A question about songs to play fails without an event, even if the answer asked for is
        // No.
        return ComparisonUtils.Matches(item.requiresActive, totaliser != null)
            && (item.requiresSongsToPlay == YesNoAny.Any || totaliser != null
            && ComparisonUtils.Matches(item.requiresSongsToPlay, totaliser.CanPlayMore()));
    }
}

sealed class RequireEvent_SongLeaderboardHandle(
    UserLiveOpsEvents liveOpsEvents, UserBeatmaps userBeatmaps, LeaderboardEventBundleBoxSystem bundleBoxes)
    : PredicateHandle<RequireEvent_SongLeaderboard>
{
    protected override bool IsMet(RequireEvent_SongLeaderboard item)
    {
        var showdown = liveOpsEvents.FindAnyTyped<LiveOpsLeaderboardEvent>();
        // Stays null if there is no event or no current segment. The song count below is then 0.
        var songs = showdown?.GetSegmentNow()?.beatmaps;
        // Spins are claimable once the tickets cover a pull: 5 tickets are enough for a price of
        // 5, but 4 aren't. Waiting means that the player's leaderboard has ended while the event
        // is still in that same segment, so the next one hasn't begun.
        return ComparisonUtils.Matches(item.requiresActive, showdown != null)
            && Matches(item.hasClaimableSpins, showdown?.GachaClaimTicketsLeft >= showdown?.TicketsRequiredPerPull)
            && Matches(item.inActiveLeaderboard, showdown?.InAnActiveLeaderboard == true)
            && Matches(item.waitingForNextSegement, showdown is { CurrentLeaderboardEnded: true }
            && showdown.GetSegmentIndexNow() == showdown.LeaderboardSegmentIndex)
            && ComparisonUtils.Compare(item.numSongsComparison, songs?.Length ?? 0, item.numSongsInSegment)
            && MatchesSong(0, item.songOneOwnershipStatus) && MatchesSong(1, item.songTwoOwnershipStatus)
            && (!item.requireBundleBoxAvailable || showdown != null && bundleBoxes.HasEligibleSongsToGive(showdown.Template));

        // Without an event, every check of its state fails.
        bool Matches(YesNoAny expected, bool actual) =>
            expected == YesNoAny.Any || showdown != null && ComparisonUtils.Matches(expected, actual);

        // A position without a song passes with any status, so a segment with one song isn't
        // failed by the status for song two.
        bool MatchesSong(int index, LeaderboardEventSongOwnershipStatus status) =>
            songs.GetArraySafe(index) is not { } set || CompareSongOwnershipStatus(set.beatmap, status);
    }

    /// <summary>
    /// For any status but Any, ownership must equal whether the status is Owned. A song that isn't
    /// owned gives false, which fits only the other statuses.
    /// </summary>
    public bool CompareSongOwnershipStatus(BeatmapTemplate? beatmap, LeaderboardEventSongOwnershipStatus status) =>
        status == LeaderboardEventSongOwnershipStatus.Any
            || userBeatmaps.IsOwned(beatmap) == (status == LeaderboardEventSongOwnershipStatus.Owned);
}

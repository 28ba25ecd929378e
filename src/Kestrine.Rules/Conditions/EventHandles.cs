/*
 * Checks whether the player has a song shuffle or totaliser event, and how far it has got. Both
 * handles look the event up first, and treat its absence differently in their second condition.
 */
namespace Kestrine.Rules.Conditions;

sealed class RequireEvent_SongShuffleHandle(UserLiveOpsEvents liveOpsEvents) : PredicateHandle<RequireEvent_SongShuffle>
{
    protected override bool IsMet(RequireEvent_SongShuffle item)
    {
        var shuffle = liveOpsEvents.FindAnyTyped<LiveOpsSongShuffleEvent>();
        // Without an event, the attempts aren't compared, and requiresActive alone decides.
        return ComparisonUtils.Matches(item.requiresActive, shuffle != null)
            && (shuffle == null || ComparisonUtils.Compare(item.numAttemptsComparison, shuffle.NumAttemptsDone, item.numAttempts));
    }
}

sealed class RequireEvent_TotaliserHandle(UserLiveOpsEvents liveOpsEvents) : PredicateHandle<RequireEvent_Totaliser>
{
    protected override bool IsMet(RequireEvent_Totaliser item)
    {
        var totaliser = liveOpsEvents.FindAnyTyped<LiveOpsTotaliserEvent>();
        // Without an event, only Any passes here, even if requiresActive accepts the absence.
        return ComparisonUtils.Matches(item.requiresActive, totaliser != null)
            && (item.requiresSongsToPlay == YesNoAny.Any || totaliser != null && ComparisonUtils.Matches(item.requiresSongsToPlay, totaliser.CanPlayMore()));
    }
}

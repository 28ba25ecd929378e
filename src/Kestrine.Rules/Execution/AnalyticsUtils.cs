/*
 * Turns the score counts of a play into analytics numbers and writes them to an event.
 * AddInteractionScoresToEvent gets its numbers from GetAnalyticsScoreCounts, which looks up score
 * types through FindCountForScoreType and derives the early hits by subtraction. Deluxe scores are
 * optional: without them the record keeps zeros, and the event leaves those attributes out.
 * Separate helpers put a season prefix before a text and build a test event. The class holds no
 * state, so its methods can be called in any order.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;
using RewardSource = Kestrine.Model.Player.RewardSource;

namespace Kestrine.Rules.Execution;

/// <summary>How well the notes of a play were hit.</summary>
public readonly record struct AnalyticsScoreCounts(
    int NotesTooEarly, int NotesEarly, int NotesLate, int NotesOK, int NotesGreat, int NotesPerfect, int NotesPerfectPlus,
    int DiagonalSwipeScore, int DiagonalSwipePossibleScore, int SwitchHoldStartScore, int SwitchHoldPossibleStartScore,
    int SwitchHoldIntermediateBeatScore, int SwitchHoldPossibleIntermediateBeatScore, int SwitchHoldFlickSwipeScore,
    int SwitchHoldFlickPossibleSwipeScore);

public static class AnalyticsUtils
{
    /// <summary>
    /// Takes the first entry of the type; the counts of later entries with the same type are not
    /// added. A type without an entry counts as 0.
    /// </summary>
    public static int FindCountForScoreType(IEnumerable<ScoreTypeAndCount> scoreTypeCounts, ScoreType scoreType) =>
        scoreTypeCounts.FirstOrDefault(entry => entry.scoreType == scoreType)?.count ?? 0;

    public static AnalyticsScoreCounts GetAnalyticsScoreCounts(
        IReadOnlyCollection<ScoreTypeAndCount> scoreTypeCounts, int numOfLateOkScoreTypes, int numOfTooEarlyCounts,
        DeluxeInteractionScoringAnalytics? deluxeScores)
    {
        int Count(ScoreType type) => FindCountForScoreType(scoreTypeCounts, type);
        // Early hits are not passed in, but are what remains of None, C, B and A once the late and
        // too early ones are taken away. APLUS stays out of the sum. With counts of 2, 3, 4 and 5,
        // 6 late and 1 too early, early is 14 - 6 - 1 = 7.
        var early = Count(ScoreType.None) + Count(ScoreType.C) + Count(ScoreType.B)
            + Count(ScoreType.A) - numOfLateOkScoreTypes - numOfTooEarlyCounts;
        // If the late and too early numbers exceed the sum, early is negative and is reported as
        // 0: a sum of 3 with 4 late gives -1, and so 0. The other numbers are passed on as they
        // are.
        AnalyticsScoreCounts counts = new()
        {
            NotesTooEarly = numOfTooEarlyCounts, NotesEarly = Math.Max(0, early), NotesLate = numOfLateOkScoreTypes,
            NotesOK = Count(ScoreType.C), NotesGreat = Count(ScoreType.B), NotesPerfect = Count(ScoreType.A),
            NotesPerfectPlus = Count(ScoreType.APLUS),
        };

        // The deluxe fields were not set above, so they are 0 when there are no deluxe scores.
        // Otherwise a copy is returned with only these fields replaced.
        return deluxeScores == null ? counts : counts with
        {
            DiagonalSwipeScore = deluxeScores.diagonalSwipesScore,
            DiagonalSwipePossibleScore = deluxeScores.diagonalSwipesPossibleScore,
            SwitchHoldStartScore = deluxeScores.switchHoldsStartScore,
            SwitchHoldPossibleStartScore = deluxeScores.switchHoldsPossibleStartScore,
            SwitchHoldIntermediateBeatScore = deluxeScores.switchHoldsIntermediateBeatsScore,
            SwitchHoldPossibleIntermediateBeatScore = deluxeScores.switchHoldsPossibleIntermediateBeatsScore,
            SwitchHoldFlickSwipeScore = deluxeScores.switchHoldSwipesFlickScore,
            SwitchHoldFlickPossibleSwipeScore = deluxeScores.switchHoldSwipesPossibleFlickScore,
        };
    }

    public static void AddInteractionScoresToEvent(
        MorvicAnalyticEvent evt, IReadOnlyCollection<ScoreTypeAndCount> scoreTypeCounts, int numOfLateOkScoreTypes, int numOfTooEarlyCounts,
        DeluxeInteractionScoringAnalytics? deluxeScores)
    {
        var counts = GetAnalyticsScoreCounts(scoreTypeCounts, numOfLateOkScoreTypes, numOfTooEarlyCounts, deluxeScores);
        evt.Add(NotesTooEarly, counts.NotesTooEarly).Add(NotesEarly, counts.NotesEarly).Add(NotesLate, counts.NotesLate)
            .Add(NotesOK, counts.NotesOK)
            .Add(NotesGreat, counts.NotesGreat).Add(NotesPerfect, counts.NotesPerfect).Add(NotesPerfectPlus, counts.NotesPerfectPlus);
        // The record alone can't tell missing deluxe scores from real scores of 0, so the
        // parameter decides whether these attributes are sent.
        if (deluxeScores == null) return;
        evt.Add(DiagonalSwipeScore, counts.DiagonalSwipeScore).Add(DiagonalSwipePossibleScore, counts.DiagonalSwipePossibleScore)
            .Add(SwitchHoldStartScore, counts.SwitchHoldStartScore).Add(SwitchHoldPossibleStartScore, counts.SwitchHoldPossibleStartScore)
            .Add(SwitchHoldIntermediateBeatsScore, counts.SwitchHoldIntermediateBeatScore)
            .Add(SwitchHoldPossibleIntermediateBeatsScore, counts.SwitchHoldPossibleIntermediateBeatScore)
            .Add(SwitchHoldSwipeScore, counts.SwitchHoldFlickSwipeScore).Add(
                SwitchHoldSwipePossibleScore, counts.SwitchHoldFlickPossibleSwipeScore);
    }

    /// <summary>Adds a prefix to the text if the reward comes from a season.</summary>
    public static string AddSeasonAnalyticsPrefix(RewardSource rewardSource, string? baseString) => rewardSource switch
    {
        RewardSource.SeasonChangeReward => season_change_rewardsource_prefix,
        RewardSource.SeasonLevelFreeReward => season_free_rewardsource_prefix,
        RewardSource.SeasonLevelPremiumReward => season_premium_rewardsource_prefix,
        _ => "",
    } + baseString;

    /// <summary>Creates attributes of each type, some with a value and some without, to test whether all of them arrive.</summary>
    public static TestEventAttributesTO CreateTestEventAttributes(TesselRoot tesselRoot, bool fromServer) => new(tesselRoot)
    {
        fromServer = fromServer, fromClient = !fromServer,
        filledDouble = 12.345, filledFloat = 56.789f, filledDuration = TimeSpan.FromSeconds(123_456_789), filledEnum = TestEventEnum.ValueA,
        filledInt = -234_567, filledUInt = 9_876_543, filledTime = DateTime.MinValue.AddHours(1_234_567),
        filledIntArray = [1, 2, 3, 4, 5, 6, 0], filledObject = Chain("Filled Object 1"),
        filledObjectArray = [Chain("Array Object 1"), new() { id = "Array Object 2" }],
    };

    /// <summary>
    /// Nests three levels: for "X" the ids are "X", "X Child 1" and "X Child 1 Child". The
    /// innermost element gets no child, which ends the chain.
    /// </summary>
    static TestEventSubElementTO Chain(string id) =>
        new() { id = id, child = new() { id = id + " Child 1", child = new() { id = id + " Child 1 Child" } } };
}

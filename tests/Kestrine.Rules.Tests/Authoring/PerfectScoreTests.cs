/*
 * Builds small charts from note text and compares their perfect score with a sum written out by
 * hand. The round point values in the configuration make it visible which part of a sum comes from
 * notes, hold beats or switch hold beats.
 */
using Kestrine.Rules.Authoring;

namespace Kestrine.Rules.Tests.Authoring;

public sealed class PerfectScoreTests
{
    static readonly SongDifficulty difficulty = new();
    static readonly TopOfFunnelConfigTemplate config = new()
    {
        ScoreForHoldIntermediateBeat = 10,
        ScoreForSwitchholdIntermediateScores = [new() { ScoreType = ScoreType.APLUS, Value = 7 }],
        ScoreForScores = [new() { ScoreType = ScoreType.APLUS, Value = 50 }],
        StreakMilestones = [new() { ScoringStreakMilestones = [new() { StreakCount = 2, ScoreMultiplier = 2 },
            new() { StreakCount = 3, ScoreMultiplier = 3 }] }],
    };

    /// <summary>
    /// A milestone applies from the note after it is reached: the second note still gives 50, the
    /// third 100 and the fourth 150. A swipe at the end replaces the last beat's points with 50.
    /// </summary>
    [Theory]
    [InlineData(50, "25:4:4.25:1")]
    [InlineData(50 + 50 + 100 + 150 + 150, "25:4:4.25:1", "25:5:5.25:1", "25:6:6.25:1", "25:7:7.25:1", "25:8:8.25:1")]
    [InlineData(50 + 4 * 10, "25:4:8:1")] // held over beats 5, 6, 7 and 8
    [InlineData(50 + 3 * 10 + 50, "25:4:8:45")] // its end is a swipe
    [InlineData(50 + 3 * 7 + 50, "25:4:4.25:90", "24:6:6.25:90", "24:8:8.25:102")] // from lane to lane, over beats 6, 7 and 8
    public void Streaks_multiply_the_points_of_notes_but_not_of_hold_beats(int expected, params string[] notes)
    {
        var chart = new CreateBeatmapFromMidi().Create(
            $";120:4;{notes.Length};{string.Join(';', notes)};0", new MidiBuildResult()).Interactions;
        Assert.Equal(expected, PerfectScore.Of(chart, difficulty, config));
    }
}

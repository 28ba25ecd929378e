/*
 * Checks how a player's skill is estimated from the scores in the profile. The constructor makes
 * the first six songs easy and the rest hard, and gives the player five easy songs, the last of
 * them unplayed. Each test then asks the calculator about a song or a difficulty.
 */
using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.Songs;

public class SkillRatingTests : BoxesTest
{
    readonly SongDifficulty easy, hard;

    public SkillRatingTests()
    {
        Songs.SongDifficulties = [easy = new(Root) { id = 1 }, hard = new(Root) { id = 2 }];
        Songs.BeatmapVariants = [new(Root) { id = 1, Difficulty = easy }, new(Root) { id = 2, Difficulty = hard }];
        for (var i = 0; i < Beatmaps.Length; i++) Beatmaps[i].BeatmapVariantReference = Songs.BeatmapVariants[i < 6 ? 0 : 1];
        // The fifth song has the best score but a PlayedCount of 0, so a calculation that wrongly
        // includes it gives a different average.
        Profile.beatmaps = new(Root) { beatmaps = [.. ((double[])[0.2, 0.8, 0.4, 0.6, 0.9]).Select((score, i) => new BeatmapTO(Root)
        {
            template = Beatmaps[i], PlayedCount = i < 4 ? 1 : 0, HighestStreak = i,
            HighestScore = new(Root) { normalizedScore = score, absoluteScore = (int)(score * 1000) },
        })] };
        Config.LiveOpsLeaderboardEventSettings.skillRatingQuartile = 0.5f;
        Config.LiveOpsLeaderboardEventSettings.skillRatingUnknownDifficultyMultiplier = 0.5f;
        Config.LiveOpsLeaderboardEventSettings.skillRatingUnplayedSongMultiplier = 0.9f;
    }

    /// <summary>
    /// The quartile of 0.5 picks the score 0.6, which is 600 in thousandths. An unplayed song gets
    /// 600 * 0.9 = 540. For an unknown difficulty it is 600 * 0.5 = 300, without the factor for
    /// unplayed songs on top.
    /// </summary>
    [Theory]
    [InlineData(0, 600)] // played
    [InlineData(4, 540)] // owned only
    [InlineData(6, 300)] // nothing is known of hard songs
    public void The_skill_rating_is_lower_for_songs_not_yet_played(int song, int expected) =>
        Assert.Equal(
            expected, Get<SkillRatingCalculator>().CalculateSkillRatingQuartileForSongLeaderboardEvent3dp(Beatmaps[song], null), 1.0);

    [Fact]
    public void Only_played_songs_count_for_the_average_skill_rating()
    {
        var skill = Get<SkillRatingCalculator>();
        var average = skill.CalculateSkillRatingForPlayerBeatmaps(easy);
        // The four played songs average (200 + 800 + 400 + 600) / 4 = 500. Their streaks average
        // 1.5, which is cut to 1.
        Assert.Equal((500, 1), (average.Score!.absoluteScore, average.Streak));
        var none = skill.CalculateSkillRatingForPlayerBeatmaps(hard);
        Assert.Equal((0, 0), (none.Score!.absoluteScore, none.Streak));
        skill.Cmd_Cheat_SetSongLeaderboardEventSkillRatingOverride(1, 1000);
        Assert.Equal(1000, skill.CalculateSkillRatingQuartileForSongLeaderboardEvent3dp(Beatmaps[0], null));
        // A value above 1000 doesn't set an override but removes the existing one.
        skill.Cmd_Cheat_SetSongLeaderboardEventSkillRatingOverride(1, 1001);
        Assert.Empty(Profile.debugData!.leaderboardSkillRatingCheats);
    }
}

/*
 * Answers without reading any player data: ratings are new SkillRatingTO objects, one quartile is
 * the caller's own fallback value, and the other is a constant. The class keeps no state, so no
 * call affects a later one.
 */
namespace Kestrine.Rules.Play;

/// <summary>How well the player plays, from their best results.</summary>
public sealed class SkillRatingCalculator
{
    // empty yet: all of these
    public SkillRatingTO CalculateSkillRatingWithBeatmaps(IEnumerable<BeatmapTO> beatmaps, SongDifficulty? forSongDifficulty, bool? proMode) => new();
    public SkillRatingTO CalculateSkillRatingForPlayerBeatmaps(SongDifficulty? forSongDifficulty) => new();
    public double CalculateSkillRatingQuartile(float skillQuartile, SongDifficulty? difficulty, double fallbackValue) => fallbackValue;
    public int CalculateSkillRatingQuartileForSongLeaderboardEvent3dp(BeatmapTemplate? beatmapTemplate, SongDifficulty? orSongDifficulty) => 500;
    public void Cmd_Cheat_SetSongLeaderboardEventSkillRatingOverride(int songDifficultyInt, int skill3dp) { }
}

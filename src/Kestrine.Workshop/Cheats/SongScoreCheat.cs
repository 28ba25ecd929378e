using Kestrine.Rules.Play;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Workshop.Bots;

namespace Kestrine.Workshop.Cheats;

/// <summary>Gives a song a score without a play, and updates the leaderboards and the home screen.</summary>
public sealed class SongScoreCheat(
    CheatRunner cheats, GameConfig gameConfig, GradingSystem gradingSystem, LeaderboardNaming leaderboardNaming, UserBeatmaps userBeatmaps,
    EventBus eventBus)
{
    /// <summary>Returns the score of a perfect play; 0 if none is configured for the song's difficulty.</summary>
    public int GetHighest(BeatmapTemplate beatmap) => GradingSystem.GetAbsoluteMaxScoreForDifficulty(gameConfig, beatmap.GetDifficulty());

    /// <summary>
    /// Returns the score that is required for the grade of this rank, or null if there is none. Regular and deluxe songs have different
    /// grades.
    /// </summary>
    public int? FindRequired(int gradeRank, BeatmapTemplate beatmap)
    {
        var difficulty = beatmap.GetDifficulty();
        var grades = gradingSystem.GetSortedGradesAscending(beatmap.GetBeatmapType());
        return GetHighest(beatmap) is > 0 and var highest
            && grades.FirstOrDefault(grade => grade.rank == gradeRank) is { } grade
            && Array.Find(grade.requiredScoreFractions, fraction => fraction.Difficulty == difficulty) is { } required
            ? (int)Math.Round(required.RequiredScoreFraction * (float)highest, MidpointRounding.ToEven) : null;
    }

    /// <summary>Raises the song's high score. A lower score than the present one changes nothing.</summary>
    public void Set(BeatmapTemplate beatmap, int score)
    {
        cheats.Run(CheatType.SongScore, (int)beatmap.id, score);
        var name = leaderboardNaming.GetBeatmapLeaderboardName(beatmap);
        var type = beatmap.GetBeatmapType();
        if (userBeatmaps.GetOwnedBeatmap(beatmap)?.HighestScore is { } highest)
            eventBus.Fire(new HighScoreChangedEvent(beatmap, name, name, highest));
        eventBus.Fire(new HighScoreChangedEvent(null, leaderboardNaming.GetGlobalLeaderboardName(type),
            leaderboardNaming.GetGlobalFriendLeaderboardName(type), userBeatmaps.CalculateTotalSongsScore(type)));
        if (GameAutoRunner.ResolveFromFrontendContext<PlaySongScreenModel>()?.CurrentBeatmapTemplate == beatmap)
            GameAutoRunner.ResolveFromFrontendContext<PlaySongScreenController>()!
                .SetSong(beatmap, SongSelectSourceType.SongCollection, playAudio: true);
    }
}

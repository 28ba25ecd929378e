namespace Kestrine.Rules.LiveOps;

/// <summary>Sets scores in a showdown's room, and ranks its players.</summary>
public static class ShowdownUtils
{
    /// <returns>Whether anything changed.</returns>
    public static bool SetScore(List<ShowdownPlayerScore> scores, BeatmapTemplate beatmap, int score, bool keepHighest)
    {
        if (scores.Find(entry => entry.beatmap == beatmap) is not { } known)
        {
            scores.Add(new(beatmap.Root) { beatmap = beatmap, score = score });
            return true;
        }
        if (score == known.score || score < known.score && keepHighest) return false;
        known.score = score;
        return true;
    }

    public static int GetScore(List<ShowdownPlayerScore> scores, BeatmapTemplate? beatmap) =>
        scores.Find(entry => entry.beatmap == beatmap)?.score ?? 0;
    public static int GetTotalScore(ShowdownPlayerEntry entry) => entry.scores.Sum(score => score.score);

    /// <summary>Sorts the players with the best first. Among equal scores, the player with the given id comes first.</summary>
    public static void SortPlayersList(ShowdownTO room, string clide) =>
        room.players = [.. room.players.OrderByDescending(GetTotalScore).ThenByDescending(player => player.clide == clide)];

    /// <summary>Equal scores share a position, and the next ones are skipped: 1, 2, 2, 4. The room must be sorted first.</summary>
    public static int FindPositionOfClide(ShowdownTO room, string clide)
    {
        var player = room.players.FindLast(player => player.clide == clide);
        return player == null ? room.players.Count : room.players.FindIndex(other => GetTotalScore(other) == GetTotalScore(player)) + 1;
    }
}

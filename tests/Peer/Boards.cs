/*
 * Answers leaderboard and profile requests from the players' stored profiles. Each ranking request
 * goes through Rank, which builds the sorted list anew; Cut then takes the wanted page from it,
 * and FindPosition looks up one player in the whole list. Show turns a profile into what other
 * players see. OtherPlayers gives the game's rules the same data through callbacks, which run
 * before its methods return.
 */
using System.Globalization;

namespace Kestrine.Peer;

/// <summary>Ranks all players who have ever played on this server, and shows them to each other.</summary>
public sealed class Boards(PeerHost host)
{
    /// <summary>
    /// Read once at construction, so the host needs its Players before it creates its Boards.
    /// </summary>
    readonly Players players = host.Players;

    readonly record struct Row(MyProfileTO Profile, string Clide, int Score);

    /// <param name="asker">The player who asks. The answer is made with their configuration.</param>
    public LeaderboardWithViews_Resp GetPage(Player asker, LeaderboardWithViews_Req request)
    {
        // The full ranking is kept beside the page, because the asker's own position is reported
        // even if it lies outside the page.
        var rows = Rank(asker, request.leaderboardName, request.friendsOnly ? request.harrowbyIdFriendClides : null);
        return new(asker.Root)
        {
            results = [.. Cut(rows, request.startIndex, request.count)
                .Select(row => new PlayerAndScoreTO(asker.Root) { player = Show(row.Profile, row.Clide), score = row.Score })],
            playerLeaderboardInfo = FindPosition(asker.Root, rows, asker.Id),
        };
    }

    /// <summary>
    /// Ranks like GetPage, but returns only ids and scores.
    /// </summary>
    public Leaderboard_Resp GetBoard(Player asker, Leaderboard_Req request)
    {
        var rows = Rank(asker, request.leaderboardName, request.friendsOnly ? request.harrowbyIdFriendClides : null);
        return new(asker.Root)
        {
            results = [.. Cut(rows, request.startIndex, request.count)
                .Select(row => new ClideAndScoreTO(asker.Root) { player = row.Clide, score = row.Score })],
            playerLeaderboardInfo = FindPosition(asker.Root, rows, asker.Id),
        };
    }

    public FriendViews_Resp GetViews(Player asker, FriendViews_Req request)
    {
        // A lookup gives an empty sequence for a missing key, so both halves can be read even if
        // all ids are known, or none.
        var known = request.clides.ToLookup(clide => players.Find(clide) is not null);
        return new(asker.Root)
        {
            views = [.. known[true].Select(clide => Show(players.Find(clide)!.ReadProfile(asker.Root), clide))],
            invalidClides = [.. known[false]],
        };
    }

    /// <summary>
    /// Passes no friends, so the position is the one among all players with a score.
    /// </summary>
    public PlayerLeaderboardInfoTO GetPosition(Player asker, string clide, string leaderboardName) =>
        FindPosition(asker.Root, Rank(asker, leaderboardName), clide);

    /// <summary>
    /// The start is clamped before the cast: a negative one becomes 0, and a huge one can't wrap
    /// round to a valid index. A start past the end gives an empty page.
    /// </summary>
    static IEnumerable<Row> Cut(List<Row> rows, long start, int count) => rows.Skip((int)Math.Clamp(start, 0, int.MaxValue)).Take(count);

    static PlayerLeaderboardInfoTO FindPosition(TesselRoot root, List<Row> rows, string clide)
    {
        // FindIndex returns -1 for a player without a row, so 0 means unranked and gives an empty
        // info. Positions count from 1. The percentile is rounded up: of three players, the first
        // gets (100 + 2) / 3 = 34 and the last 302 / 3 = 100.
        var position = rows.FindIndex(row => row.Clide == clide) + 1;
        return position == 0 ? new(root) : new(root)
        {
            position = position, score = rows[position - 1].Score, percentile = (100 * position + rows.Count - 1) / rows.Count,
        };
    }

    /// <summary>Returns the players who have a score, the best first.</summary>
    /// <param name="otherFriends">
    /// The ids of further friends, whom the game knows from external services. If this isn't null, only the asker and their friends are
    /// ranked.
    /// </param>
    List<Row> Rank(Player asker, string leaderboardName, IReadOnlyCollection<string>? otherFriends = null)
    {
        // A song's board is called "song_" with the chart, its variant and its version. Any other name stands for the total score.
        uint? chart = leaderboardName.StartsWith(LeaderboardNamingGenerator.BEATMAP_NAME_PREFIX, StringComparison.Ordinal)
            && uint.TryParse(leaderboardName.Split('_')[1], NumberStyles.None, CultureInfo.InvariantCulture, out var id) ? id : null;
        // Matters only for total scores; when a chart was parsed, the type isn't used.
        var type = leaderboardName.StartsWith(LeaderboardNamingGenerator.GLOBAL_DELUXE_NAME_PREFIX, StringComparison.Ordinal)
            || leaderboardName == LeaderboardNamingGenerator.FRIEND_DELUXE_GLOBAL_NAME
            ? BeatmapVariantType.Promode : BeatmapVariantType.Regular;
        // Equal scores are ordered by id, which keeps the order stable between requests; otherwise
        // a player could appear on two pages or on none. Tied players still get different
        // positions.
        return [.. players.All
            .Where(player => otherFriends is null || player == asker
                || host.People.AreFriends(asker.Id, player.Id) || otherFriends.Contains(player.Id))
            .Select(player =>
            {
                var profile = player.ReadProfile(asker.Root);
                // Null if the player has no songs, hasn't played this chart or has no score for
                // it. It then counts as 0, and the filter below drops the row.
                var score = chart is null ? UserBeatmaps.CalculateTotalSongsScoreFromProfile(profile, type)
                    : profile.beatmaps?.beatmaps.Find(song => song.template?.id == chart)?.HighestScore;
                return new Row(profile, player.Id, score?.absoluteScore ?? 0);
            })
            .Where(static row => row.Score > 0).OrderByDescending(static row => row.Score)
            .ThenBy(static row => row.Clide, StringComparer.Ordinal)];
    }

    public PlayerTO Show(string clide) => Show(players.Get(clide).ReadProfile(), clide);

    /// <summary>
    /// Builds the answer on the profile's own root, so the caller chooses the configuration by how
    /// it reads the profile.
    /// </summary>
    public static PlayerTO Show(MyProfileTO profile, string clide)
    {
        // OfType drops the songs without a grade. Grades worth 5, 5 and 3 stars give a total of
        // 13, and two counts: 2 and 1.
        var grades = (profile.beatmaps?.beatmaps ?? []).Select(static song => song.HighestGrade).OfType<Grade>().ToList();
        return new(profile.Root)
        {
            clide = clide, name = profile.name, nameUid = profile.nameUid, visuals = profile.playerVisuals,
            totalStars = grades.Sum(static grade => grade.starsForAchievingGrade),
            grades = [.. grades.GroupBy(static grade => grade)
                .Select(group => new GradeCountTO(profile.Root) { grade = group.Key, count = group.Count() })],
        };
    }
}

/// <summary>Provides other players' profiles and positions to the rules of one player.</summary>
sealed class OtherPlayers(PeerHost host, Player asker) : IGetPlayerProfileProvider
{
    /// <summary>
    /// For an unknown player the callback gets null, and onError isn't called.
    /// </summary>
    public void GetProfile(string clide, Action<MyProfileTO> callback, Action<Exception> onError) =>
        callback(host.Players.Find(clide)?.ReadProfile(asker.Root)!);

    public void GetLeaderboardPosition(
        string clide, string leaderboardName, Action<PlayerLeaderboardInfoTO> callback, Action<Exception> onError) =>
        callback(host.Boards.GetPosition(asker, clide, leaderboardName));
}

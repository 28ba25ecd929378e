/*
 * Messages for leaderboards and showdowns. The two leaderboard requests have the same fields and
 * differ in their answers: one returns PlayerAndScoreTO entries and a nextIndex, the other
 * ClideAndScoreTO entries without it. Showdown messages name a room; sending a score returns no
 * data, so the showdown's state has to be fetched with SyncShowdown_Req.
 */
namespace Kestrine.Model.Commands;

[Record]
public partial class LeaderboardWithViews_Req : TesselItem
{
    [F(1)] public string leaderboardName;
    [F(2)] public bool friendsOnly;
    [F(3)] public long startIndex;
    [F(4)] public int count;
    [F(5, Repeated)] public string[] harrowbyIdFriendClides;
}

[Record]
public partial class LeaderboardWithViews_Resp : TesselItem
{
    [F(1, Repeated)] public PlayerAndScoreTO[] results;
    /// <summary>
    /// Check this before results, because an empty array alone doesn't tell a failure from a
    /// leaderboard without entries.
    /// </summary>
    [F(2)] public bool isError;
    [F(3)] public PlayerLeaderboardInfoTO? playerLeaderboardInfo;
    /// <summary>
    /// An int, although startIndex is a long; it widens without a cast when it becomes the start of
    /// the next request.
    /// </summary>
    [F(4)] public int nextIndex;
}

[Record]
public partial class Leaderboard_Req : TesselItem
{
    [F(1)] public string leaderboardName;
    [F(2)] public bool friendsOnly;
    [F(3)] public long startIndex;
    [F(4)] public int count;
    [F(5, Repeated)] public string[] harrowbyIdFriendClides;
}

[Record]
public partial class Leaderboard_Resp : TesselItem
{
    [F(1, Repeated)] public ClideAndScoreTO[] results;
    [F(2)] public bool isError;
    [F(3)] public PlayerLeaderboardInfoTO? playerLeaderboardInfo;
}

[Record]
public partial class SyncShowdown_Req : TesselItem
{
    [F(1)] public string roomId;
}

[Record]
public partial class SyncShowdown_Resp : TesselItem
{
    [F(1)] public ShowdownTO? showdown;
}

[Record]
public partial class ScoreInShowdown_Req : TesselItem
{
    [F(1)] public int score;
    [F(2)] public string roomId;
    [F(3)] public partial BeatmapTemplate? beatmap { get; set; }
}

[Record]
public partial class ScoreInShowdown_Resp : TesselItem;

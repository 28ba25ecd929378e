/*
 * Models a showdown as a tree: ShowdownTO has the players, each entry has that player's scores and
 * status, and each score belongs to one beatmap. The whole tree comes in the join and end replies,
 * while notifications bring single changes.
 */
namespace Kestrine.Model.Commands;

[Record]
public partial class ShowdownTO : TesselItem
{
    [F(1)] public partial DateTime endTime { get; set; }
    [F(2)] public List<ShowdownPlayerEntry> players;
    [F(3, Always)] public string id;
    [F(4)] public partial LiveOpsLeaderboardEventMatchMakingBucket? bucket { get; set; }
}

[Record]
public partial class ShowdownPlayerEntry : TesselItem
{
    [F(1)] public string clide;
    [F(2)] public List<ShowdownPlayerScore> scores;
    [F(3)] public partial DateTime joinedTime { get; set; }
    /// <summary>
    /// Null when there is no status. The same record also arrives alone in
    /// SetShowdownPlayerStatus_Notification.
    /// </summary>
    [F(5)] public ShowdownPlayerStatus? status;
    /// <summary>The player's skill, from 0 to 1000.</summary>
    [F(6)] public int skillPercent3dp;
}

[Record]
public partial class ShowdownPlayerScore : TesselItem
{
    [F(1)] public partial BeatmapTemplate? beatmap { get; set; }
    /// <summary>
    /// The score for this beatmap alone; a player's total has to be summed over the scores list.
    /// </summary>
    [F(2)] public int score;
}

[Record]
public partial class ShowdownPlayerStatus : TesselItem
{
    [F(1)] public partial EmojiTemplate? emote { get; set; }
    [F(2)] public partial DateTime gameStartedTime { get; set; }
    [F(5)] public partial DateTime emotedTime { get; set; }
}

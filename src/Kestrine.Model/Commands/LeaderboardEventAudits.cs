/*
 * Commands of a player in a leaderboard event: buying songs, tickets, attempts and bundle boxes,
 * setting a status and claiming the reward. All of them name the event by its template, except
 * BuySongForLeaderboardEvent_MorvicAudit, which has only the song.
 */
namespace Kestrine.Model.Commands;

[Kind(90)]
public partial class BuySongForLeaderboardEvent_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BeatmapTemplate? beatmap { get; set; }
}

[Kind(91)]
public partial class ClaimLeaderboardEventReward_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BaseLiveOpsEventTemplate? game { get; set; }
}

[Kind(92)]
public partial class SetStatusForLeaderboardEvent_MorvicAudit : MorvicCmdAudit
{
    [F(2)] public partial BaseLiveOpsEventTemplate? game { get; set; }
    /// <summary>
    /// MorvicCmdAudit uses the number 3, too, for timestamp. The two don't clash, because a base
    /// class and its subclass number their fields separately.
    /// </summary>
    [F(3)] public ShowdownPlayerStatus? status;
}

[Kind(93)]
public partial class BuyTicketForLeaderboardEvent_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BaseLiveOpsEventTemplate? game { get; set; }
    [F(2)] public int spinCount;
}

[Kind(94)]
public partial class BuyAttemptForLeaderboardEvent_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BaseLiveOpsEventTemplate? game { get; set; }
}

[Kind(105)]
public partial class BuyLeaderboardEventBundleBox_MorvicAudit : MorvicCmdAudit
{
    [F(1)] public partial BaseLiveOpsEventTemplate? eventTemplate { get; set; }
    /// <summary>
    /// Null if the purchase isn't aimed at a particular song.
    /// </summary>
    [F(2)] public partial BeatmapTemplate? optionalIntendedBeatmap { get; set; }
}

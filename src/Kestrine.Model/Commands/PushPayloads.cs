/*
 * Defines the payloads of notifications about friends, nudges, shares and showdowns, with the
 * enums for friendship states. Kind numbers are counted per base class: 111 and 112 are used here
 * and also by two audits, which is no clash because those derive from MorvicCmdAudit.
 */
namespace Kestrine.Model.Commands;

public enum SocialPlayerConnection { NoConnection, Linked, UserRequested, TheyRequested }

/// <summary>
/// The numbers are explicit, and the states are seen from the receiving player's side, so
/// RequestSent and RequestReceived are separate members.
/// </summary>
public enum UpdateFriendStatusType : short
{
    NA = 0,
    RequestSent = 1,
    Accepted = 2,
    Rejected = 3,
    Removed = 4,
    AddedFromFacebook = 5,
    RequestReceived = 6,
    DisconnectedFromFacebook = 7,
    New8 = 8,
    New9 = 9,
}

[Kind(107)]
public partial class UpdateFriendState_Notification : Notification
{
    [F(1)] public PlayerTO? player;
    [F(2)] public UpdateFriendStatusType statusType;
    /// <summary>
    /// Identifies the friend by id even when player is null.
    /// </summary>
    [F(3)] public string friendClide;
}

[Kind(108)]
public partial class Nudge_Notification : Notification
{
    /// <summary>
    /// This payload is also embedded in FriendBragReceived_MorvicAudit, so a change to its fields
    /// changes that audit too.
    /// </summary>
    [F(1)] public PlayerTO? player;
    [F(2)] public partial BeatmapTemplate? beatmap { get; set; }
    [F(4)] public partial EmojiTemplate? emoji { get; set; }
    [F(5)] public string nudgeId;
    [F(6)] public BeatmapScore? score;
    [F(7)] public int beatmapVersion;
    [F(8)] public string sendingClide;
}

[Kind(109)]
public partial class Share_Notification : Notification
{
    [F(1)] public PlayerTO? player;
    [F(2)] public partial BeatmapTemplate? beatmap { get; set; }
    [F(4)] public partial EmojiTemplate? emoji { get; set; }
    [F(5)] public string shareId;
    [F(6)] public BeatmapScore? score;
    [F(7)] public string sendingClide;
}

[Kind(110)]
public partial class JoinShowdown_Notification : Notification
{
    [F(2)] public PlayerTO? player;
    [F(3)] public ShowdownPlayerEntry? entry;
}

[Kind(111)]
public partial class ShowdownScore_Notification : Notification
{
    /// <summary>
    /// Just the id, without a PlayerTO; ShowdownPlayerEntry has a clide as well, by which the score
    /// can be matched to a player in the showdown.
    /// </summary>
    [F(1)] public string clide;
    [F(2)] public int score;
    [F(3)] public partial BeatmapTemplate? beatmap { get; set; }
}

[Kind(112)]
public partial class SetShowdownPlayerStatus_Notification : Notification
{
    [F(1)] public string clide;
    [F(3)] public ShowdownPlayerStatus? status;
}

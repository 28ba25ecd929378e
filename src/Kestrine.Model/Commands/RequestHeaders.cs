/*
 * Numbers the remote calls and defines the headers that go around them. BatchRequestHeader has the
 * caller's clide and profile state, while the other headers and the empty request and reply have
 * no fields and serve as types alone.
 */
namespace Kestrine.Model.Commands;

/// <summary>
/// Explicit call numbers, with 1 to 4 and 18 to 27 unassigned. Renumbering a member would make the
/// two ends of a call disagree about what it means.
/// </summary>
public enum RpcType
{
    NA = 0,
    Sync = 5,
    SearchPlayersByName = 6,
    ConnectToFacebook = 7,
    AddFriend = 8,
    Friends = 9,
    RemoveFriend = 10,
    FriendViews = 11,
    GetNameUid = 12,
    DisconnectFromFacebook = 13,
    LeaderboardWithViews = 14,
    Nudge = 15,
    Leaderboard = 16,
    Share = 17,
    ExecuteAudit = 28,
    /// <summary>
    /// Commands such as RenamePlayerName have no member of their own here; they are
    /// MorvicRpcRequest classes told apart by Kind.
    /// </summary>
    ExecuteRpc = 29,
    GetCurrentUserProfile = 30,
    SendAnalyticEvent = 31,
    JoinShowdown = 32,
    SyncShowdown = 33,
    ScoreInShowdown = 34,
    GetNameUidLegacy = 35,
    GetMusicKitDeveloperToken = 36,
    DebugOnlyGetPlayerProfile = 37,
    GetMusicKitAuthentication = 38,
    UseFriendInviteToken = 39,
    GetGooglePlayGroupingPersona = 40,
    SetGooglePlayGroupingToken = 41,
}

[Record]
public partial class BatchRequestHeader : TesselItem
{
    [F(1)] public string clide;
    [F(7)] public partial DateTime lastResponseTimestamp { get; set; }
    [F(8)] public bool preventProfileWrites;
    [F(9)] public int profileVersion;
}

[Record]
public partial class ResponseHeader : TesselItem;

[Record]
public partial class EmptyReq : TesselItem;

[Database]
public partial class LogicRpcs : TesselDatabase
{
    [F(1000)] public string version;
}

[Record]
public partial class BatchResponseHeader : TesselItem;

[Record]
public partial class EmptyResp : TesselItem;

[Record]
public partial class RequestHeader : TesselItem;

/*
 * Defines the requests and replies for friends, Facebook friends, nudges, shares and player
 * search. Players are named by clide, and lists of friends come back as ids, which FriendViews_Req
 * can then turn into PlayerTO views. Failure is reported inside some replies, by an error code or
 * a flag, so a caller must check those before using the data.
 */
namespace Kestrine.Model.Commands;

/// <summary>
/// Unknown is 0, so a result that was not set does not read as success. Adding a friend may just
/// send a request, hence the two other outcomes.
/// </summary>
public enum AddFriendResult { Unknown, NowFriends, FriendshipRequested }

[Record]
public partial class AddFriend_Req : TesselItem
{
    [F(1)] public string clide;
    [F(2)] public string socialSource;
}

[Record]
public partial class AddFriend_Resp : TesselItem
{
    [F(1)] public AddFriendResult result;
}

[Record]
public partial class RemoveFriend_Req : TesselItem
{
    [F(1)] public string clide;
    [F(2)] public string socialSource;
}

[Record]
public partial class RemoveFriend_Resp : TesselItem;

[Record]
public partial class Friends_Req : TesselItem
{
    [F(1)] public string fbAccessToken;
    [F(2)] public FacebookAccessTokenType fbAccessTokenType;
}

[Record]
public partial class Friends_Resp : TesselItem
{
    /// <summary>
    /// The four arrays keep the relations apart: friends, Facebook friends, incoming requests and
    /// players this one wants as friends.
    /// </summary>
    [F(1)] public string[] friends;
    [F(2)] public string[] facebookFriends;
    [F(3)] public string[] incomingFriends;
    [F(4)] public string[] desiredFriends;
    [F(5)] public uint errorCode;
}

[Record]
public partial class FriendViews_Req : TesselItem
{
    [F(1)] public string[] clides;
}

[Record]
public partial class FriendViews_Resp : TesselItem
{
    [F(1)] public PlayerTO[] views;
    /// <summary>
    /// Ids that could not be resolved are listed here, so views may be shorter than the requested
    /// clides: three ids with one invalid can give two views. Do not match views to ids by index.
    /// </summary>
    [F(2, Repeated)] public string[] invalidClides;
}

[Record]
public partial class RefreshFacebookFriends_Resp : TesselItem
{
    [F(1)] public string[] friendClides;
    [F(2)] public uint errorCode;
}

[Record]
public partial class DisconnectFacebookFriends_Req : TesselItem;

[Record]
public partial class DisconnectFacebookFriends_Resp : TesselItem;

[Record]
public partial class Nudge_Req : TesselItem
{
    /// <summary>
    /// The receiver. Share_Req has no such field, as a share is not aimed at one player.
    /// </summary>
    [F(1)] public string clide;
    [F(2)] public partial BeatmapTemplate? beatmap { get; set; }
    [F(4)] public partial EmojiTemplate? emoji { get; set; }
    [F(5)] public BeatmapScore? score;
    [F(6)] public int beatmapVersion;
}

[Record]
public partial class Nudge_Resp : TesselItem
{
    /// <summary>
    /// The id of the new nudge; Nudge_Notification carries a nudgeId for the receiving side.
    /// </summary>
    [F(1)] public string id;
}

[Record]
public partial class Share_Req : TesselItem
{
    [F(2)] public partial BeatmapTemplate? beatmap { get; set; }
    [F(4)] public partial EmojiTemplate? emoji { get; set; }
    [F(5)] public BeatmapScore? score;
}

[Record]
public partial class Share_Resp : TesselItem
{
    [F(1)] public string id;
}

[Record]
public partial class SearchPlayersByName_Req : TesselItem
{
    [F(1)] public string name;
}

[Record]
public partial class SearchPlayersByName_Resp : TesselItem
{
    [F(1)] public PlayerTO[] players;
    /// <summary>
    /// Tells a failed search from one that found no players, which the array alone could not show.
    /// </summary>
    [F(2)] public bool isError;
}

[Record]
public partial class UseFriendInviteToken_Req : TesselItem
{
    [F(1)] public string token;
}

[Record]
public partial class UseFriendInviteToken_Resp : TesselItem;

[Record]
public partial class RefreshFacebookFriends_Req : TesselItem
{
    [F(1)] public string fbAccessToken;
    [F(2)] public FacebookAccessTokenType fbAccessTokenType;
}

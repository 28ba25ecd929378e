/*
 * Holds the social side of the game: notifications, items in the social feed and brags between
 * friends. Notifications and feed items are separate families, even where they concern the same
 * event, such as a friend request. Feed items share a date in their base class, so a mixed list
 * can be sorted without knowing the kinds.
 */
namespace Kestrine.Model.Player;

[Kind(101)]
public partial class FriendRequestNotification : Notification
{
    [F(1, Always)] public string idOfRequestingFriend;
}

[Kind(102)]
public partial class FriendAcceptedNotification : Notification
{
    [F(1, Always)] public string idOfAcceptingFriend;
}

[Kind(103)]
public partial class FacebookFriendAddedNotification : Notification
{
    [F(1)] public string idOfFacebookFriendAdded;
}

[Kind(105)]
public partial class EmojiNotification : Notification
{
    [F(1)] public string challengeId;
    [F(2)] public string challengeLeaderboardEntryId;
    [F(3)] public partial EmojiTemplate? emoji { get; set; }
}

[Family]
public partial class SocialFeedItemTO : TesselItem
{
    [F(3)] public partial DateTime date { get; set; }
}

[Kind(2)]
public partial class FriendRequestSocialFeedItemTO : SocialFeedItemTO
{
    /// <summary>
    /// The other player in a request that came in. FriendRequestSentSocialFeedItemTO is the
    /// opposite direction and names the player who was asked.
    /// </summary>
    [F(1, Always)] public string idOfRequestingFriend;
}

[Kind(3)]
public partial class FriendRequestSentSocialFeedItemTO : SocialFeedItemTO
{
    [F(1, Always)] public string idOfPotentialFriend;
}

[Kind(4)]
public partial class FriendAddedSocialFeedItemTO : SocialFeedItemTO
{
    [F(1, Always)] public string idOfNewFriend;
}

[Kind(5)]
public partial class FacebookFriendAddedSocialFeedItemTO : SocialFeedItemTO
{
    [F(1, Always)] public string idOfFacebookFriendAdded;
}

[Kind(6)]
public partial class FriendBragSocialFeedItemTO : SocialFeedItemTO
{
    [F(1)] public string challengeId;
}

[Record]
public partial class FriendBragsTO : TesselItem
{
    [F(1)] public List<FriendBragTO> Brags;
    [F(2)] public partial DateTime NotificationsLastCaptured { get; set; }
}

[Record]
public partial class FriendBragTO : TesselItem
{
    [F(1)] public string id;
    /// <summary>
    /// The player who bragged. BeatmapBragStateTO stores the other direction, with the players one
    /// has bragged to.
    /// </summary>
    [F(2)] public string braggerPlayerId;
    [F(3)] public partial BeatmapTemplate? beatmap { get; set; }
    [F(5)] public partial EmojiTemplate? emote { get; set; }
    [F(6)] public bool beaten;
    [F(7)] public partial DateTime date { get; set; }
    [F(8)] public partial DateTime dateOfLastUpdate { get; set; }
    /// <summary>
    /// A flag apart from beaten, so a brag can be hidden whether or not its score has been beaten,
    /// and still stay in the list.
    /// </summary>
    [F(9)] public bool hidden;
    [F(10)] public BeatmapScore? scoreToBeat;
}

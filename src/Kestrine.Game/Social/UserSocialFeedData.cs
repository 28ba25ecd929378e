using System.Diagnostics.CodeAnalysis;
using Kestrine.Game.Commands;
using Kestrine.Game.Notifications;

namespace Kestrine.Game.Social;

/// <summary>The feed of what friends have done, and the number of entries that are new to the player.</summary>
public sealed class UserSocialFeedData(
    UserRoosters roosters, UserRoostersClient roostersClient, UserFriendBrags brags, FeatureFlags featureFlags)
{
    List<INotificationHandle>? newFriendRequests;

    /// <summary>The feed's entries, the oldest first.</summary>
    public List<INotificationHandle> SocialFeedToDisplay { get; } = [];

    /// <summary>Entries after this time are marked as new while the player looks at the feed.</summary>
    public DateTime NewSince { get; private set; }

    public int NewFriendRequestsCount => NewFriendRequests.Count;

    List<INotificationHandle> NewFriendRequests
    {
        get
        {
            if (newFriendRequests == null) Refresh();
            return newFriendRequests;
        }
    }

    [Inject]
    void Listen(Signal<SocialFeedDisplayListChanged> changed) => changed.Add(_ =>
    {
        newFriendRequests = null;
        if (featureFlags.SanitiseBrags) RemoveEmptyNudges();
    });

    /// <summary>
    /// Returns the number of new entries. A friend request counts until the player has seen it both in the feed and in the list of friends.
    /// </summary>
    public int CountNew() => SocialFeedToDisplay.Count(shown => shown.GetNumUnseenItems() > 0 || NewFriendRequests.Contains(shown));

    public int GetNumUnseenItems() => SocialFeedToDisplay.Sum(static shown => shown.GetNumUnseenItems());

    public void MarkSeenNewFriendRequestsIfRequired()
    {
        if (NewFriendRequestsCount == 0) return;
        newFriendRequests = [];
        roostersClient.SetSeenDated(DatedRoosterType.FriendRequests);
    }

    public void BeginLook() => NewSince = roosters.GetSeenDate(DatedRoosterType.SocialFeed);

    public void MarkSocialFeedAsSeen()
    {
        if (GetNumUnseenItems() > 0) roostersClient.SetSeenDated(DatedRoosterType.SocialFeed);
    }

    [MemberNotNull(nameof(newFriendRequests))]
    public void Refresh()
    {
        var seen = roosters.GetSeenDate(DatedRoosterType.FriendRequests);
        newFriendRequests = [.. SocialFeedToDisplay.OfType<UpdateFriendState_NotificationHandle>().Reverse()
            .TakeWhile(shown => shown.Time >= seen).Where(static shown => shown.StatusType == UpdateFriendStatusType.RequestReceived)];
    }

    /// <summary>Removes the nudges whose score to beat is no longer stored in the profile.</summary>
    public void RemoveEmptyNudges() =>
        SocialFeedToDisplay.RemoveAll(shown => shown is Nudge_NotificationHandle nudge && brags.Get(nudge.Notification.id) is null);
}

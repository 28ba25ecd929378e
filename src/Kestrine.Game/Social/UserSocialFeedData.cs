using Kestrine.Game.Commands;
using Kestrine.Game.Notifications;

namespace Kestrine.Game.Social;

/// <summary>What friends did lately, and how much of it is new to the player.</summary>
public sealed class UserSocialFeedData(
    UserRoosters roosters, UserRoostersClient roostersClient, UserFriendBrags brags, FeatureFlags featureFlags)
{
    const int NotCounted = -1;

    int newFriendRequests = NotCounted;

    /// <summary>The oldest first.</summary>
    public List<INotificationHandle> SocialFeedToDisplay { get; } = [];

    /// <summary>What is later is marked as new for as long as the player looks at the feed.</summary>
    public DateTime NewSince { get; private set; }

    public int NewFriendRequestsCount
    {
        get
        {
            if (newFriendRequests == NotCounted) Refresh();
            return newFriendRequests;
        }
    }

    [Inject]
    void Listen(Signal<SocialFeedDisplayListChanged> changed) => changed.Add(_ =>
    {
        newFriendRequests = NotCounted;
        if (featureFlags.SanitiseBrags) RemoveEmptyNudges();
    });

    public int GetNumUnseenItems() => SocialFeedToDisplay.Sum(static shown => shown.GetNumUnseenItems());

    public void MarkSeenNewFriendRequestsIfRequired()
    {
        if (NewFriendRequestsCount == 0) return;
        newFriendRequests = 0;
        roostersClient.SetSeenDated(DatedRoosterType.FriendRequests);
    }

    public void BeginLook() => NewSince = roosters.GetSeenDate(DatedRoosterType.SocialFeed);

    public void MarkSocialFeedAsSeen()
    {
        if (GetNumUnseenItems() > 0) roostersClient.SetSeenDated(DatedRoosterType.SocialFeed);
    }

    public void Refresh()
    {
        var seen = roosters.GetSeenDate(DatedRoosterType.FriendRequests);
        newFriendRequests = SocialFeedToDisplay.OfType<UpdateFriendState_NotificationHandle>().Reverse().TakeWhile(shown => shown.Time >= seen)
            .Count(static shown => shown.StatusType == UpdateFriendStatusType.RequestReceived);
    }

    /// <summary>Those whose score is no longer to be beaten.</summary>
    public void RemoveEmptyNudges() =>
        SocialFeedToDisplay.RemoveAll(shown => shown is Nudge_NotificationHandle nudge && brags.Get(nudge.Notification.id) is null);
}

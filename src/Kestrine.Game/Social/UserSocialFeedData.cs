using System.Diagnostics.CodeAnalysis;
using Kestrine.Game.Commands;
using Kestrine.Game.Notifications;

namespace Kestrine.Game.Social;

/// <summary>What friends did lately, and how much of it is new to the player.</summary>
public sealed class UserSocialFeedData(
    UserRoosters roosters, UserRoostersClient roostersClient, UserFriendBrags brags, FeatureFlags featureFlags)
{
    List<INotificationHandle>? newFriendRequests;

    /// <summary>The oldest first.</summary>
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

    /// <summary>A request is new until the player has seen it both here and among their friends, but it counts once.</summary>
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

    /// <summary>Removes the nudges whose score is no longer to be beaten.</summary>
    public void RemoveEmptyNudges() =>
        SocialFeedToDisplay.RemoveAll(shown => shown is Nudge_NotificationHandle nudge && brags.Get(nudge.Notification.id) is null);
}

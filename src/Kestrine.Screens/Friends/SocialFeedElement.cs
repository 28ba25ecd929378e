using Kestrine.Game.Notifications;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Players;
using Quillon.UI.Lists;

namespace Kestrine.Screens.Friends;

/// <summary>A row of the feed, which shows something that a friend did.</summary>
public abstract class SocialFeedElement : BaseListItem<INotificationHandle>
{
    [Authored] TimeSinceElement? timeSince = null;

    protected void TrySetDateTime(DateTime? moment)
    {
        if (timeSince) timeSince.Setup(moment);
    }
}

/// <summary>A row of the feed for one kind of notification.</summary>
public abstract class SocialFeedElementT<T> : SocialFeedElement where T : class, INotificationHandle
{
    protected T? ConfigT => (T?)Config;

    protected abstract void Setup(T handle);

    public override void Refresh()
    {
        if (ConfigT is { } handle) Setup(handle);
    }
}

/// <summary>Says that somebody has become a friend, or has sent a friend request.</summary>
public sealed class SocialFeedElement_GenericFriendUpdate : SocialFeedElementT<UpdateFriendState_NotificationHandle>
{
    [Authored] ProfileElement profileElement = null!;
    [Authored] TamberText? statusText = null;

    protected override void Setup(UpdateFriendState_NotificationHandle handle)
    {
        profileElement.Setup(handle.Player);
        TrySetDateTime(handle.Time);
        if (!statusText) return;
        if (GetTextId(handle.StatusType) is { } id) statusText.SetLoc(TamberLang.GetTranslator(id).Bind("name", handle.Player.Name));
        else statusText.ClearLoc();
    }

    static string? GetTextId(UpdateFriendStatusType status) => status switch
    {
        UpdateFriendStatusType.RequestSent => "socialhub-requestsent",
        UpdateFriendStatusType.Accepted => "socialhub-friendadded",
        UpdateFriendStatusType.AddedFromFacebook => "socialhub-fbfriendadded",
        UpdateFriendStatusType.RequestReceived => "socialhub-requestreceived",
        UpdateFriendStatusType.DisconnectedFromFacebook => "socialhub-fbdisconnected",
        _ => null,
    };

    // The row is refreshed when the player's name has loaded.
    protected override void AddListeners()
    {
        base.AddListeners();
        ConfigT?.Player.Changed.AddUnique(OnDataChanged);
    }

    protected override void RemoveListeners()
    {
        base.RemoveListeners();
        ConfigT?.Player.Changed.Remove(OnDataChanged);
    }

    void OnDataChanged(SocialPlayer player) => Refresh();

    public override void Clear()
    {
        base.Clear();
        profileElement.Clear();
    }
}

/// <summary>A friend request, which can be answered here.</summary>
public sealed class SocialFeedElement_FriendRequest : SocialFeedElementT<UpdateFriendState_NotificationHandle>
{
    [Authored] SocialFriendElement? friendElement = null;

    protected override void Setup(UpdateFriendState_NotificationHandle handle)
    {
        if (!friendElement) return;
        // The feed's row says already that this is a request.
        friendElement.ShowRequestGOs = false;
        if (friendElement.Config?.Profile == handle.Player) friendElement.Refresh();
        else friendElement.Config = new() { Profile = handle.Player };
    }

    // The friend's row inside has listeners of its own, which have to be removed, too.
    public override void Clear()
    {
        base.Clear();
        if (friendElement) friendElement.Clear();
    }
}

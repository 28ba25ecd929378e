/*
 * Fills the feed's rows from the notifications in feedData and picks a template for each by its
 * type. Signals and OnEnabled only set needRefreshing, and the next OnUpdate calls Refresh, so
 * several changes between two updates cost one rebuild. Refresh filters the feed through CanShow
 * into displayList, hands that to the base class and marks the feed as seen. OnDisabled clears the
 * rows, which is why OnEnabled has to ask for a refresh again.
 */
using Kestrine.Game.Notifications;
using Kestrine.Game.Social;

namespace Kestrine.Screens.Friends;

/// <summary>What friends did, the latest first.</summary>
public sealed class SocialFeedFlowListElement : TamberListFiller<SocialFeedElement, INotificationHandle>
{
    [Inject] readonly UserSocialFeedData feedData = null!;
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly UserFriendBrags userFriendBrags = null!;
    [Inject] readonly SocialPlayers players = null!;
    [Inject] readonly Signal<LoadAllSocialFriendsEvent> loadAllFriends = null!;

    [Authored] SocialFeedElement genericFriendUpdate = null!, friendBrag = null!, friendShare = null!;
    /// <summary>
    /// May be left unset; GetItemPrefab then shows an incoming request with genericFriendUpdate.
    /// </summary>
    [Authored] SocialFeedElement? friendRequestPrefab = null;
    [Authored] FlowMultiToggle state = null!;
    [Authored] string EmptyFeedState = "EmptyFeed";

    readonly List<INotificationHandle> displayList = [];
    bool needRefreshing;

    protected override void OnCreated()
    {
        base.OnCreated();
        // The templates are objects in the scene themselves and would otherwise be visible beside
        // the rows made from them.
        foreach (var row in new[] { friendRequestPrefab, genericFriendUpdate, friendBrag, friendShare })
            GameObjectUtils.SetActiveIfExists(row, false);
    }

    [Inject]
    void Listen(Signal<SocialFeedDisplayListChanged> feedChanged, Signal<SocialConnectionListChanged> connectionsChanged,
        Signal<RhythmGameEndedEvent> played)
    {
        feedChanged.Add(_ => needRefreshing = true, this);
        connectionsChanged.Add(_ => needRefreshing = true, this);
        played.Add(_ => needRefreshing = true, this);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        feedData.BeginLook();
        needRefreshing = true;
        // The friends have to be known, since scores of players who are no longer friends aren't shown.
        if (!players.HasLoadedFriendsOnce)
            loadAllFriends.Dispatch(new(OnlyIfRequired: true, JustRetrieveClides: true, () => needRefreshing = true));
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Clear();
    }

    protected override void OnUpdate()
    {
        if (needRefreshing) Refresh();
    }

    public void Refresh()
    {
        needRefreshing = false;
        var feed = feedData.SocialFeedToDisplay;
        displayList.Clear();
        // New entries are at the end of the feed, so it is read backwards: from A, B, C with B
        // rejected, the list becomes C, A. CanShow only ever rejects nudges. Until the friends
        // have loaded it skips the friendship check, and the load's callback then asks for another
        // refresh.
        for (var i = feed.Count - 1; i >= 0; i--)
            if (CanShow(feed[i])) displayList.Add(feed[i]);
        state.Setup();
        // Counts what passed the filter, so a feed with entries that are all rejected still shows
        // the empty state.
        state[EmptyFeedState] = displayList.Count == 0;
        Setup(displayList);
        RefreshActiveElements();
        SetDirty();
        feedData.MarkSocialFeedAsSeen();
    }

    /// <summary>
    /// Whether a notification can be shown. A score can't be shown if it is impossible to beat by now, or if its sender is no longer a
    /// friend.
    /// </summary>
    bool CanShow(INotificationHandle handle) => handle is not Nudge_NotificationHandle { Notification: { } notification } nudge
        || userFriendBrags.Get(notification.id) is { } brag && campaignSongs.IsUserPlayable(notification.beatmap)
            && notification.beatmapVersion == notification.beatmap.GetVersion() && (brag.beaten || !userFriendBrags.IsPermanentTie(brag))
            && !(players.HasLoadedFriendsOnce
                && players.GetPlayer(nudge.Clide ?? "") is not { ConnectionType: SocialPlayerConnection.Linked });

    /// <summary>
    /// The order of the cases matters: the first is a narrower form of the second and would never
    /// be reached after it. Types not named here get the base class's prefab.
    /// </summary>
    protected override SocialFeedElement? GetItemPrefab(int index) => GetConfig(index) switch
    {
        UpdateFriendState_NotificationHandle { Player.ConnectionType: SocialPlayerConnection.TheyRequested } when friendRequestPrefab =>
            friendRequestPrefab,
        UpdateFriendState_NotificationHandle => genericFriendUpdate,
        Nudge_NotificationHandle => friendBrag,
        Share_NotificationHandle => friendShare,
        _ => prefab,
    };
}

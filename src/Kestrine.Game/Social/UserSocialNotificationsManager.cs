/*
 * Turns messages on the player's own topic into entries of the social feed. Follow opens the topic
 * and pairs three kinds of notification with their handle classes. In OnAdded, a handle checks its
 * content and flags, and may add itself to the list in UserSocialFeedData, which all the handles
 * share. The feedChanged signal makes that class drop its cached friend requests, so it has to be
 * dispatched after the list has changed. Friend handles also update the connection of a
 * SocialPlayer, but only for live notifications.
 */
using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Notifications;

namespace Kestrine.Game.Social;

/// <summary>Subscribes to the player's own topic, on which the server reports what friends do.</summary>
public sealed class UserSocialNotificationsManager(GameNotificationService notifications, IMorvicPlayerData playerData)
{
    const string Topic = "playerfriends_";
    const int MostHistory = 100;
    static readonly TimeSpan History = TimeSpan.FromDays(30);

    [Inject]
    void Follow()
    {
        // The topic's name is built once, here, so playerData.Clide must be known by the time of
        // injection. An id of "abc" gives "playerfriends_abc".
        var topic = notifications.AddTopic(Topic + playerData.Clide, History, MostHistory);
        notifications.RegisterHandler<UpdateFriendState_Notification, UpdateFriendState_NotificationHandle>(topic);
        notifications.RegisterHandler<Nudge_Notification, Nudge_NotificationHandle>(topic);
        notifications.RegisterHandler<Share_Notification, Share_NotificationHandle>(topic);
    }
}

/// <summary>Base class for entries of the social feed. An entry counts as unseen until the player has looked at the feed.</summary>
public abstract class SocialNotificationHandle<T> : BaseNotificationHandle<T> where T : Notification
{
    [Inject] readonly UserRoosters roosters = null!;
    [Inject] protected readonly SocialPlayers players = null!;
    [Inject] protected readonly UserSocialFeedData feed = null!;
    [Inject] protected readonly FeatureFlags featureFlags = null!;
    [Inject] protected readonly Signal<SocialFeedDisplayListChanged> feedChanged = null!;
    [Inject] readonly Signal<RequestSocialPlayerLoadEvent> loadPlayer = null!;

    public override bool IsHandleReusable => false;
    /// <summary>
    /// Null until the base class has its NotificationTO, so the members that read it can't be used
    /// before then.
    /// </summary>
    public T Notification => NotificationTO!;
    public DateTime Time => TimeStamp;
    /// <summary>
    /// Gives 1 or 0 so that the feed can add the values up. An entry whose time equals the seen
    /// date counts as seen.
    /// </summary>
    public override int GetNumUnseenItems() => roosters.GetSeenDate(DatedRoosterType.SocialFeed) < TimeStamp ? 1 : 0;

    protected void EnsureLoaded(SocialPlayer player)
    {
        // Several entries may concern one player, so a load that is running or finished isn't
        // requested again.
        if (!player.HasLoaded && !player.IsLoading) loadPlayer.Dispatch(new(player));
    }
}

public sealed class UpdateFriendState_NotificationHandle : SocialNotificationHandle<UpdateFriendState_Notification>
{
    [Inject] readonly Signal<SocialConnectionListChanged> listChanged = null!;

    /// <summary>
    /// Falls back to the attached player data if friendClide is empty, so the result may still be
    /// null or empty.
    /// </summary>
    public string? Clide => Notification.friendClide.Length > 0 ? Notification.friendClide : Notification.player?.clide;
    /// <summary>
    /// Looked up once and then kept. Without an id, the result is the player themselves, which is
    /// what a valid DisconnectedFromFacebook entry without an id gets.
    /// </summary>
    public SocialPlayer Player => field ??= string.IsNullOrEmpty(Clide) ? players.User : players.GetOrCreatePlayer(Clide);
    public UpdateFriendStatusType StatusType => Notification.statusType;
    /// <summary>Returns 0 for a friend request that the player has sent themselves.</summary>
    public override int GetNumUnseenItems() => StatusType == UpdateFriendStatusType.RequestSent ? 0 : base.GetNumUnseenItems();
    public bool IsValidNotification => !string.IsNullOrEmpty(Clide) || StatusType == UpdateFriendStatusType.DisconnectedFromFacebook;

    protected override void OnAdded()
    {
        if (!IsValidNotification) return;
        // The feed shows only the latest change of each friend.
        feed.SocialFeedToDisplay.RemoveAll(shown => shown is UpdateFriendState_NotificationHandle other && other.Clide == Clide);
        // Returns only after the removal above. If a friend's RequestReceived is followed by
        // Rejected, the old entry goes and no new one takes its place.
        if (StatusType is UpdateFriendStatusType.Rejected or UpdateFriendStatusType.Removed) return;
        // A player who had no name when they were loaded may have one now.
        if (Player.IsInvalid && Notification.player is { name.Length: > 0 } data) Player.PopulateFromTO(data);
        EnsureLoaded(Player);
        // The flag controls only the new entry. Older entries have been removed and the player's
        // data requested even if it is off.
        if (featureFlags.FriendListEnabled) feed.SocialFeedToDisplay.Add(this);
    }

    /// <summary>Updates the feed, since earlier notifications may arrive when it is already shown.</summary>
    protected override void OnAddedHistoric() => feedChanged.Dispatch(default);

    /// <summary>
    /// Applies the change to the player's connection. Historic notifications skip this, since an
    /// old Accepted could otherwise link a friend who has been removed since.
    /// </summary>
    protected override void OnAddedLive()
    {
        if (!IsValidNotification) return;

        switch (StatusType)
        {
            // The guard skips changes that are already in place. A friend linked only through
            // Facebook still passes, because AreGameFriends is false.
            case UpdateFriendStatusType.Accepted when Player.ConnectionType != SocialPlayerConnection.Linked || !Player.AreGameFriends:
                Player.ConnectionType = SocialPlayerConnection.Linked;
                Player.AreGameFriends = true;
                Player.DispatchChanged();
                listChanged.Dispatch(default);
                break;
            case UpdateFriendStatusType.AddedFromFacebook:
                Player.ConnectionType = SocialPlayerConnection.Linked;
                Player.AreFacebookFriends = true;
                Player.DispatchChanged();
                listChanged.Dispatch(default);
                break;
            // Without the guard, a request from a friend who is already linked would set the
            // connection back to TheyRequested.
            case UpdateFriendStatusType.RequestReceived when Player.ConnectionType != SocialPlayerConnection.Linked:
                Player.ConnectionType = SocialPlayerConnection.TheyRequested;
                Player.AreGameFriends = true;
                listChanged.Dispatch(default);
                break;
            case UpdateFriendStatusType.Rejected or UpdateFriendStatusType.Removed
                when Player.ConnectionType != SocialPlayerConnection.NoConnection:
                Player.ConnectionType = SocialPlayerConnection.NoConnection;
                Player.AreGameFriends = false;
                Player.AreFacebookFriends = false;
                listChanged.Dispatch(default);
                break;
        }

        // Runs for statuses without a case, too, and after the player was updated, so listeners
        // see the new connection.
        feedChanged.Dispatch(default);
    }
}

/// <summary>A friend's score to beat, which is also stored in the player's profile.</summary>
public sealed class Nudge_NotificationHandle : SocialNotificationHandle<Nudge_Notification>
{
    [Inject] readonly CampaignSongsSystem campaignSongs = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserFriendBrags brags = null!;
    [Inject] readonly IMorvicClient client = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    public string? Clide => Notification.sendingClide.Length > 0 ? Notification.sendingClide : Notification.player?.clide;

    /// <summary>
    /// Runs as a coroutine because storing the score may have to wait for several frames.
    /// </summary>
    protected override void OnAdded() => coroutineRunner.StartCoroutine(Add());

    IEnumerator Add()
    {
        var beatmap = Notification.beatmap;
        if (!featureFlags.FriendsSongLeaderboardEnabled || string.IsNullOrEmpty(Clide)) yield break;
        if (beatmap is null || !campaignSongs.IsUserPlayable(beatmap) || !userBeatmaps.IsOwned(beatmap)) yield break;
        var known = brags.Get(Notification.id);
        if (known is { hidden: true }) yield break;
        EnsureLoaded(players.GetOrCreatePlayer(Clide));
        // A null result means that the score isn't stored yet, so it is stored first, once the
        // client waits for no other result. A stored score that isn't hidden goes straight to the
        // feed.
        if (known is null)
        {
            while (client.WaitingForRpcResult) yield return null;
            client.Execute(new FriendBragReceived_MorvicAudit(gameConfig.Root) { Brag = Notification });
        }
        // Added only after the score has been stored, since every change of the feed removes nudges whose score isn't stored.
        feed.SocialFeedToDisplay.Add(this);
        feedChanged.Dispatch(default);
    }
}

/// <summary>A score that a friend has shared. Ignored while sharing is disabled on this device.</summary>
public sealed class Share_NotificationHandle : SocialNotificationHandle<Share_Notification>
{
    [Inject] readonly DeviceSettings deviceSettings = null!;

    public string Clide => Notification.sendingClide.Length > 0 ? Notification.sendingClide : Notification.player?.clide ?? "";
    /// <summary>The player who reached the score. Another player may have shared it.</summary>
    public SocialPlayer Player => field ??= FindPlayer();

    SocialPlayer FindPlayer()
    {
        // Prefers the attached player to the sender, the reverse of Clide. With sendingClide "a"
        // and player.clide "b", Clide is "a" but Player is "b". If both ids are empty, the player
        // themselves is used.
        var id = Notification.player is { clide: { Length: > 0 } sharer } ? sharer : Clide;
        return string.IsNullOrEmpty(id) ? players.User : players.GetOrCreatePlayer(id);
    }

    protected override void OnAdded()
    {
        if (!deviceSettings.Developer.DebugSettings_EnableScoreShareFeature.Value) return;
        feed.SocialFeedToDisplay.Add(this);
        // Fills in the player before the signal below, so that listeners find the data. A player
        // who has loaded keeps the data they have.
        if (!Player.HasLoaded && Notification.player is { } data) Player.PopulateFromTO(data);
        feedChanged.Dispatch(default);
    }
}

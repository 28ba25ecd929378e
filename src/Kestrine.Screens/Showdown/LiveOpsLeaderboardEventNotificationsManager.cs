/*
 * Keeps at most one notification topic for each showdown event and passes what arrives there to
 * the event's data provider. Init runs OnStateChanged for the events that are already active and
 * for each later signal, and this adds, replaces or removes the topic to match the current room.
 * The handles below receive live notifications and hand them to the manager together with their
 * topic, from which listeningEvents gives the event.
 */
using Kestrine.Game.Notifications;
using Kestrine.Online.Notifications;

namespace Kestrine.Screens.Showdown;

/// <summary>
/// Receives notifications from the showdown rooms in which the player is, so that the screens show when other players join, score or change
/// their status. Does nothing if there is no server.
/// </summary>
public sealed class LiveOpsLeaderboardEventNotificationsManager(
    UserLiveOpsEvents liveOpsEvents, LiveOpsLeaderboardEventsClient client,
    [Inject(Optional = true)] GameNotificationService? notifications = null)
{
    const string TopicPrefix = "showdown-";
    const int MostHistory = 50;

    /// <summary>
    /// Holds the topic that is registered for each event; OnStateChanged keeps it in step with the
    /// notification service.
    /// </summary>
    readonly Dictionary<LiveOpsLeaderboardEvent, INotificationTopic> listeningEvents = [];

    IEnumerable<LiveOpsLeaderboardEvent> ActiveEvents => liveOpsEvents.ActiveEvents.OfType<LiveOpsLeaderboardEvent>();

    [Inject]
    void Init(Signal<ShowdownStateChanged> stateChanged)
    {
        if (notifications == null) return;
        stateChanged.Add(change => OnStateChanged(change.Event));
        foreach (var showdown in ActiveEvents) OnStateChanged(showdown);
    }

    public static string GetTopicIdFromRoom(LiveOpsLeaderboardEvent showdown) => TopicPrefix + showdown.LeaderboardId;

    /// <summary>
    /// Can be called repeatedly. If the room's id goes from 7 to 8, "showdown-7" is removed and
    /// "showdown-8" added; if the player is no longer in a room, the old topic is only removed.
    /// </summary>
    public void OnStateChanged(LiveOpsLeaderboardEvent showdown)
    {
        if (notifications == null) return;
        var wanted = showdown.InAnActiveLeaderboard ? GetTopicIdFromRoom(showdown) : null;
        if (listeningEvents.TryGetValue(showdown, out var known))
        {
            // The topic already fits the room, so its handlers must not be registered a second
            // time.
            if (known.Id == wanted) return;
            listeningEvents.Remove(showdown);
            notifications.RemoveTopic(known.Id);
        }
        if (wanted == null) return;
        var topic = notifications.AddTopic(wanted, showdown.Template.playActiveDuration, MostHistory);
        // Stored before the handlers are registered, so that GetEventFromTopic already knows the
        // topic when they start to work.
        listeningEvents[showdown] = topic;
        notifications.RegisterHandler<JoinShowdown_Notification, JoinShowdown_NotificationHandle>(topic);
        notifications.RegisterHandler<ShowdownScore_Notification, ShowdownScore_NotificationHandle>(topic);
        notifications.RegisterHandler<SetShowdownPlayerStatus_Notification, SetShowdownPlayerStatus_NotificationHandle>(topic);
    }

    /// <summary>
    /// Searches by value. If no entry has the topic, the default pair has a null key, so the result
    /// is null.
    /// </summary>
    public LiveOpsLeaderboardEvent? GetEventFromTopic(INotificationTopic topic) =>
        listeningEvents.FirstOrDefault(listening => listening.Value == topic).Key;

    LiveOpsLeaderboardEventDataProvider? FindRoom(INotificationTopic topic) => client.GetDataProvider(GetEventFromTopic(topic));

    public void OnPlayerJoined(JoinShowdown_Notification notification, INotificationTopic topic)
    {
        if (notification is { player: { } player, entry: { } entry }) FindRoom(topic)?.OnPlayerJoined(player, entry);
    }

    public void OnPlayerScoreUpdated(ShowdownScore_Notification notification, INotificationTopic topic)
    {
        // A score names its beatmap, so if the topic is no longer registered, the first active
        // showdown with that beatmap is used. Joins and status changes have no such second way.
        var played = GetEventFromTopic(topic)
            ?? ActiveEvents.FirstOrDefault(showdown => showdown.LeaderboardBeatmap == notification.beatmap);
        client.GetDataProvider(played)?.OnPlayerScoreUpdated(notification);
    }

    public void OnPlayerStatus(SetShowdownPlayerStatus_Notification notification, INotificationTopic topic) =>
        FindRoom(topic)?.OnPlayerStatus(notification);
}

/// <summary>Handles only new notifications, since the loaded room already contains everything that has happened before.</summary>
public abstract class ShowdownNotificationHandle<T> : BaseNotificationHandle<T> where T : Notification
{
    [Inject] protected readonly LiveOpsLeaderboardEventNotificationsManager manager = null!;

    /// <summary>
    /// The handles keep no state of their own between notifications, which reuse depends on.
    /// </summary>
    public override bool IsHandleReusable => true;
}

public sealed class JoinShowdown_NotificationHandle : ShowdownNotificationHandle<JoinShowdown_Notification>
{
    protected override void OnAddedLive() => manager.OnPlayerJoined(NotificationTO!, Topic);
}

public sealed class ShowdownScore_NotificationHandle : ShowdownNotificationHandle<ShowdownScore_Notification>
{
    protected override void OnAddedLive() => manager.OnPlayerScoreUpdated(NotificationTO!, Topic);
}

public sealed class SetShowdownPlayerStatus_NotificationHandle : ShowdownNotificationHandle<SetShowdownPlayerStatus_Notification>
{
    protected override void OnAddedLive() => manager.OnPlayerStatus(NotificationTO!, Topic);
}

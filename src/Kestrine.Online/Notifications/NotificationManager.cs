/*
 * Keeps one NotificationTopic for each topic id and feeds it from the server. In push mode,
 * AddTopic queues a subscription, and later messages are matched to their topic by id. In polling
 * mode, a coroutine asks for each topic's new notifications at an interval. Start hooks the
 * manager to the connection's events, so that subscriptions are retried or renewed when the game
 * comes online or reconnects. Topics can be added before Start, and remain after Stop.
 */
using System.Collections;
using Kestrine.Online.Gateway;
using Kestrine.Online.Rpc;

namespace Kestrine.Online.Notifications;

/// <summary>
/// Decides whether a topic gets a subscription or a TopicPoller.
/// </summary>
public enum NotificationMode { Defunct_Polling, ServerPush }

/// <summary>
/// The values are read at different times. SeenStatusRetention is taken when the manager is
/// created, MaxPollFetch when a topic is added, and PollInterval on each round of the loop. Set
/// Mode before the first AddTopic: a topic added in push mode has no poller, and one added for
/// polling hasn't been subscribed to.
/// </summary>
public sealed class NotificationConfiguration
{
    public NotificationMode Mode = NotificationMode.ServerPush;
    public TimeSpan PollInterval = TimeSpan.FromSeconds(5);
    /// <summary>After a reconnect, the requested history begins this long before the last notification, so that none is missed.</summary>
    public TimeSpan ResubscribeOverlapTime = TimeSpan.FromSeconds(2);
    public int MaxPollFetch = 50;
    public TimeSpan SeenStatusRetention = TimeSpan.FromDays(14);
}

/// <summary>
/// Follows topics: requests their history, and then receives what the server pushes. After a lost connection, it requests what it missed.
/// </summary>
public class NotificationManager(
    ICoroutineRunner runner, NotificationConfiguration configuration, NotificationService notificationService) : ITopicComms
{
    /// <summary>
    /// Shared by the histories of all topics. The account's id is passed as a function, because the
    /// player may sign in, or change accounts, after the manager was created.
    /// </summary>
    readonly INotificationTracking tracking = new LocalStorageNotificationTracking(
        () => notificationService.Parent.Authentication?.Clide ?? "", configuration.SeenStatusRetention);
    readonly Dictionary<string, NotificationTopic> topics = [];
    readonly List<TopicPoller> topicPollers = [];
    /// <summary>
    /// True while the poll loop runs. It prevents a second loop, and Stop ends the loop by clearing
    /// it.
    /// </summary>
    bool pollLoop;

    /// <summary>
    /// Start does nothing while this is false, not even wait for the game to come online, so call
    /// Start again after enabling. A running poll loop carries on without polling until this is
    /// true again.
    /// </summary>
    public bool Enabled { get; set; } = true;

    bool IsPushed => configuration.Mode == NotificationMode.ServerPush;

    void ITopicComms.Queue(IAuditCommand command) => notificationService.Queue(command);
    void ITopicComms.Flush() => notificationService.Flush();

    public void Start()
    {
        if (!Enabled)
        {
            NotificationLog.Info("notifications disabled");
            return;
        }
        // If the game is online already, waiting for the event would delay the start until the
        // next time it comes online.
        if (notificationService.Parent.IsOnline) DoStart();
        notificationService.Parent.OnOnline += DoStart;
        NotificationLog.Info("notifications started");
    }

    /// <summary>
    /// Called whenever the game comes online. Removes its event handlers first, otherwise each push message would be handled twice.
    /// </summary>
    void DoStart()
    {
        // Polling needs none of the event handlers below. PollLoop itself ends at once if a loop
        // is already running.
        if (!IsPushed)
        {
            runner.StartCoroutine(PollLoop());
            return;
        }
        NotificationLog.Info("Registered To Received server push messages");
        Detach();
        notificationService.OnPushMessageReceived += OnPushMessage;
        notificationService.Parent.NetworkListener.OnNetworkConnectedAfterRetry += Resubscribe;
        // Retries subscriptions that failed or were never answered.
        foreach (var topic in topics.Values.Where(static topic => !topic.HasSubscribed)) Subscribe(topic, topic.LastSubscribeFromTimestamp);
    }

    /// <summary>
    /// Removing a handler that isn't attached does nothing, so this can be called at any time.
    /// </summary>
    void Detach()
    {
        notificationService.OnPushMessageReceived -= OnPushMessage;
        notificationService.Parent.NetworkListener.OnNetworkConnectedAfterRetry -= Resubscribe;
    }

    /// <summary>
    /// Sends no unsubscribe commands and keeps the topics. A poll loop ends when its current wait
    /// is over.
    /// </summary>
    public void Stop()
    {
        pollLoop = false;
        Detach();
        notificationService.Parent.OnOnline -= DoStart;
        NotificationLog.Info("notifications stopped");
    }

    /// <summary>
    /// Asks for history from the present moment on, so the topic starts without older
    /// notifications.
    /// </summary>
    public INotificationTopic AddTopic(string topicId) => AddTopic(topicId, ServerTime.Now);

    /// <summary>
    /// Returns the existing topic if the id is known; the other arguments are then ignored.
    /// Notifications from syncedAt on count as live. If it is null, the server's end of the history
    /// takes its place.
    /// </summary>
    public INotificationTopic AddTopic(string topicId, DateTime historyFrom, int maxHistorySize = 50, DateTime? syncedAt = null)
    {
        if (topics.TryGetValue(topicId, out var known))
        {
            Logger.WarnCh(NotificationLog.Channel, "already subscribed", topicId);
            return known;
        }
        // With syncedAt at 12:00 and historyFrom at 12:05, whatever came in those five minutes
        // would never be requested. If syncedAt is null, the comparison is false and nothing is
        // thrown.
        if (historyFrom > syncedAt)
            throw new ArgumentException(
                "You must fetch history from or before syncedAt - else you may have a gap in notifications from syncPoint");
        NotificationTopic topic = new(this, topicId, new(tracking, maxHistorySize), syncedAt);
        // Added before it subscribes, so that messages find the topic. If queueing the
        // subscription throws, the topic stays here and DoStart tries it again.
        topics.Add(topicId, topic);
        if (IsPushed) Subscribe(topic, historyFrom);
        else topicPollers.Add(new(topic, historyFrom, configuration.MaxPollFetch));
        NotificationLog.Info("added topic", topicId);
        return topic;
    }

    public void RemoveTopic(string topicId)
    {
        if (!topics.Remove(topicId))
        {
            Logger.WarnCh(NotificationLog.Channel, "topic not subscribed, cannot remove", topicId);
            return;
        }
        if (IsPushed) notificationService.Queue(new UnsubscribeCommand(topicId));
        else topicPollers.RemoveAll(poller => poller.Topic.Id == topicId);
    }

    void Subscribe(NotificationTopic topic, DateTime from)
    {
        // One subscription at a time: while one is pending, a further request is dropped, along
        // with its start time.
        if (topic.IsSubscribing) return;
        // Must come before Queue. If the answer came during Queue, setting IsSubscribing
        // afterwards would leave it true for good.
        topic.OnBeforeSubscribe(from);
        try { notificationService.Queue(new SubscribeCommand(topic, from)); }
        catch
        {
            topic.OnSubsribeFailure();
            throw;
        }
    }

    /// <summary>
    /// Subscribes to all topics again, each from a time worked out from its own timestamps.
    /// </summary>
    void Resubscribe(DateTime lastConnectedTime)
    {
        if (!IsPushed) return;
        // Duration drops the sign, so the overlap goes back in time even if it is configured as
        // negative.
        var overlap = -configuration.ResubscribeOverlapTime.Duration();
        NotificationLog.Info("Resubscribing", topics.Count, $"Topics with overlap adjust of {overlap.TotalMilliseconds}ms.");
        foreach (var topic in topics.Values)
        {
            var from = topic.LastSubscribeFromTimestamp;
            // With an overlap of 2 seconds and the latest notification at 12:10:00, the history is
            // requested from 12:09:58. It never begins before the last requested start: if that
            // was 12:00:00 and the latest came at 12:00:01, the result is 12:00:00, not 11:59:59.
            // TopicHistory drops what the overlap delivers twice.
            if (topic.LatestReceivedTimestamp > from)
                from = new(Math.Max((topic.LatestReceivedTimestamp + overlap).Ticks, from.Ticks), DateTimeKind.Utc);
            Subscribe(topic, from);
        }
    }

    void OnPushMessage(NetworkResponse response)
    {
        NotificationLog.Info("Received server push message. TokenId", response.header.tokenid);
        TopicNotifications message;
        // A message that can't be read is logged and dropped, so the exception doesn't reach the
        // code that raised the event.
        try { message = ProtoItem.FromBytes<TopicNotifications>(response.payload); }
        catch (Exception e)
        {
            Logger.WarnCh(NotificationLog.Channel, "A push message can't be read", e.Message);
            return;
        }
        if (topics.TryGetValue(message.topicId, out var topic))
            topic.NotificationsReceived(NotificationTopic.Unpack(message.notificationFrames));
        else NotificationLog.Info("Got push message when not registered to any topic", message.topicId);
    }

    // Polling, for a server that can't push

    IEnumerator PollLoop()
    {
        if (!Enabled || pollLoop) yield break;
        for (pollLoop = true; pollLoop;)
        {
            if (Enabled)
                foreach (var poller in topicPollers.ToArray()) poller.Poll();
            yield return new WaitSeconds(configuration.PollInterval.TotalSeconds);
        }
    }

    /// <summary>
    /// Asks for one topic's notifications in time ranges that join up. With polls at 10:00:00 and
    /// 10:00:05, the second asks for the range between those two times.
    /// </summary>
    sealed class TopicPoller(NotificationTopic topic, DateTime from, int fetchSize)
    {
        DateTime from = from, until;
        bool isFetching;

        public NotificationTopic Topic => topic;

        public void Poll()
        {
            // The range is kept in fields, so a second request before the answer would overwrite
            // the end of the first.
            if (isFetching)
            {
                Logger.WarnCh(NotificationLog.Channel, "can't poll yet. previous poll still pending", topic.Id);
                return;
            }
            isFetching = true;
            until = ServerTime.Now;
            topic.Fetch(OnPollResp, from, until, fetchSize);
        }

        void OnPollResp(TopicNotifications received)
        {
            if (received.topicId != topic.Id)
            {
                Logger.WarnCh(NotificationLog.Channel, "notifications for unexpected topic", topic.Id, received.topicId);
                return;
            }
            // The next range starts where this one ended, at the time of the request. Starting at
            // the time of the answer would miss what was sent in between.
            from = until;
            topic.NotificationsReceived(NotificationTopic.Unpack(received.notificationFrames));
            isFetching = false;
        }
    }
}

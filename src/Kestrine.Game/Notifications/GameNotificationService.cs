/*
 * Registers itself with the comms layer on injection, opens topics through one
 * NotificationManager, and hands each typed notification to a handler object. Listen has to run
 * first, since it creates the manager that the topic methods use. A topic from AddTopic goes to
 * RegisterHandler, whose callback ends in Handle. The time of the first AddTopic is shared by all
 * topics and decides what counts as live.
 */
using Kestrine.Online.Notifications;

namespace Kestrine.Game.Notifications;

/// <summary>Subscribes to notification topics, and creates the handlers for their notifications. Only used with a server.</summary>
public sealed class GameNotificationService : NotificationService
{
    [Inject] readonly DiInjector injector = null!;

    /// <summary>
    /// The key is the handler type, so topics registered with the same handler type share an
    /// instance.
    /// </summary>
    readonly Dictionary<Type, INotificationHandle> reusable = [];
    DateTime? startUpTime;

    public NotificationManager NotificationManager { get; private set; } = null!;

    [Inject]
    void Listen(CommsBootstrap comms, ICoroutineRunner coroutines)
    {
        comms.RegisterService(this);
        NotificationManager = new(coroutines, new(), this);
        NotificationManager.Start();
    }

    public INotificationTopic AddTopic(string topicId)
    {
        startUpTime ??= ServerTime.Now;
        return NotificationManager.AddTopic(topicId);
    }

    /// <param name="historySpan">The greatest age of the earlier notifications that are loaded.</param>
    public INotificationTopic AddTopic(string topicId, TimeSpan historySpan, int maxHistorySize)
    {
        var now = ServerTime.Now;
        startUpTime ??= now;
        // Duration drops the sign: spans of 2 and of -2 days both start two days ago.
        return NotificationManager.AddTopic(topicId, now - historySpan.Duration(), maxHistorySize);
    }

    public void RemoveTopic(string topicId) => NotificationManager.RemoveTopic(topicId);

    public void RegisterHandler<TNotificationTO, TINotificationHandle>(INotificationTopic topic)
        where TNotificationTO : Notification where TINotificationHandle : INotificationHandle, new() =>
        topic.OnReceived<TNotificationTO>((period, notification) => Handle<TINotificationHandle>(topic, period, notification));

    void Handle<T>(INotificationTopic topic, NotificationPeriod period, Notification notification) where T : INotificationHandle, new()
    {
        // Whatever happened after the first subscription counts as live, even if it arrives late.
        if (notification.timestamp > startUpTime) period = NotificationPeriod.Live;
        if (!reusable.TryGetValue(typeof(T), out var handle)) handle = injector.Inject(new T());
        handle.OnAdded(notification, topic, period);
        // Asked after OnAdded, so the answer may depend on the notification just handled. On
        // false, the next notification gets a new, freshly injected handler.
        if (handle.IsHandleReusable) reusable[typeof(T)] = handle;
        else reusable.Remove(typeof(T));
    }
}

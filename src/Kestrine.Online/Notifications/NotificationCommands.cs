/*
 * Builds the requests that the game sends to the notification service, and handles the answers. A
 * command copies its constructor arguments into the request in PopulateRequest. Those with a
 * response type pass the answer on in HandleResponse, and their HandleMocked sends a made-up
 * answer down that same path. The audit commands have no response to handle, and an error is only
 * logged. SubscribeCommand also reports its outcome to its topic, whose IsSubscribing flag would
 * otherwise block later attempts.
 */
namespace Kestrine.Online.Notifications;

using Kestrine.Model.Notifications.Service;
using Kestrine.Online.Rpc;

/// <summary>Requests the notifications of several topics.</summary>
public sealed class PollNotificationsCommand(TopicPoll[] topicPolls, Action<List<TopicNotifications>> callback)
    : AbstractNotificationsServiceRpc<PollReq, PollResp>
{
    protected override RpcType RpcEnumType => RpcType.Poll;

    protected override void PopulateRequest(PollReq request)
    {
        NotificationLog.Info("polling notifications");
        // Logs the time range asked for in each topic, so that a gap in the received notifications
        // can be traced to the request.
        foreach (var poll in topicPolls) NotificationLog.Info(poll.topicId, "From", poll.from, "until", poll.until);
        request.topics = topicPolls;
    }

    protected override void HandleResponse(PollResp? response)
    {
        // Without a response, or without a list in it, the callback still runs and gets an empty
        // list.
        var polled = response?.notifications ?? [];
        foreach (var topic in polled) NotificationLog.Info("polled notifications", topic.topicId, topic.notificationFrames.Count);
        callback(polled);
    }

    public override void HandleMocked() => HandleResponse(new());
}

/// <summary>Requests the notifications of one topic.</summary>
public sealed class PollTopicCommand(Action<TopicNotifications> callback, string topicId, DateTime from, DateTime until, int maxFetch)
    : AbstractNotificationsServiceRpc<PollReq, PollResp>
{
    protected override RpcType RpcEnumType => RpcType.Poll;

    protected override void PopulateRequest(PollReq request)
    {
        NotificationLog.Info("fetching notifications");
        NotificationLog.Info(topicId, "From", from, "until", until);
        // The list holds a single TopicPoll, since TopicPoller asks for its topics one by one.
        // TopicPoller passes on the time of the request as the end of the range, and begins its
        // next range there.
        request.topics = [new() { topicId = topicId, from = from, until = until, fetchSize = (uint)maxFetch }];
    }

    /// <summary>
    /// Calls the callback once for each topic in the answer, not once with the whole list as
    /// PollNotificationsCommand does. Without a response there is no call.
    /// </summary>
    protected override void HandleResponse(PollResp? response) => response?.notifications.ForEach(callback);
    public override void HandleMocked() => HandleResponse(new());
}

/// <summary>Follows a topic, and gets its history.</summary>
public sealed class SubscribeCommand(NotificationTopic topic, DateTime? historyFrom)
    : AbstractNotificationsServiceRpc<SubscribeReq, SubscribeResp>
{
    protected override RpcType RpcEnumType => RpcType.Subscribe;

    protected override void PopulateRequest(SubscribeReq request)
    {
        // Throws an ArgumentException if the player hasn't signed in, so no subscription is
        // requested without an account.
        request.clide = NotificationLog.RequireClide(Service, "subscribing to");
        request.topicId = topic.Id;
        // Asks for no more history than the topic keeps, since TopicHistory would drop the oldest
        // of a longer one.
        request.maxHistorySize = (uint)topic.History.MaxSize;
        // Without a start time the field is left unset, rather than sent as a date.
        if (historyFrom is { } from) request.historyFrom = from;
    }

    protected override void HandleResponse(SubscribeResp? response)
    {
        // A missing response counts as an empty history, so the topic still leaves its subscribing
        // state and becomes subscribed.
        response ??= new();
        NotificationLog.Info("topic subscription recieved", topic.Id, response.notificationFrames.Count);
        // The end of the history goes along with the notifications, because the topic uses it to
        // tell historic ones from live ones if it was given no sync time.
        topic.Subscribed(NotificationTopic.Unpack(response.notificationFrames), response.historyUntil);
    }

    public override void HandleMocked() => HandleResponse(new());

    protected override void HandleError(RpcError error)
    {
        NotificationLog.Failed(error, $"SubscribeCommand failed. Topic Id: {topic.Id}, Error");
        // Clears IsSubscribing, otherwise NotificationManager.Subscribe would skip this topic from
        // then on. Nothing is retried here: the next time online or the next reconnect does that.
        topic.OnSubsribeFailure();
    }

    /// <summary>Lets the next connection subscribe again.</summary>
    public override void HandleCancelled()
    {
        topic.OnSubsribeFailure();
        base.HandleCancelled();
    }
}

/// <summary>
/// Tells the server to stop following a topic. It takes only the id, since NotificationManager has
/// already dropped the topic object when it queues this.
/// </summary>
public sealed class UnsubscribeCommand(string topicId) : AbstractNotificationsServiceAudit<Unsubscribe>
{
    protected override RpcType RpcEnumType => RpcType.Unsubscribe;

    protected override void PopulateRequest(Unsubscribe request)
    {
        request.clide = NotificationLog.RequireClide(Service, "unsubscribing to");
        request.topicId = topicId;
    }

    /// <summary>
    /// Replaces the inherited message in order to name the topic.
    /// </summary>
    protected override void HandleError(RpcError error) =>
        NotificationLog.Failed(error, $"UnsubscribeCommand failed. Topic Id: {topicId}, Error");
}

/// <summary>Registers a phone's token for push notifications.</summary>
public sealed class RegisterPlatformTokenCommand(string deviceToken) : AbstractNotificationsServiceAudit<RegisterPlatformToken>
{
    protected override RpcType RpcEnumType => RpcType.RegisterPlatformToken;

    protected override void PopulateRequest(RegisterPlatformToken request)
    {
        // Logs that a token is sent, but not the token itself.
        NotificationLog.Info("sending token");
        request.deviceToken = deviceToken;
        // Tells the server which push system the token belongs to. A platform other than Android
        // or iOS is sent as NA, and the command still goes out.
        request.messageType = HeaderHandler.DevicePlatform switch
        {
            Platform.ANDROID => PlatformMessageType.GCM,
            Platform.IOS => PlatformMessageType.APNS,
            _ => PlatformMessageType.NA,
        };
        // Falls back to an empty text if there is no service or sign-in, where the topic commands
        // throw through RequireClide.
        request.veskor = Service?.Parent.Authentication?.Veskor ?? "";
    }

    protected override void HandleError(RpcError error) => NotificationLog.Failed(error, "registering platform token failed: ");
}

/// <summary>
/// Sends a notification to a topic. NotificationTopic.Send gives it an id before it creates this
/// command. A failure is only logged by the base class, so the sender isn't told.
/// </summary>
public sealed class SendNotificationCommand(string topicId, Notification notification) : AbstractNotificationsServiceAudit<SendNotification>
{
    protected override RpcType RpcEnumType => RpcType.SendNotification;

    protected override void PopulateRequest(SendNotification request)
    {
        NotificationLog.Info("sending notification", topicId, notification.id);
        request.topicId = topicId;
        request.notification = notification;
    }
}

/// <summary>Makes the server send a notification to another player.</summary>
public sealed class SendPlatformNotificationCommand(string clide, PlatformNotificationTemplate notification, TextReplacement[] replacements)
    : AbstractNotificationsServiceAudit<SendPlatformNotification>
{
    protected override RpcType RpcEnumType => RpcType.SendPlatformNotification;

    protected override void PopulateRequest(SendPlatformNotification request)
    {
        NotificationLog.Info("sending notification", clide, notification.id);
        request.clide = clide;
        request.replace = replacements;
        request.notificationTemplate = notification;
    }
}

/// <summary>
/// Gets the player's settings for push notifications. There is no callback: the caller reads prefs
/// after the command has finished.
/// </summary>
public sealed class GetPlatformNotificationPrefsCommand
    : AbstractNotificationsServiceRpc<GetPlatformNotificationPreferencesReq, GetPlatformNotificationPreferencesResp>
{
    protected override RpcType RpcEnumType => RpcType.GetPlatformNotificationPrefs;
    /// <summary>Null until there is an answer.</summary>
    public PlatformNotificationPref? prefs { get; private set; }

    protected override void PopulateRequest(GetPlatformNotificationPreferencesReq request) { }
    /// <summary>
    /// A response without preferences leaves prefs null, unlike an error, which gives default ones.
    /// </summary>
    protected override void HandleResponse(GetPlatformNotificationPreferencesResp? response) => prefs = response?.preferences;
    public override void HandleMocked() => HandleResponse(new() { preferences = new() });

    protected override void HandleError(RpcError error)
    {
        NotificationLog.Failed(error, "GetPlatformNotificationPrefsCommand failed: ");
        // After an error, prefs becomes a new object with default values, so a caller that waits
        // for it to be set isn't left with null.
        HandleMocked();
    }
}

/// <summary>
/// Sends the whole settings object, not just what changed, so it should be filled from the current
/// settings first.
/// </summary>
public sealed class SetPlatformNotificationPrefsCommand(PlatformNotificationPref prefs)
    : AbstractNotificationsServiceAudit<SetPlatformNotificationPreferences>
{
    protected override RpcType RpcEnumType => RpcType.SetPlatformNotificationPrefs;
    protected override void PopulateRequest(SetPlatformNotificationPreferences request) => request.preferences = prefs;
}

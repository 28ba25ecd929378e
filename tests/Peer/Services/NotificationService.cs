using System.Security.Cryptography;
using System.Text;
using Vantor;

namespace Kestrine.Peer;

// These usings stand within the namespace to take precedence over the game service's records of the same names.
using Kestrine.Model.Notifications;
using Kestrine.Model.Notifications.Service;

/// <summary>Tells players what others do. A player can only read topics that concern them, and only write to their own.</summary>
public sealed class NotificationService(PeerHost host) : BatchService(host)
{
    const int NotYours = 403;

    public override string Name => Topics.Service;

    protected override ProtoItem? Answer(Call call, int type, byte[] body)
    {
        var player = call.RequirePlayer();
        switch ((RpcType)type)
        {
            case RpcType.Poll:
                return new PollResp
                {
                    notifications = [.. ProtoItem.FromBytes<PollReq>(body).topics.Select(poll => new TopicNotifications
                    {
                        topicId = poll.topicId,
                        notificationFrames = Host.Topics.Read(Check(player, poll.topicId), poll.from, poll.until, poll.fetchSize),
                    })],
                };
            case RpcType.Subscribe:
                var wanted = ProtoItem.FromBytes<SubscribeReq>(body);
                // Subscribes before it reads the history, so that no notification is missed. The client recognises duplicates by their id.
                Host.Topics.Listen(player, Check(player, wanted.topicId));
                var now = Host.Clock.Now();
                return new SubscribeResp
                {
                    historyUntil = now,
                    notificationFrames = Host.Topics.Read(wanted.topicId, wanted.historyFrom, now, wanted.maxHistorySize),
                };
            case RpcType.Unsubscribe:
                Host.Topics.Leave(player, ProtoItem.FromBytes<Unsubscribe>(body).topicId);
                return null;
            case RpcType.SendNotification:
                var sent = ProtoItem.FromBytes<SendNotification>(body);
                if (sent.topicId != Topics.Friends + player) throw new RequestRefusal(NotYours, "That topic isn't yours");
                if (sent.notification is { } notification) Host.Topics.Send(sent.topicId, notification, notification.id);
                return null;
            case RpcType.GetPlatformNotificationPrefs:
                return new GetPlatformNotificationPreferencesResp
                {
                    preferences = SafeFile.Read(PrefsPath(player), static bytes => ProtoItem.FromBytes<PlatformNotificationPref>(bytes)),
                };
            case RpcType.SetPlatformNotificationPrefs:
                if (ProtoItem.FromBytes<SetPlatformNotificationPreferences>(body).preferences is { } preferences)
                    SafeFile.Write(PrefsPath(player), preferences.ToBytes());
                return null;
            // Requests about push notifications to phones, which this server doesn't send.
            default:
                return null;
        }
    }

    string Check(string player, string topicId) => Host.Topics.MayRead(player, topicId)
        ? topicId : throw new RequestRefusal(NotYours, "That topic isn't yours");

    string PrefsPath(string player) => Path.Combine(
        Host.DataFolder, "reminders", Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(player)))[..32]);
}

using System.Security.Cryptography;
using System.Text;
using Vantor;

namespace Kestrine.Peer;

/// <summary>Stores each topic's notifications in a file, and sends new notifications to the topic's subscribers at once.</summary>
public sealed class Topics(PeerHost host)
{
    public const string Friends = "playerfriends_", Showdown = "showdown-", Service = "notificationservice";
    const int MostKept = 200;

    sealed class Topic
    {
        public required string Path;
        public required TopicNotifications Content;
        /// <summary>Ids of players, not connections, so that a player who reconnects is still subscribed.</summary>
        public readonly HashSet<string> Listeners = [];
    }

    readonly Dictionary<string, Topic> topics = [];

    /// <summary>Whether the player may read the topic: their own, or that of a showdown's room that they are in.</summary>
    public bool MayRead(string player, string topicId) => topicId == Friends + player
        || topicId.StartsWith(Showdown, StringComparison.Ordinal) && host.Rooms.IsIn(player, topicId[Showdown.Length..]);

    /// <param name="id">
    /// The notification's id. If the topic has one with the same id already, this one is dropped. Null creates a new id.
    /// </param>
    public void Send(string topicId, Notification notification, string? id = null)
    {
        string[] listeners;
        (notification.id, notification.timestamp) = (id ?? Guid.NewGuid().ToString(), host.Clock.Now());
        NotificationFrame frame = new() { serverId = Guid.NewGuid().ToString(), notification = notification };
        lock (topics)
        {
            var topic = Get(topicId);
            var frames = topic.Content.notificationFrames;
            if (frames.Exists(known => known.notification?.id == notification.id)) return;
            frames.Add(frame);
            if (frames.Count > MostKept) frames.RemoveAt(0);
            SafeFile.Write(topic.Path, topic.Content.ToBytes());
            listeners = [.. topic.Listeners];
        }
        var bytes = new TopicNotifications { topicId = topicId, notificationFrames = [frame] }.ToBytes();
        foreach (var listener in listeners) host.Push(listener, Service, bytes);
    }

    public void Listen(string player, string topicId)
    {
        lock (topics) Get(topicId).Listeners.Add(player);
    }

    public void Leave(string player, string topicId)
    {
        lock (topics) Get(topicId).Listeners.Remove(player);
    }

    /// <summary>Returns the last notifications between the two times, the oldest first.</summary>
    public List<NotificationFrame> Read(string topicId, DateTime from, DateTime until, uint most)
    {
        lock (topics)
            return [.. Get(topicId).Content.notificationFrames
                .Where(frame => frame.notification is { } told && told.timestamp >= from && told.timestamp <= until)
                .TakeLast((int)Math.Min(most, MostKept))];
    }

    Topic Get(string id)
    {
        if (topics.TryGetValue(id, out var known)) return known;
        var path = Path.Combine(host.DataFolder, "topics", Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(id)))[..32]);
        return topics[id] = new()
        {
            Path = path,
            Content = SafeFile.Read(path, static bytes => ProtoItem.FromBytes<TopicNotifications>(bytes)) ?? new() { topicId = id },
        };
    }
}

/*
 * Feeds messages to a NotificationTopic by its three entry points and checks what its handler
 * hears, then checks how seen messages are stored. Both tests track them with
 * LocalStorageNotificationTracking, which asks a delegate for the current player.
 */
using Kestrine.Online.Notifications;

namespace Kestrine.Online.Tests.Notifications;

/// <summary>Tests how a topic handles messages, which may come in any order, and more than once.</summary>
public sealed class TopicTests : EngineTest
{
    static readonly DateTime noon = new(2026, 5, 4, 12, 0, 0, DateTimeKind.Utc);

    readonly List<string> heard = [];
    /// <summary>
    /// The delegates read this field at each call, so assigning it switches the player of an
    /// existing tracking object.
    /// </summary>
    string player = "me";

    static SystemMessage Message(string id, int minute) => new() { id = id, timestamp = noon.AddMinutes(minute), message = id };

    [Fact]
    public void Each_message_is_delivered_once_and_marked_as_live_or_historic()
    {
        NotificationTopic topic = new(null, "topic", new(new LocalStorageNotificationTracking(() => player), 3), null);
        topic.OnReceived<SystemMessage>((period, message) =>
        {
            heard.Add($"{message.id} {period}");
            if (message.id == "bad") throw new InvalidOperationException("This one can't be taken");
        });
        // A second handler for the same message type is refused.
        Assert.Throws<ArgumentException>(() => topic.OnReceived<SystemMessage>(static (_, _) => { }));
        topic.OnBeforeSubscribe(noon);
        // This live message comes before the subscription is complete, so it is held back until
        // the historic ones are delivered, sorted by time.
        topic.LiveNotifications([Message("late", 9)]);
        topic.Subscribed([Message("bad", 3), Message("old", 1)], noon.AddMinutes(5));
        topic.NotificationsReceived([Message("old", 1), Message("new", 10)]);
        Assert.Equal(["old Historic", "bad Historic", "late Live", "new Live"], heard);
        Assert.False(topic.IsSubscribing);
        // Four messages were heard, but the limit of 3 pushed out "old", so Pop returns "bad".
        Assert.Equal(3, topic.History.Notifications.Count);
        Assert.Equal("bad", topic.History.Pop<SystemMessage>()!.id);
    }

    [Fact]
    public void Messages_that_were_seen_are_remembered_for_each_player()
    {
        LocalStorageNotificationTracking tracking = new(() => player);
        tracking.MarkSeen(Message("a", 0));
        // The path characters must not lead the file out of the data folder.
        player = "../somebody/else";
        Assert.False(tracking.IsSeen(Message("a", 0)));
        tracking.MarkSeen(Message("b", 0));
        Assert.Equal(Platform.DataFolder, Path.GetDirectoryName(tracking.filename()));
        player = "me";
        Assert.True(new LocalStorageNotificationTracking(() => player).IsSeen(Message("a", 0)));
        // If the file is damaged, all messages count as new again.
        File.WriteAllText(tracking.filename(), "rubbish");
        Assert.False(new LocalStorageNotificationTracking(() => player).IsSeen(Message("a", 0)));
    }
}

using Kestrine.Model.Accounts;
using Kestrine.Model.Notifications.Service;
using Kestrine.Tests;
using Quillon.Serialisation;
using Person = PlayerYear.Server;
using RpcType = Kestrine.Model.Commands.RpcType;
using Topic = Kestrine.Model.Notifications.Service.RpcType;

namespace Kestrine.Game.Tests.Social;

/// <summary>Players at the test server, with the requests that their games would send.</summary>
public sealed class PeerPeopleTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-").FullName;
    readonly PeerProcess peer;
    readonly Person anna, ben;

    public PeerPeopleTests()
    {
        peer = new(folder);
        (anna, ben) = (new(peer.Port, "Anna"), new(peer.Port, "Ben"));
        // The server only knows players who have sent a request.
        GetFriends(anna);
        GetFriends(ben);
    }

    public void Dispose()
    {
        anna.Dispose();
        ben.Dispose();
        peer.Dispose();
        Directory.Delete(folder, true);
    }

    static T Ask<T>(Person who, RpcType type, ProtoItem request) where T : ProtoItem =>
        ProtoItem.FromBytes<T>(who.Ask("readonlygameservice", type, request));

    static Friends_Resp GetFriends(Person who) => Ask<Friends_Resp>(who, RpcType.Friends, new Friends_Req());
    static AddFriendResult Add(Person who, Person whom) =>
        Ask<AddFriend_Resp>(who, RpcType.AddFriend, new AddFriend_Req { clide = whom.Clide }).result;

    static SubscribeResp Subscribe(Person who, string topic) => ProtoItem.FromBytes<SubscribeResp>(
        who.Ask("notificationservice", (int)Topic.Subscribe, new SubscribeReq { clide = who.Clide, topicId = topic }));

    [Fact]
    public void Players_become_friends_when_both_agree_and_are_notified_at_once()
    {
        Assert.Empty(Subscribe(ben, "playerfriends_" + ben.Clide).notificationFrames);
        Assert.Equal(AddFriendResult.FriendshipRequested, Add(anna, ben));
        Assert.Equal(AddFriendResult.FriendshipRequested, Add(anna, ben));
        Assert.Equal([anna.Clide], GetFriends(ben).incomingFriends);
        var told = Assert.IsType<UpdateFriendState_Notification>(
            Assert.Single(ProtoItem.FromBytes<TopicNotifications>(Assert.Single(ben.Pushed)).notificationFrames).notification);
        Assert.Equal((UpdateFriendStatusType.RequestReceived, anna.Clide), (told.statusType, told.friendClide));

        Assert.Equal(AddFriendResult.NowFriends, Add(ben, anna));
        Assert.Equal([ben.Clide], GetFriends(anna).friends);
        Assert.Equal(AddFriendResult.Unknown, Ask<AddFriend_Resp>(anna, RpcType.AddFriend, new AddFriend_Req { clide = "../" }).result);
    }

    [Fact]
    public void Players_cannot_read_notifications_of_others_or_nudge_strangers()
    {
        Assert.Throws<InvalidOperationException>(() => Subscribe(anna, "playerfriends_" + ben.Clide));
        Assert.Throws<InvalidOperationException>(() => Subscribe(anna, "showdown-1"));
        Nudge_Req nudge = new() { clide = ben.Clide, beatmapVersion = 1 };
        Assert.Empty(Ask<Nudge_Resp>(anna, RpcType.Nudge, nudge).id);
        Add(anna, ben);
        Add(ben, anna);
        Assert.NotEmpty(Ask<Nudge_Resp>(anna, RpcType.Nudge, nudge).id);
        Assert.Equal(anna.Clide, Assert.IsType<Nudge_Notification>(
            Subscribe(ben, "playerfriends_" + ben.Clide).notificationFrames[^1].notification).sendingClide);
        Ask<RemoveFriend_Resp>(ben, RpcType.RemoveFriend, new RemoveFriend_Req { clide = anna.Clide });
        Assert.Empty(GetFriends(anna).friends);
    }

    /// <summary>A ticket consists of the player's id, its expiry time and the server's signature.</summary>
    [Fact]
    public void A_forged_ticket_is_refused()
    {
        Add(ben, anna);
        var (own, other) = (anna.Ticket.Split('.'), ben.Ticket.Split('.'));
        string[] forged =
        [
            $"{other[0]}.{own[1]}.{own[2]}", $"{own[0]}.{long.Parse(own[1]) + 1}.{own[2]}",
            $"{other[0]}.{other[1]}.", $"{other[0]}.{other[1]}",
            new('0', 200), "..", "",
        ];
        foreach (var ticket in forged)
        {
            anna.Ticket = ticket;
            Assert.ThrowsAny<Exception>(() => GetFriends(anna));
            Assert.Equal(
                ReqRepStatus.INVALID_TOKEN,
                anna.AskAccounts(new() { type = ReqRepType.RequestAccountDeletion, reqAccountDeletion = new() }).status);
        }
        anna.Ticket = string.Join('.', own);
        Assert.Equal([ben.Clide], GetFriends(anna).incomingFriends);
    }

    [Fact]
    public void Players_are_found_by_the_start_of_their_name_or_by_name_and_number()
    {
        peer.Tell("person Zoë");
        peer.Tell("person Zoëlle");
        peer.Tell("person محمد🎵");
        Assert.Equal(["Zoë", "Zoëlle"], Search("zoë"));
        Assert.Equal(["محمد🎵"], Search("محمد"));
        Assert.Equal(["Zoë"], Search("Zoë#0"));
        Assert.Empty(Search("Zoë#7"));
        Assert.Empty(Search(""));

        string[] Search(string text) => [.. Ask<SearchPlayersByName_Resp>(
            anna, RpcType.SearchPlayersByName, new SearchPlayersByName_Req { name = text }).players.Select(static player => player.name)];
    }
}

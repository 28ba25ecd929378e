using Kestrine.Game.Social;
using Kestrine.Model.Commands;
using Kestrine.Rules.Player;
using Kestrine.Rules.Songs;

namespace Kestrine.Screens.Tests;

/// <summary>The game, and somebody else whom the server plays.</summary>
public sealed class FriendsTests : PeerTest
{
    public FriendsTests() => Peer.Tell("person Zoe");

    SocialPlayers Players => Session.Resolve<SocialPlayers>()!;
    string Me => Players.User.Clide;

    [Fact]
    public void What_another_player_does_shows_here_at_once()
    {
        Peer.Tell("add Zoe " + Me);
        SocialPlayer? zoe = null;
        Until(() => (zoe = Players.FindPlayer(static player => player.ConnectionType == SocialPlayerConnection.TheyRequested)) != null);
        Assert.Equal(1, Session.Resolve<UserSocialFeedData>()!.NewFriendRequestsCount);
        Until(() => zoe!.Name == "Zoe");

        Dispatch(new AddFriendEvent(zoe!, "test"));
        Until(() => zoe!.AreGameFriends);
        var loaded = false;
        Dispatch(new LoadAllSocialFriendsEvent(OnlyIfRequired: false, JustRetrieveClides: true, () => loaded = true));
        Until(() => loaded);
        Assert.Equal(SocialPlayerConnection.Linked, zoe!.ConnectionType);

        var song = Session.Resolve<UserBeatmaps>()!.Songs[0].template!;
        Peer.Tell($"nudge Zoe {Me} {song.idLabel} 1234");
        Until(() => Session.Resolve<UserFriendBrags>()!.GetForSong(song).Count == 1);
        Assert.Contains(Session.Resolve<UserSocialFeedData>()!.SocialFeedToDisplay, static shown => shown is Nudge_NotificationHandle);

        Peer.Tell("remove Zoe " + Me);
        Until(() => zoe.ConnectionType == SocialPlayerConnection.NoConnection);
    }

    [Fact]
    public void Somebody_is_found_by_name_asked_and_asked_once()
    {
        SearchPlayersByNameResultsEvent? found = null;
        Dispatch(new SearchPlayersByNameEvent("zoe", result => found = result));
        Until(() => found != null);
        var zoe = Assert.Single(found!.Value.results);
        Dispatch(new AddFriendEvent(zoe, "test"));
        Assert.Equal(SocialPlayerConnection.UserRequested, zoe.ConnectionType);
        Peer.Tell($"add Zoe {Me}");
        Until(() => zoe is { ConnectionType: SocialPlayerConnection.Linked, AreGameFriends: true });
    }
}

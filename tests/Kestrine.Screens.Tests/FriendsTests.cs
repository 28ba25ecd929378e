using Kestrine.Game.Notifications;
using Kestrine.Game.Social;
using Kestrine.Game.Start;
using Kestrine.Model.Commands;
using Kestrine.Rules.Outside;
using Kestrine.Rules.Player;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Shell;
using Kestrine.Tests;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>The game, and somebody else whom the server plays.</summary>
public sealed class FriendsTests : IDisposable
{
    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-peer-").FullName;
    readonly PeerProcess peer;
    readonly OnServer on;
    readonly DiContainer session;

    public FriendsTests()
    {
        Engine.Start(platform);
        Vantor.Graphics.Drawing.IsOn = false;
        peer = new(folder);
        on = new(peer);
        DiContainer? begun = null;
        Routine.Start(GameStart.Begin(container => begun = container));
        Until(() => begun != null);
        session = begun!;
        peer.Tell("person Zoe");
    }

    public void Dispose()
    {
        on.Dispose();
        Engine.Shutdown();
        platform.Dispose();
        peer.Dispose();
        Directory.Delete(folder, true);
    }

    static void Until(Func<bool> condition) => Eventually.Await(condition, static () =>
    {
        Thread.Sleep(1);
        Engine.Frame();
    });

    SocialPlayers Players => session.Resolve<SocialPlayers>()!;
    string Me => Players.User.Clide;
    void Dispatch<T>(T happened) => session.Resolve<Signal<T>>()!.Dispatch(happened);

    [Fact]
    public void What_another_player_does_shows_here_at_once()
    {
        peer.Tell("add Zoe " + Me);
        SocialPlayer? zoe = null;
        Until(() => (zoe = Players.FindPlayer(static player => player.ConnectionType == SocialPlayerConnection.TheyRequested)) != null);
        Assert.Equal(1, session.Resolve<UserSocialFeedData>()!.NewFriendRequestsCount);
        Until(() => zoe!.Name == "Zoe");

        Dispatch(new AddFriendEvent(zoe!, "test"));
        Until(() => zoe!.AreGameFriends);
        var loaded = false;
        Dispatch(new LoadAllSocialFriendsEvent(OnlyIfRequired: false, JustRetrieveClides: true, () => loaded = true));
        Until(() => loaded);
        Assert.Equal(SocialPlayerConnection.Linked, zoe!.ConnectionType);

        var song = session.Resolve<UserBeatmaps>()!.Songs[0].template!;
        peer.Tell($"nudge Zoe {Me} {song.idLabel} 1234");
        Until(() => session.Resolve<UserFriendBrags>()!.GetForSong(song).Count == 1);
        Assert.Contains(session.Resolve<UserSocialFeedData>()!.SocialFeedToDisplay, static shown => shown is Nudge_NotificationHandle);

        peer.Tell("remove Zoe " + Me);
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
        peer.Tell($"add Zoe {Me}");
        Until(() => zoe is { ConnectionType: SocialPlayerConnection.Linked, AreGameFriends: true });
    }
}

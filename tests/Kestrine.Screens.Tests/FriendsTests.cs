using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Game.Start;
using Kestrine.Online.Notifications;
using Kestrine.Rules.Play;
using Kestrine.Rules.Player;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Friends;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.News;
using Kestrine.Screens.Play;
using Kestrine.Screens.Results;

namespace Kestrine.Screens.Tests;

/// <summary>The game with another player, whom the server simulates.</summary>
public sealed class FriendsTests : PeerTest
{
    public FriendsTests() => Peer.Tell("person Zoe");

    SocialPlayers Players => Session.Resolve<SocialPlayers>()!;
    string Me => Players.User.Clide;

    [Fact]
    public void Friend_requests_and_scores_from_another_player_appear_immediately()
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
    public void Two_friends_scores_are_both_shown_if_they_arrive_during_a_server_request()
    {
        var song = Session.Resolve<UserBeatmaps>()!.Songs[0].template!;
        Session.Resolve<IMorvicClient>()!.Request(new GetPublicProfile_MorvicRpcReq(song.Root) { clide = Me }, null);
        foreach (var (seconds, friend) in new[] { "Zoe", "Ada" }.Index())
            Session.Resolve<DiInjector>()!.Inject(new Nudge_NotificationHandle()).OnAdded(new Nudge_Notification(song.Root)
            {
                id = friend, sendingClide = friend, beatmap = song, score = new(song.Root) { absoluteScore = 1234 },
                timestamp = ServerTime.Now.AddSeconds(seconds),
            }, null!, NotificationPeriod.Live);
        Until(() => Session.Resolve<UserFriendBrags>()!.GetForSong(song).Count == 2);
        Assert.Equal(["Zoe", "Ada"], Session.Resolve<UserSocialFeedData>()!.SocialFeedToDisplay.OfType<Nudge_NotificationHandle>()
            .Select(static shown => shown.Notification.id));
    }

    [Fact]
    public void A_player_found_by_name_can_be_asked_to_become_a_friend()
    {
        SearchPlayersByNameResultsEvent? found = null;
        Dispatch(new SearchPlayersByNameEvent("zoe", result => found = result));
        Until(() => found != null);
        var zoe = Assert.Single(found!.Value.results);
        var feed = Session.Resolve<UserSocialFeedData>()!;
        Dispatch(new AddFriendEvent(zoe, "test"));
        Assert.Equal(SocialPlayerConnection.UserRequested, zoe.ConnectionType);
        Until(() => feed.SocialFeedToDisplay.Count == 1);
        // The player's own actions don't count as unseen news.
        Assert.Equal(0, feed.GetNumUnseenItems());
        Peer.Tell($"add Zoe {Me}");
        Until(() => zoe is { ConnectionType: SocialPlayerConnection.Linked, AreGameFriends: true });
    }

    [Fact]
    public void The_results_of_a_player_search_are_kept_until_a_friend_request_is_sent()
    {
        Dispatch(new GotoMainMenu_Event(IsSessionStartEvent: true));
        Until(static () => Find<PlaySongScreen>() is { } home && home.CanClose());
        var screen = DiSceneContext.Current!.Container.Resolve<SocialScreenController>()!;
        screen.Open(SocialScreen.TabState.Friends);
        Until(static () => Find<SocialScreen>() is { } open && open.CanClose());
        var field = Find<PlayerSearchElement>()!.GetInChildren<InputField>()!;
        Assert.Equal(['#', '\0', '7'], [field.Filter!("zoe", 3, '#'), field.Filter("zoe#", 4, 'x'), field.Filter("zoe#", 4, '7')]);
        SearchPlayersByNameResultsEvent? found = null;
        Session.Resolve<Signal<SearchPlayersByNameResultsEvent>>()!.Add(result => found = result);
        var settings = Session.Resolve<GameConfig>()!.TopOfFunnelConfig.SocialConfig!;
        var wait = settings.PlayerSearchTimeout;
        settings.PlayerSearchTimeout = 600;
        try
        {
            field.Focus();
            field.Text = "zoe";
            field.OnDeselected();
            Until(() => found != null);
        }
        finally { settings.PlayerSearchTimeout = wait; }

        found = null;
        field.Text = "Zoe";
        screen.Open(SocialScreen.TabState.Social);
        screen.Open(SocialScreen.TabState.Friends);
        Until(() => found != null);
        screen.Open(SocialScreen.TabState.Social);
        Dispatch(new AddFriendEvent(found!.Value.results[0], ""));
        screen.Open(SocialScreen.TabState.Friends);
        Until(() => field.Text.Length == 0);
    }

    [Fact]
    public void The_longest_player_name_fits_beside_the_profile_picture_without_shrinking()
    {
        var profile = Session.Resolve<MyProfileTO>()!;
        (profile.name, profile.nameUid) = ("ThunderfootMax", 4821);
        Dispatch(new GotoMainMenu_Event(IsSessionStartEvent: true));
        Until(static () => Find<PlaySongScreen>() is { } home && home.CanClose());
        DiSceneContext.Current!.Container.Resolve<SocialScreenController>()!.Open(SocialScreen.TabState.Friends);
        Until(static () => Find<SocialScreen>() is { } open && open.CanClose());
        var name = Find<PlayerNameCopy>()!.GetAllInChildren<TamberText>().Single(static text => text.Text == "ThunderfootMax#4821");
        Assert.Equal(name.FontSize, name.DrawnFontSize);
    }

    [Fact]
    public void Headings_keep_their_texts_when_they_are_scrolled_back_into_view()
    {
        Dispatch(new GotoMainMenu_Event(IsSessionStartEvent: true));
        Until(static () => Find<PlaySongScreen>() is { } home && home.CanClose());
        DiSceneContext.Current!.Container.Resolve<SocialScreenController>()!.Open(SocialScreen.TabState.Friends);
        Until(() => Players.HasLoadedFriendsOnce && Find<SocialScreen>() is { } open && open.CanClose());
        for (var i = 0; i < 40; i++)
            Players.UpdateOrCreatePlayer(Players.CreateMockPlayer($"somebody{i}")).ConnectionType =
                i < 3 ? SocialPlayerConnection.TheyRequested : SocialPlayerConnection.Linked;
        var list = Find<FriendsFlowListElement>()!;
        list.SetupList();
        Until(() => Headings().Length == 2);
        var before = Headings();

        list.GetFlowList().GoToEnd();
        Until(() => Headings().Length == 0);
        list.GetFlowList().GoToStart();
        Until(() => Headings().Length == 2);
        Assert.Equal(before, Headings());

        string[] Headings() => [.. list.ActiveElements.OfType<SocialFriendDividerElement>().OrderBy(static row => row.Index)
            .Select(static row => row.GetInChildren<TamberText>()!.Text)];
    }

    [Fact]
    public void A_friend_request_from_the_notification_history_is_counted_as_new()
    {
        var feed = Session.Resolve<UserSocialFeedData>()!;
        Assert.Equal(0, feed.NewFriendRequestsCount);
        Hear("somebody", UpdateFriendStatusType.RequestReceived);
        Assert.Equal(1, feed.NewFriendRequestsCount);
    }

    [Fact]
    public void A_friend_request_is_counted_only_once_on_the_tab()
    {
        Session.Resolve<GameConfig>()!.FtueConfig.socialUnlockedRequirement = null;
        Dispatch(new GotoMainMenu_Event(IsSessionStartEvent: true));
        Until(static () => Find<PlaySongScreen>() is { } home && home.CanClose());
        var tab = DiSceneContext.Current!.Container.Resolve<IMenuTabBadge[]>()!.OfType<FriendRequestsBadge>().Single();
        var feed = Session.Resolve<UserSocialFeedData>()!;
        Hear("Ada", UpdateFriendStatusType.RequestReceived, -60);
        Assert.Equal(1, tab.Count);
        feed.MarkSocialFeedAsSeen();
        Assert.Equal(1, tab.Count);
        Hear("Bea", UpdateFriendStatusType.Accepted, 60);
        Assert.Equal(2, tab.Count);
        feed.MarkSeenNewFriendRequestsIfRequired();
        Assert.Equal(1, tab.Count);
        Hear("Ada", UpdateFriendStatusType.Accepted, 60);
        Assert.Equal(2, tab.Count);
    }

    void Hear(string friend, UpdateFriendStatusType what, int seconds = 0) =>
        Session.Resolve<DiInjector>()!.Inject(new UpdateFriendState_NotificationHandle()).OnAdded(
            new UpdateFriendState_Notification { friendClide = friend, statusType = what, timestamp = ServerTime.Now.AddSeconds(seconds) },
            null!, NotificationPeriod.Historic);

    [Fact]
    public void A_declined_friend_request_disappears_from_the_feed()
    {
        Peer.Tell("add Zoe " + Me);
        SocialPlayer? zoe = null;
        Until(() => (zoe = Players.FindPlayer(static player => player.ConnectionType == SocialPlayerConnection.TheyRequested)) != null);
        var feed = Session.Resolve<UserSocialFeedData>()!;
        Until(() => feed.SocialFeedToDisplay.Count == 1);
        Dispatch(new RemoveFriendEvent(zoe!));
        Assert.Equal(SocialPlayerConnection.NoConnection, zoe!.ConnectionType);
        Until(() => feed.SocialFeedToDisplay.Count == 0);
        Assert.Equal(0, feed.NewFriendRequestsCount);
    }

    [Fact]
    public void The_player_can_try_to_beat_a_friends_score_until_that_score_is_hidden()
    {
        Peer.Tell("add Zoe " + Me);
        SocialPlayer? zoe = null;
        Until(() => (zoe = Players.FindPlayer(static player => player.ConnectionType == SocialPlayerConnection.TheyRequested)) != null);
        Dispatch(new AddFriendEvent(zoe!, "test"));
        // Waits until the server has confirmed the friendship.
        var feed = Session.Resolve<UserSocialFeedData>()!;
        Until(() => feed.SocialFeedToDisplay.OfType<UpdateFriendState_NotificationHandle>()
            .Any(static shown => shown.StatusType == UpdateFriendStatusType.Accepted));
        var song = Session.Resolve<UserBeatmaps>()!.Songs[0].template!;
        Peer.Tell($"nudge Zoe {Me} {song.idLabel} 1234");
        Until(() => Session.Resolve<UserFriendBrags>()!.GetForSong(song).Count == 1);
        Assert.Equal(2, feed.GetNumUnseenItems());

        Dispatch(new GotoMainMenu_Event(IsSessionStartEvent: true));
        Until(static () => Find<PlaySongScreen>() is { } home && home.CanClose());
        var menus = DiSceneContext.Current!.Container;
        menus.Resolve<SocialScreenController>()!.Open(SocialScreen.TabState.Friends);
        Until(static () => Find<SocialScreen>() is { } screen && screen.CanClose());
        Assert.Null(Find<SocialFeedElement_FriendBrag>());
        // If the friends couldn't be loaded, the game requests them again when the player returns to their list.
        Players.HasLoadedFriendsOnce = false;
        menus.Resolve<SocialScreenController>()!.Open(SocialScreen.TabState.News);
        menus.Resolve<SocialScreenController>()!.Open(SocialScreen.TabState.Friends);
        Until(() => Players.HasLoadedFriendsOnce);
        menus.Resolve<SocialScreenController>()!.Open(SocialScreen.TabState.Social);
        Until(static () => Find<SocialFeedElement_FriendBrag>() is { Config: not null });
        Assert.Equal(0, feed.GetNumUnseenItems());
        Until(() => !Session.Resolve<InteractionLocker>()!.Locked);
        GameSetup? begun = null;
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Add(way => begun = way.GameSetup);
        Press("Play");
        Assert.Equal((song, 1234), (begun!.BeatMap, begun.FriendBrag!.scoreToBeat!.absoluteScore));
        Assert.Equal(SongSelectSourceType.BragRevenge, begun.SongSelectSource);

        // The challenge ends when both players have the highest possible score, or when the friendship ends.
        var (mine, theirs) = (Session.Resolve<UserBeatmaps>()!.GetOwnedBeatmap(song)!, begun.FriendBrag.scoreToBeat!);
        var most = GradingSystem.GetAbsoluteMaxScoreForDifficulty(Config.GameConfig, song.GetDifficulty());
        foreach (var (own, friends, isShown) in new[] { (most, most, false), (most - 1, most, true), (0, 1234, true) })
        {
            (mine.HighestScore, theirs.absoluteScore) = (new(song.Root) { absoluteScore = own }, friends);
            Session.Resolve<Signal<SocialFeedDisplayListChanged>>()!.Dispatch(default);
            Engine.Frame();
            Until(() => Find<SocialFeedElement_FriendBrag>() is { Config: not null } == isShown);
        }
        Peer.Tell("remove Zoe " + Me);
        Until(static () => Find<SocialFeedElement_FriendBrag>() is not { Config: not null });

        menus.Resolve<SocialScreenController>()!.HideBrag(begun.FriendBrag);
        Assert.DoesNotContain(feed.SocialFeedToDisplay, static shown => shown is Nudge_NotificationHandle);

        static void Press(string button) =>
            Find<SocialFeedElement_FriendBrag>()!.GetAllInChildren<UIButton>().First(found => found.Name == button).OnTapped();
    }

    [Fact]
    public void A_score_that_the_player_shares_is_sent_to_their_friends()
    {
        Dispatch(new GotoMainMenu_Event(IsSessionStartEvent: true));
        Until(static () => Find<PlaySongScreen>() is { } home && home.CanClose());
        Session.Resolve<DeviceSettings>()!.Developer.DebugSettings_EnableScoreShareFeature.Value = true;
        var shared = false;
        Session.Resolve<Signal<FriendScoreShareSent>>()!.Add(_ => shared = true);
        var song = Session.Resolve<UserBeatmaps>()!.Songs[0].template!;
        Session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(Session.Resolve<PlaySetups>()!.Create(song)));
        Until(static () => Find<RhythmGameIntroHUD>() != null);
        Bot bot = new(DiSceneContext.Current!.Container);
        Time.Step = 1 / 30.0;
        Eventually.Await(static () => Find<SongResultsScreen>() is { } results && results.CanClose(), () =>
        {
            bot.Play();
            Engine.Frame();
        });
        Time.Step = null;
        Tap<SongResultsScreen>("ShareScore");
        Until(static () => Find<ShareConfirmDialog>() is { } dialog && dialog.CanClose());
        Tap<ShareConfirmDialog>("Share");
        Until(() => shared);

        static void Tap<T>(string button) where T : Component =>
            Find<T>()!.GetAllInChildren<UIButton>().First(found => found.Name == button).OnTapped();
    }

    static T? Find<T>() where T : Component => SceneObject.FindAll<T>().FirstOrDefault(static found => found.Object.ActiveInHierarchy);
}

/*
 * Stages two scenes about friends without any real ones: a news feed that fills while the scene
 * runs, and the results of a play against a friend's score. Each Build begins a session, applies
 * the language, adds mock players, and dispatches the event that leads to the main menu before it
 * waits for the home screen. The feed's players and notifications follow in a timed callback, so
 * the empty feed is seen first. Subclasses override only the language, names or score that Build
 * reads.
 */
using Kestrine.Game.Notifications;
using Kestrine.Game.Social;
using Kestrine.Game.Start;
using Kestrine.Model.Commands;
using Kestrine.Model.Songs;
using Kestrine.Online.Notifications;
using Kestrine.Rules.Player;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Results;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>The news from friends: none at first, then beaten scores, a friend request, and an accepted one.</summary>
public class FriendsFeed : GalleryScene
{
    protected virtual string? Language => null;
    protected virtual string[] Names => ["Zoë", "Captain Thunderfoot", "Ana", "Ben"];

    public override float Duration => 4;

    public override void Build()
    {
        // Set before the session begins, so that GameStart.Begin already finds this endpoint.
        AppConfig.EndPointName = "peer";
        var session = GameStart.Begin();
        // The language of the texts and that of the font are separate settings and have to change
        // together. Null leaves both as they are.
        if (Language != null) Lang.Language = Vantor.Text.Font.Language = Language;
        var players = session.Resolve<SocialPlayers>()!;
        players.HasLoadedFriendsOnce = true;
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        // The list pattern fails while there is no home screen, so CanClose is asked only once one
        // exists.
        Await(() => SceneObject.FindAll<PlaySongScreen>() is [var home, ..] && home.CanClose());
        At(0.05f, () => DiSceneContext.Current!.Container.Resolve<MainMenuController>()!.Open(MainMenuModel.Tab.Social));
        // The feed has been open since 0.05 seconds, so it stays empty for about a second and a
        // half before the news arrives.
        At(1.6f, () =>
        {
            // The ids "friend 0" to "friend 3" link these players to the notifications below, so
            // Names needs four entries. Index 2 is the one whose request is still open; the others
            // are linked already.
            for (var i = 0; i < Names.Length; i++)
            {
                var data = players.CreateMockPlayer("friend " + i);
                (data.name, data.nameUid) = (Names[i], i + 1);
                var player = players.UpdateOrCreatePlayer(data);
                (player.AreGameFriends, player.ConnectionType) =
                    (true, i == 2 ? SocialPlayerConnection.TheyRequested : SocialPlayerConnection.Linked);
            }
            var songs = session.Resolve<UserBeatmaps>()!.Songs;
            var deluxe = Config.SongConfig.Beatmaps.First(static beatmap => beatmap.GetBeatmapType() == BeatmapVariantType.Promode);
            session.Resolve<UserBeatmaps>()!.SubCmd_UnlockSong(deluxe, BeatmapRewardSource.Cheat, null, null);
            // Read once, so that all notifications keep fixed distances: 5 hours, 50 minutes, 30
            // minutes and 29 minutes ago.
            var now = ServerTime.Now;
            Tell<UpdateFriendState_NotificationHandle>(new UpdateFriendState_Notification
            {
                friendClide = "friend 3", statusType = UpdateFriendStatusType.Accepted, timestamp = now.AddHours(-5),
            });
            Tell<UpdateFriendState_NotificationHandle>(new UpdateFriendState_Notification
            {
                friendClide = "friend 2", statusType = UpdateFriendStatusType.RequestReceived, timestamp = now.AddMinutes(-50),
            });
            // The first pass brags about the player's first song with 81,240 points, the second
            // about the deluxe song with 81,240 + 26,500 = 107,740.
            for (var i = 0; i < 2; i++)
            {
                var song = i == 0 ? songs[0].template! : deluxe;
                Tell<Nudge_NotificationHandle>(new Nudge_Notification
                {
                    id = "brag " + i, sendingClide = "friend " + i, beatmap = song, beatmapVersion = song.GetVersion(),
                    emoji = session.Resolve<GameConfig>()!.Emojis[2 + i], timestamp = now.AddMinutes(i - 30),
                    score = new() { absoluteScore = 81_240 + i * 26_500, normalizedScore = 0.6 },
                });
            }
        });

        // Delivers a notification by hand: it creates the handler, injects its dependencies, and
        // calls OnAdded as if the notification had just arrived live.
        void Tell<T>(Notification notification) where T : INotificationHandle, new() =>
            session.Resolve<DiInjector>()!.Inject(new T()).OnAdded(notification, null!, NotificationPeriod.Live);
    }
}

public sealed class FriendsFeedGerman : FriendsFeed
{
    protected override string? Language => "de";
}

public sealed class FriendsFeedFrench : FriendsFeed
{
    protected override string? Language => "fr";
}

public sealed class FriendsFeedSpanish : FriendsFeed
{
    protected override string? Language => "es";
}

public sealed class FriendsFeedJapanese : FriendsFeed
{
    protected override string? Language => "ja";
    protected override string[] Names => ["さくらのリズムマスター", "ゆい", "Ana", "Ben"];
}

public sealed class FriendsFeedArabic : FriendsFeed
{
    protected override string? Language => "ar";
    protected override string[] Names => ["عازف الطبل الذهبي", "نور", "ليلى", "Ben"];
}

/// <summary>The results of a play that was started to beat a friend's score.</summary>
public class FriendBeaten : GalleryScene
{
    protected virtual string? Language => null;
    /// <summary>
    /// Has to exceed the 81,240 points set in Build for the friend to be beaten.
    /// </summary>
    protected virtual int Score => 97_310;

    public override float Duration => 3.5f;

    public override void Build()
    {
        var session = GameStart.Begin();
        if (Language != null) Lang.Language = Vantor.Text.Font.Language = Language;
        session.Resolve<MyProfileTO>()!.name = "Mara";
        var players = session.Resolve<SocialPlayers>()!;
        players.User.Data!.name = "Mara";
        // This id has to equal braggerPlayerId below, which is how the screen refers to the
        // friend.
        var friend = players.CreateMockPlayer("zoe");
        friend.name = "Captain Thunderfoot";
        players.UpdateOrCreatePlayer(friend);
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        Await(() => SceneObject.FindAll<PlaySongScreen>() is [var home, ..] && home.CanClose());
        var menus = DiSceneContext.Current!.Container;
        var screen = menus.Resolve<VantorFactory>()!.InstantiateFromPrefab<FriendBragResultsScreen>(
            Assets.Load<Template>("screens/results/friend_brag_results_flow_screen")!.Original,
            menus.Resolve<GameCanvas>()!.DialogLayer.Object)!;
        // The screen is instantiated directly and not requested from a screen manager, so its
        // steps are called here, in order: loaded, set up, entered.
        screen.OnLoaded();
        screen.Setup(new()
        {
            braggerPlayerId = "zoe", scoreToBeat = new() { absoluteScore = 81_240 },
            emote = session.Resolve<GameConfig>()!.Emojis[2],
        }, new() { absoluteScore = Score }, static () => { }, static () => { });
        screen.Enter();
    }
}

public sealed class FriendNotBeaten : FriendBeaten
{
    /// <summary>
    /// 79,105 is 2,135 points short of the friend's 81,240.
    /// </summary>
    protected override int Score => 79_105;
    protected override string? Language => "de";
}

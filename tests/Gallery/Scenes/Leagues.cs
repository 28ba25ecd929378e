using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Game.Start;
using Kestrine.Game.Widgets;
using Kestrine.Game.Widgets.Leaderboards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Elements;
using Kestrine.Screens.Home;
using Kestrine.Screens.Leagues;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Profile;

namespace Gallery.Scenes;

/// <summary>The home screen of a player who has the same score in all of their songs.</summary>
public abstract class AmongRivals : Home
{
    protected DiContainer Session = null!;

    /// <summary>The player's score in each song, as a fraction of the best possible one.</summary>
    protected virtual double Score => 0.62;
    protected DiContainer Menus => Session.Resolve<ContextHolder>()!.FrontendContext!.Container;

    protected override void Prepare(DiContainer session)
    {
        Session = session;
        // Marks all tutorials as seen, so that none covers the home screen.
        foreach (var flag in Config.GameConfig.FtueFlags.Where(static flag => !flag.PerSessionClientOnly))
            session.Resolve<IMorvicClient>()!.Execute(new SetFtueFlag_MorvicAudit(Config.Root) { Flag = flag, Value = true });
        // A foreach loop would fail, since plays add songs to the list.
        var songs = session.Resolve<UserBeatmaps>()!.Songs;
        for (var i = 0; Score > 0 && i < songs.Count; i++) Play(songs[i].template!, Score);
    }

    /// <summary>Closes all dialogs that the home screen opens by itself, until no more appear.</summary>
    public override void Build()
    {
        base.Build();
        var home = Menus.Resolve<PlaySongScreenController>()!;
        Await(() =>
        {
            foreach (var dialog in SceneObject.FindAll<UIDialog>().Where(static dialog => dialog.CanClose())) dialog.Close();
            return !home.IsActiveAndAnimating && !home.IsShowingPostTransitionPopup;
        });
    }

    protected void Play(BeatmapTemplate song, double score) => Homecoming.PlayAndSeeRewards(Session, song, score);
}

/// <summary>The intro of a song, with the rivals whose scores the player can beat.</summary>
public sealed class SongStart : AmongRivals
{
    public override float Duration => 1.5f;

    public override void Build()
    {
        base.Build();
        Menus.Resolve<PlaySongScreenController>()!.TryPlaySong();
        Await(static () => SceneObject.FindAll<RhythmGameIntroHUD>().Any(static intro => intro.State == ScreenState.Active));
    }
}

/// <summary>
/// The league for a player in the middle of the table: all rivals, then those near the player, then the league of deluxe songs, which is
/// still locked.
/// </summary>
public class League : AmongRivals
{
    int step;

    public override float Duration => 4.5f;

    public override void Build()
    {
        base.Build();
        Menus.Resolve<ICoroutineRunner>()!.StartCoroutine(Menus.Resolve<MainMenuController>()!.StartFlow(MainMenuModel.Tab.Leaderboard));
    }

    public override void Update(float time)
    {
        base.Update(time);
        if (SceneObject.FindAll<LeagueScreen>().FirstOrDefault() is not { } screen || time < (step + 1) * 1.6f) return;
        var next = step++ switch { 0 => "ToNear", 1 => "ToDeluxe", _ => "" };
        foreach (var toggle in screen.Object.GetAllInChildren<UIToggle>().Where(toggle => toggle.Object.Name == next)) toggle.OnTapped();
    }
}

/// <summary>The league with a server: all players, then the player's friends, then the player's own profile.</summary>
public sealed class LeagueAmongPeople : League
{
    public override void Build()
    {
        AppConfig.EndPointName = "peer";
        base.Build();
        // Taps the player's own row, which opens their profile.
        At(2.8f, static () => SceneObject.FindAll<LeagueLeaderboardElement>()
            .First(static row => row.Object.ActiveInHierarchy && row.Config is { IsUser: true, OnViewProfileSelected: not null })
            .GetInChildren<UIButton>()!.OnTapped());
    }
}

/// <summary>
/// The league with a server, for a player with one friend, two, and none. Then the league of deluxe songs, for a player who owns a deluxe
/// song but hasn't played it.
/// </summary>
public sealed class LeagueAmongFewFriends : League
{
    public override float Duration => 5.6f;

    public override void Build()
    {
        AppConfig.EndPointName = "peer";
        base.Build();
        var deluxe = Config.SongConfig.Beatmaps.First(static song => song.GetBeatmapType() == BeatmapVariantType.Promode);
        Session.Resolve<UserBeatmaps>()!.SubCmd_UnlockSong(deluxe, BeatmapRewardSource.Cheat, null, null);
        foreach (var (time, type, friendsOnly, people) in new[]
        {
            (2.1f, BeatmapVariantType.Regular, true, 2), (2.6f, BeatmapVariantType.Regular, true, 3),
            (3, BeatmapVariantType.Regular, true, 1), (3.8f, BeatmapVariantType.Promode, true, 0),
            (5, BeatmapVariantType.Promode, false, 0),
        }) At(time, () => Leave(people, Session.Resolve<LeaderboardNaming>()!.GetGlobalLeaderboardInfo(type, friendsOnly)));
        At(4.5f, static () => SceneObject.FindAll<LeagueScreen>()[0].Object.GetAllInChildren<UIToggle>()
            .First(static tab => tab.Object.Name == "ToWorld").OnTapped());
    }

    void Leave(int people, LeaderboardInfo leaderboard)
    {
        var (players, boards) = (Session.Resolve<SocialPlayers>()!, Session.Resolve<SocialLeaderboards>()!);
        var board = boards.GetDataForLeaderboard(leaderboard)!;
        board.List.Clear();
        for (var i = 0; i < people; i++)
            board.List.Add(new()
            {
                Loaded = true, Position = i + 1, Score = 420_000 - i * 90_000,
                Player = i == people - 1 ? players.User : players.UpdateOrCreatePlayer(players.CreateMockPlayer("friend " + i)),
            });
        board.ReachedEnd = true;
        Session.Resolve<Signal<LeaderboardListChangedEvent>>()!.Dispatch(new(leaderboard, board.List, board.PlayerEntry));
    }
}

/// <summary>The league with the player in first place.</summary>
public sealed class LeagueFirst : League { protected override double Score => 1; }

/// <summary>The league with the player in last place.</summary>
public sealed class LeagueLast : League { protected override double Score => 0.05; }

/// <summary>The league before the player has played a song.</summary>
public sealed class LeagueWithoutScore : League { protected override double Score => 0; }

/// <summary>
/// The league before the player has enough stars for it: its tab has a lock, and its page says what is missing. A button leads back to the
/// home screen.
/// </summary>
public sealed class LeagueClosed : Home
{
    int step;

    public override float Duration => 3;

    public override void Update(float time)
    {
        if (time < (step + 1) * 0.8f) return;
        if (step++ == 0) SceneObject.FindAll<MainMenu>()[0].FindTab(MainMenuModel.Tab.Leaderboard)!.IsOn = true;
        else if (step == 3) SceneObject.FindAll<LeagueScreen>()[0].Object.Find("Closed/Why/ToSongs")!.Get<UIButton>()!.OnTapped();
    }
}

/// <summary>The home screen when the player has just improved their score in the selected song.</summary>
public sealed class RankRises : AmongRivals
{
    public override float Duration => 3;
    protected override double Score => 0.3;

    public override void Build()
    {
        base.Build();
        At(1.5f, () =>
        {
            Play(Menus.Resolve<PlaySongScreenModel>()!.CurrentBeatmapTemplate!, 0.9);
            Session.Resolve<FriendLeaderboards>()!.SyncLeaderboard(Session.Resolve<LeaderboardNaming>()!
                .GetBeatmapLeaderboardInfo(Menus.Resolve<PlaySongScreenModel>()!.CurrentBeatmapTemplate!, friendsOnly: true));
        });
    }
}

/// <summary>A song's ranking just after a play: the player's row climbs past the rivals that they have beaten.</summary>
public sealed class SongRanking : AmongRivals
{
    public override float Duration => 3;

    public override void Build()
    {
        base.Build();
        var song = Menus.Resolve<PlaySongScreenModel>()!.CurrentBeatmapTemplate!;
        Play(song, 0.72);
        Session.Resolve<BeatmapLeaderboardScreenController>()!.ShowBeatmapFriendLeaderboard(new(song, () => { }));
    }
}

/// <summary>The league in German, Japanese and Arabic, with long names in several scripts.</summary>
public sealed class LeagueLanguages : League
{
    static readonly string[] Languages = ["de", "ja", "ar"];
    static readonly string[] Names = ["Wilhelmina_the_Great", "さくらのリズムマスター", "عازف الطبل الذهبي"];

    int shown = -1;

    public override void Update(float time)
    {
        if (SceneObject.FindAll<LeagueScreen>().FirstOrDefault() is not { } screen) return;
        var now = Math.Min((int)(time / 1.5f), Languages.Length - 1);
        if (now == shown) return;
        shown = now;
        Lang.Language = Vantor.Text.Font.Language = Languages[now];
        AppContext.Instance.Container.Resolve<LocalisationSystem>()!.DispatchLocalisationChangedEvent();
        foreach (var row in screen.Object.GetAllInChildren<LeagueLeaderboardElement>())
            if (row.Config?.Player is { HasLoaded: true } player)
            {
                player.Data!.name = Names[player.Clide[^1] % Names.Length];
                player.DispatchChanged();
            }
    }
}

/// <summary>A player's public profile, then the choice of an emote to send them, and then the scores that each medal requires.</summary>
public sealed class Profiles : AmongRivals
{
    int step;

    public override float Duration => 6;

    public override void Build()
    {
        base.Build();
        var profiles = Session.Resolve<ProfileStatsDataProvider>()!;
        profiles.UserStatsData.NormalStats.SetGlobalStats(48, 48);
        Session.Resolve<ScreenManager>()!.RequestScreen<PublicViewProfileScreen>(screen =>
        {
            screen!.Setup(Session.Resolve<SocialPlayers>()!.User, default);
            screen.Enter();
        });
    }

    public override void Update(float time)
    {
        if (time < (step + 1) * 1.5f) return;
        var screens = Session.Resolve<ScreenManager>()!;
        switch (step++)
        {
            case 0:
                screens.RequestScreen<PublicViewProfileScreen>(static screen => screen!.Close());
                screens.RequestScreen<EmojiSelectorDialog>(static dialog =>
                {
                    dialog!.Setup("VelvetYeti", static _ => { });
                    dialog.Enter();
                });
                break;
            case 1:
                SceneObject.FindAll<EmojiSelectorDialog>().First().Object.GetAllInChildren<UIButton>()
                    .First(static button => button.Object.Name.StartsWith("Emote")).OnTapped();
                break;
            case 2:
                foreach (var dialog in SceneObject.FindAll<EmojiSelectorDialog>()) dialog.TryClose();
                screens.RequestDialog<ScoreToMedalsBreakdownInfoDialog>();
                break;
        }
    }
}

/// <summary>The badges of all venues.</summary>
public sealed class Badges : GalleryScene
{
    public override float Duration => 0;

    public override void Build()
    {
        var context = CanvasFixture.Start();
        for (var i = 0; i < Config.GameConfig.Badges.Length; i++)
        {
            var badge = context.Add("people/badge");
            (badge.Rect!.AnchoredPosition, badge.LocalScale) = (new(i % 2 * 500 - 250, 560 - i / 2 * 560), new(3.6f));
            badge.Get<BadgeElement>()!.Setup(Config.GameConfig.Badges[i]);
        }
    }
}

using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.MusicKit;
using Kestrine.Screens.Tests;
using Kestrine.Tests;
using Kestrine.Workshop.MusicKit;
using Quillon.UI.Console;
using Vantor;
using static Kestrine.Screens.MusicKit.MusicKitController;

namespace Kestrine.Workshop.Tests;

/// <summary>The game on a test double of a phone with a music service, which the test server imitates.</summary>
public sealed class MusicKitTests : PeerTest
{
    readonly MusicKitDouble phone;
    readonly IDisposable money;

    static MusicKitTests() => DeveloperRun.Begin(typeof(Bot).Assembly);

    public MusicKitTests() : this(MoneyConfiguration.Apply()) { }

    /// <summary>Takes the configuration as an argument, so that it is applied before the base class starts the game.</summary>
    MusicKitTests(IDisposable money) : base(withMoney: true) => (this.money, phone) = (money, new(Peer.WebPort));

    public override void Dispose()
    {
        phone.Dispose();
        base.Dispose();
        money.Dispose();
    }

    MusicKitController Controller => Session.Resolve<MusicKitController>()!;
    MusicKitStatus Status => Session.Resolve<MusicKitStatus>()!;
    UserMusicKit Link => Session.Resolve<UserMusicKit>()!;

    /// <summary>Likes some of the songs that the music service knows.</summary>
    BeatmapTemplate[] Like(int count)
    {
        var songs = Session.Resolve<CampaignSongsSystem>()!.AllBeatmapsInUserCampaign
            .Where(static beatmap => beatmap.Song!.MusicKitData != null).DistinctBy(static beatmap => beatmap.Song).Take(count).ToArray();
        Session.Resolve<IMorvicClient>()!.Execute(new UpdateLikedBeatmaps_MorvicAudit(Config.GameConfig.Root) { toAdd = songs });
        return songs;
    }

    void BecomeSubscriber()
    {
        phone.Call("presentSignup", new Kestrine.Online.Bridge.PlatformListener(static (_, _) => null));
        phone.Authorization = MusicKitNativeInterface.SKCloudServiceAuthorizationStatus.SKCloudServiceAuthorizationStatusAuthorized;
        Status.RefreshStatus(null);
        Until(() => Status.Status == MusicKitStatusType.FullyEnabled);
    }

    SyncLikedSongsResult Sync()
    {
        SyncLikedSongsResult? result = null;
        Controller.SyncLikedSongs(ended => result = ended, null);
        Until(() => result != null);
        return result!.Value;
    }

    string[] ReadPlaylist(out int playlists)
    {
        IReadOnlyList<Playlist>? library = null;
        Routine.Start(Controller.MusicKitApi.GetPlaylists(result => library = result.Results));
        Until(() => library != null);
        playlists = library!.Count;
        Playlist? own = null;
        Routine.Start(Controller.MusicKitApi.GetPlaylist(Link.AppleMusicPlaylistId, result => own = result.SingleResult));
        Until(() => own != null);
        return [.. own!.Tracks.Select(static track => track!.ISRC)];
    }

    [Fact]
    public void Each_liked_song_is_added_to_the_playlist_once_even_if_requests_fail()
    {
        var songs = Like(7);
        BecomeSubscriber();
        Peer.Tell("music-fail /tracks");
        Assert.Equal(SyncLikedSongsResultType.Success, Sync().Result);
        // One song couldn't be added, and the game remembers that.
        Assert.True(Session.Resolve<DeviceSettings>()!.AppleMusicUnsyncedLikedSong.Value);
        Assert.Equal(6, ReadPlaylist(out _).Length);

        // A page of the playlist that can't be read at first is requested again.
        Peer.Tell("music-fail offset");
        var result = Sync();
        Assert.False(Session.Resolve<DeviceSettings>()!.AppleMusicUnsyncedLikedSong.Value);
        Assert.Equal(songs.Select(static song => song.Song!.ISRC).Order(), ReadPlaylist(out var playlists).Order());
        Assert.Equal(2, playlists);
        // The player's own playlist at the service contains songs that they lack in the game. They get some of these as a reward.
        Assert.Equal(2, result.SignupRewards!.Count);

        var client = Session.Resolve<IMorvicClient>()!;
        Assert.False(client.ExecuteAndCaptureEvent<Transaction>(new ClaimAppleMusicSignup_MorvicAudit(Config.GameConfig.Root)
        {
            matchedBeatmaps = [.. Session.Resolve<CampaignSongsSystem>()!.GetUnownedBeatmapsInUserCampaignEnumerable().Take(3)],
        }).HasValue);

        var id = Link.AppleMusicPlaylistId;
        Peer.Tell("music-fail " + id);
        Assert.Equal(SyncLikedSongsResultType.ErrorGettingPlaylists, Sync().Result);
        Assert.Equal(id, Link.AppleMusicPlaylistId);

        // The player has deleted the playlist.
        Peer.Tell("music-delete");
        Assert.Equal(SyncLikedSongsResultType.Success, Sync().Result);
        Assert.NotEqual(id, Link.AppleMusicPlaylistId);
        Assert.Equal(7, ReadPlaylist(out playlists).Length);
        Assert.Equal(2, playlists);
    }

    [Fact]
    public void The_export_of_a_song_search_in_all_countries_omits_failed_searches()
    {
        BecomeSubscriber();
        var path = Path.Combine(Engine.Platform.DataFolder, "songs.txt");
        Peer.Tell("music-fail catalog");
        MusicKitSongSearcher searcher = new(Controller.MusicKitApi, Config.SongConfig);
        IReadOnlyList<SongSearcher_SongInAllStorefrontsForGameSong>? found = null;
        Routine.Start(searcher.SearchGameSongsInAllStorefronts([.. Config.SongConfig.Songs.Take(3)], null, songs => found = songs, null));
        Until(() => found != null);
        MusicKitSongExportedCSVData.Export(path, found!);
        // The first search failed, and the service doesn't know the second song.
        Assert.Equal([$"{Config.SongConfig.Songs[1].id}||||||||||"], File.ReadLines(path).Take(1));
        MusicKitSongExportedCSVData.Export(path, found!);
        var rows = MusicKitSongExportedCSVData.ImportDataFromFile(path);
        Assert.Equal(["", "gb", "us"], rows.Select(static row => row.StorefrontId));
        Assert.Equal(Config.SongConfig.Songs[2].idLabel, rows[^1].Name);
        File.WriteAllLines(path, ["nonsense", "1||2", $"{Config.SongConfig.Songs[0].id}||gb||1||u||n||a||Valid"]);
        Assert.Equal(
            MusicKitSongExportedCSVData.URLStatusType.Valid, Assert.Single(MusicKitSongExportedCSVData.ImportListFromFile(path)).URLStatus);
    }

    [Fact]
    public void Players_who_link_the_music_service_get_a_playlist_and_a_reward()
    {
        Like(3);
        Time.Scale = 5;
        Dispatch(new GotoMainMenu_Event(IsSessionStartEvent: true));
        Until(() => Status.Status == MusicKitStatusType.MusicLibraryPermissionNotDetermined
            && Find<PlaySongScreen>() is { State: ScreenState.Active });
        phone.Allows = false;
        var dialog = Open();
        Press(dialog, "Link");
        Until(() => dialog.Object.Find("Panel/Faces/Message/Device")!.ActiveInHierarchy);
        Press(dialog, "Close");
        Until(() => dialog.State == ScreenState.Inactive);

        phone.Authorization = MusicKitNativeInterface.SKCloudServiceAuthorizationStatus.SKCloudServiceAuthorizationStatusAuthorized;
        Status.RefreshStatus(null);
        Until(() => Status.Status == MusicKitStatusType.EligibleForAppleMusic);
        Open();
        Press(dialog, "Link");
        Until(() => dialog.Object.Find("Panel/Faces/Progress")!.ActiveInHierarchy);
        // A player who closes the dialog early gets no reward.
        Press(dialog, "Cross");
        Until(() => dialog.State == ScreenState.Inactive);
        BecomeSubscriber();
        Assert.False(Link.HasReceivedSyncReward);

        var owned = Session.Resolve<UserBeatmaps>()!.Songs.Count;
        Open();
        Until(() => dialog.Object.Find("Panel/Faces/Complete")!.ActiveInHierarchy);
        Assert.True(Link.HasReceivedSyncReward);
        Assert.Equal(owned + 2, Session.Resolve<UserBeatmaps>()!.Songs.Count);
        Assert.Equal(3, ReadPlaylist(out _).Length);
        Press(dialog, "Continue");
        Until(() => Session.Resolve<GameCanvas>()!.Screens
            .Any(static screen => screen is Kestrine.Screens.Boxes.OpenCaseFlow { State: ScreenState.Active }));
    }

    [Fact]
    public void The_console_can_sign_in_to_the_music_service_and_search_it_for_songs()
    {
        Logger.Init([new ZephConsoleLogger()], 10_000);
        var console = ZephConsole.instance!;
        HashSet<string> seen = [];
        console.Visible = true;
        try
        {
            ZephConsole.ActivateMenu("Music service");
            console.Visible = true;
            Tap("Status");
            Tap("Sign in");
            Until(() => See().Any(static text => text.Contains("USER TOKEN:[Token:OK]")));
            Assert.Contains("SIGNING IN...", seen);

            Tap("Back");
            Tap("Export Songs");
            Tap("Export");
            Until(() => See().Contains("Export Complete"));
            var ring = Logger.Ring;
            string[] log = [.. Enumerable.Range(0, 10_000).Select(i => ring.GetLatestIndex() - i)
                .TakeWhile(i => i >= ring.GetEarliestIndex())
                .Select(i => ring.GetLogLine(i).message!.ToString())];
            var songs = Config.SongConfig.Songs;
            Assert.All(songs, song => Assert.Contains(song.MusicKitData == null
                ? $"Want to search for {song.idLabel}" : $"Skipping song {song.id}:{song.idLabel} as MusicKitData already Matched", log));
            // The test server's music service lacks every second song.
            Assert.Contains(songs, song => log.Contains($"No match for song {song.id}:{song.idLabel}"));
        }
        finally { console.Visible = false; }

        string[] See()
        {
            string[] texts = [.. console.GetAllInChildren<TextLabel>().Select(static label => label.Text)];
            seen.UnionWith(texts);
            return texts;
        }

        void Tap(string label)
        {
            UIRect? place = null;
            Until(() => See().Contains(label)
                && (place = console.GetAllInChildren<TextLabel>().First(shown => shown.Text == label).Rect) != null);
            Input.Inject(1, TouchPhase.Began, place!.ScreenArea.Center);
            Engine.Frame();
            Input.Inject(1, TouchPhase.Ended, place.ScreenArea.Center);
            Engine.Frame();
            See();
        }
    }

    T? Find<T>() where T : UIScreen => Session.Resolve<UIContainer>()!.GetScreen<T>();

    AppleMusicSyncDialog Open()
    {
        Session.Resolve<ScreenManager>()!.RequestDialog<AppleMusicSyncDialog>(
            static dialog => dialog.SetupForEntry(AppleMusicSyncDialog.EntryLocationType.Wishlist));
        Until(() => Find<AppleMusicSyncDialog>() is { State: ScreenState.Active });
        return Find<AppleMusicSyncDialog>()!;
    }

    static void Press(UIScreen screen, string name)
    {
        var button = screen.GetAllInChildren<UIButton>().First(button => button.Object.Name == name);
        Until(() => button.FullyInteractable);
        button.OnTapped();
    }
}

using Kestrine.Game.Delivery.Bundles;
using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Images;
using Kestrine.Screens.Play;
using Kestrine.Screens.Shell;
using Kestrine.Tests;
using Quillon.Serialisation;
using Vantor.Platforms;
using Vantor.Sound;

namespace Kestrine.Screens.Tests;

/// <summary>The server offers a download with a song's sound, a new cover for that song, and some templates.</summary>
public sealed class DownloadTests : IDisposable
{
    const string Name = "blue_tricycle";
    const string Cover = """<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"><rect width="8" height="8"/></svg>""";

    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-peer-").FullName;
    readonly PeerProcess peer;
    readonly PeerConnection on;
    DiContainer session = null!;

    public DownloadTests()
    {
        Engine.Start(platform);
        Time.Step = 1 / 30.0;
        Config.ResetConfigs();
        var bundle = Path.Combine(folder, "bundles", Name);
        Write(Path.Combine(bundle, "baked/sounds", Name, "song.bank"), Assets.ReadFile($"baked/sounds/{Name}/song.bank")!);
        Write(Path.Combine(bundle, "songs", Name, "cover.svg"), System.Text.Encoding.UTF8.GetBytes(Cover));
        foreach (var template in (VantorAsset?[])[Config.GameConfig.GameplayAssets.GameCamera, InfoDialog])
            Write(Path.Combine(bundle, $"templates/{template!.id}.xml"), Assets.ReadFile($"templates/{template.id}.xml")!);
        peer = new(folder);
        on = new(peer);
        Routine.Start(GameStart.Begin(begun => session = begun));
        Until(() => session != null);
    }

    public void Dispose()
    {
        on.Dispose();
        peer.Dispose();
        Config.ResetConfigs();
        ConfigFiles.CacheFolder = "";
        Engine.Shutdown();
        platform.Dispose();
        Directory.Delete(folder, true);
    }

    static void Write(string path, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, bytes);
    }

    static void Until(Func<bool> condition) => Eventually.Await(condition, Engine.Frame);

    TesselAssetLoader Loader => session.Resolve<TesselAssetLoader>()!;
    static SongTemplate Song => Config.SongConfig.Songs.First(static song => song.idLabel == Name);
    static VantorAssetBundle Bundle => Song.audioAsset!.bundle!;
    static VantorAsset InfoDialog => Config.GameConfig.UIConfig.Screens.InfoPopupDialog!;
    string[] Kept => Directory.Exists(BundleFolder) ? Directory.GetFiles(BundleFolder, "*", SearchOption.AllDirectories) : [];
    string BundleFolder => Path.Combine(((IPlatform)platform).DataFolder, "bundles");

    ObjectLoadResult<TesselAssetObjectWrapper<T>> Load<T>(VantorAsset asset) where T : Asset
    {
        ObjectLoadResult<TesselAssetObjectWrapper<T>>? answer = null;
        Loader.LoadObjectAsync<T>(asset, result => answer = result);
        Until(() => answer != null);
        return answer!.Value;
    }

    [Theory]
    [InlineData(null, true)]
    [InlineData("cut 2", true)]
    [InlineData("damage 2", true)]
    [InlineData("missing 2", true)]
    [InlineData("cut 3", false)]
    [InlineData("damage 3", false)]
    public void A_download_is_retried_and_an_incomplete_file_is_never_used(string? fault, bool comes)
    {
        if (fault != null) peer.Tell(fault);
        var bank = Load<SoundBank>(Song.audioAsset!);
        Assert.Equal(comes, !bank.IsError);
        Assert.Equal(comes ? 1 : 0, Kept.Length);
        Assert.Equal(comes, Loader.AssetBundleManager.IsBundleOpen(Bundle));
        bank.Object?.Dispose();
        Assert.Empty(Loader.AssetBundleManager.OpenBundles);
        // After a failure, the next load starts the download again.
        var cover = Load<Sprite>(Song.CoverArtAsset!);
        Assert.Equal(8, cover.Object!.Object!.Area.Width);
    }

    [Fact]
    public void A_template_downloaded_for_a_play_stays_loaded_until_the_play_ends()
    {
        var camera = Config.GameConfig.GameplayAssets.GameCamera!;
        camera.bundle = Bundle;
        var preloader = session.Resolve<AssetPreloader>()!;
        var beatmap = session.Resolve<Rules.Songs.UserBeatmaps>()!.Songs[0].template!;
        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(session.Resolve<PlaySetups>()!.Create(beatmap)));
        Until(static () => DiSceneContext.Current);
        Assert.True(preloader.GetAsset(camera));
        session.Resolve<Signal<RestartEvent>>()!.Dispatch(default);
        Assert.False(preloader.GetAsset(camera));
    }

    [Fact]
    public void A_message_is_shown_while_a_dialog_is_being_downloaded()
    {
        static AssetBundleLoadingOverrides Slow() => new(ExtraTimeDelay: 2);
        static bool IsTold() => SceneObject.FindAll<Game.UI.Loading.BundleLoadingScreen>().Any();
        InfoDialog.bundle = Bundle;
        AssetBundleManager.LoadingOverrides += Slow;
        try
        {
            var hasCome = false;
            session.Resolve<VantorFactory>()!.InstantiateUIDialog<Popups.InfoPopupDialog>(InfoDialog, dialog => hasCome = dialog);
            Assert.False(IsTold());
            Until(IsTold);
            Assert.False(hasCome);
            Until(() => hasCome && !IsTold());
        }
        finally { AssetBundleManager.LoadingOverrides -= Slow; }
    }

    [Fact]
    public void A_song_can_begin_even_if_all_parts_of_its_stage_are_missing()
    {
        var stage = Kestrine.Play.Flow.RhythmGameInstaller.FindOriginal(Config.GameConfig.TopOfFunnelConfig.RhythmGameScene)!;
        foreach (var part in stage.Children.ToArray()) part.DestroyNow();
        var beatmap = session.Resolve<Rules.Songs.UserBeatmaps>()!.Songs[0].template!;
        var hasBegun = false;
        session.Resolve<Signal<Performance_AppStateChangedEvent>>()!.Add(
            change => hasBegun |= change.CurrentStage == Performance_AppStateChangedEvent.Stage.LoadedIntoRhythmGame);
        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(session.Resolve<PlaySetups>()!.Create(beatmap)));
        Until(() => hasBegun);
    }

    [Fact]
    public void A_bundle_damaged_on_the_disk_is_downloaded_again()
    {
        Load<SoundBank>(Song.audioAsset!).Object!.Dispose();
        using (var file = File.OpenWrite(Kept[0])) file.Write("not a bundle"u8);
        Load<SoundBank>(Song.audioAsset!).Object!.Dispose();
        peer.Kill();
        Assert.False(Load<SoundBank>(Song.audioAsset!).IsError);
        peer.Restart();
    }

    [Fact]
    public void The_download_queue_waits_while_the_disk_is_full()
    {
        var queue = session.Resolve<AppAssetBundleQueue>()!;
        var isFull = session.Resolve<DeviceSettings>()!.Developer.Debug_ForceNotEnoughSpaceToDownloadBundle;
        isFull.Value = true;
        queue.LoadAssetBundle(Bundle, 1);
        Assert.Equal(AppAssetBundleQueue.eActiveState.PausedStorageLow, queue.ActiveState);
        isFull.Value = false;
        peer.Tell("cut 4");
        queue.ResumeDownloads();
        // The first download fails, and is retried a little later.
        Until(() => !queue.HasItemsInQueue);
        Assert.Single(Kept);
        Assert.Empty(Loader.AssetBundleManager.OpenBundles);
    }

    [Fact]
    public void Downloads_are_paused_during_a_song_and_resume_when_its_results_are_shown()
    {
        var queue = session.Resolve<AppAssetBundleQueue>()!;
        var events = session.Resolve<EventBus>()!;
        events.Fire(new GameControllerStateChangedEvent(GameControllerState.TutorialPopups, GameControllerState.Initialising));
        queue.LoadAssetBundle(Bundle, 1);
        Assert.False(queue.DownloadQueue.Single().IsDownloading);
        events.Fire(new GameControllerStateChangedEvent(GameControllerState.Results, GameControllerState.Playing));
        Until(() => !queue.HasItemsInQueue);
        Assert.Single(Kept);
    }

    [Fact]
    public void A_disk_that_was_full_during_a_song_is_checked_again_when_the_results_are_shown()
    {
        var queue = session.Resolve<AppAssetBundleQueue>()!;
        var events = session.Resolve<EventBus>()!;
        var isFull = session.Resolve<DeviceSettings>()!.Developer.Debug_ForceNotEnoughSpaceToDownloadBundle;
        peer.Tell("cut 4");
        queue.LoadAssetBundle(Bundle, 1);
        isFull.Value = true;
        events.Fire(new GameControllerStateChangedEvent(GameControllerState.TutorialPopups, GameControllerState.Initialising));
        Until(() => queue.ActiveState == AppAssetBundleQueue.eActiveState.PausedStorageLow);
        isFull.Value = false;
        events.Fire(new GameControllerStateChangedEvent(GameControllerState.Results, GameControllerState.Playing));
        Until(() => !queue.HasItemsInQueue);
        Assert.Single(Kept);
    }

    /// <summary>Three of the four bundles are already open when the queue resumes, so their downloads end at once.</summary>
    [Fact]
    public void Asset_bundles_that_open_while_the_download_queue_is_paused_are_counted_only_once()
    {
        var (queue, manager) = (session.Resolve<AppAssetBundleQueue>()!, Loader.AssetBundleManager);
        var bundles = OfferMore(4);
        queue.ActiveState = AppAssetBundleQueue.eActiveState.PausedStorageLow;
        foreach (var bundle in bundles) queue.LoadAssetBundle(bundle, 1);
        foreach (var bundle in bundles[..3]) manager.LoadAssetBundleAndDependencies(bundle);
        Until(() => bundles[..3].All(manager.IsBundleOpen));

        queue.ResumeDownloads();
        var size = (long)bundles[0].SizeInBytes;
        Assert.Equal((3, 4, 3 * size, size),
            (queue.TotalDownloadedCount, queue.TotalQueuedToDownloadCount, queue.TotalDownloadedBytes, queue.TotalQueuedToDownloadBytes));
        Until(() => !queue.HasItemsInQueue);
        Assert.Equal((0, 0, 4 * size, 0L),
            (queue.TotalDownloadedCount, queue.TotalQueuedToDownloadCount, queue.TotalDownloadedBytes, queue.TotalQueuedToDownloadBytes));
    }

    /// <summary>Adds copies of the download to the server's files, under other names, and tells the game about them.</summary>
    VantorAssetBundle[] OfferMore(int count)
    {
        var file = Directory.GetFiles(Path.Combine(folder, "files", "Android")).Single();
        AssetsPatchConfig patch = new(new TesselRoot()) { downloadUrl = Config.AssetPatchConfigHandle.Data.downloadUrl, assets = [] };
        patch.assetBundles = [.. Enumerable.Range(0, count).Select(i => new VantorAssetBundlePatch(patch.Root)
        {
            id = $"more{i}", HashAndroid = Bundle.Hash, CRCAndroid = Bundle.CRC, SizeInBytesAndroid = Bundle.SizeInBytes,
        })];
        foreach (var more in patch.assetBundles) File.Copy(file, file.Replace(Name + "_", more.id + "_"));
        Loader.ApplyAssetsPatch(patch);
        return [.. patch.assetBundles.Select(more => Config.AssetConfig.GetAssetBundleById(more.id)!)];
    }

    [Fact]
    public void Asset_bundles_that_the_server_no_longer_offers_are_removed_from_the_download_queue()
    {
        peer.Tell("missing 99");
        var queue = session.Resolve<AppAssetBundleQueue>()!;
        queue.LoadAssetBundle(Bundle, 1);
        Assert.True(queue.HasItemsInQueue);
        Watcher watcher = new();
        session.Resolve<VantorAssetAssetLoader>()!.LoadVantorAsset<Sprite>(Song.CoverArtAsset, watcher);
        Loader.ApplyAssetsPatch(new(new TesselRoot()) { assetBundles = [], assets = [] });
        Until(() => !queue.HasItemsInQueue);
        Assert.Null(Song.audioAsset!.bundle);
        Assert.False(Load<SoundBank>(Song.audioAsset!).IsError);
        // Listeners that wait for an asset of the removed bundle get the asset that ships with the game.
        Until(() => watcher.Shown);
    }

    [Fact]
    public void The_assets_of_a_downloaded_catalogue_are_added_to_the_loaded_configuration()
    {
        var patched = Config.AssetConfig;
        AssetsConfig offered = new(new TesselRoot());
        offered.assets = [new(offered.Root) { id = "new" }];
        Write(Path.Combine(folder, "Android", "assetbundle-catalog_"), offered.ToBytes());
        var start = Routine.Start(Loader.AssetBundleManager.Initialise(new(Config.AssetConfigHandle, "", folder, true)));
        Until(() => start.IsDone);
        Assert.Same(patched, Config.AssetConfig);
        Assert.NotNull(new VantorAssetVariantEntry(Config.Root) { asset_id = "new" }.asset);
    }

    [Fact]
    public void All_observers_of_a_songs_download_are_told_when_it_is_queued()
    {
        session.Resolve<AppAssetBundleQueue>()!.ActiveState = AppAssetBundleQueue.eActiveState.PausedStorageLow;
        var songs = session.Resolve<SongAssetLoader>()!;
        Follower follower = new();
        songs.RequestSongAudioDownloadUpdates(Song, follower, activateDownload: false);
        Assert.Equal(SongAudioLoadState.NotDownloading, follower.State);
        songs.RequestSongAudioDownloadUpdates(Song, new Follower(), activateDownload: true);
        Assert.Equal(SongAudioLoadState.InDownloadQueue, follower.State);
    }

    [Fact]
    public void A_new_session_clears_the_download_queue_and_ends_its_pause()
    {
        var queue = session.Resolve<AppAssetBundleQueue>()!;
        queue.ActiveState = AppAssetBundleQueue.eActiveState.PausedStorageLow;
        queue.LoadAssetBundle(Song.audioAsset!.bundle, 1);
        Assert.True(queue.HasItemsInQueue);
        queue.ResetForRestart();
        Assert.False(queue.HasItemsInQueue);
        Assert.False(queue.IsPaused);
    }

    [Fact]
    public void A_pictures_download_is_queued_with_its_priority()
    {
        var queue = session.Resolve<AppAssetBundleQueue>()!;
        queue.PauseDownloads();
        var picture = session.Resolve<VantorFactory>()!.InstantiateFromPrefab<StreamableImageUI>(
            Assets.Load<Template>("people/picture")!.Original, session.Resolve<GameCanvas>()!.TopLayer.Object)!;
        picture.Load(null, Song.CoverArtAsset, priority: AssetLoadingPriority.SHOP_IMAGE_SELECTED_PRIORITY);
        Assert.Equal(AssetLoadingPriority.SHOP_IMAGE_SELECTED_PRIORITY, queue.DownloadQueue.Single().Priority);
        queue.ResumeDownloads();
        Until(() => picture.Texture);
        picture.Cleanup();
        Assert.Empty(Loader.AssetBundleManager.OpenBundles);
    }

    sealed class Follower : iSongAudioDownloadListener
    {
        public SongAudioLoadState State;

        public void SongAudioLoadUpdate(SongAudioLoadState loadState, SongAudioLoadData loadData) => State = loadState;
    }

    sealed class Watcher : iVantorAssetLoadProgressListener
    {
        public Asset? Shown;

        public void AssetBundleLoadUpdate(VantorAssetLoadState state, VantorAssetLoadProgressData data) => Shown = data.LoadedObject;
    }

    [Theory]
    [InlineData("cut 1", Performance_AppStateChangedEvent.Stage.LoadedIntoRhythmGame)]
    [InlineData("missing 99", Performance_AppStateChangedEvent.Stage.LoadedIntoMainMenu)]
    public void A_play_waits_for_its_songs_download_and_returns_to_the_menus_if_the_file_is_missing(
        string fault, Performance_AppStateChangedEvent.Stage end)
    {
        peer.Tell(fault);
        List<Performance_AppStateChangedEvent.Stage> stages = [];
        session.Resolve<Signal<Performance_AppStateChangedEvent>>()!.Add(change => stages.Add(change.CurrentStage));
        var beatmap = Config.SongConfig.Beatmaps.First(static beatmap => beatmap.Song == Song);
        session.Resolve<Signal<GotoRhythmGame_Event>>()!.Dispatch(new(session.Resolve<PlaySetups>()!.Create(beatmap)));
        Until(() => stages.Contains(end));
        var played = end == Performance_AppStateChangedEvent.Stage.LoadedIntoRhythmGame;
        Assert.Equal(played, session.Resolve<AppAssetBundleQueue>()!.ActiveState == AppAssetBundleQueue.eActiveState.PausedInGame);
        Assert.Equal(played ? 1 : 0, Kept.Length);
    }
}

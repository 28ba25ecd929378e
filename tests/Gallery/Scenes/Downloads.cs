/*
 * Puts several screens into the state in which their content is still on its way from a server.
 * PutOnServer is the shared step: it applies a patch that assigns each song's audio to a bundle at
 * an unreachable address, and the scenes call it from Prepare, after base.Prepare where they need
 * the base scene's setup. DownloadsOfBanners applies a similar patch to emotes and banners, while
 * NewCover runs a local server that does answer. Each patch is paired with a loading override that
 * adds a delay, so that the waiting state stays visible.
 */
using Kestrine.Game.Delivery.Bundles;
using Kestrine.Game.Delivery.Queue;

namespace Gallery.Scenes;

/// <summary>The home screen while the selected song is being downloaded. Then the disk is full, and later the connection is lost.</summary>
public class Downloads : Home
{
    DiContainer session = null!;

    public override float Duration => 8;

    /// <summary>Moves all songs to a server that can't be reached. Each download fails only after some seconds.</summary>
    protected override void Prepare(DiContainer session)
    {
        // Update receives only the time, so the session is kept here for it.
        this.session = session;
        PutOnServer(session);
    }

    /// <summary>
    /// Gives each song a bundle named after its idLabel and points the song's audio asset to it.
    /// The two lists are linked by that name alone: for "glass_tides" the bundle's id and the
    /// asset's androidBundle are both "glass_tides". Every song must have an audio asset, since a
    /// null one throws here.
    /// </summary>
    internal static void PutOnServer(DiContainer session)
    {
        AssetsPatchConfig patch = new(new Quillon.Serialisation.TesselRoot())
        {
            downloadUrl = "http://127.0.0.1:9",
            assetBundles = [.. Config.SongConfig.Songs.Select(static song => new VantorAssetBundlePatch
            {
                id = song.idLabel, HashAndroid = "new", CRCAndroid = 1, SizeInBytesAndroid = 2_000_000,
            })],
            assets = [.. Config.SongConfig.Songs.Select(static song => new VantorAssetPatch
            {
                id = song.audioAsset!.id, androidBundle = song.idLabel,
            })],
        };
        // Added before the patch is applied, so that loads which start because of the patch are
        // already delayed.
        AssetBundleManager.LoadingOverrides += static () => new(ExtraTimeDelay: 6);
        session.Resolve<TesselAssetLoader>()!.ApplyAssetsPatch(patch);
    }

    /// <summary>
    /// Sets both states anew on each call, so a change that the game makes in between doesn't last.
    /// At 4 the queue is paused for low storage while the network is reachable. At exactly 3 or 6
    /// the queue is active, and after 6 it stays active but the network is gone.
    /// </summary>
    public override void Update(float time)
    {
        var queue = session.Resolve<AppAssetBundleQueue>()!;
        session.Resolve<NetworkMonitor>()!.DebugOverride =
            time > 6 ? NetworkReachability.NotReachable : NetworkReachability.ReachableViaLocalAreaNetwork;
        queue.ActiveState = time is > 3 and < 6
            ? AppAssetBundleQueue.eActiveState.PausedStorageLow
            : AppAssetBundleQueue.eActiveState.Active;
    }
}

/// <summary>A dialog that has to be downloaded before it opens.</summary>
public sealed class DownloadOfDialog : Home
{
    /// <summary>
    /// Also tells whether there is still something to do: it is null before Prepare and again once
    /// the dialog has been requested.
    /// </summary>
    DiContainer? session;

    public override float Duration => 3;

    protected override void Prepare(DiContainer session) => Downloads.PutOnServer(this.session = session);

    public override void Update(float time)
    {
        if (time < 1 || session == null) return;
        var asset = Config.GameConfig.UIConfig.Screens.InfoPopupDialog!;
        // Assigns the dialog to the first song's bundle, which the patch has moved to the server,
        // so the dialog can't open before that download. This changes the asset in the
        // configuration itself, not a copy.
        asset.bundle = Config.SongConfig.Songs[0].audioAsset!.bundle;
        session.Resolve<VantorFactory>()!.InstantiateUIDialog<UIDialog>(asset);
        // Keeps later calls from requesting the dialog again.
        session = null;
    }
}

/// <summary>The collection while its songs still have to be downloaded.</summary>
public sealed class DownloadsInCollection : Collection
{
    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        Downloads.PutOnServer(session);
        // A connection over mobile data, which may cost the player money.
        session.Resolve<NetworkMonitor>()!.DebugOverride = NetworkReachability.ReachableViaCarrierDataNetwork;
    }
}

/// <summary>The choice of a song for a showdown, while the songs are being downloaded.</summary>
public sealed class DownloadsInShowdown : Showdown
{
    protected override void Prepare(DiContainer session)
    {
        // The showdown is set up before the patch, while the songs still have their earlier
        // bundles.
        base.Prepare(session);
        Downloads.PutOnServer(session);
    }
}

/// <summary>The showdown's prize wheel while the songs among its prizes are being downloaded.</summary>
public sealed class DownloadsInWheel : WheelDialog
{
    public override float Duration => 15;

    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        Downloads.PutOnServer(session);
    }
}

/// <summary>The selected song gets a new cover from a server: another song's cover.</summary>
public sealed class NewCover : Home
{
    public override float Duration => 6;

    /// <summary>
    /// Packs the other song's picture under the id of this song's cover, serves that archive from a
    /// local address, and applies a patch that looks for the cover there.
    /// </summary>
    protected override void Prepare(DiContainer session)
    {
        Routine.Start(session.Resolve<SongAssetLoader>()!.Initialise());
        var song = session.Resolve<Kestrine.Rules.Songs.UserBeatmaps>()!.Songs[0].template!.Song!;
        // Has to be a different song with a cover of its own, or the change couldn't be seen.
        // First throws if there is none.
        var other = Config.SongConfig.Songs.First(other => other != song && other.CoverArtAsset != null);
        using MemoryStream archive = new();
        // A zip archive writes its directory of entries only when it is disposed, so this
        // statement must have ended before ToArray copies the bytes. The entry has the id of the
        // cover to be replaced, but the content of the other one.
        using (System.IO.Compression.ZipArchive zip = new(archive, System.IO.Compression.ZipArchiveMode.Create, leaveOpen: true))
        using (var file = zip.CreateEntry(song.CoverArtAsset!.id + ".svg").Open())
            file.Write(Assets.ReadFile(other.CoverArtAsset!.id + ".svg")!);
        var bytes = archive.ToArray();
        var server = FreePort.Listen(out var address);
        BackgroundServer.Run(async () =>
        {
            // Answers every request with the same archive, whatever its path, and takes the next
            // request only after the current answer is closed.
            while (true)
            {
                var answer = (await server.GetContextAsync()).Response;
                // The length belongs to the headers, which are sent with the first bytes of the
                // body, so it must be set before writing.
                answer.ContentLength64 = bytes.Length;
                await answer.OutputStream.WriteAsync(bytes);
                answer.Close();
            }
        });
        AssetBundleManager.LoadingOverrides += static () => new(ExtraTimeDelay: 3);
        session.Resolve<TesselAssetLoader>()!.ApplyAssetsPatch(new(new Quillon.Serialisation.TesselRoot())
        {
            downloadUrl = address,
            assetBundles = [new() { id = "new_cover", HashAndroid = "new", SizeInBytesAndroid = (ulong)bytes.Length }],
            assets = [new() { id = song.CoverArtAsset.id, androidBundle = "new_cover" }],
        });
    }
}

/// <summary>The emotes and banners of the Style tab while they are being downloaded.</summary>
public sealed class DownloadsOfBanners : Home
{
    /// <summary>
    /// Starts at -1, which no second equals, so that the first call of Update already chooses a
    /// tab.
    /// </summary>
    int shown = -1;

    public override float Duration => 4;

    protected override void Prepare(DiContainer session)
    {
        foreach (var card in session.Resolve<LiveOpsCallingCardsConfig>()!.CallingCards[2..9])
            session.Resolve<Kestrine.Rules.Cosmetics.UserCallingCards>()!.Cmd_AddUnlockedCallingCard(card);
        // The ids of the prefabs to be downloaded. Emotes can share a prefab, and Distinct keeps
        // such an id from getting two bundles in the patch. The banners contribute the one prefab
        // that they share.
        string[] looks =
        [
            .. Config.GameConfig.Emojis.Select(static emoji => emoji.prefab!.id).Distinct(),
            Config.GameConfig.CallingCardSettings.sharedNormalCallingCardPrefab!.id,
        ];
        AssetBundleManager.LoadingOverrides += static () => new(ExtraTimeDelay: 6);
        session.Resolve<TesselAssetLoader>()!.ApplyAssetsPatch(new(new Quillon.Serialisation.TesselRoot())
        {
            downloadUrl = "http://127.0.0.1:9",
            assetBundles = [.. looks.Select(static look => new VantorAssetBundlePatch
            {
                id = look, HashAndroid = "new", CRCAndroid = 1, SizeInBytesAndroid = 2_000_000,
            })],
            assets = [.. looks.Select(static look => new VantorAssetPatch { id = look, androidBundle = look })],
        });
    }

    public override void Build()
    {
        base.Build();
        Await(() => SceneObject.FindAll<Kestrine.Screens.Home.PlaySongScreen>()[0].CanClose());
        var frontend = SessionContext.Current!.Container.Resolve<Kestrine.Game.Start.ContextHolder>()!.FrontendContext!.Container;
        frontend.Resolve<ICoroutineRunner>()!.StartCoroutine(
            frontend.Resolve<Kestrine.Screens.Menu.MainMenuController>()!.StartFlow(
                Kestrine.Screens.Menu.MainMenuModel.Tab.Customisations));
        // The list pattern is false while there is no such screen, so the wait covers both its
        // creation and the time until it can be closed.
        Await(() => SceneObject.FindAll<Kestrine.Screens.Customisations.CustomisationsScreen>() is [var screen, ..] && screen.CanClose());
    }

    public override void Update(float time)
    {
        // Acts once per full second: 0 and 2 show the emotes, 1 and 3 the banners. The cast cuts
        // off the fraction, so 1.9 still counts as 1.
        if ((int)time == shown) return;
        shown = (int)time;
        SceneObject.FindAll<Kestrine.Screens.Customisations.CustomisationsScreen>()[0].GotoTab(
            shown % 2 == 0
            ? Kestrine.Screens.Customisations.CustomisationsScreen.CustomisationsScreenTab.Emotes
            : Kestrine.Screens.Customisations.CustomisationsScreen.CustomisationsScreenTab.Banners);
    }
}

using Kestrine.Game.Delivery.Bundles;
using Kestrine.Game.Delivery.Queue;
using Kestrine.Model.Assets;

namespace Gallery.Scenes;

/// <summary>Home while the song in focus is on its way; the disk fills up, and the connection ends.</summary>
public class Downloads : Home
{
    DiContainer session = null!;

    public override float Duration => 8;

    /// <summary>All songs and their covers lie on a server that never answers, behind a slow line.</summary>
    protected override void Prepare(DiContainer session)
    {
        this.session = session;
        PutOnServer(session);
    }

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
        AssetBundleOverrides.ExtraTimeDelay = static () => 6;
        session.Resolve<TesselAssetLoader>()!.ApplyAssetsPatch(patch);
    }

    public override void Update(float time)
    {
        var queue = session.Resolve<AppAssetBundleQueue>()!;
        session.Resolve<NetworkMonitor>()!.DebugOverride =
            time > 6 ? NetworkReachability.NotReachable : NetworkReachability.ReachableViaLocalAreaNetwork;
        queue.ActiveState = time is > 3 and < 6 ? AppAssetBundleQueue.eActiveState.PausedStorageLow : AppAssetBundleQueue.eActiveState.Active;
    }
}

/// <summary>The same songs in the collection.</summary>
public sealed class DownloadsInCollection : Collection
{
    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        Downloads.PutOnServer(session);
    }
}

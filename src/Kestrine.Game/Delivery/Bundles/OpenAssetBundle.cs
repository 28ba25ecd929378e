namespace Kestrine.Game.Delivery.Bundles;

public interface iAssetBundleCloseListener
{
    /// <summary>Called when a bundle has lost its last reference, and isn't locked.</summary>
    void AssetBundleCanClose(OpenAssetBundle openAssetBundle);
    void AssetBundleWillClose(OpenAssetBundle openAssetBundle);
}

/// <summary>An object that was loaded from a bundle, and needs the bundle to stay open.</summary>
public interface IAssetBundleUser
{
    VantorAsset? VantorAsset { get; }
}

/// <summary>An open bundle, with the references and locks that keep it open.</summary>
public sealed class OpenAssetBundle(VantorAssetBundle vantorAssetBundle, AssetBundle assetBundle)
{
    public VantorAssetBundle VantorAssetBundle => vantorAssetBundle;
    public AssetBundle AssetBundle => assetBundle;
    /// <summary>Identifies the build that is open: the asset catalogue may already describe a newer build.</summary>
    internal string Filename { get; } = vantorAssetBundle.GetBundleFilename();
    /// <summary>Counts the running loads that need this bundle, and the objects in use that were loaded from it.</summary>
    public int RefCount { get; internal set; }
    /// <summary>Number of locks, which keep the bundle open even if it isn't used.</summary>
    public int LockCount { get; internal set; }
    /// <summary>
    /// Users that release their references when they are disposed or destroyed: loaded assets, copies of templates, and scenes.
    /// </summary>
    public List<IAssetBundleUser> References { get; } = [];
    /// <summary>The ids of the bundles that are being loaded and need this one.</summary>
    public HashSet<string> CurrentLoadingBundles { get; } = [];

    public bool IsLocked => LockCount > 0;
    public bool CanCloseBundle => RefCount == 0 && LockCount == 0;
}

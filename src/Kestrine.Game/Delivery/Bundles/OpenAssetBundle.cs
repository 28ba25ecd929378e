namespace Kestrine.Game.Delivery.Bundles;

public interface iAssetBundleCloseListener
{
    /// <summary>Nothing needs it any more.</summary>
    void AssetBundleCanClose(OpenAssetBundle openAssetBundle);
    void AssetBundleWillClose(OpenAssetBundle openAssetBundle);
}

/// <summary>Something that came from an asset's bundle, and needs it open.</summary>
public interface IAssetBundleUser
{
    VantorAsset? VantorAsset { get; }
}

/// <summary>A bundle whose files can be loaded, and what keeps it open.</summary>
public sealed class OpenAssetBundle(VantorAssetBundle vantorAssetBundle, AssetBundle assetBundle)
{
    public VantorAssetBundle VantorAssetBundle => vantorAssetBundle;
    public AssetBundle AssetBundle => assetBundle;
    /// <summary>Which build it is: the record may tell of a newer one by now.</summary>
    internal string Filename { get; } = vantorAssetBundle.GetBundleFilename();
    /// <summary>Loads under way, and all that came from it and is in use.</summary>
    public int RefCount { get; internal set; }
    /// <summary>How often it was asked to stay open whatever happens.</summary>
    public int LockCount { get; internal set; }
    /// <summary>Those whose references are given back when they go: loaded objects, and copies and scenes made of them.</summary>
    public List<IAssetBundleUser> References { get; } = [];
    /// <summary>The ids of the bundles for which it is being loaded just now.</summary>
    public HashSet<string> CurrentLoadingBundles { get; } = [];

    public bool IsLocked => LockCount > 0;
    public bool CanCloseBundle => RefCount == 0 && LockCount == 0;
}

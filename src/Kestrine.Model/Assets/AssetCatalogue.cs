/*
 * Describes the game's assets and the bundles that contain them, as rows of AssetsConfig. A
 * VantorAsset refers to its bundle, and a bundle to those it depends on, so what an asset needs is
 * found by following both links. VantorAssetWithVariant lists pairs of a variant and the asset
 * that goes with it. StreamableImage stands apart, as a picture with a URL and a size.
 */
namespace Kestrine.Model.Assets;

public enum BundleLocation : byte { Local, Remote }

/// <summary>The catalogue of all assets that records can refer to.</summary>
[Database]
public partial class AssetsConfig : TesselDatabase
{
    [F(1)] public string version;
    [Table(2, Repeated)] public VantorAsset[] assets;
    [Table(3, Repeated)] public VantorAssetBundle[] assetBundles;
    [F(4)] public AssetDownloadSettings? config;
    [Table(5)] public VantorAssetWithVariant[] assetsWithVariant;
    [Table(6)] public VantorAssetVariant[] variants;
}

[Record]
public partial class VantorAssetBundle : TesselItem
{
    [F(1, Always)] public string id;
    /// <summary>
    /// Links to rows of the same type, so a walk has to go on through their own dependencies and
    /// may reach one bundle by several paths.
    /// </summary>
    [F(2, RepeatedUnlessEmpty)] public partial VantorAssetBundle[] Dependencies { get; set; }
    [F(10)] public BundleLocation Location;
    [F(11)] public string Hash;
    [F(12)] public ulong SizeInBytes;
    [F(13)] public uint CRC;
}

[Record]
public partial class VantorAssetWithVariant : TesselItem
{
    [F(1, Always)] public string id;
    [F(2, Repeated)] public VantorAssetVariantEntry[] variants;
}

[Record]
public partial class VantorAssetVariantEntry : TesselItem
{
    [F(1)] public partial VantorAssetVariant? variant { get; set; }
    [F(2)] public partial VantorAsset? asset { get; set; }
}

[Record]
public partial class VantorAssetVariant : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
}

[Record]
public partial class AssetDownloadSettings : TesselItem
{
    [F(1)] public int BundleDownloadAttempts = 3;
    [F(2)] public float TimeBetweenDownloadAttempts = 2.0f;
    [F(3)] public int MaxConcurrentBundleLoads = 1;
}

/// <summary>An asset, which can be loaded by its id.</summary>
[Record]
public partial class VantorAsset : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public string name;
    [F(3)] public partial VantorAssetBundle? bundle { get; set; }
}

[Record]
public partial class StreamableImage : ProtoItem
{
    [F(1)] public string id;
    [F(2)] public string url;
    [F(3)] public int width;
    [F(4)] public int height;
    [F(5), Unread] public string clickLink;
    /// <summary>
    /// If its width and height are both above 0, its proportions win over the whole picture's: a
    /// rect of 200 by 100 in a picture of 300 by 300 gives an AspectRatio of 2, not 1.
    /// </summary>
    [F(6)] public StreamableImageRect? rect;
}

[Record]
public partial class StreamableImageRect : ProtoItem
{
    [F(1)] public int x;
    [F(2)] public int y;
    [F(3)] public int width;
    [F(4)] public int height;
}

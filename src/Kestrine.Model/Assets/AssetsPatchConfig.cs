namespace Kestrine.Model.Assets;

/// <summary>Assets and bundles that were rebuilt or added since the game was built, with the URL for their download.</summary>
[Database]
public partial class AssetsPatchConfig : TesselDatabase
{
    [F(1)] public string version;
    [Table(4)] public VantorAssetBundlePatch[] assetBundles;
    [Table(5)] public VantorAssetPatch[] assets;
    [F(6)] public string downloadUrl;
    [F(7)] public string downloadBucketVersion;
}

/// <summary>The new builds of a bundle, by platform. If a hash is empty, there is no new build for that platform.</summary>
[Record]
public partial class VantorAssetBundlePatch : TesselItem
{
    [F(1, Always)] public string id;
    [F(2, Repeated)] public partial VantorAssetBundle[] DependenciesAndroid { get; set; }
    [F(5)] public string HashAndroid;
    [F(6)] public ulong SizeInBytesAndroid;
    [F(7)] public uint CRCAndroid;
    [F(8)] public string HashIos;
    [F(9)] public ulong SizeInBytesIos;
    [F(10)] public uint CRCIos;
    [F(11, Repeated)] public partial VantorAssetBundle[] DependenciesIos { get; set; }
}

[Record]
public partial class VantorAssetPatch : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public string name;
    [F(3)] public string iosBundle;
    [F(4)] public string androidBundle;
}

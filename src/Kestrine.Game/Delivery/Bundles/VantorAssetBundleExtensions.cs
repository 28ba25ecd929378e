using System.Globalization;

namespace Kestrine.Game.Delivery.Bundles;

public static class VantorAssetBundleExtensions
{
    public static string GetBundleName(this VantorAssetBundle? bundle) => bundle?.id ?? "";

    /// <summary>Returns the name of the bundle's file, which is different for each build.</summary>
    public static string GetBundleFilename(this VantorAssetBundle? bundle) =>
        bundle == null ? "" : FileNames.From(string.Create(CultureInfo.InvariantCulture, $"{bundle.id}_{bundle.Hash}{bundle.CRC}.bundle"));

    public static bool IsLocalBundle(this VantorAssetBundle? bundle) => bundle?.Location == BundleLocation.Local;
}

public static class VantorAssetExtensions
{
    public static string GetGuid(this VantorAsset asset) => asset.id;
    public static bool IsInAssetBundle(this VantorAsset asset) => asset.bundle != null;

    /// <summary>Returns the name by which the engine knows the scene: the last part of its path.</summary>
    public static string GetSceneName(this VantorAsset asset) => Path.GetFileNameWithoutExtension(asset.name);
}

namespace Kestrine.Game.Configuration;

/// <summary>The catalogue of all assets. It comes with the game; a patch names what was rebuilt or added since.</summary>
public sealed class AssetsConfigHandle(TesselRoot root, TesselRoot bakedRoot) : BakedConfigHandle<AssetsConfig>(root, bakedRoot)
{
    /// <summary>Changes the catalogue in memory. A bundle that was rebuilt is one to be downloaded from now on.</summary>
    public void ApplyPatch(AssetsPatchConfig patch, Platform platform)
    {
        var isIos = platform == Platform.IOS;
        var catalogue = Data;
        List<VantorAssetBundle> bundles = [.. catalogue.assetBundles];
        foreach (var row in patch.assetBundles)
        {
            var (hash, crc, size) = isIos
                ? (row.HashIos, row.CRCIos, row.SizeInBytesIos) : (row.HashAndroid, row.CRCAndroid, row.SizeInBytesAndroid);
            if (hash.Length == 0) continue;
            var bundle = Array.Find(catalogue.assetBundles, known => known.id == row.id);
            if (bundle == null) bundles.Add(bundle = new(catalogue.Root) { id = row.id });
            else if (bundle.Hash == hash && bundle.CRC == crc) continue;
            // First the rows that were found by the old ids.
            bundle.Dependencies = null!;
            bundle.Dependencies_id = isIos ? row.DependenciesIos_id : row.DependenciesAndroid_id;
            (bundle.Hash, bundle.CRC, bundle.SizeInBytes, bundle.Location) = (hash, crc, size, BundleLocation.Remote);
        }
        catalogue.assetBundles = [.. bundles];

        OrderedDictionary<string, VantorAsset> assets = new(catalogue.assets.Length);
        foreach (var asset in catalogue.assets) assets[asset.id] = asset;
        foreach (var row in patch.assets)
        {
            var bundle = isIos ? row.iosBundle : row.androidBundle;
            if (bundle.Length == 0) continue;
            if (!assets.TryGetValue(row.id, out var asset)) assets.Add(row.id, asset = new(catalogue.Root) { id = row.id, name = row.name });
            asset.bundle = null;
            asset.bundle_id = bundle;
        }
        catalogue.assets = [.. assets.Values];
    }

    /// <summary>Forgets every bundle that would have to be downloaded, with what is in it.</summary>
    public void ClearRemoteData()
    {
        var catalogue = Data;
        // As long as their bundles can be found.
        catalogue.assets = [.. catalogue.assets.Where(static asset => asset.bundle is not { Location: BundleLocation.Remote })];
        catalogue.assetBundles = [.. catalogue.assetBundles.Where(static bundle => bundle.Location != BundleLocation.Remote)];
    }
}

namespace Kestrine.Game.Configuration;

/// <summary>The catalogue of all assets. It comes with the game. Patches list the bundles that were rebuilt or added since then.</summary>
public sealed class AssetsConfigHandle(TesselRoot root, TesselRoot bakedRoot) : ConfigHandle<AssetsConfig>(root, bakedRoot)
{
    Shipped? shipped;

    /// <summary>Always the catalogue that was shipped with this build, since patches are applied to it.</summary>
    public override AssetsConfig Data
    {
        get
        {
            // Records can only look up assets after Live has been read.
            _ = Live;
            return BakedConfig;
        }
    }

    /// <summary>
    /// The catalogue in which records look up their assets. The same as <see cref="Data"/>, unless another one was downloaded.
    /// </summary>
    public AssetsConfig Live => base.Data;

    protected override AssetsConfig Load() => BakedConfig;

    /// <summary>
    /// Applies a patch to the catalogue in memory, after undoing earlier ones. Bundles that were rebuilt have to be downloaded from now on.
    /// </summary>
    public void ApplyPatch(AssetsPatchConfig patch, Platform platform)
    {
        var isIos = platform == Platform.IOS;
        var catalogue = Data;
        if (shipped?.Catalogue != catalogue) shipped = new(catalogue);
        shipped.Restore();
        List<VantorAssetBundle> bundles = [.. shipped.Bundles];
        foreach (var row in patch.assetBundles)
        {
            var (hash, crc, size) = isIos
                ? (row.HashIos, row.CRCIos, row.SizeInBytesIos) : (row.HashAndroid, row.CRCAndroid, row.SizeInBytesAndroid);
            if (hash.Length == 0) continue;
            // Reuses the row that an earlier patch added, since other rows may refer to it.
            var bundle = Array.Find(catalogue.assetBundles, known => known.id == row.id) ?? new(catalogue.Root) { id = row.id };
            if (!bundles.Contains(bundle)) bundles.Add(bundle);
            else if (bundle.Hash == hash && bundle.CRC == crc) continue;
            SetDependencies(bundle, isIos ? row.DependenciesIos_id : row.DependenciesAndroid_id);
            bundle.Hash = hash;
            bundle.CRC = crc;
            bundle.SizeInBytes = size;
            bundle.Location = BundleLocation.Remote;
        }

        OrderedDictionary<string, VantorAsset> assets = new(catalogue.assets.Length);
        foreach (var asset in shipped.Assets) assets[asset.id] = asset;
        foreach (var row in patch.assets)
        {
            var bundle = isIos ? row.iosBundle : row.androidBundle;
            if (bundle.Length == 0) continue;
            if (!assets.TryGetValue(row.id, out var asset))
            {
                asset = Array.Find(catalogue.assets, known => known.id == row.id) ?? new(catalogue.Root) { id = row.id, name = row.name };
                assets.Add(row.id, asset);
            }
            SetBundle(asset, bundle);
        }
        catalogue.assetBundles = [.. bundles];
        catalogue.assets = [.. assets.Values];
    }

    static void SetDependencies(VantorAssetBundle bundle, string[] ids)
    {
        // Removes the cached rows, which were found by the old ids.
        bundle.Dependencies = null!;
        bundle.Dependencies_id = ids;
    }

    static void SetBundle(VantorAsset asset, string id)
    {
        asset.bundle = null;
        asset.bundle_id = id;
    }

    /// <summary>
    /// Returns the bundles in the game's own files: all that were shipped if <paramref name="asShipped"/> is set, otherwise those that are
    /// still in use.
    /// </summary>
    public IEnumerable<(string Id, string Hash, uint CRC)> GetLocalBuilds(bool asShipped) =>
        (asShipped && shipped != null ? shipped : new(Data)).LocalBuilds;

    /// <summary>Removes from the catalogue all bundles that would have to be downloaded, with their assets.</summary>
    public void ClearRemoteData()
    {
        var catalogue = Data;
        // The assets are removed first, while their bundles can still be found.
        catalogue.assets = [.. catalogue.assets.Where(static asset => asset is not { bundle.Location: BundleLocation.Remote })];
        catalogue.assetBundles = [.. catalogue.assetBundles.Where(static bundle => bundle is { Location: not BundleLocation.Remote })];
    }

    /// <summary>The catalogue as it was before the first patch.</summary>
    sealed class Shipped(AssetsConfig catalogue)
    {
        readonly (string Hash, uint CRC, ulong Size, BundleLocation Location, string[] Dependencies)[] builds =
            [.. catalogue.assetBundles.Select(static row => (row.Hash, row.CRC, row.SizeInBytes, row.Location, row.Dependencies_id))];
        readonly string[] places = [.. catalogue.assets.Select(static asset => asset.bundle_id)];

        public AssetsConfig Catalogue => catalogue;
        public VantorAssetBundle[] Bundles { get; } = catalogue.assetBundles;
        public VantorAsset[] Assets { get; } = catalogue.assets;

        public IEnumerable<(string Id, string Hash, uint CRC)> LocalBuilds => Bundles.Zip(builds)
            .Where(static pair => pair.Second.Location == BundleLocation.Local)
            .Select(static pair => (pair.First.id, pair.Second.Hash, pair.Second.CRC));

        public void Restore()
        {
            foreach (var (bundle, build) in Bundles.Zip(builds))
            {
                if ((bundle.Hash, bundle.CRC, bundle.Location) == (build.Hash, build.CRC, build.Location)) continue;
                bundle.Hash = build.Hash;
                bundle.CRC = build.CRC;
                bundle.SizeInBytes = build.Size;
                bundle.Location = build.Location;
                SetDependencies(bundle, build.Dependencies);
            }
            foreach (var (asset, place) in Assets.Zip(places))
                if (asset.bundle_id != place) SetBundle(asset, place);
        }
    }
}

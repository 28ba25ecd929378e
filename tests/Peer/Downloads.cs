using System.Globalization;
using System.IO.Compression;

namespace Kestrine.Peer;

/// <summary>
/// Offers each folder in the data folder's "bundles" as a download. The files in it have the same names as in content/, and games load them
/// instead of their own copies.
/// </summary>
static class Downloads
{
    const string Platform = "Android";

    /// <summary>Reads the databases that the game ships with. Null unless downloads are offered.</summary>
    static Func<string, byte[]?>? shipped;

    public static void Offer(PeerHost host)
    {
        var folder = Path.Combine(host.DataFolder, "bundles");
        if (!Directory.Exists(folder)) return;
        AssetsPatchConfig patch = new(new TesselRoot())
        {
            version = DateTime.UtcNow.Ticks.ToString(CultureInfo.InvariantCulture), downloadUrl = host.Web.Address + "files",
            assetBundles = [], assets = [],
        };
        var place = Directory.CreateDirectory(Path.Combine(host.DataFolder, "files", Platform)).FullName;
        foreach (var bundle in Directory.GetDirectories(folder).Order()) Add(patch, bundle, place);
        var (bytes, others) = (patch.ToBytes(), shipped = ConfigFiles.ReadBaked);
        Read(name => name == nameof(AssetsPatchConfig) ? bytes : others(name));
    }

    /// <summary>Restores the shipped databases, since the next server in this process has other downloads, or none.</summary>
    public static void Withdraw()
    {
        if (shipped == null) return;
        Read(shipped);
        shipped = null;
    }

    static void Read(Func<string, byte[]?> from)
    {
        ConfigFiles.ReadBaked = from;
        Config.AssetPatchConfigHandle.UnloadBaked();
        Config.AssetPatchConfigHandle.Reload();
        Config.AssetPatchConfigHandle.GetData();
    }

    static void Add(AssetsPatchConfig patch, string folder, string place)
    {
        using MemoryStream archive = new();
        ZipFile.CreateFromDirectory(folder, archive);
        var bytes = archive.ToArray();
        VantorAssetBundlePatch row = new(patch.Root)
        {
            id = Path.GetFileName(folder), HashAndroid = ChecksumCalculator.Calc(bytes), CRCAndroid = Crc32.Compute(bytes),
            SizeInBytesAndroid = (ulong)bytes.Length,
        };
        patch.assetBundles = [.. patch.assetBundles, row];
        File.WriteAllBytes(Path.Combine(place, $"{row.id}_{row.HashAndroid}{row.CRCAndroid}.bundle"), bytes);
        var files = Directory.GetFiles(folder, "*", SearchOption.AllDirectories)
            .Select(file => AssetOf(Path.GetRelativePath(folder, file)));
        patch.assets =
        [
            .. patch.assets,
            .. files.OfType<VantorAsset>().Select(asset => new VantorAssetPatch(patch.Root) { id = asset.id, androidBundle = row.id }),
        ];
    }

    /// <summary>
    /// Returns the asset that a file contains. For baked/sounds/blue_tricycle/song.bank, this is "blue_tricycle/song"; for
    /// songs/blue_tricycle/cover.svg, it is "songs/blue_tricycle/cover".
    /// </summary>
    static VantorAsset? AssetOf(string file)
    {
        var id = Path.ChangeExtension(file, null).Replace('\\', '/');
        if (id.StartsWith("baked/", StringComparison.Ordinal)) id = id["baked/".Length..];
        return Config.AssetConfig.GetAssetById(id) ?? Config.AssetConfig.GetAssetById(id[(id.IndexOf('/') + 1)..]);
    }
}

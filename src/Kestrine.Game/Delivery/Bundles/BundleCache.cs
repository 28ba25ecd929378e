namespace Kestrine.Game.Delivery.Bundles;

/// <summary>
/// Stores downloaded bundles, each in a folder of its own, where a new build replaces the old one. A file gets its final name only after it
/// has been written completely.
/// </summary>
static class BundleCache
{
    const string Unfinished = ".part";

    public static string Folder => Path.Combine(Engine.Platform.DataFolder, "bundles");

    public static string PathOf(VantorAssetBundle bundle) => Path.Combine(FolderOf(bundle), bundle.GetBundleFilename());

    public static bool Has(VantorAssetBundle bundle) => File.Exists(PathOf(bundle));

    /// <summary>Downloads a bundle, and stores it if its checksum matches the asset catalogue. Returns an error or an empty text.</summary>
    public static async Task<string> Store(VantorAssetBundle bundle, Func<Stream, Task<string>> download)
    {
        var path = PathOf(bundle);
        try
        {
            Directory.CreateDirectory(FolderOf(bundle));
            string error;
            await using (FileStream file = new(path + Unfinished, FileMode.Create, FileAccess.ReadWrite))
            {
                error = await download(file);
                if (error.Length == 0) error = await FindFault(file, bundle);
                if (error.Length == 0) file.Flush(flushToDisk: true);
            }

            if (error.Length == 0) File.Move(path + Unfinished, path, overwrite: true);
            else File.Delete(path + Unfinished);
            return error;
        }
        catch (Exception e)
        {
            // Most likely the disk is full, so the incomplete file is deleted. Every exception is caught, since the caller waits for an
            // answer.
            TryDelete(path + Unfinished);
            return e.Message;
        }
    }

    static async Task<string> FindFault(FileStream file, VantorAssetBundle bundle)
    {
        if (bundle.CRC == 0) return "";
        System.IO.Hashing.Crc32 crc = new();
        file.Position = 0;
        await crc.AppendAsync(file);
        return crc.GetCurrentHashAsUInt32() == bundle.CRC ? "" : "The download is damaged";
    }

    public static void Remove(VantorAssetBundle bundle)
    {
        if (Directory.Exists(FolderOf(bundle)))
            foreach (var file in Directory.GetFiles(FolderOf(bundle))) TryDelete(file);
    }

    public static void RemoveOldVersions(VantorAssetBundle bundle)
    {
        if (!Directory.Exists(FolderOf(bundle))) return;
        var newest = PathOf(bundle);
        foreach (var file in Directory.GetFiles(FolderOf(bundle)))
            if (file != newest) TryDelete(file);
    }

    /// <summary>Deletes the downloaded bundles. False when a file is still in use.</summary>
    /// <param name="unusedFor">Keeps files that were accessed within this time.</param>
    public static bool Clear(TimeSpan? unusedFor = null)
    {
        if (!Directory.Exists(Folder)) return true;
        var limit = DateTime.UtcNow - unusedFor ?? DateTime.MaxValue;
        var files = Array.FindAll(
            Directory.GetFiles(Folder, "*", SearchOption.AllDirectories), file => File.GetLastAccessTimeUtc(file) <= limit);
        foreach (var file in files) TryDelete(file);
        return !files.Any(File.Exists);
    }

    static string FolderOf(VantorAssetBundle bundle) => Path.Combine(Folder, FileNames.From(bundle.id));

    static void TryDelete(string path)
    {
        try { File.Delete(path); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.WarnCh("Assets", $"Can't delete {path}:", e.Message);
        }
    }
}

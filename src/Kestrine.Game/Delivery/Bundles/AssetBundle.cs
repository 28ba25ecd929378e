using System.IO.Compression;

namespace Kestrine.Game.Delivery.Bundles;

/// <summary>An open bundle: a zip archive whose files have the same names as in content/.</summary>
public sealed class AssetBundle : IAssetFiles, IDisposable
{
    /// <summary>Size limit in bytes. Larger files are ignored, since a damaged archive may claim any size.</summary>
    const long LongestFile = 128 << 20;

    readonly ZipArchive archive;
    readonly Dictionary<string, ZipArchiveEntry> files = new(StringComparer.Ordinal);
    bool isClosed;

    AssetBundle(ZipArchive archive)
    {
        this.archive = archive;
        foreach (var file in archive.Entries)
            if (file.Length is > 0 and <= LongestFile) files[file.FullName] = file;
    }

    /// <summary>
    /// Opens a bundle's file. Returns null if it is missing or damaged. Call it on a background thread, since it reads the whole file.
    /// </summary>
    /// <param name="crc">The file's checksum in the asset catalogue; 0 when there is none.</param>
    public static AssetBundle? Open(string path, uint crc)
    {
        FileStream? file = null;
        try
        {
            // The file may be deleted while it is open, when a newer build replaces it.
            file = new(path, FileMode.Open, FileAccess.Read, FileShare.Read | FileShare.Delete);
            if (crc != 0 && ComputeCrc(file) != crc) throw new InvalidDataException("its checksum is wrong");
            return new(new(file, ZipArchiveMode.Read));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or InvalidDataException or ArgumentException)
        {
            file?.Dispose();
            if (e is not (FileNotFoundException or DirectoryNotFoundException))
                Logger.WarnCh("Assets", $"The bundle {path} can't be used:", e.Message);
            return null;
        }
    }

    static uint ComputeCrc(FileStream file)
    {
        System.IO.Hashing.Crc32 crc = new();
        crc.Append(file);
        file.Position = 0;
        return crc.GetCurrentHashAsUInt32();
    }

    public bool Has(string path) => files.ContainsKey(path);

    public byte[]? Read(string path)
    {
        if (!files.TryGetValue(path, out var file)) return null;

        lock (archive)
        {
            if (isClosed) return null;
            try
            {
                var bytes = new byte[file.Length];
                using var stream = file.Open();
                stream.ReadExactly(bytes);
                return bytes;
            }
            catch (Exception e) when (e is IOException or InvalidDataException)
            {
                Logger.WarnCh("Assets", $"{path} can't be read from its bundle:", e.Message);
                return null;
            }
        }
    }

    public void Dispose()
    {
        lock (archive)
        {
            isClosed = true;
            archive.Dispose();
        }
    }
}

namespace Quillon.Base.Storage;

/// <summary>Files of bytes in one folder, each named by an id.</summary>
public interface IFileStorage
{
    bool GetExists(string id);
    /// <summary>The path to load the file from. Asking for it counts as use.</summary>
    string GetFilepath(string id);
    void Store(byte[] bytes, string id);
    void Remove(string id);
    /// <summary>Deletes what was last used before that time.</summary>
    void Purge(DateTime notAccessedSinceUtc);
}

/// <summary>Stores files in a folder, which is created with the first one.</summary>
public sealed class FileStorage(string dir) : IFileStorage
{
    public bool GetExists(string id) => File.Exists(PathOf(id));

    public string GetFilepath(string id)
    {
        var path = PathOf(id);
        // Many disks are mounted without access times, and used files must not look old.
        if (File.Exists(path))
            File.SetLastAccessTimeUtc(path, DateTime.UtcNow);
        return path;
    }

    public void Store(byte[] bytes, string id)
    {
        Directory.CreateDirectory(dir);
        AtomicFile.Write(PathOf(id), bytes);
    }

    public void Remove(string id)
    {
        if (GetExists(id)) File.Delete(PathOf(id));
    }

    public void Purge(DateTime notAccessedSinceUtc)
    {
        if (!Directory.Exists(dir)) return;
        foreach (var path in Directory.GetFiles(dir))
        {
            if (File.GetLastAccessTimeUtc(path) >= notAccessedSinceUtc) continue;
            Logger.LogCh("File", "Deleting a file that hasn't been used in a while:", path);
            File.Delete(path);
        }
    }

    string PathOf(string id)
    {
        ArgumentException.ThrowIfNullOrEmpty(id);
        return Path.Combine(dir, FileNames.From(id));
    }
}

public static class FileStorageExtensions
{
    /// <summary>
    /// Reads a file. Null if it doesn't exist or is invalid: an invalid file is deleted, so that it can be downloaded again.
    /// </summary>
    public static T? Read<T>(this IFileStorage storage, string id, Func<byte[], T?> read) where T : class
    {
        if (!storage.GetExists(id)) return null;
        if (read(File.ReadAllBytes(storage.GetFilepath(id))) is { } made) return made;
        storage.Remove(id);
        return null;
    }

    /// <summary>Stores a file that can be downloaded again. A failure is only logged, since the caller already has the data.</summary>
    public static void TryStore(this IFileStorage storage, byte[] bytes, string id)
    {
        try { storage.Store(bytes, id); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.WarnCh("File", $"Can't keep {id}:", e.Message);
        }
    }
}

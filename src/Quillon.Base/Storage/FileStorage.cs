namespace Quillon.Base.Storage;

/// <summary>Stores files in one folder, each under an id.</summary>
public interface IFileStorage
{
    bool GetExists(string id);
    /// <summary>Returns the path to load the file from, and marks the file as used.</summary>
    string GetFilepath(string id);
    void Store(byte[] bytes, string id);
    void Remove(string id);
    /// <summary>Deletes the files that haven't been used since this time.</summary>
    void Purge(DateTime notAccessedSinceUtc);
}

/// <summary>Stores files in a folder, which is created when the first file is stored.</summary>
public sealed class FileStorage(string dir) : IFileStorage
{
    public bool GetExists(string id) => File.Exists(PathOf(id));

    public string GetFilepath(string id)
    {
        var path = PathOf(id);
        // Many disks don't update access times by themselves, and files that are still used mustn't seem old.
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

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

public sealed class FileStorage : IFileStorage
{
    readonly string _dir;

    public FileStorage(string dir)
    {
        _dir = dir;
        Directory.CreateDirectory(dir);
    }

    public bool GetExists(string id) => File.Exists(PathOf(id));

    public string GetFilepath(string id)
    {
        var path = PathOf(id);
        // Many disks are mounted without access times, and used files must not look old.
        if (File.Exists(path))
            File.SetLastAccessTimeUtc(path, DateTime.UtcNow);
        return path;
    }

    public void Store(byte[] bytes, string id) => AtomicFile.Write(PathOf(id), bytes);

    public void Remove(string id) => File.Delete(PathOf(id));

    public void Purge(DateTime notAccessedSinceUtc)
    {
        if (!Directory.Exists(_dir)) return;
        foreach (var path in Directory.GetFiles(_dir))
            if (File.GetLastAccessTimeUtc(path) < notAccessedSinceUtc)
                File.Delete(path);
    }

    string PathOf(string id)
    {
        ArgumentException.ThrowIfNullOrEmpty(id);
        return Path.Combine(_dir, FileNames.From(id));
    }
}

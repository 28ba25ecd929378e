/*
 * Keeps one database in memory and chooses where it comes from. The first access to Data runs
 * Load, which tries the cache file, then the build's bytes, then an empty database. Set then
 * stores the result, registers it in Root and raises ConfigChanged. For a download, Save writes
 * the file and Set(byte[]) replaces the database in memory; neither does the other's work. The
 * static ConfigHandle loads from bytes or a file without such fallbacks, and reports failures as
 * exceptions.
 */
namespace Quillon.Serialisation;

/// <summary>
/// Owns one database. Loads it at its first use (the downloaded copy, otherwise the build's, otherwise an empty one), registers it in the
/// root, and replaces it with newer versions.
/// </summary>
public class ConfigHandle<T>(TesselRoot root, TesselRoot? bakedRoot = null) : ConfigHandleBase(root, bakedRoot), IConfigHandle<T>
    where T : TesselDatabase, new()
{
    /// <summary>
    /// Null until the first access. After a load without a usable cache file, it refers to the same
    /// object as baked.
    /// </summary>
    T? data;
    T? baked;
    string? cachedChecksum;
    string? bakedChecksum;

    /// <summary>Raised when a requested row doesn't exist. The arguments are the table, the key's name and the key's value.</summary>
    public event Action<string, string, string>? OnInGameMissingData;

    public override string Name => typeof(T).Name;
    public override string Version => Data.GetVersion();
    /// <summary>
    /// Loads nothing itself, so it can be null before the first access. The downloaded copy comes
    /// first, as in Load.
    /// </summary>
    public override string? Checksum => cachedChecksum ?? bakedChecksum;
    public override bool HasData => data is not null;
    /// <summary>Whether the last download couldn't be saved, and is only in memory.</summary>
    protected bool CantBeSaved { get; private set; }
    public override Type GetDataType() => typeof(T);
    public override TesselDatabase GetData() => Data;
    public override TesselDatabase GetBakedData() => BakedConfig;

    public virtual T Data
    {
        get
        {
            // Set assigns data before it raises ConfigChanged, so a handler that reads Data gets
            // the new database and doesn't start another load.
            if (data is null)
                Set(Load());
            return data!;
        }
    }

    /// <summary>
    /// An empty database from a failed load is kept too. The build's copy is tried again after
    /// UnloadBaked or SetBaked(null).
    /// </summary>
    public T BakedConfig => baked ??= LoadBaked();

    /// <summary>Replaces <see cref="BakedConfig"/>, and registers the new database in <see cref="ConfigHandleBase.BakedRoot"/>.</summary>
    public void SetBaked(T? config)
    {
        baked = config;
        config?.RegisterToRoot(BakedRoot, true);
    }

    public void Set(T? config)
    {
        data = config;
        // Null unloads the database without an announcement, and the next access to Data loads it
        // again.
        if (config is null) return;
        config.RegisterToRoot(Root, true);
        AnnounceConfigChanged();
    }

    public override void Set(byte[] bytes)
    {
        // The bytes are read first: if that fails, the previous database stays.
        var config = Read(bytes, Root);
        // Assigned before the announcement, so that handlers of ConfigChanged see the checksum of
        // the new bytes.
        cachedChecksum = ChecksumCalculator.Calc(bytes);
        Set(config);
    }

    public override void Save(byte[] bytes)
    {
        cachedChecksum = null;
        if (bytes.Length == 0) return;
        // Assumed until Store returns, so that an exception leaves it true. Empty bytes don't
        // change it.
        CantBeSaved = true;
        try
        {
            ConfigFiles.Store(GetCachePath(), bytes);
            CantBeSaved = false;
            cachedChecksum = ChecksumCalculator.Calc(bytes);
        }
        catch (Exception e)
        {
            ConfigFiles.Warn($"Error saving to {GetCachePath()}\n{e}");
        }
    }

    public override byte[]? DataBytes() => FetchCache() ?? LoadBakedBytes();

    public override void DeleteCached()
    {
        cachedChecksum = null;
        base.DeleteCached();
    }

    public override void UnloadBaked() => baked = null;

    public override void Reload() => data = null;

    /// <summary>
    /// Loads the database again without raising <see cref="ConfigHandleBase.ConfigChanged"/>, for callers that check themselves whether it
    /// has changed.
    /// </summary>
    protected void LoadQuietly()
    {
        data = Load();
        data.RegisterToRoot(Root, true);
    }

    public void SetVersion(T config, string version) => config.SetVersion(version);

    public void HandleInGameMissingData(string table, string key, string value) => OnInGameMissingData?.Invoke(table, key, value);

    public override void ForgetReferences()
    {
        // Going through Set registers the copy in Root and raises ConfigChanged.
        if (data is not null) Set((T)data.DeepCopy());
    }

    protected virtual T Load()
    {
        // An expired file is deleted without being read. Registering the result in Root is left to
        // the callers.
        if (IsCacheExpired())
            DeleteCached();
        else if (LoadCache() is { } cached)
            return cached;
        return BakedConfig;
    }

    T? LoadCache()
    {
        // Cleared first, so that a missing or unreadable file doesn't leave the checksum of an
        // earlier copy.
        cachedChecksum = null;
        var bytes = FetchCache();
        if (bytes is null) return null;

        try
        {
            var config = Read(bytes, Root);
            cachedChecksum = ChecksumCalculator.Calc(bytes);
            return config;
        }
        catch (Exception e)
        {
            ConfigFiles.Warn($"Failed to load file {GetCachePath()}. {e.Message}", e);
            // The bytes could be read but not decoded. Renaming the file keeps the next load from
            // failing on it again.
            ConfigFiles.SetAside(GetCachePath());
            return null;
        }
    }

    byte[]? FetchCache()
    {
        try
        {
            return ConfigFiles.Fetch(GetCachePath());
        }
        catch (Exception e)
        {
            // Here the access itself failed, for example because the file is locked. It stays in
            // place, and a later load can try it again.
            ConfigFiles.Warn($"Failed to load file {GetCachePath()}. {e.Message}", e);
            return null;
        }
    }

    byte[]? LoadBakedBytes() => ConfigFiles.ReadBaked(GetBakedResourcePath());

    T LoadBaked()
    {
        T? config = null;
        try
        {
            if (LoadBakedBytes() is { } bytes)
            {
                config = Read(bytes, BakedRoot);
                bakedChecksum = ChecksumCalculator.Calc(bytes);
            }
        }
        catch (Exception e)
        {
            ConfigFiles.Warn("config", e);
        }

        // Reached if the build has no copy or its bytes can't be decoded. The empty database
        // spares callers a null check.
        if (config is null)
        {
            ConfigFiles.Warn($"Failed to load {Name} using empty data. load type: ");
            config = new T();
        }

        config.RegisterToRoot(BakedRoot, true);
        return config;
    }

    static T Read(byte[] bytes, TesselRoot root) => (T)ProtoInput.Decode(bytes, TypeConstructors.Get(typeof(T)), root);
}

/// <summary>
/// T is covariant, so a handle of a derived database type also serves as a handle of its base type.
/// </summary>
public interface IConfigHandle<out T>
{
    T Data { get; }
}

/// <summary>Provides a database that a tool has loaded from a file.</summary>
public sealed class TesselConfigHandle<T>(T data) : IConfigHandle<T>
{
    public T Data { get; set; } = data;
}

public static class ConfigHandle
{
    public static IConfigHandle<T> Load<T>(byte[] bytes, TesselRoot root) where T : TesselDatabase
    {
        var config = ProtoItem.FromBytes<T>(bytes, root);
        config.RegisterToRoot(root, true);
        return new TesselConfigHandle<T>(config);
    }

    public static IConfigHandle<T> Load<T>(string file, TesselRoot root) where T : TesselDatabase
    {
        // These checks stand outside the try block, so their exceptions aren't wrapped in a second
        // one.
        if (string.IsNullOrEmpty(file))
            throw new ConfigLoadException("Cannot load empty file");
        if (!File.Exists(file))
            throw new ConfigLoadException("File does not exist: " + file);
        try
        {
            return Load<T>(File.ReadAllBytes(file), root);
        }
        catch (Exception e)
        {
            throw new ConfigLoadException($"Failed to load file {file}. {e.Message}", e);
        }
    }
}

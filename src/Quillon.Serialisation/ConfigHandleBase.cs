namespace Quillon.Serialisation;

/// <summary>The base of all <see cref="ConfigHandle{T}"/>, for code that manages databases of many types.</summary>
public abstract class ConfigHandleBase(TesselRoot root, TesselRoot? bakedRoot = null)
{
    /// <summary>Raised when the database was replaced.</summary>
    public event Action? ConfigChanged;

    public TesselRoot Root { get; } = root;

    public TesselRoot BakedRoot { get; } = bakedRoot ?? new TesselRoot();

    public abstract string Name { get; }

    /// <summary>Loads the database if need be.</summary>
    public abstract string Version { get; }

    public virtual string VersionForServer => Version;

    /// <summary>The checksum of the current bytes, as the server calculates it.</summary>
    public abstract string? Checksum { get; }

    public virtual string? PreferredVariant => null;

    public abstract bool HasData { get; }

    /// <summary>Keeps downloaded bytes for the next start, unless the disk doesn't take them.</summary>
    public abstract void Save(byte[] bytes);

    /// <summary>Takes downloaded bytes as the live database.</summary>
    public abstract void Set(byte[] bytes);

    /// <summary>What the device holds: the base of a patch.</summary>
    public abstract byte[]? DataBytes();

    public abstract void UnloadBaked();

    /// <summary>Drops the database; the next access loads it again.</summary>
    public abstract void Reload();

    /// <summary>Makes the rows look up those of other databases again.</summary>
    public abstract void ForgetReferences();

    public abstract Type GetDataType();

    public abstract TesselDatabase GetData();

    public abstract TesselDatabase GetBakedData();

    public virtual string GetBakedResourcePath() => Name;

    public virtual string GetCachePath() => Path.Combine(ConfigFiles.CacheFolder, Name + ".bytes");

    public virtual bool IsCacheExpired() => false;

    public virtual void DeleteCached()
    {
        try
        {
            ConfigFiles.Delete(GetCachePath());
        }
        catch (Exception e)
        {
            ConfigFiles.Warn("DeleteCache error: " + e);
        }
    }

    public void AnnounceConfigChanged() => ConfigChanged?.Invoke();
}

namespace Quillon.Serialisation;

/// <summary>The base of all <see cref="ConfigHandle{T}"/>, for code that manages databases of many types.</summary>
public abstract class ConfigHandleBase(TesselRoot root, TesselRoot? bakedRoot = null)
{
    /// <summary>Raised when the database was replaced.</summary>
    public event Action? ConfigChanged;

    public TesselRoot Root { get; } = root;

    public TesselRoot BakedRoot { get; } = bakedRoot ?? new TesselRoot();

    public abstract string Name { get; }

    /// <summary>The version of the current database, which is loaded if necessary.</summary>
    public abstract string Version { get; }

    public virtual string VersionForServer => Version;

    /// <summary>The checksum of the current database's bytes, as the server calculates it.</summary>
    public abstract string? Checksum { get; }

    public virtual string? PreferredVariant => null;

    public abstract bool HasData { get; }

    /// <summary>Saves downloaded bytes for the next start. If the file can't be written, they stay in memory.</summary>
    public abstract void Save(byte[] bytes);

    /// <summary>Replaces the current database with downloaded bytes.</summary>
    public abstract void Set(byte[] bytes);

    /// <summary>Returns the bytes of the downloaded copy, or of the build's if there is none. Patches are applied to them.</summary>
    public abstract byte[]? DataBytes();

    public abstract void UnloadBaked();

    /// <summary>Removes the database from memory. The next access loads it again.</summary>
    public abstract void Reload();

    /// <summary>Makes this database's rows look up the rows of other databases again.</summary>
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

namespace Kestrine.Game.Configuration;

/// <summary>What a handle says to whoever keeps configuration up to date.</summary>
public interface IKestrineConfigShouldRefresh
{
    bool ShouldRefreshOnSessionStart();
    /// <summary>True when the version is still the same.</summary>
    bool RefreshNow();
}

/// <summary>Forgets what an older version of the game had downloaded: it may not fit the new one.</summary>
public sealed class KestrineConfigHandle<T>(
    TesselRoot root, TesselRoot bakedRoot, bool refreshesOnSessionStart = false, bool hasLanguages = false)
    : ConfigHandle<T>(root, bakedRoot), IKestrineConfigShouldRefresh where T : TesselDatabase, new()
{
    public override string? PreferredVariant => hasLanguages ? Lang.Language : null;

    public bool ShouldRefreshOnSessionStart() => refreshesOnSessionStart;

    public bool RefreshNow()
    {
        // The copy on the disk is an older one.
        if (CantBeSaved) return true;
        var version = Version;
        UnloadBaked();
        LoadQuietly();
        return Version == version;
    }

    protected override T Load()
    {
        var key = "ConfigV_" + typeof(T).Name;
        // A run without a server doesn't see the downloads, and leaves them to the next run with one.
        var isOther = ConfigFiles.CacheFolder != "" && Prefs.GetString(key) != AppConfig.AppVersion;
        if (isOther) DeleteCached();
        var config = base.Load();
        // Not before it was read: one that fails is tried anew.
        if (isOther) Prefs.SetString(key, AppConfig.AppVersion);
        return config;
    }
}

/// <summary>What only ever comes with the game itself.</summary>
public sealed class BakedConfigHandle<T>(TesselRoot root, TesselRoot bakedRoot) : ConfigHandle<T>(root, bakedRoot)
    where T : TesselDatabase, new()
{
    protected override T Load() => BakedConfig;
}

namespace Kestrine.Game.Configuration;

/// <summary>A configuration that can be loaded again after a download.</summary>
public interface IKestrineConfigShouldRefresh
{
    bool ShouldRefreshOnSessionStart();
    /// <summary>Loads the configuration again. Returns true if the version is still the same.</summary>
    bool RefreshNow();
}

/// <summary>
/// A configuration that can be downloaded. Files that another version of the game has downloaded are deleted, since this version may not be
/// able to use them.
/// </summary>
public sealed class KestrineConfigHandle<T>(
    TesselRoot root, TesselRoot bakedRoot, bool refreshesOnSessionStart = false, bool hasLanguages = false)
    : ConfigHandle<T>(root, bakedRoot), IKestrineConfigShouldRefresh where T : TesselDatabase, new()
{
    public override string? PreferredVariant => hasLanguages ? Lang.Language : null;

    public bool ShouldRefreshOnSessionStart() => refreshesOnSessionStart;

    public bool RefreshNow()
    {
        // Not loaded again, since the copy on the disk is older than the one in memory.
        if (CantBeSaved) return true;
        var version = Version;
        UnloadBaked();
        LoadQuietly();
        return Version == version;
    }

    protected override T Load()
    {
        var key = "ConfigV_" + typeof(T).Name;
        // Another version's download is deleted. A run without a server has no cache folder, so the next run with a server deletes it.
        var isOther = ConfigFiles.CacheFolder != "" && Prefs.GetString(key) != AppConfig.AppVersion;
        if (isOther) DeleteCached();
        var config = base.Load();
        // The version is only stored after the configuration was read, so that a failed attempt is repeated.
        if (isOther) Prefs.SetString(key, AppConfig.AppVersion);
        return config;
    }
}

/// <summary>A configuration that comes with the game, and is never downloaded.</summary>
public sealed class BakedConfigHandle<T>(TesselRoot root, TesselRoot bakedRoot) : ConfigHandle<T>(root, bakedRoot)
    where T : TesselDatabase, new()
{
    protected override T Load() => BakedConfig;
}

/*
 * Exercises the global configuration databases and the startup settings that depend on them:
 * loading across references, the cache of downloaded files, resets, download limits and mocked
 * services. The databases are static, so they are reset both before and after each test, and the
 * reset in Dispose comes before the engine shuts down. Tests that change other static settings,
 * such as the cache folder or the connectivity, restore them in a finally block.
 */
using Kestrine.Game.Delivery.Queue;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.Configuration;

public sealed class ConfigTests : IDisposable
{
    readonly HeadlessPlatform platform = new();

    public ConfigTests()
    {
        Engine.Start(platform);
        Game.Configuration.Config.ResetConfigs();
    }

    public void Dispose()
    {
        Game.Configuration.Config.ResetConfigs();
        Engine.Shutdown();
        platform.Dispose();
    }

    [Fact]
    public void A_database_is_loaded_when_another_database_refers_to_it()
    {
        var beatmap = Game.Configuration.Config.SongConfig.Beatmaps[0];
        Assert.NotEmpty(beatmap.GetInteractionData());
        Assert.Contains(
            Game.Configuration.Config.GameConfig.TopOfFunnelConfig.StreakMilestones, row => row.Difficulty == beatmap.GetDifficulty());
        // Listeners aren't called when nothing has changed.
        var songs = Game.Configuration.Config.SongConfigHandle;
        var changes = 0;
        songs.ConfigChanged += Count;
        Assert.True(songs.RefreshNow());
        songs.ConfigChanged -= Count;
        Assert.Equal(0, changes);
        // Servers and logs identify the player's build by this version.
        Assert.Equal("baked-" + AppConfig.AppVersion, Game.Configuration.Config.GameConfigHandle.Version);

        // A local function gives equal delegates at both uses, so the -= above really removes the
        // listener.
        void Count() => changes++;
    }

    [Fact]
    public void Configuration_downloaded_by_an_older_version_is_deleted_even_after_a_run_without_a_server()
    {
        var songs = Game.Configuration.Config.SongConfigHandle;
        var folder = Path.Combine(platform.DataFolder, "config");
        // The shipped version has to be read before the data is changed below, since both come
        // from the same handle.
        var shipped = songs.Version;
        try
        {
            Quillon.Serialisation.ConfigFiles.CacheFolder = folder;
            songs.Data.version = "older";
            songs.Save(songs.Data.ToBytes());
            // Marks the saved file as downloaded by version 1.0, which differs from the running
            // version.
            Prefs.SetString("ConfigV_SongConfig", "1.0");
            // The first run doesn't use the folder with the old file, the second does. If the
            // first run recorded the current version and left the file in place, the second would
            // take the file for a current one and report "older".
            foreach (var runsWith in (string[])["", folder])
            {
                Quillon.Serialisation.ConfigFiles.CacheFolder = runsWith;
                songs.Reload();
                songs.UnloadBaked();
                Assert.Equal(shipped, songs.Version);
            }
            Assert.Equal(AppConfig.AppVersion, Prefs.GetString("ConfigV_SongConfig"));
        }
        finally { Quillon.Serialisation.ConfigFiles.CacheFolder = ""; }
    }

    [Fact]
    public void A_configuration_reset_undoes_changes_even_in_referenced_databases()
    {
        // The name belongs to a row that the song refers to, so resetting only the song database
        // would leave the change in place.
        Game.Configuration.Config.SongConfig.Songs[0].audioAsset!.name = "changed";
        Game.Configuration.Config.ResetConfigs();
        Assert.NotEqual("changed", Game.Configuration.Config.SongConfig.Songs[0].audioAsset!.name);
    }

    [Fact]
    public void Five_downloads_run_in_parallel_if_the_configuration_sets_no_limit()
    {
        // An empty configuration contains no limits, so the queue has to fall back to its own: 5
        // downloads and 10,000,000 bytes.
        Game.Configuration.Config.GameConfigHandle.Set(new());
        Assert.Equal(
            (5, 10_000_000ul), (AppAssetBundleQueue.MaxNumConcurrentDownloads, AppAssetBundleQueue.MaxNumConcurrentBytesOfDownloadQueue));
    }

    [Theory]
    [InlineData(AppStartupTypeConfig.Default, AppConfig.AppStartupType.Default)]
    [InlineData(AppStartupTypeConfig.Marketing, AppConfig.AppStartupType.Marketing)]
    [InlineData(AppStartupTypeConfig.AutomatedTests, AppConfig.AppStartupType.Default)]
    public void Automated_tests_use_the_default_startup_type(AppStartupTypeConfig configured, AppConfig.AppStartupType expected) =>
        Assert.Equal(expected, AppProfile.GetStartUpTypeFromConfig(configured));

    [Fact]
    public void Services_are_mocked_only_without_a_server_or_in_the_developers_song_list()
    {
        Assert.True(AppProfile.MocksOnline);
        Assert.True(AppConfig.AppConnectivityTypeMakesAllAssetBundlesLocal(AppConfig.AppConnectivity));
        // Connectivity is static and shared with other tests, so the value of this build is kept
        // and put back at the end.
        var built = AppConfig.AppConnectivity;
        AppConfig.AppConnectivity = AppConfig.AppConnectivityType.Default;
        try
        {
            Assert.False(AppProfile.MocksOnline);
            // With default connectivity nothing is mocked until the song list starts. The order
            // matters: SetupStartup runs after it and must still arrive at a startup type that
            // downloads the CMS.
            AppProfile.StartSonglist();
            Assert.True(AppProfile.MocksMorvic);
            AppProfile.SetupStartup();
            Assert.True(AppProfile.StartupTypeDownloadsCMS);
        }
        finally { AppConfig.AppConnectivity = built; }
    }
}

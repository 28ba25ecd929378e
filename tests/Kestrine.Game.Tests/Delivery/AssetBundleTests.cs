/*
 * Loads assets and a scene from real bundle archives in a temporary folder and watches how long
 * the bundles stay open. The constructor packs the archives, points the bundle manager at the
 * folder and applies a patch that describes them. Loading then advances frame by frame through
 * Until, while Open shows the open bundles with their reference counts. Location handler and
 * configuration are static, so Dispose takes both back before it deletes the folder.
 */
using System.IO.Compression;
using Kestrine.Game.Delivery;
using Kestrine.Game.Delivery.Bundles;
using Vantor;
using Vantor.Platforms;
using Config = Kestrine.Game.Configuration.Config;

namespace Kestrine.Game.Tests.Delivery;

/// <summary>Two bundles on this machine: one with a scene, and one with the assets that it needs.</summary>
public sealed class AssetBundleTests : IDisposable
{
    const string SceneId = "scenes/blank";

    readonly HeadlessPlatform platform = new();
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-bundles-").FullName;
    readonly TesselAssetLoader loader;

    public AssetBundleTests()
    {
        Engine.Start(platform);
        Config.ResetConfigs();
        AssetBundleManager.AssetBundleLocation += Folder;
        Pack("scene", $"templates/{SceneId}.xml");
        Pack("shared", "fonts/README.md");
        loader = new();
        // The two bundles depend on each other, and "missing" has no row at all. Loading must
        // neither run in circles nor fail because of this.
        loader.ApplyAssetsPatch(new()
        {
            assetBundles =
            [
                new() { id = "scene", HashAndroid = "1", DependenciesAndroid_id = ["shared", "missing"] },
                new() { id = "shared", HashAndroid = "1", DependenciesAndroid_id = ["scene"] },
            ],
            assets = [new() { id = SceneId, androidBundle = "scene" }],
        });
    }

    public void Dispose()
    {
        AssetBundleManager.AssetBundleLocation -= Folder;
        Config.ResetConfigs();
        Engine.Shutdown();
        platform.Dispose();
        Directory.Delete(folder, true);
    }

    /// <summary>
    /// A method, not a lambda, so that Dispose removes the same handler that the constructor added.
    /// </summary>
    string Folder() => folder;

    void Pack(string id, string file)
    {
        using var archive = ZipFile.Open(Path.Combine(folder, id + "_10.bundle"), ZipArchiveMode.Create);
        // The entry is declared after the archive and so is closed first, before the archive
        // writes its directory.
        using var entry = archive.CreateEntry(file).Open();
        // A file that can't be read is replaced by a single byte, so the archive still has an
        // entry with content.
        entry.Write(Assets.ReadFile(file) ?? [1]);
    }

    AssetBundleManager Bundles => loader.AssetBundleManager;
    static VantorAsset Asset => Config.AssetConfig.GetAssetById(SceneId)!;
    /// <summary>
    /// Sorted, because the order in which bundles open doesn't matter to the tests. The text is
    /// empty when none is open.
    /// </summary>
    string Open => string.Join(' ', Bundles.OpenBundles.Select(static open => $"{open.VantorAssetBundle.id}:{open.RefCount}").Order());

    [Theory]
    [InlineData(7, BundleLocation.Remote, true)]
    [InlineData(8, BundleLocation.Local, false)]
    public void A_bundle_is_local_only_if_its_checksum_matches_the_shipped_one(
        uint crc, BundleLocation said, bool isLocal)
    {
        Config.AssetConfig.assetBundles = [new(Config.AssetConfig.Root) { id = "shipped", CRC = 7 }];
        // The checksum decides, not the location in the row: 7 is local even if marked as remote,
        // and 8 isn't even if marked as local.
        Assert.Equal(isLocal, Bundles.IsLocalAssetBundle(new() { id = "shipped", CRC = crc, Location = said }));
    }

    /// <summary>
    /// Loading and closing need frames to progress, so each check of the condition goes along with
    /// running the engine.
    /// </summary>
    static void Until(Func<bool> condition) => Eventually.Await(condition, Engine.Frame);

    [Fact]
    public void A_copy_of_a_template_keeps_its_bundle_open_until_the_copy_is_destroyed()
    {
        SceneObject? copy = null;
        loader.InstantiateGameObjectAsync(Asset, static template => template.Instantiate(), made => copy = made.Object);
        Until(() => copy != null);
        // Each bundle is counted once, although "shared" refers back to "scene".
        Assert.Equal("scene:1 shared:1", Open);
        copy!.Destroy();
        Until(() => Open == "");
    }

    [Fact]
    public void A_scene_keeps_its_bundle_open_until_it_is_unloaded()
    {
        SceneLoadResult loaded = default;
        loader.LoadSceneAsync(Asset, additive: true, result => loaded = result);
        Until(() => loaded.Scene != null);
        Assert.Equal("scene:1 shared:1", Open);
        Scenes.Unload(loaded.Scene!);
        Until(() => Open == "");
    }

    [Fact]
    public void A_scene_cannot_be_loaded_if_its_bundle_is_closed_meanwhile()
    {
        SceneLoadResult? loaded = null;
        loader.LoadSceneAsync(Asset, additive: true, result => loaded = result);
        // Stops as soon as a bundle is open but before the scene has arrived, so that closing the
        // bundles hits a load in progress.
        Until(() => Bundles.OpenBundles.Count > 0);
        Bundles.UnloadAllAssetBundles();
        Until(() => loaded != null);
        // The caller must still get an answer, with an error text, instead of waiting forever.
        Assert.NotEqual("", loaded!.Value.Error);
        Assert.Equal("", Open);
    }

    [Fact]
    public void A_locked_bundle_stays_open_until_it_is_unlocked()
    {
        AssetBundleLoadResult? locked = null;
        var bundle = Asset.bundle!;
        Bundles.LoadAndLockAssetBundle(bundle, result => locked = result, preloadAllDependencies: false);
        Until(() => locked != null);
        Bundles.TidyOpenBundles();
        // A lock isn't part of the reference count. The count is 0, yet tidying must leave the
        // bundle open. "shared" is absent because dependencies weren't preloaded.
        Assert.Equal("scene:0", Open);
        AssetBundleLoadResult? again = null;
        Bundles.DownloadSingleAssetBundleAndWaitForComplete(bundle, result => again = result);
        Until(() => again != null);
        // A second request gets the bundle that is already open instead of opening the archive
        // again.
        Assert.Same(locked!.Value.AssetBundle, again!.Value.AssetBundle);
        Bundles.UnlockAssetBundle(bundle, unloadAllDependencies: false);
        Bundles.TidyOpenBundles();
        Assert.Equal("", Open);
    }
}

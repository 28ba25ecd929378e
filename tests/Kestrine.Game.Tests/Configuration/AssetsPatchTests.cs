/*
 * Applies a patch to a small shipped asset table and compares the resulting rows as text. The
 * constructor bakes two bundles and two assets into the handle, and the tests apply the shared
 * patch for one platform, repeat it, clear it or replace it with an empty one. Bundles and Assets
 * read the handle anew at each use, so they show row order and contents at that moment.
 */
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.Configuration;

public sealed class AssetsPatchTests : IDisposable
{
    readonly HeadlessPlatform platform = new();
    readonly AssetsConfigHandle handle = new(new(), new());

    public AssetsPatchTests()
    {
        Engine.Start(platform);
        handle.SetBaked(new()
        {
            assetBundles = [new() { id = "same", Hash = "1", CRC = 1 }, new() { id = "newer", Hash = "1", CRC = 1 }],
            assets = [new() { id = "cover", name = "art/cover", bundle_id = "same" }, new() { id = "shipped", name = "art/shipped" }],
        });
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    /// <summary>
    /// For Android, "same" equals its shipped row, "newer" differs in its checksum (2 instead of
    /// 1), "added" is a new row, and "elsewhere" has only an iOS hash and must be skipped.
    /// </summary>
    static readonly AssetsPatchConfig patch = new()
    {
        assetBundles =
        [
            new() { id = "same", HashAndroid = "1", CRCAndroid = 1, SizeInBytesAndroid = 9 },
            new() { id = "newer", HashAndroid = "1", CRCAndroid = 2, SizeInBytesAndroid = 5, DependenciesAndroid_id = ["added"] },
            new() { id = "added", HashAndroid = "3" },
            new() { id = "elsewhere", HashIos = "4" },
        ],
        assets =
        [
            new() { id = "cover", name = "other", androidBundle = "newer" },
            new() { id = "song", name = "songs/song", androidBundle = "added" },
            new() { id = "nowhere", iosBundle = "elsewhere" },
        ],
    };

    string Bundles => string.Join(' ', handle.Data.assetBundles.Select(static row => $"{row.id}:{row.Location}:{row.CRC}"));
    string Assets => string.Join(' ', handle.Data.assets.Select(static row => $"{row.id}:{row.name}:{row.bundle?.id}"));

    [Fact]
    public void A_patch_marks_changed_bundles_as_remote_and_assigns_assets_to_their_new_bundles()
    {
        // This resolves the asset's reference to its bundle. The patch must reset it.
        Assert.Equal("same", handle.Data.assets[0].bundle!.id);
        // The second pass applies the patch to data that is already patched, which must neither
        // duplicate rows nor change them.
        for (var time = 0; time < 2; time++)
        {
            handle.ApplyPatch(patch, Platform.ANDROID);
            Assert.Equal("same:Local:1 newer:Remote:2 added:Remote:0", Bundles);
            // "cover" moves to "newer" but keeps its shipped name, although the patch says
            // "other". "nowhere" has no Android bundle and is left out.
            Assert.Equal("cover:art/cover:newer shipped:art/shipped: song:songs/song:added", Assets);
            Assert.Equal("added", Assert.Single(handle.Data.assetBundles[1].Dependencies).id);
        }
        handle.ClearRemoteData();
        // Clearing removes remote rows instead of restoring them: "newer" disappears although a
        // version of it was shipped, and "cover" goes with it because the patch had moved it
        // there.
        Assert.Equal(("same:Local:1", "shipped:art/shipped:"), (Bundles, Assets));
    }

    [Fact]
    public void Assets_missing_from_a_later_patch_return_to_their_shipped_state()
    {
        var (bundles, assets) = (Bundles, Assets);
        handle.ApplyPatch(patch, Platform.ANDROID);
        var song = handle.Data.assets[2];
        handle.ApplyPatch(patch, Platform.ANDROID);
        // A repeated patch must keep the row object itself, so that references to it stay valid.
        Assert.Same(song, handle.Data.assets[2]);
        // An empty patch, unlike clearing, brings back the shipped rows: "newer" is local with
        // checksum 1 again and loses its dependency on "added".
        handle.ApplyPatch(new() { assetBundles = [], assets = [] }, Platform.ANDROID);
        Assert.Equal((bundles, assets), (Bundles, Assets));
        Assert.Empty(handle.Data.assetBundles[1].Dependencies);
    }

    [Fact]
    public void A_patch_contains_separate_builds_of_the_bundles_for_each_platform()
    {
        handle.ApplyPatch(patch, Platform.IOS);
        // "same" and "newer" have no iOS build in the patch and keep their shipped state.
        // "elsewhere" sets no checksum, hence the 0.
        Assert.Equal("same:Local:1 newer:Local:1 elsewhere:Remote:0", Bundles);
    }
}

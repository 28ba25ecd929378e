using Kestrine.Model.RemoteConfiguration;
using Kestrine.Online.RemoteConfiguration;
using Kestrine.Tests;

namespace Kestrine.Online.Tests.RemoteConfiguration;

public sealed class ConfigLoaderTests : EngineTest
{
    static readonly byte[] shipped = Create("old"), newest = Create("new");

    readonly WebFiles web = new();
    readonly ConfigHandle<RemoteConfig> handle;
    readonly List<int> errors = [];
    byte[]? baked = shipped;

    public ConfigLoaderTests()
    {
        ConfigFiles.CacheFolder = Path.Combine(Platform.DataFolder, "config");
        ConfigFiles.ReadBaked = _ => baked;
        handle = new(new(), new());
        web.Files["whole"] = newest;
    }

    public override void Dispose()
    {
        ConfigFiles.CacheFolder = "";
        ConfigFiles.ReadBaked = static _ => null;
        web.Dispose();
        base.Dispose();
    }

    static byte[] Create(string test) => new RemoteConfig { version = "1", abTests = [new() { id = test }] }.ToBytes();

    string Test => handle.Data.abTests is [var test] ? test.id : "";

    ConfigLoader Refresh(string patch = "", bool apply = true, string whole = "whole")
    {
        ConfigLoader loader = new(handle, new() { Attempts = 1 }) { onError = error => errors.Add(error.Code) };
        CMSMetaInfo server = new()
        {
            type = nameof(RemoteConfig), version = "1", checksum = ChecksumCalculator.Calc(newest), contentUrl = web.Address + whole,
            patchUrl = patch == "" ? "" : web.Address + patch,
        };
        var isDone = false;
        var routine = Routine.Start(loader.Refresh([new() { type = "Other" }, server], apply, null));
        FramesUntil(() => isDone = routine.IsDone);
        Assert.True(isDone && !loader.Refreshing);
        return loader;
    }

    [Fact]
    public void A_configuration_is_updated_with_a_patch_instead_of_a_full_download()
    {
        web.Files["patch.gz"] = Online.Gateway.Frames.Compress(BinaryDiff.Create(shipped, newest));
        var loader = Refresh("patch.gz");
        Assert.Equal(("new", "patch.gz"), (Test, string.Join(' ', web.Asked)));
        Assert.Equal(ChecksumCalculator.Calc(newest), loader.ClientInfo.checksum);
        // The next start reads the new configuration from the disk, and has nothing to download.
        handle.Reload();
        Refresh("patch.gz");
        Assert.Equal(("new", 1), (Test, web.Asked.Count));
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData("missing", "missing whole")]
    [InlineData("damaged", "damaged whole")]
    [InlineData("other", "other whole")]
    public void The_whole_configuration_is_downloaded_if_there_is_no_valid_patch(string patch, string asked)
    {
        web.Files["damaged"] = [1, 2, 3];
        web.Files["other"] = BinaryDiff.Create(shipped, Create("neither"));
        Refresh(patch);
        Assert.Equal(("new", asked), (Test, string.Join(' ', web.Asked)));
        Assert.Empty(errors);
    }

    [Fact]
    public void The_whole_configuration_is_downloaded_if_there_is_no_old_one_to_patch()
    {
        baked = null;
        Refresh("patch");
        Assert.Equal(("new", "whole"), (Test, string.Join(' ', web.Asked)));
    }

    [Theory]
    [InlineData("missing", CMSManager.ErrorCodes.DownloadFailed)]
    [InlineData("empty", CMSManager.ErrorCodes.DownloadFailed)]
    [InlineData("packed.gz", CMSManager.ErrorCodes.DownloadFailed)]
    [InlineData("damaged", CMSManager.ErrorCodes.CheckSumFailed)]
    public void A_missing_or_damaged_file_leaves_the_configuration_unchanged(string whole, int error)
    {
        web.Files["empty"] = [];
        web.Files["damaged"] = web.Files["packed.gz"] = [1, 2, 3];
        Refresh(whole: whole);
        Assert.Equal(("old", error), (Test, Assert.Single(errors)));
        handle.Reload();
        Assert.Equal("old", Test);
    }

    [Fact]
    public void A_postponed_configuration_is_applied_only_once()
    {
        var loader = Refresh(apply: false);
        Assert.Equal("old", Test);
        loader.Apply();
        Assert.Equal("new", Test);
        handle.Set(shipped);
        loader.Apply();
        Assert.Equal("old", Test);
    }

    [Fact]
    public void AB_test_allocations_are_stored_for_each_account_in_one_folder()
    {
        CMSABTestStorage storage = new(Path.Combine(Platform.DataFolder, "abtesting"));
        ABTestUserAllocation[] Read(string clide)
        {
            var reading = storage.GetAllocationsAsync(clide, default);
            FramesUntil(() => reading.IsCompleted);
            return reading.GetAwaiter().GetResult();
        }
        void Save(string clide, ABTestUserAllocation[]? allocations)
        {
            var saving = storage.SaveAllocationsAsync(clide, allocations, default);
            FramesUntil(() => saving.IsCompleted);
            saving.GetAwaiter().GetResult();
        }

        foreach (var clide in new[] { "me", "../../me" })
        {
            Assert.Empty(Read(clide));
            Save(clide, [new() { abTestId = "prices", variantId = "low" }]);
            Assert.Equal("low", Assert.Single(Read(clide)).variantId);
            Assert.Equal(
                Path.Combine(Platform.DataFolder, "abtesting"), Path.GetDirectoryName(Path.GetFullPath(storage.GetFileId(clide))));
        }
        File.WriteAllBytes(storage.GetFileId("me"), [255, 255]);
        Assert.Empty(Read("me"));
        Save("me", null);
        Save("me", null);
        Assert.False(File.Exists(storage.GetFileId("me")));
        Assert.Throws<ArgumentException>(() => Save("", []));
        Assert.Throws<ArgumentException>(() => Read(""));
    }
}

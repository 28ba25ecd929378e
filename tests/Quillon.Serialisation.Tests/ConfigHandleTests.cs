namespace Quillon.Serialisation.Tests;

public sealed class ConfigHandleTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory().FullName;
    readonly TesselRoot root = new();
    byte[]? baked = Music("baked");

    public ConfigHandleTests()
    {
        ConfigFiles.CacheFolder = folder;
        ConfigFiles.ReadBaked = name => name == "Music" ? baked : null;
    }

    string CachePath => Path.Combine(folder, "Music.bytes");

    public void Dispose() => Directory.Delete(folder, true);

    [Fact]
    public void The_configuration_in_the_build_is_used_until_another_one_is_stored()
    {
        var handle = new ConfigHandle<Music>(root);
        Assert.False(handle.HasData);
        Assert.Equal("baked", handle.Version);
        Assert.Same(handle.Data, root.GetDb<Music>());
        Assert.Same(root, handle.Data.songs[0].Root);

        var changes = 0;
        handle.ConfigChanged += () => changes++;
        handle.Set(Music("new"));
        Assert.Equal(("new", 1, false), (handle.Version, changes, File.Exists(CachePath)));
        handle.Save(Music("new"));
        Assert.Equal("new", new ConfigHandle<Music>(new()).Version);
        Assert.Equal(ChecksumCalculator.Calc(Music("new")), handle.Checksum);

        handle.DeleteCached();
        handle.Reload();
        Assert.Equal("baked", handle.Version);

        handle.SetBaked(new() { version = "patched" });
        Assert.Equal(("patched", handle.BakedConfig), (handle.BakedConfig.version, handle.BakedRoot.GetDb<Music>()));
    }

    [Fact]
    public void An_expired_download_is_ignored_together_with_its_checksum()
    {
        var handle = new ExpiringHandle(root);
        handle.Save(Music("new"));
        handle.IsExpired = true;
        Assert.Equal(("baked", ChecksumCalculator.Calc(baked!)), (handle.Version, handle.Checksum));
    }

    sealed class ExpiringHandle(TesselRoot root) : ConfigHandle<Music>(root)
    {
        public bool IsExpired { get; set; }
        public override bool IsCacheExpired() => IsExpired;
    }

    [Fact]
    public void Without_a_cache_folder_the_working_directory_is_neither_read_nor_changed()
    {
        File.WriteAllBytes("Music.bytes", Music("of somebody else"));
        ConfigFiles.CacheFolder = "";
        var handle = new ConfigHandle<Music>(root);
        Assert.Equal("baked", handle.Version);
        handle.Save(Music("new"));
        handle.DeleteCached();
        Assert.Equal(Music("of somebody else"), File.ReadAllBytes("Music.bytes"));
        File.Delete("Music.bytes");
    }

    [Fact]
    public void Without_a_baked_config_the_database_is_empty()
    {
        baked = null;
        var handle = new ConfigHandle<Music>(root);
        Assert.Empty(handle.Data.songs);
        Assert.Null(handle.Checksum);
    }

    [Theory]
    [InlineData(true)] // cut between two rows, it still reads as a smaller database
    [InlineData(false)]
    public void A_damaged_file_is_renamed(bool cut)
    {
        var handle = new ConfigHandle<Music>(root);
        handle.Save(Music("new"));
        File.WriteAllBytes(CachePath, cut ? File.ReadAllBytes(CachePath)[..5] : [1, 2, 3]);
        Assert.Equal("baked", handle.Version);
        Assert.Equal(ChecksumCalculator.Calc(baked!), handle.Checksum);
        Assert.Equal(baked, handle.DataBytes());
        Assert.True(File.Exists(CachePath + ".damaged"));
    }

    [Fact]
    public void A_damaged_file_that_cannot_be_renamed_is_ignored()
    {
        File.WriteAllBytes(CachePath, [1, 2, 3]);
        Directory.CreateDirectory(CachePath + ".damaged");
        Assert.Equal("baked", new ConfigHandle<Music>(root).Version);
    }

    [Fact]
    public void Invalid_bytes_do_not_replace_the_database()
    {
        var handle = new ConfigHandle<Music>(root);
        var before = handle.Data;
        Assert.ThrowsAny<Exception>(() => handle.Set([0]));
        Assert.Same(before, root.GetDb<Music>());
        Assert.Same(before, handle.Data);
    }

    [Fact]
    public void A_loaded_config_has_a_settings_record_even_if_its_file_lacks_one() =>
        Assert.NotNull(ConfigHandle.Load<Music>(Music("old"), root).Data.settings);

    static byte[] Music(string version) => new Music { version = version, songs = [new() { id = 1 }] }.ToBytes();
}

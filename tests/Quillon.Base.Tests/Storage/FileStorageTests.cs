namespace Quillon.Base.Tests.Storage;

public sealed class FileStorageTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory().FullName;
    readonly FileStorage storage;

    public FileStorageTests() => storage = new FileStorage(Path.Combine(folder, "images"));

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Theory]
    [InlineData("..")]
    [InlineData("../x")]
    [InlineData("a\\b")]
    [InlineData("/etc/passwd")]
    [InlineData(".hidden")]
    [InlineData("a picture")]
    public void Ids_with_special_characters_cannot_leave_the_storage_folder(string id)
    {
        storage.Store([1], id);
        Assert.Equal([1], File.ReadAllBytes(storage.GetFilepath(id)));
        Assert.Equal(Path.Combine(folder, "images"), Path.GetDirectoryName(Path.GetFullPath(storage.GetFilepath(id))));
        Assert.Matches("^[0-9a-f]{64}$", Path.GetFileName(storage.GetFilepath(id)));
    }

    [Fact]
    public void A_plain_id_is_used_as_the_file_name()
    {
        Assert.Equal("Cover_1-b.png", Path.GetFileName(storage.GetFilepath("Cover_1-b.png")));
        Assert.Throws<ArgumentException>(() => storage.GetExists(""));
    }

    [Fact]
    public void A_file_keeps_its_old_content_if_new_content_cannot_be_stored()
    {
        storage.Store([1], "a");
        // A folder in the temporary file's place makes the write fail.
        Directory.CreateDirectory(storage.GetFilepath("a.tmp"));
        Assert.ThrowsAny<Exception>(() => storage.Store([2, 3], "a"));
        Assert.Equal([1], File.ReadAllBytes(storage.GetFilepath("a")));
    }

    [Fact]
    public void Files_unused_for_a_given_time_are_deleted()
    {
        var old = DateTime.UtcNow.AddDays(-10);
        foreach (var id in new[] { "used", "unused" })
        {
            storage.Store([1], id);
            File.SetLastAccessTimeUtc(storage.GetFilepath(id), old);
        }
        storage.GetFilepath("used");
        storage.Purge(DateTime.UtcNow.AddDays(-1));
        Assert.True(storage.GetExists("used"));
        Assert.False(storage.GetExists("unused"));
        storage.Remove("unused");
    }
}

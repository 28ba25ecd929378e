using Kestrine.Game.Delivery;
using Vantor;
using Vantor.Templates;

namespace Kestrine.Game.Tests.Delivery;

public sealed class ShippedFilesTests : IDisposable
{
    readonly string shipped = Assets.ContentFolder;
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("kestrine-content-");

    public ShippedFilesTests()
    {
        folder.CreateSubdirectory("baked");
        File.WriteAllText(PathOf("baked/SongConfig.bytes"), "123456789");
        File.WriteAllText(PathOf("cover.png"), "pixels");
        // The game accepts symbolic links in place of its files. On Windows, few users are allowed to create one.
        File.WriteAllText(PathOf("home"), "123456789");
        if (OperatingSystem.IsWindows()) File.Copy(PathOf("home"), PathOf("home.xml"));
        else File.CreateSymbolicLink(PathOf("home.xml"), PathOf("home"));
        File.WriteAllText(PathOf("baked/files"), "000000000009 cbf43926 baked/SongConfig.bytes\n000000000006 00000000 cover.png\n000000000009 cbf43926 home.xml\n");
        Assets.ContentFolder = folder.FullName;
    }

    /// <summary>Returns the first fault, with forward slashes on every platform.</summary>
    static string? FindFault() => ShippedFiles.FindFault()?.Replace(Path.DirectorySeparatorChar, '/');

    string PathOf(string file) => Path.Combine(folder.FullName, file);

    public void Dispose()
    {
        Assets.ContentFolder = shipped;
        folder.Delete(recursive: true);
    }

    [Theory]
    [InlineData("cover.png", "pixels", null)]
    [InlineData("cover.png", null, "cover.png is missing.")]
    [InlineData("cover.png", "pix", "cover.png is damaged.")]
    [InlineData("baked/SongConfig.bytes", "123456780", "baked/SongConfig.bytes is damaged.")]
    [InlineData("home.xml", "123456780", "home.xml is damaged.")]
    [InlineData("baked/files", "000000000009 cbf4", "baked/files is damaged.")]
    [InlineData("baked/files", "pixels instead of a list of files", "baked/files is damaged.")]
    [InlineData("baked/files", null, "There is no content of the game in ")]
    public void A_missing_or_damaged_file_is_reported(string file, string? becomes, string? fault)
    {
        File.Delete(PathOf(file));
        if (becomes != null) File.WriteAllText(PathOf(file), becomes);
        var found = FindFault();
        if (fault == null) Assert.Null(found);
        else Assert.Contains(fault, found);
    }

    /// <summary>Virus scanners lock files that were just unpacked.</summary>
    [Fact]
    public async Task A_locked_file_is_reported_only_if_it_stays_locked()
    {
        Task<string?> fault;
        using (Hold("home.xml"))
        {
            fault = Task.Run(FindFault);
            await Task.Delay(100, TestContext.Current.CancellationToken);
        }
        Assert.Null(await fault);
        using (Hold("baked/SongConfig.bytes")) Assert.Contains("baked/SongConfig.bytes can't be read.", FindFault());
        using (Hold("baked/files")) Assert.Contains("baked/files can't be read.", FindFault());
        // A file can also be locked only after the check, when the starting game reads it.
        folder.CreateSubdirectory("templates");
        File.WriteAllText(PathOf("templates/title.xml"), "<Template/>");
        using (Hold("templates/title.xml"))
            Assert.Contains(
                "title.xml(1): it can't be read.", Assert.Throws<TemplateException>(static () => Template.Need("title")).Message);

        FileStream Hold(string file) => File.Open(PathOf(file), FileMode.Open, FileAccess.ReadWrite, FileShare.None);
    }
}

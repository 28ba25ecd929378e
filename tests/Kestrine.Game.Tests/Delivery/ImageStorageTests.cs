using Kestrine.Game.Delivery.Files;
using Vantor;
using Vantor.Graphics;
using Vantor.Platforms;

namespace Kestrine.Game.Tests.Delivery;

public sealed class ImageStorageTests : IDisposable
{
    readonly HeadlessPlatform platform = new();

    public ImageStorageTests() => Engine.Start(platform);

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    [Theory]
    [InlineData(9, true)]
    [InlineData(11, false)]
    public void Pictures_unused_for_ten_days_are_deleted_even_in_subfolders(int days, bool stays)
    {
        ImageStorage storage = new();
        storage.StoreImage(new Texture(1, 1, [1, 2, 3, 255]), "face", ImageStorage.EncodingType.Jpg_75);
        var path = storage.GetImageFilepath("face");
        var below = Path.Combine(Directory.CreateDirectory(Path.Combine(Path.GetDirectoryName(path)!, "old")).FullName, "face.png");
        File.Copy(path, below);
        foreach (var file in new[] { path, below }) File.SetLastAccessTimeUtc(file, DateTime.UtcNow.AddDays(-days));
        storage.PurgeImages();
        Assert.Equal((stays, stays), (storage.GetImageExists("face"), File.Exists(below)));
    }
}

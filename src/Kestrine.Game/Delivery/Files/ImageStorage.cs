using Quillon.Base.Storage;

namespace Kestrine.Game.Delivery.Files;

/// <summary>Keeps pictures that were downloaded, players' own for example, until nobody has looked at them for long.</summary>
public sealed class ImageStorage
{
    public enum EncodingType { Jpg_75, Png }

    const int JpegQuality = 75;
    static readonly TimeSpan ExpirationTimespan = TimeSpan.FromDays(10);

    readonly FileStorage files = new(Path.Combine(Engine.Platform.DataFolder, "Images"));
    readonly Dictionary<string, Texture> cachedTextures = [];

    public ImageStorage() => PurgeImages();

    public void PurgeImages()
    {
        files.Purge(DateTime.UtcNow - ExpirationTimespan);
        foreach (var id in cachedTextures.Keys.Where(id => !files.GetExists(FileOf(id))).ToArray()) cachedTextures.Remove(id);
    }

    /// <summary>Whatever the bytes are, the file is called the same.</summary>
    static string FileOf(string id) => id + ".png";

    public void StoreImage(byte[] bytes, string id) => files.TryStore(bytes, FileOf(id));

    /// <summary>For one that was decoded already; it is there now, also when the disk is full.</summary>
    public void StoreImage(byte[] bytes, string id, Texture texture)
    {
        StoreImage(bytes, id);
        cachedTextures[id] = texture;
    }

    public void StoreImage(Texture texture, string id, EncodingType encodingType) =>
        StoreImage(encodingType == EncodingType.Png ? texture.EncodePng() : texture.EncodeJpeg(JpegQuality), id, texture);

    public bool GetImageExists(string id) => cachedTextures.ContainsKey(id) || files.GetExists(FileOf(id));

    /// <summary>Null when there is none. A second look costs nothing.</summary>
    public Texture? GetImage(string id)
    {
        if (cachedTextures.TryGetValue(id, out var known)) return known;
        var read = files.Read(FileOf(id), static bytes => Texture.Decode(bytes));
        if (read) cachedTextures[id] = read;
        return read;
    }
}

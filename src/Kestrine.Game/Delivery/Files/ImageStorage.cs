namespace Kestrine.Game.Delivery.Files;

/// <summary>Stores downloaded pictures, such as those of players. Pictures that haven't been used for some days are deleted.</summary>
public class ImageStorage
{
    public enum EncodingType { Jpg_75, Png }

    /// <summary>Used for every image, whatever its format.</summary>
    const string Extension = ".png";
    const int JpegQuality = 75;

    readonly Dictionary<string, Texture> cachedTextures = [];

    protected virtual string ImageDir => Path.Combine(Engine.Platform.DataFolder, "Images");
    protected virtual TimeSpan ExpirationTimespan => TimeSpan.FromDays(10);
    protected virtual bool CacheOpenTextures => true;
    protected virtual DateTime CurrentTime => DateTime.UtcNow;

    FileStorage Files => field ??= new(ImageDir);

    [Inject]
    void OnInject() => PurgeImages();

    public void PurgeImages()
    {
        if (!Directory.Exists(ImageDir)) return;
        var limit = CurrentTime - ExpirationTimespan;
        foreach (var path in Directory.GetFiles(ImageDir, "*", SearchOption.AllDirectories))
        {
            if (File.GetLastAccessTimeUtc(path) >= limit) continue;
            Logger.LogCh("File", "Deleting image as it hasn't been accessed in a while:", path);
            try { File.Delete(path); }
            // The file may still be in use, which mustn't stop the game from starting.
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Logger.WarnCh("File", $"Can't delete {path}:", e.Message);
            }
        }
        foreach (var id in cachedTextures.Keys.Where(id => !Files.GetExists(id + Extension)).ToArray()) cachedTextures.Remove(id);
    }

    public void StoreImage(byte[] bytes, string id) => Files.TryStore(bytes, id + Extension);

    /// <summary>Stores an image that is already decoded. It can be used from memory even if the disk is full.</summary>
    public void StoreImage(byte[] bytes, string id, Texture texture)
    {
        StoreImage(bytes, id);
        cachedTextures[id] = texture;
    }

    public void StoreImage(Texture texture, string id, EncodingType encodingType) =>
        StoreImage(EncodeTextureToBytes(texture, encodingType), id, texture);

    protected virtual byte[] EncodeTextureToBytes(Texture texture, EncodingType encodingType) =>
        encodingType == EncodingType.Png ? texture.EncodePng() : texture.EncodeJpeg(JpegQuality);

    public bool GetImageExists(string id) => cachedTextures.ContainsKey(id) || Files.GetExists(id + Extension);

    /// <summary>Returns a stored picture, or null when there is none. It is cached, so a second call costs nothing.</summary>
    public Texture? GetImage(string id)
    {
        if (cachedTextures.TryGetValue(id, out var known)) return known;
        var read = Files.Read(id + Extension, static bytes => Texture.Decode(bytes));
        if (read && CacheOpenTextures) cachedTextures[id] = read;
        return read;
    }

    public string GetImageFilepath(string id) => Files.GetFilepath(id + Extension);
    public string GetIdFromFilepath(string path) => Path.ChangeExtension(Path.GetRelativePath(ImageDir, path), null);
}

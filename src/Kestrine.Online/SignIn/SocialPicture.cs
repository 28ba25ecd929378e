using System.Collections;
using System.Security.Cryptography;
using System.Text;
using Vantor.Graphics;

namespace Kestrine.Online.SignIn;

public interface ImageLoader
{
    /// <summary>Loads a picture. If that fails, the callback isn't called.</summary>
    void Load(string pictureUrl, Action<Texture> OnLoaded);
}

/// <summary>A user's profile picture, loaded when it is first needed, and cached for a week.</summary>
public sealed class SocialPicture
{
    /// <summary>The maximum width and height in pixels. No picture is shown larger.</summary>
    public const int MaxSide = 512;
    const int LongestName = 100;
    static readonly TimeSpan CacheExpiry = TimeSpan.FromDays(7);

    readonly string cacheId, pictureUrl;
    readonly ImageLoader loader;

    public SocialPicture(string cacheId, string url, ImageLoader loader, bool loadNow)
    {
        this.cacheId = cacheId;
        pictureUrl = url;
        this.loader = loader;
        if (loadNow) Load();
    }

    /// <summary>Null until it was loaded.</summary>
    public Texture? texture { get; set; }
    public List<Action<Texture>> OnLoaded { get; } = [];

    string CachePath => Path.Combine(Engine.Platform.DataFolder, "pictures", "sp-" + FileName(cacheId));

    public void Bind(Action<Texture> callback)
    {
        if (texture is { } known && known)
        {
            callback(known);
            return;
        }
        OnLoaded.Add(callback);
        Load();
    }

    /// <summary>
    /// Makes a file name from an id, which comes from an external service. An id that isn't a plain name is hashed, with a prefix that no
    /// plain name can have.
    /// </summary>
    static string FileName(string id) =>
        id.Length is > 0 and <= LongestName && id[0] != '.' && id.All(static c => char.IsAsciiLetterOrDigit(c) || c is '.' or '-' or '_')
            ? id : "~" + Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(id)));

    void Load()
    {
        if (LoadCache()) Announce();
        else loader.Load(pictureUrl, BindTexture);
    }

    bool LoadCache()
    {
        try
        {
            FileInfo file = new(CachePath);
            if (file.Exists && file.LastWriteTimeUtc > Time.UtcNow - CacheExpiry)
                texture = Texture.Decode(File.ReadAllBytes(file.FullName), MaxSide);
            return texture;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.WarnCh(QuillSocial.LOGCH, "Failed to load cached picture", e);
            return false;
        }
    }

    void BindTexture(Texture loaded)
    {
        texture = loaded;
        Announce();
        SaveCache(loaded);
    }

    void Announce()
    {
        foreach (var callback in OnLoaded.ToArray()) callback(texture!);
    }

    void SaveCache(Texture picture)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(CachePath)!);
            File.WriteAllBytes(CachePath, picture.EncodePng());
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.WarnCh(QuillSocial.LOGCH, "Failed to save cached picture", e);
        }
    }
}

/// <summary>Fetches pictures from the web.</summary>
public sealed class WebImageLoader(ICoroutineRunner runner) : ImageLoader
{
    const int MaxLength = 4 << 20;
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    public void Load(string pictureUrl, Action<Texture> OnLoaded) => runner.StartCoroutine(Download(pictureUrl, OnLoaded));

    static IEnumerator Download(string url, Action<Texture> onLoaded)
    {
        using CancellationTokenSource end = new();
        try
        {
            var loading = Web.Get(url, Patience, MaxLength, token: end.Token);
            while (!loading.IsCompleted) yield return null;
            var answer = loading.Result;
            var decoding = Background.Run(() => answer.IsOk ? Texture.Decode(answer.Body, SocialPicture.MaxSide) : null);
            while (!decoding.IsCompleted) yield return null;
            if (decoding.Result is { } picture) onLoaded(picture);
            else Logger.WarnCh(QuillSocial.LOGCH, "Failed to load picture", url, answer.IsOk ? "It is none" : answer.Error, answer.Status);
        }
        finally { end.Cancel(); }
    }
}

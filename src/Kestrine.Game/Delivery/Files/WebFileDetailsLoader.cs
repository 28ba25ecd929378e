/*
 * Runs a load attempt as a coroutine that waits for a task, so that reading, downloading and
 * decoding don't block a frame. The task checks the bytes' CRC and has the subclass turn them into
 * an asset through Make. The loader owns the finished asset until Dispose, which releases it
 * through DestroyAsset. The subclasses for text and textures supply only these steps.
 */
using System.Collections;

namespace Kestrine.Game.Delivery.Files;

/// <summary>Loads a file from the disk or, if it isn't there, from its URL, and then keeps it on the disk.</summary>
public abstract class WebFileDetailsLoader<T, U>(FileDetails fileDetails, U setup, IFileStorage storage, ICoroutineRunner coroutineRunner)
    : FileDetailsLoader<T, U>(fileDetails, setup, storage, coroutineRunner) where T : Asset where U : FileDetailsSetup
{
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    /// <summary>
    /// Set by each attempt that ends before Dispose, and null if that attempt failed.
    /// </summary>
    T? loaded;
    bool isDisposed;

    public override T? GetLoadedObject() => loaded;

    /// <summary>Decodes the file, on any thread. Null when it has another format.</summary>
    protected abstract T? Make(byte[] bytes);

    protected virtual void DestroyAsset(T asset) { }

    protected override IEnumerator DoSingleLoadAttempt(FileDetails fileDetails, Action<LoadAttemptResult> onComplete)
    {
        var loading = Load(fileDetails);
        while (!loading.IsCompleted) yield return null;
        if (loading.IsFaulted) Logger.WarnCh("File", fileDetails.id, loading.Exception!.InnerException!.Message);
        var (result, asset) = loading.IsCompletedSuccessfully ? loading.Result : (LoadAttemptResult.LoadError, null);
        // Dispose came while the file was loading, when there was no asset to destroy yet. It is
        // destroyed here instead, and onComplete isn't called.
        if (isDisposed)
        {
            if (asset) DestroyAsset(asset);
            yield break;
        }
        loaded = asset;
        onComplete(result);
    }

    async Task<(LoadAttemptResult, T?)> Load(FileDetails file)
    {
        var isKept = IsFileAlreadyDownloaded();
        byte[] bytes;
        if (isKept) bytes = await File.ReadAllBytesAsync(GetFullDownloadedFilename());
        else
        {
            var answer = await Online.Web.Get(file.url, Patience);
            if (!answer.IsOk) return (LoadAttemptResult.LoadError, null);
            bytes = answer.Body;
        }

        // Applies to bytes from the disk as well as from the web.
        if (!CheckCRC(bytes, file)) return (LoadAttemptResult.CRCError, null);
        var asset = await Background.Run(() => Make(bytes));
        if (!asset)
        {
            // An unusable file is removed, so that the next attempt downloads it anew.
            Storage.Remove(file.GetDownloadedFilename());
            return (LoadAttemptResult.LoadError, null);
        }

        // Storing comes last, so a new file is kept only after it has passed the CRC check and
        // been decoded. The attempt succeeds whatever TryStore returns.
        if (!isKept) Storage.TryStore(bytes, file.GetDownloadedFilename());
        return (LoadAttemptResult.Success, asset);
    }

    public override void Dispose()
    {
        // The flag tells a running attempt to discard its asset. Clearing the field below keeps a
        // second call from destroying the asset twice.
        isDisposed = true;
        if (loaded) DestroyAsset(loaded);
        loaded = null;
        base.Dispose();
    }
}

public sealed class TextAssetFileDetailsLoaderSetup : FileDetailsSetup;

public sealed class TextAssetFileDetailsLoader(
    FileDetails fileDetails, TextAssetFileDetailsLoaderSetup setup, IFileStorage storage, ICoroutineRunner coroutineRunner)
    : WebFileDetailsLoader<TextAsset, TextAssetFileDetailsLoaderSetup>(fileDetails, setup, storage, coroutineRunner)
{
    /// <summary>
    /// No format is checked here: any bytes become an asset, with an empty name if there are no
    /// file details.
    /// </summary>
    protected override TextAsset Make(byte[] bytes) => new(FileDetails?.id ?? "", bytes);
}

public sealed class Texture2DAssetFileDetailsLoaderSetup : FileDetailsSetup
{
    public bool CompressTexture { get; init; }
}

public sealed class Texture2DAssetFileDetailsLoader(
    FileDetails fileDetails, Texture2DAssetFileDetailsLoaderSetup setup, IFileStorage storage, ICoroutineRunner coroutineRunner)
    : WebFileDetailsLoader<Texture, Texture2DAssetFileDetailsLoaderSetup>(fileDetails, setup, storage, coroutineRunner)
{
    /// <summary>
    /// Load calls this on a background thread. The sides are tested after decoding, which may have
    /// scaled them down: 1024 x 512 is compressed in place, while 1000 x 512 is returned
    /// uncompressed. CanCompress is false for null, so a failed decode skips the compression and is
    /// returned as null.
    /// </summary>
    protected override Texture? Make(byte[] bytes)
    {
        var texture = Texture.Decode(bytes, StreamableImageController.MaxSide);
        if (Setup.CompressTexture && CanCompress(texture)) texture!.Compress(TextureCompression.Fine);
        return texture;
    }

    /// <summary>Whether both sides are powers of two: other textures would have to be padded.</summary>
    public static bool CanCompress(Texture? texture) =>
        texture && BitOperations.IsPow2(texture.Width) && BitOperations.IsPow2(texture.Height);

    protected override void DestroyAsset(Texture asset) => asset.Destroy();
}

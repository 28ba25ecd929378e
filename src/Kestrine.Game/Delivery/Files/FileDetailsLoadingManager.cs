using System.Diagnostics.CodeAnalysis;

namespace Kestrine.Game.Delivery.Files;

/// <summary>
/// Loads single files that the configuration describes: each once for all its listeners, and a few at a time. A file is unloaded when its
/// last listener is removed.
/// </summary>
public sealed class FileDetailsLoadingManager(ICoroutineRunner coroutineRunner, IFileStorage storage, int maxSimultaneousDownloads = 4)
{
    const string Channel = "File";

    readonly List<IFileDetailsLoader> loadQueue = [];

    /// <param name="onLoadComplete">Gets the loader, even if it has failed; null when the request is invalid.</param>
    public void LoadFileDetails<T, U>(FileDetails? fileDetails, U setup, Action<FileDetailsLoader<T, U>?> onLoadComplete)
        where T : class where U : FileDetailsSetup
    {
        if (typeof(T) != typeof(TextAsset) && typeof(T) != typeof(Texture))
        {
            Refuse("LoadFileDetails could not match a IFileDetailsLoader for the asset type", typeof(T).Name);
            return;
        }
        if (fileDetails == null)
        {
            Refuse("LoadFileDetails had null fileDetails, not going to load");
            return;
        }
        if (fileDetails.id.Length == 0 || !fileDetails.IsValidURL())
        {
            Refuse("LoadFileDetails FileDetails", fileDetails.id, "had invalid URL:", fileDetails.url);
            return;
        }
        var known = Find(fileDetails);
        if (GetFileDetailsLoader<T, U>(known, out var shared))
        {
            shared.AddOnLoadCompleteListener(onLoadComplete);
            return;
        }
        if (known != null)
        {
            Refuse("LoadFileDetails FileDetails", fileDetails.id, "in progress but is wrong type", known.GetType().Name);
            return;
        }
        if (!GetFileDetailsLoader<T, U>(Create(fileDetails, setup), out var loader))
        {
            Refuse("LoadFileDetails couldn't instantiate", typeof(T).Name, "as an FileDetailsLoader");
            return;
        }
        loader.AddOnLoadCompleteListener(onLoadComplete);
        // A load that has ended frees a slot for the next one.
        loader.Ended += ProcessDownloads;
        loadQueue.Add(loader);
        ProcessDownloads();

        void Refuse(params ReadOnlySpan<object?> why)
        {
            Logger.WarnCh(Channel, why);
            onLoadComplete(null);
        }
    }

    public void RemoveInterestInFileDetails<T, U>(FileDetails? fileDetails, Action<FileDetailsLoader<T, U>?> onLoadComplete)
        where T : class where U : FileDetailsSetup
    {
        if (fileDetails == null || Find(fileDetails) is not { } known) return;
        if (!GetFileDetailsLoader<T, U>(known, out var loader))
        {
            Logger.WarnCh(Channel, "RemoveInterestInFileDetails", fileDetails.id, "in progress but is wrong type", known.GetType().Name);
            return;
        }
        loader.RemoveOnLoadCompleteListener(onLoadComplete);
        if (loader.NumCompleteListeners > 0) return;
        loadQueue.Remove(loader);
        loader.Dispose();
        ProcessDownloads();
    }

    /// <summary>Casts a loader. False when it is null, or made for another type of asset or setup.</summary>
    public static bool GetFileDetailsLoader<T, U>(IFileDetailsLoader? any, [NotNullWhen(true)] out FileDetailsLoader<T, U>? loader)
        where T : class where U : FileDetailsSetup => (loader = any as FileDetailsLoader<T, U>) != null;

    IFileDetailsLoader? Find(FileDetails fileDetails) => loadQueue.Find(loader => loader.FileDetails?.id == fileDetails.id);

    IFileDetailsLoader? Create(FileDetails fileDetails, FileDetailsSetup setup) => setup switch
    {
        TextAssetFileDetailsLoaderSetup text => new TextAssetFileDetailsLoader(fileDetails, text, storage, coroutineRunner),
        Texture2DAssetFileDetailsLoaderSetup texture => new Texture2DAssetFileDetailsLoader(fileDetails, texture, storage, coroutineRunner),
        _ => null,
    };

    /// <summary>Starts waiting downloads, as many as the limit allows.</summary>
    public void ProcessDownloads()
    {
        var free = maxSimultaneousDownloads - loadQueue.Count(static loader => loader.IsLoading());
        foreach (var loader in loadQueue.Where(static loader => loader.CanStartLoad()).Take(free).ToArray()) loader.StartLoad();
    }
}

using System.Collections;

namespace Kestrine.Game.Delivery;

public interface IFileDetailsLoader
{
    FileDetails? FileDetails { get; }
    bool CanStartLoad();
    bool IsLoading();
    void StartLoad();
}

public static class FileDetailsExtensions
{
    public static bool IsValidURL(this FileDetails fileDetails) => Online.Web.IsAddress(fileDetails.url);

    /// <summary>Returns the file's name on this device.</summary>
    public static string GetDownloadedFilename(this FileDetails? fileDetails) => fileDetails?.id ?? "";
}

/// <summary>Further settings for loading a file.</summary>
public class FileDetailsSetup;

/// <summary>
/// Loads one file that the configuration describes, for all listeners. Subclasses decide where it comes from, and what object is made of
/// it.
/// </summary>
public abstract class FileDetailsLoader<T, U> : IFileDetailsLoader, IDisposable where T : class where U : FileDetailsSetup
{
    public enum State { Unknown, InvalidFileDetails, ReadyToLoad, Loading, LoadFail, LoadComplete, Disposed }
    public enum LoadAttemptResult { Unknown, LoadError, CRCError, Success }

    const int MAX_NUM_LOAD_ATTEMPTS = 3;

    readonly ICoroutineRunner coroutineRunner;
    readonly List<Action<FileDetailsLoader<T, U>>> onLoadCompleteListeners = [];
    State state;

    protected FileDetailsLoader(FileDetails? fileDetails, U setup, IFileStorage storage, ICoroutineRunner coroutineRunner)
    {
        FileDetails = fileDetails;
        Setup = setup;
        Storage = storage;
        this.coroutineRunner = coroutineRunner;
        var isValid = fileDetails is { id.Length: > 0 } && fileDetails.IsValidURL();
        state = isValid ? State.ReadyToLoad : State.InvalidFileDetails;
    }

    public FileDetails? FileDetails { get; private set; }
    protected U Setup { get; }
    /// <summary>Stores the downloaded file under its id.</summary>
    protected IFileStorage Storage { get; }
    /// <summary>Raised when the load has succeeded or failed.</summary>
    public event Action? Ended;
    public int NumCompleteListeners => onLoadCompleteListeners.Count;
    public bool IsErrorState => state is State.InvalidFileDetails or State.LoadFail;
    public bool CanStartLoad() => state == State.ReadyToLoad;
    public bool IsLoading() => state == State.Loading;

    public abstract T? GetLoadedObject();

    /// <summary>Tries once to load the file. The callback gets the result, unless the loader has been disposed meanwhile.</summary>
    protected abstract IEnumerator DoSingleLoadAttempt(FileDetails fileDetails, Action<LoadAttemptResult> onComplete);

    /// <summary>Adds a callback for the end of the load. If the load has already ended, the callback is called at once.</summary>
    public void AddOnLoadCompleteListener(Action<FileDetailsLoader<T, U>>? callback)
    {
        if (callback == null) return;
        onLoadCompleteListeners.Add(callback);
        if (state == State.LoadComplete || IsErrorState) callback(this);
    }

    public void RemoveOnLoadCompleteListener(Action<FileDetailsLoader<T, U>> callback) => onLoadCompleteListeners.Remove(callback);

    public void StartLoad()
    {
        if (CanStartLoad()) coroutineRunner.StartCoroutine(Load(FileDetails!));
        else Logger.WarnCh("File", "StartLoad can't load", FileDetails?.id, "while it is", state);
    }

    IEnumerator Load(FileDetails fileDetails)
    {
        state = State.Loading;
        var result = LoadAttemptResult.Unknown;
        try
        {
            for (var attempt = 0; attempt < MAX_NUM_LOAD_ATTEMPTS && result != LoadAttemptResult.Success; attempt++)
            {
                yield return DoSingleLoadAttempt(fileDetails, attempted => result = attempted);
                if (state == State.Disposed) yield break;
                // Removes a damaged copy, which would otherwise be read again each time.
                if (result == LoadAttemptResult.CRCError && IsFileAlreadyDownloaded()) Storage.Remove(fileDetails.GetDownloadedFilename());
            }
        }
        finally
        {
            // Listeners are called even if an attempt throws an exception.
            if (state == State.Loading) TellAll(result == LoadAttemptResult.Success);
        }
    }

    void TellAll(bool isLoaded)
    {
        state = isLoaded ? State.LoadComplete : State.LoadFail;
        // A listener may remove other listeners, which are then not called.
        foreach (var listener in onLoadCompleteListeners.ToArray())
            if (onLoadCompleteListeners.Contains(listener)) listener(this);
        Ended?.Invoke();
    }

    protected bool IsFileAlreadyDownloaded() => FileDetails != null && Storage.GetExists(FileDetails.GetDownloadedFilename());

    protected string GetFullDownloadedFilename() => Storage.GetFilepath(FileDetails.GetDownloadedFilename());

    /// <summary>Returns whether the checksum is right. A file without one is always accepted.</summary>
    protected static bool CheckCRC(byte[]? bytes, FileDetails fileDetails) =>
        bytes != null && (fileDetails.crc == 0 || Crc32.Compute(bytes) == fileDetails.crc);

    public virtual void Dispose()
    {
        FileDetails = null;
        state = State.Disposed;
        onLoadCompleteListeners.Clear();
        GC.SuppressFinalize(this);
    }
}

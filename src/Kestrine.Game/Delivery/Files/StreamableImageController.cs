/*
 * Shares one download and one texture among all who ask for the same URL, and holds the settings
 * that can slow this down for testing. LoadImage passes shipped pictures on, and makes a queued
 * item for any other new URL. ProcessDownloads starts a limited number of Download coroutines,
 * each of which waits for Load and ends in OnDownloadComplete, which calls the listeners and
 * starts the next downloads. Callers must pass the same callback to RemoveInterestInImage as to
 * LoadImage, or the texture stays loaded.
 */
using System.Collections;

namespace Kestrine.Game.Delivery.Files;

/// <summary>
/// Loads each picture once for all its listeners: from the shipped files, else from the copy on the disk, else from its URL. The texture is
/// destroyed when the last listener is removed.
/// </summary>
public sealed class StreamableImageController(
    AppCoroutineRunner coroutineRunner, IFileStorage imageStorage, iStreamableImageControllerSettings? settings)
    : IStreamableImageController
{
    const string LOG_CH = "streaming";
    const int MaxSimultaneousImageDownloads = 4;
    /// <summary>Longest side of a texture in pixels. Larger pictures are scaled down, since no window shows more.</summary>
    public const int MaxSide = 2048;
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    readonly ShippedImages shipped = new();
    /// <summary>
    /// Items that wait or are being downloaded, in the order of their requests. They leave when the
    /// download ends.
    /// </summary>
    readonly List<Item> queueItems = [];
    /// <summary>
    /// Also holds loaded items that still have listeners. The key is the URL, so pictures with
    /// different ids but the same URL share the first one's item.
    /// </summary>
    readonly Dictionary<string, Item> itemsByUrl = [];

    /// <summary>A picture that was requested, with its listeners.</summary>
    sealed class Item(StreamableImage image)
    {
        public readonly StreamableImage Image = image;
        public readonly List<Action<Texture?>> Listeners = [];
        public Texture? Texture;
        public bool DownloadInProgress;
    }

    public iStreamableImageControllerSettings? GetSettings() => settings;

    public bool TestImageDownloaded(StreamableImage image) =>
        shipped.TestImageDownloaded(image) || image.id.Length > 0 && imageStorage.GetExists(image.id);

    /// <summary>
    /// The order of the checks matters: shipped pictures are served before the id and URL are
    /// checked, as they need no URL. Without a callback, Fetch calls this method again with one of
    /// its own.
    /// </summary>
    public void LoadImage(StreamableImage? image, Action<Texture?>? onLoaded)
    {
        if (onLoaded == null) Fetch(image);
        else if (image == null) Refuse("Streamable image was null!");
        else if (shipped.TestImageDownloaded(image)) shipped.LoadImage(image, onLoaded);
        else if (image.id.Length == 0) Refuse("Streamable image had no ID, this would crash when trying to store on disk!");
        else if (!image.IsValidURL()) Refuse($"Streamable image had invalid URL: {image.id} {image.url}");
        else if (!itemsByUrl.TryGetValue(image.url, out var item))
        {
            item = new(image) { Listeners = { onLoaded } };
            itemsByUrl[image.url] = item;
            queueItems.Add(item);
            ProcessDownloads();
        }
        else
        {
            // The listener is added before it is called, so that it can remove itself from within
            // the callback. If there is no texture yet, OnDownloadComplete calls it later.
            item.Listeners.Add(onLoaded);
            if (item.Texture) onLoaded(item.Texture);
        }

        void Refuse(string why)
        {
            Logger.WarnCh(LOG_CH, why);
            onLoaded(null);
        }
    }

    /// <summary>Downloads a picture that no caller waits for, and only keeps it on the disk.</summary>
    void Fetch(StreamableImage? image)
    {
        // LetGo gives up its interest as soon as it is called, so the texture is destroyed at once
        // unless others listen. Its delegates within one Fetch are equal, which lets Remove find
        // the right one.
        LoadImage(image, LetGo);

        void LetGo(Texture? texture) => RemoveInterestInImage(image, LetGo);
    }

    public void RemoveInterestInImage(StreamableImage? image, Action<Texture?> onLoaded)
    {
        if (image == null) return;
        if (shipped.TestImageDownloaded(image)) shipped.RemoveInterestInImage(image, onLoaded);
        else if (itemsByUrl.TryGetValue(image.url, out var item) && item.Listeners.Remove(onLoaded)) LetGoOfUnwanted(item);
    }

    /// <summary>Unloads a picture without listeners. A running download is still completed, and kept on the disk.</summary>
    void LetGoOfUnwanted(Item item)
    {
        // The last condition skips an item that was already let go, whose URL may meanwhile belong
        // to a newer item. An item still waiting in the queue passes all three, and so is
        // cancelled before its download starts.
        if (item.Listeners.Count > 0 || item.DownloadInProgress || itemsByUrl.GetValueOrDefault(item.Image.url) != item) return;
        itemsByUrl.Remove(item.Image.url);
        queueItems.Remove(item);
        if (item.Texture) item.Texture.Destroy();
    }

    void ProcessDownloads()
    {
        var running = queueItems.Count(static item => item.DownloadInProgress);
        // With three running and five waiting, 4 - 3 lets one more start. The array fixes the
        // choice before the loop changes the flags that the filter reads.
        var next = queueItems.Where(static item => !item.DownloadInProgress).Take(MaxSimultaneousImageDownloads - running).ToArray();
        foreach (var item in next)
        {
            item.DownloadInProgress = true;
            coroutineRunner.StartCoroutine(Download(item));
        }
    }

    IEnumerator Download(Item item)
    {
        // Without settings the delay is null, and null > 0 is false, so there is no wait.
        var delay = imageStorage.GetExists(item.Image.id) ? settings?.FileLoadDelay : settings?.DownloadDelay;
        if (delay > 0) yield return new WaitSeconds(delay.Value);
        var loading = Load(item.Image);
        while (!loading.IsCompleted) yield return null;
        if (loading.IsFaulted) Logger.WarnCh(LOG_CH, item.Image.id, loading.Exception!.InnerException!.Message);
        OnDownloadComplete(item, loading.IsCompletedSuccessfully ? loading.Result : null);
    }

    async Task<Texture?> Load(StreamableImage image)
    {
        if (await Background.Run(() => imageStorage.Read(image.id, static bytes => Texture.Decode(bytes, MaxSide))) is { } kept)
            return kept;
        var answer = await Online.Web.Get(image.url, Patience);
        if (!answer.IsOk) return null;
        var texture = await Background.Run(() => Texture.Decode(answer.Body, MaxSide));
        // Only bytes that could be decoded are kept. They are stored as received, not scaled down,
        // so each later read applies MaxSide again.
        if (texture) imageStorage.TryStore(answer.Body, image.id);
        return texture;
    }

    void OnDownloadComplete(Item item, Texture? texture)
    {
        item.DownloadInProgress = false;
        item.Texture = texture;
        queueItems.Remove(item);
        // A failed download is forgotten, so that the next request tries again.
        if (!texture) itemsByUrl.Remove(item.Image.url);
        // Callbacks may add or remove listeners, hence the copy. If the first listener removes the
        // second, Contains keeps the second from being called, perhaps with a destroyed texture.
        // One added meanwhile isn't in the copy, but LoadImage has already given it the texture.
        foreach (var listener in item.Listeners.ToArray())
            if (item.Listeners.Contains(listener)) listener(texture);
        // Covers a download whose last listener left while it was running.
        if (texture) LetGoOfUnwanted(item);
        ProcessDownloads();
    }
}

/// <summary>Settings for streamed pictures. Developers can delay the pictures, to see what slow networks and devices look like.</summary>
public sealed class KestrineStreamableImageControllerSettings(DeviceSettings deviceSettings) : iStreamableImageControllerSettings
{
    const int MinDelay = 5, MaxDelay = 9;

    /// <summary>
    /// Null until the property is set. From then on, the value here takes precedence over the
    /// device settings.
    /// </summary>
    bool? downloadDelayEnabled, fileLoadDelayEnabled;

    public float DownloadDelay { get; private set; }
    public float FileLoadDelay { get; private set; }
    public WrapMode? DefaultTextureWrapMode => WrapMode.Clamp;
    public LoadedCallbackBehaviourType LoadedCallbackBehaviour => LoadedCallbackBehaviourType.CallbackOnlyWhenLoading;

    public bool DownloadDelayEnabled
    {
        get => downloadDelayEnabled ?? deviceSettings.Developer.Debug_DownloadDelayEnabled.Value;
        set
        {
            downloadDelayEnabled = value;
            DownloadDelay = Draw(value);
        }
    }

    public bool FileLoadDelayEnabled
    {
        get => fileLoadDelayEnabled ?? deviceSettings.Developer.Debug_FileLoadDelayEnabled.Value;
        set
        {
            fileLoadDelayEnabled = value;
            FileLoadDelay = Draw(value);
        }
    }

    /// <summary>
    /// The delays are 0 until this runs. Each is drawn once, not per picture, and stays the same
    /// until its property is set.
    /// </summary>
    [Inject]
    void OnInject()
    {
        DownloadDelay = Draw(DownloadDelayEnabled);
        FileLoadDelay = Draw(FileLoadDelayEnabled);
    }

    /// <summary>
    /// The upper bound of Next is exclusive, so the + 1 makes 9 possible: the result is a whole
    /// number of seconds from 5 to 9.
    /// </summary>
    static float Draw(bool isEnabled) => isEnabled ? Random.Shared.Next(MinDelay, MaxDelay + 1) : 0;

    public override string ToString() =>
        "KestrineStreamableImageControllerSettings:\n"
        + $"  DownloadDelayEnabled:{DownloadDelayEnabled}{(DownloadDelayEnabled ? $" DownloadDelay:{DownloadDelay}" : "")}\n"
        + $"  FileLoadDelayEnabled:{FileLoadDelayEnabled}{(FileLoadDelayEnabled ? $" FileLoadDelay:{FileLoadDelay}" : "")}";
}

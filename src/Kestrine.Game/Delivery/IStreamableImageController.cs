namespace Kestrine.Game.Delivery;

/// <summary>Loads pictures that the configuration refers to by id, on request.</summary>
public interface IStreamableImageController
{
    bool TestImageDownloaded(StreamableImage image);
    /// <summary>Loads a picture. The callback gets null if that fails.</summary>
    void LoadImage(StreamableImage image, Action<Texture?> onLoaded);
    /// <summary>Releases the texture, or cancels the callback if it hasn't been called yet.</summary>
    void RemoveInterestInImage(StreamableImage image, Action<Texture?> onLoaded);
    iStreamableImageControllerSettings? GetSettings() => null;
}

/// <summary>Whether a view calls back again when it is asked to load the picture that it already shows.</summary>
public enum LoadedCallbackBehaviourType { CallbackAlways, CallbackOnlyWhenLoading }

public interface iStreamableImageControllerSettings
{
    /// <summary>Seconds to wait before each download, to simulate a slow network.</summary>
    float DownloadDelay { get; }
    /// <summary>Seconds to wait before a picture is read from the disk, to simulate a slow device.</summary>
    float FileLoadDelay { get; }
    /// <summary>The wrap mode for elements whose template doesn't set one.</summary>
    WrapMode? DefaultTextureWrapMode { get; }
    LoadedCallbackBehaviourType LoadedCallbackBehaviour { get; }
}

/// <summary>Loads pictures that ship with the game, and needs no server.</summary>
public sealed class ShippedImages : IStreamableImageController, iStreamableImageControllerSettings
{
    readonly List<(string Id, Action<Texture?> OnLoaded)> awaited = [];

    public float DownloadDelay => 0;
    public float FileLoadDelay => 0;
    public WrapMode? DefaultTextureWrapMode => WrapMode.Clamp;
    public LoadedCallbackBehaviourType LoadedCallbackBehaviour => LoadedCallbackBehaviourType.CallbackOnlyWhenLoading;

    public iStreamableImageControllerSettings GetSettings() => this;

    public bool TestImageDownloaded(StreamableImage image) => Assets.Has<Texture>(image.id);

    public void LoadImage(StreamableImage image, Action<Texture?> onLoaded)
    {
        if (!TestImageDownloaded(image))
        {
            onLoaded(null);
            return;
        }
        var request = (image.id, onLoaded);
        awaited.Add(request);
        Assets.LoadAsync<Texture>(image.id, texture =>
        {
            if (awaited.Remove(request)) onLoaded(texture);
        });
    }

    public void RemoveInterestInImage(StreamableImage image, Action<Texture?> onLoaded) => awaited.Remove((image.id, onLoaded));
}

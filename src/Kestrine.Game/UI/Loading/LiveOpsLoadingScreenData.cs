namespace Kestrine.Game.UI.Loading;

/// <summary>Downloads one picture for loading screens, and keeps track of its state.</summary>
public sealed class LiveOpsLoadingScreenData(IStreamableImageController images, LiveOpsLoadingScreenTemplate loadingScreen)
{
    public enum eState { Unknown, NotDownloaded, Downloading, Available, Invalid, Disposed }

    Action<LiveOpsLoadingScreenData>? onLoadComplete;

    public LiveOpsLoadingScreenTemplate LiveOpsLoadingScreen => loadingScreen;
    public eState State { get; private set; } = loadingScreen.mainImage is null ? eState.Invalid : eState.Unknown;
    public bool IsDownloading => State == eState.Downloading;
    public bool NeedsLoadStep => State is eState.Unknown or eState.NotDownloaded;
    public bool IsAvailable => State == eState.Available;

    public void LoadIfNecessary(Action<LiveOpsLoadingScreenData> onComplete)
    {
        if (State == eState.Unknown)
            State = images.TestImageDownloaded(loadingScreen.mainImage!) ? eState.Available : eState.NotDownloaded;
        if (State != eState.NotDownloaded)
        {
            onComplete(this);
            return;
        }
        onLoadComplete = onComplete;
        State = eState.Downloading;
        images.LoadImage(loadingScreen.mainImage!, OnLoadComplete);
    }

    // Releases the texture. The picture stays on the device, and loading screens take it from there.
    void OnLoadComplete(Texture? texture)
    {
        if (State == eState.Disposed) return;
        // Set before the texture is released, since a release destroys the texture.
        State = texture ? eState.Available : eState.Invalid;
        images.RemoveInterestInImage(loadingScreen.mainImage!, OnLoadComplete);
        onLoadComplete?.Invoke(this);
    }

    public void Cleanup()
    {
        if (IsDownloading)
            images.RemoveInterestInImage(loadingScreen.mainImage!, OnLoadComplete);
        onLoadComplete = null;
        State = eState.Disposed;
    }
}

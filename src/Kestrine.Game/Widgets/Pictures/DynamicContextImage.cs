using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Game.Widgets.Pictures;

/// <summary>
/// Shows a picture that is only known at run time: one that the configuration names, a song's cover, or one that a screen loads. It is
/// unloaded while a song is played.
/// </summary>
public sealed class DynamicContextImage : UIElement
{
    [Inject] readonly TesselAssetLoader assetLoader = null!;
    [Inject] readonly SongAssetLoader songAssetLoader = null!;
    [Inject(Optional = true)] readonly IStreamableImageController? streamableImageController = null;

    // If the template has both of these images, only the first one is used.
    /// <summary>If this is a <see cref="TamberFlowImage"/>, it also shows the progress of the download.</summary>
    [Authored] Image? image = null;
    [Authored] RawImage? rawImage = null;
    /// <summary>Shows songs' covers. If null, they are shown like other pictures.</summary>
    [Authored] SongArtworkElement? artworkImage = null;

    /// <summary>Loads the current picture, and calls back with it as a sprite or as a texture.</summary>
    Action<Action<Sprite?, Texture?>>? source;
    Action? release, onImageSet, onImageCleared;
    StreamableImage? streamingImage;
    int requestCount;
    /// <summary>The raw image's UV area in the template. Null unless the image shows a sprite, which needs another area.</summary>
    Rect? ownArea;

    public TamberFlowImage? FlowImage => image as TamberFlowImage;
    public Image? Image => image;
    public RawImage? RawImage => rawImage;
    public SongArtworkElement? ArtworkImage => artworkImage;
    public SceneObject? ImageObject =>
        image ? image.Object
        : rawImage ? rawImage.Object
        : null;
    public UIRect? RectTransform =>
        image ? image.Rect
        : rawImage ? rawImage.Rect
        : null;

    [Inject]
    void Listen(
        [Inject(Optional = true)] Signal<ContextEnabledEvent>? contextEnabled,
        [Inject(Optional = true)] Signal<ContextDisabledEvent>? contextDisabled)
    {
        contextEnabled?.Add(_ => Load(), this);
        contextDisabled?.Add(_ => Wipe(), this);
    }

    public void SetImage(SongTemplate? song, Action? onImageSet = null, Action? onImageCleared = null)
    {
        if (song == null || !artworkImage && !image) SetImage(song.GetCover(), onImageSet, onImageCleared);
        else if (artworkImage) SetSource(_ => ShowArtwork(artworkImage), onImageSet, onImageCleared);
        else SetSource(answer => ShowCover(image!, answer), onImageSet, onImageCleared);

        void ShowArtwork(SongArtworkElement artwork)
        {
            release += artwork.CleanupArtwork;
            artwork.Object.Active = true;
            // Other pictures may use the same image, and hide it while they load.
            GameObjectUtils.SetActiveIfExists(artwork.ArtworkImage, true);
            artwork.Setup(song);
        }

        void ShowCover(Image target, Action<Sprite?, Texture?> answer)
        {
            SongCover cover = new(songAssetLoader, target);
            release += () =>
            {
                cover.Dispose();
                // Enabled again, since the image is disabled while a cover is loading.
                if (target) target.Enabled = true;
            };
            cover.Show(song, () => answer(target.Sprite, null));
        }
    }

    public void SetImage(VantorAsset? asset, Action? onImageSet = null, Action? onImageCleared = null) =>
        SetImage(asset, AssetLoadingPriority.DEFAULT_IMAGE_LOADING_PRIORITY, onImageSet, onImageCleared);

    /// <param name="loadingPriority">The priority among the downloads for <see cref="TamberFlowImage"/>s.</param>
    public void SetImage(VantorAsset? asset, int loadingPriority, Action? onImageSet = null, Action? onImageCleared = null) =>
        SetSource(asset == null ? null : answer =>
    {
        if (image is TamberFlowImage flowImage && flowImage)
        {
            flowImage.Object.Active = true;
            flowImage.LoadImage(asset, loaded => answer(loaded.Sprite, null), loadingPriority);
        }
        else if (image) release += assetLoader.Borrow<Sprite>(asset, sprite => answer(sprite, null));
        else release += assetLoader.Borrow<Texture>(asset, texture => answer(null, texture));
    }, onImageSet, onImageCleared);

    public void SetImage(StreamableImage? streamed, Action? onImageSet = null, Action? onImageCleared = null)
    {
        if (streamed != null && streamed == streamingImage) return;
        SetSource(streamed == null || streamableImageController == null ? null : answer =>
        {
            void OnLoaded(Texture? texture) => answer(null, texture);
            release += () => streamableImageController.RemoveInterestInImage(streamed, OnLoaded);
            streamableImageController.LoadImage(streamed, OnLoaded);
        }, onImageSet, onImageCleared);
        streamingImage = streamed;
    }

    public void SetImage(Action<Action<Texture?>> loadTexture, Action? onImageSet = null, Action? onImageCleared = null) =>
        SetSource(answer => loadTexture(texture => answer(null, texture)), onImageSet, onImageCleared);

    public void SetImage(Action<Action<Sprite?>> loadSprite, Action? onImageSet = null, Action? onImageCleared = null) =>
        SetSource(answer => loadSprite(sprite => answer(sprite, null)), onImageSet, onImageCleared);

    /// <summary>Ignores the result of a load that is still running.</summary>
    public void CancelLoad() => requestCount++;

    public void Clear()
    {
        Wipe();
        source = null;
        streamingImage = null;
    }

    public void SetColour(Color colour)
    {
        if (image) image.Color = colour;
        else rawImage.TrySetColor(colour);
    }

    void SetSource(Action<Action<Sprite?, Texture?>>? source, Action? onImageSet, Action? onImageCleared)
    {
        // The callback isn't called for a picture that is replaced by another.
        this.onImageCleared = null;
        Clear();
        this.source = source;
        this.onImageSet = onImageSet;
        this.onImageCleared = onImageCleared;
        Load();
    }

    void Load()
    {
        var request = ++requestCount;
        GameObjectUtils.SetActiveIfExists(ImageObject, false);
        if (source == null) return;
        source((sprite, texture) =>
        {
            if (this && request == requestCount) Show(sprite, texture);
        });
    }

    void Show(Sprite? sprite, Texture? texture)
    {
        if (!sprite && !texture) return;
        if (image) image.Sprite = sprite ? sprite : new(texture!, new(0, 0, texture!.Width, texture.Height), new(0.5f));
        else if (!rawImage) return;
        else if (texture) rawImage.Texture = texture;
        else
        {
            ownArea ??= rawImage.UVArea;
            var part = sprite!.OuterUV;
            rawImage.Texture = sprite.Texture;
            rawImage.UVArea = new(part.X, part.Y, part.Z - part.X, part.W - part.Y);
        }
        GameObjectUtils.SetActiveIfExists(ImageObject, true);
        onImageSet?.Invoke();
    }

    void Wipe()
    {
        CancelLoad();
        release?.Invoke();
        release = null;
        if (image is TamberFlowImage flowImage && flowImage) flowImage.CleanupLoadedAsset();
        else if (image) image.Sprite = null;
        else if (rawImage)
        {
            rawImage.Texture = null;
            rawImage.UVArea = ownArea ?? rawImage.UVArea;
            ownArea = null;
        }
        else if (artworkImage && artworkImage.ArtworkImage) artworkImage.ArtworkImage.Sprite = null;
        else return;
        onImageCleared?.Invoke();
    }

    protected override void OnDestroyed()
    {
        CancelLoad();
        release?.Invoke();
    }
}

/// <summary>Helpers for templates that may have no image. They do nothing if it is null.</summary>
public static class DynamicContextImageExtensions
{
    public static void TrySetImage(
        this DynamicContextImage? image, VantorAsset? asset, Action? onImageSet = null, Action? onImageCleared = null)
    {
        if (image && asset != null) image.SetImage(asset, onImageSet, onImageCleared);
    }

    public static void TrySetImage(
        this DynamicContextImage? image, VantorAsset? asset, int loadingPriority, Action? onImageSet = null, Action? onImageCleared = null)
    {
        if (image && asset != null) image.SetImage(asset, loadingPriority, onImageSet, onImageCleared);
    }

    public static void TrySetImage(
        this DynamicContextImage? image, Action<Action<Sprite?>> loadSprite, Action? onImageSet = null, Action? onImageCleared = null)
    {
        if (image) image.SetImage(loadSprite, onImageSet, onImageCleared);
    }

    public static void TrySetImage(
        this DynamicContextImage? image, Action<Action<Texture?>> loadTexture, Action? onImageSet = null, Action? onImageCleared = null)
    {
        if (image) image.SetImage(loadTexture, onImageSet, onImageCleared);
    }
}

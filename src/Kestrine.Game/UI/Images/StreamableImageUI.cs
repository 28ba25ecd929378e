using Kestrine.Game.Delivery.Files;
using Kestrine.Game.Delivery.Queue;
using Quillon.UI.Layout;

namespace Kestrine.Game.UI.Images;

/// <summary>
/// Shows a picture that is loaded on demand. Nothing is drawn until it is loaded. If another picture is requested meanwhile, the first one
/// is never shown.
/// </summary>
public sealed class StreamableImageUI : Component
{
    public enum ClampOverride { None, Repeat, Clamp, Mirror, MirrorOnce }

    [Inject] readonly IStreamableImageController images = null!;
    [Inject] readonly VantorAssetAssetLoader assetLoader = null!;

    [Authored] RawImage? rawImage = null;
    /// <summary>Has the states "IsLoading", "IsLoaded" and "IsBroken".</summary>
    [Authored] FlowMultiToggle? state = null;
    /// <summary>Adapts the layout to the picture's proportions.</summary>
    [Authored] AspectRatioFitterLayoutElement? aspectRatioFitter = null;
    /// <summary>
    /// The texture's wrap mode, which applies to all elements that show the texture. By default, the controller's settings decide.
    /// </summary>
    [Authored] ClampOverride clampOverride = ClampOverride.None;

    string? shown;
    StreamableImage? streamableImage;
    Action? forget, whenShown;

    /// <summary>Raised when a load has ended, even without a picture.</summary>
    public event Action<StreamableImageUI>? OnImageLoadComplete;

    public Texture? Texture => rawImage ? rawImage.Texture : null;
    public bool IsLoading { get; private set; }
    /// <summary>Whether the picture with this key is being shown or loaded.</summary>
    public bool Wants(string key) => key == shown;

    /// <summary>
    /// Releases the picture when the object is destroyed, even if this component was never active. The image controller outlives the
    /// session, and would otherwise keep the picture.
    /// </summary>
    [Inject]
    void LeaveWithObject() => Object.Destroyed += _ => Cleanup();

    protected override void OnCreated()
    {
        if (shown == null) SetRawImageEnabled(false);
    }

    /// <summary>Loads a picture that the configuration refers to.</summary>
    public void Load(StreamableImage? image, Action? onShown = null)
    {
        if (image == null) Cleanup();
        // The key includes the area, since several records may show different parts of one picture.
        else if (Begin($"{image.id} {image.url} {image.GetUVArea()}", onShown, image) is { } show)
        {
            // Set in advance, so that the layout doesn't change when the picture is there.
            if (aspectRatioFitter) aspectRatioFitter.AspectRatio = image.AspectRatio;
            forget = () => images.RemoveInterestInImage(image, show);
            images.LoadImage(image, show);
        }
        else if (images.GetSettings()?.LoadedCallbackBehaviour != LoadedCallbackBehaviourType.CallbackOnlyWhenLoading)
            OnImageLoadComplete?.Invoke(this);
    }

    /// <summary>Loads a streamed picture or, if there is none, a texture asset.</summary>
    /// <param name="priority">Used if the asset has to be downloaded.</param>
    public void Load(
        StreamableImage? image, VantorAsset? texture, Action? onShown = null,
        int priority = AssetLoadingPriority.DEFAULT_IMAGE_LOADING_PRIORITY)
    {
        if (image != null || texture == null) Load(image, onShown);
        else if (Begin(texture.id, onShown) is { } show)
        {
            ShownAsset<Texture> asset = new(Object, assetLoader, states: null, show, priority: priority);
            forget = asset.Release;
            asset.Load(texture);
        }
    }

    /// <summary>Loads a picture from another source. Does nothing if the last requested picture has the same key.</summary>
    public void Load(string key, Action<Action<Texture?>> load, Action? onShown = null)
    {
        if (Begin(key, onShown) is { } show) load(show);
    }

    /// <summary>
    /// Begins a request. The returned callback shows the picture, unless another one has been requested meanwhile. Returns null if this
    /// picture was already requested.
    /// </summary>
    Action<Texture?>? Begin(string key, Action? onShown, StreamableImage? record = null)
    {
        if (key == shown) return null;
        Cleanup();
        shown = key;
        streamableImage = record;
        whenShown = onShown;
        SetState(isLoading: true);
        return texture =>
        {
            if (Wants(key)) OnImageLoad(texture);
        };
    }

    public void OnImageLoad(Texture? texture)
    {
        if (!this) return;
        // A picture that wasn't requested, or that can't be shown without an image element, counts as broken.
        if (shown == null || !rawImage) texture = null;

        if (rawImage)
        {
            rawImage.Texture = texture;
            rawImage.UVArea = streamableImage?.GetUVArea() ?? new(0, 0, 1, 1);
        }

        SetRawImageEnabled(texture);
        if (texture) texture.Wrap = GetWrapMode();
        if (texture && aspectRatioFitter && streamableImage is not { HasAspectRatioDefined: true })
            aspectRatioFitter.AspectRatio = (float)texture.Width / texture.Height;

        SetState(isLoaded: texture, isBroken: !texture);
        whenShown?.Invoke();
        OnImageLoadComplete?.Invoke(this);
    }

    public WrapMode GetWrapMode() => clampOverride switch
    {
        ClampOverride.None => images.GetSettings()?.DefaultTextureWrapMode ?? WrapMode.Repeat,
        ClampOverride.Repeat => WrapMode.Repeat,
        // MirrorOnce looks the same, since no element shows more than the first reflection.
        ClampOverride.Mirror or ClampOverride.MirrorOnce => WrapMode.Mirror,
        _ => WrapMode.Clamp,
    };

    public void SetRawImageEnabled(bool enabled)
    {
        if (rawImage) rawImage.Enabled = enabled;
    }

    public void SetIsLoading(bool isLoading) => Show("IsLoading", IsLoading = isLoading);
    public void SetIsLoaded(bool isLoaded) => Show("IsLoaded", isLoaded);
    public void SetImageBroken(bool isBroken) => Show("IsBroken", isBroken);

    void SetState(bool isLoading = false, bool isLoaded = false, bool isBroken = false)
    {
        SetIsLoading(isLoading);
        SetIsLoaded(isLoaded);
        SetImageBroken(isBroken);
    }

    void Show(string entry, bool isOn)
    {
        if (!state) return;
        state.Setup();
        state[entry] = isOn;
    }

    public void Cleanup()
    {
        // Reset first, so that a callback during the release is ignored.
        shown = null;
        streamableImage = null;
        whenShown = null;
        forget?.Invoke();
        forget = null;
        SetState();
        if (!rawImage) return;
        rawImage.Texture = null;
        rawImage.Enabled = false;
        rawImage.UVArea = new(0, 0, 1, 1);
    }
}

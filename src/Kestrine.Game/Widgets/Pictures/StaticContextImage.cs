namespace Kestrine.Game.Widgets.Pictures;

/// <summary>A picture that the template names. It is unloaded while a song is played.</summary>
public sealed class StaticContextImage : UIElement
{
    [Inject] readonly TesselAssetLoader assetLoader = null!;

    [Authored] Image? image = null;
    [Authored] RawImage? rawImage = null;
    [Authored] string assetId = "";
    /// <summary>Whether a picture that was hidden when it was unloaded stays hidden when it is loaded again.</summary>
    [Authored] bool cacheIfObjectIsActivePreUnload = false;

    bool isObjectActivePreUnload = true;
    Action? release;

    public Image? Image => image;
    public RawImage? RawImage => rawImage;
    public string AssetId => assetId;
    public VantorAsset? ImageAsset
    {
        // The catalogue knows the asset's bundle. Assets that come with the game needn't be in the catalogue.
        get => assetId == "" ? null : Config.AssetConfig.GetAssetById(assetId) ?? new() { id = assetId };
        set => assetId = value?.id ?? "";
    }

    [Inject]
    void Listen([Inject(Optional = true)] Signal<ContextEnabledEvent>? contextEnabled,
        [Inject(Optional = true)] Signal<ContextDisabledEvent>? contextDisabled)
    {
        contextEnabled?.Add(_ => Load(), this);
        contextDisabled?.Add(_ =>
        {
            isObjectActivePreUnload = !image || image.Object.Active;
            Clear();
        }, this);
        Load();
    }

    public void SetImage(VantorAsset? asset)
    {
        ImageAsset = asset;
        Clear();
        Load();
    }

    public void Clear()
    {
        if (image) image.Sprite = null;
        else if (rawImage) rawImage.Texture = null;
        release?.Invoke();
        release = null;
    }

    protected override void OnDestroyed() => release?.Invoke();

    void Load()
    {
        if (ImageAsset is not { } asset) return;
        if (image) release += assetLoader.Borrow<Sprite>(asset, sprite =>
        {
            // Without a sprite, the image isn't shown: it would be a plain area.
            if (!image || !sprite) return;
            if (!cacheIfObjectIsActivePreUnload || isObjectActivePreUnload) image.Object.Active = true;
            image.Sprite = sprite;
        });
        else if (rawImage) release += assetLoader.Borrow<Texture>(asset, texture =>
        {
            if (!rawImage || !texture) return;
            rawImage.Object.Active = true;
            rawImage.Texture = texture;
        });
    }
}

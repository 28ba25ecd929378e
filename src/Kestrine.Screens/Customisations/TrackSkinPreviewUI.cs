using Kestrine.Game.UI.Images;
using Kestrine.Game.UI.Looks;
using Quillon.UI.Flow;

namespace Kestrine.Screens.Customisations;

/// <summary>Shows a part of a real track, rendered by its own camera. Above it is the same sky as in a play.</summary>
public sealed class TrackSkinPreviewUI : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly LiveOpsTrackSkinSettings trackSkinSettings = null!;

    [Authored] RawImage screen = null!;
    [Authored] Template trackTemplate = null!;
    [Authored] GradientCore? backgroundGradient = null;
    [Authored] StreamableImageUI topBGImg = null!;
    [Authored] StreamableImageUI? circleImg = null;
    /// <summary>The circle on which some skins centre their top picture.</summary>
    [Authored] UIRect? topCircle = null;
    [Authored] Graphic[] vfxColorGraphics = [];
    /// <summary>The state "IsLoading" is on while a part of the preview is loading.</summary>
    [Authored] FlowMultiToggle? loadingState = null;
    [Authored] int pictureWidth = 720, pictureHeight = 900;

    TrackSkinPreviewTrack? track;
    LiveOpsTrackSkinTemplate trackSkin = null!;
    int itemLoadingCounter;
    bool itemLoadedAlready;

    public void Setup(LiveOpsTrackSkinTemplate skin)
    {
        // The default skin is drawn by the play itself and has no pictures, so a stand-in is shown.
        if (skin == trackSkinSettings.defaultSkin && trackSkinSettings.defaultPreviewSkin is { } stand) skin = stand;
        itemLoadedAlready = skin == trackSkin;
        itemLoadingCounter = 0;
        trackSkin = skin;

        if (backgroundGradient) backgroundGradient.Gradient = skin.GetBackgroundGradient(gameConfig);
        topBGImg.Load(skin.topBgImage, skin.topBgTexture, PlaceTopImage);
        // If the previous skin had the same picture, it isn't loaded again, and the callback isn't called.
        PlaceTopImage();
        if (circleImg)
        {
            circleImg.Object.LocalScale = skin.TopCircleScale();
            circleImg.Load(skin.topCircleImage, skin.topCircleTexture);
        }
        foreach (var graphic in vfxColorGraphics) graphic.Color = skin.vfxColor == 0 ? Color.White : ColourUtils.ToColour(skin.vfxColor);

        if (!track)
        {
            // The track isn't placed among the screens, where everything is measured in pixels.
            track = vantorFactory.InstantiateFromPrefab<TrackSkinPreviewTrack>(trackTemplate.Original)!;
            screen.Texture = track.Film(pictureWidth, pictureHeight);
        }
        track.Object.Active = true;
        track.Show(skin, userBeatmaps.Songs.FirstOrDefault()?.template);
    }

    /// <summary>
    /// Places the top picture at the preview's upper edge or, for some skins, around <see cref="topCircle"/>. The picture is as wide as the
    /// preview.
    /// </summary>
    void PlaceTopImage()
    {
        if (topBGImg.Texture is not { } texture || !texture) return;
        var place = topBGImg.Rect;
        var scale = Rect.Width / texture.Width;
        place.AnchorMax = new(0.5f, 1);
        place.AnchorMin = new(0.5f, 1);
        place.SizeDelta = scale * new Vector2(texture.Width, texture.Height);
        place.Pivot = new(0.5f, trackSkin.topBgAlignsToCircle && topCircle ? 0.5f : 1);
        place.AnchoredPosition = default;
        if (!trackSkin.topBgAlignsToCircle || !topCircle) return;
        topBGImg.Object.Position = topCircle.Object.Position;
        place.AnchoredPosition += new Vector2(0, trackSkin.topBgCircleAlignOffset * scale);
    }

    /// <summary>Keeps the loading state on until <see cref="DoneItemLoading"/> has been called as often as this method.</summary>
    public void AddItemLoading() => itemLoadingCounter++;

    public void DoneItemLoading()
    {
        if (itemLoadingCounter > 0) itemLoadingCounter--;
        else Logger.Warn("Loading count not setup. Call AddItemLoading first.");
    }

    protected override void OnUpdate()
    {
        screen.Enabled = track && !track.IsLoading;
        var isLoading = itemLoadingCounter > 0 || !screen.Enabled || topBGImg.IsLoading || circleImg && circleImg.IsLoading;
        if (loadingState) loadingState["IsLoading"] = isLoading && !itemLoadedAlready;
    }

    /// <summary>Stops the camera. Its last picture stays visible.</summary>
    public void HideImage3DRender()
    {
        if (track) track.Object.Active = false;
    }

    protected override void OnDisabled() => HideImage3DRender();

    protected override void OnDestroyed()
    {
        if (track) track.Object.Destroy();
    }
}

using Kestrine.Game.UI.Images;
using Kestrine.Game.UI.Looks;
using Quillon.UI.Flow;

namespace Kestrine.Screens.Customisations;

/// <summary>A piece of a real track, filmed by a camera of its own, below the sky that it has in a play.</summary>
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
    /// <summary>What some looks want their top picture around.</summary>
    [Authored] UIRect? topCircle = null;
    [Authored] Graphic[] vfxColorGraphics = [];
    /// <summary>"IsLoading".</summary>
    [Authored] FlowMultiToggle? loadingState = null;
    [Authored] int pictureWidth = 720, pictureHeight = 900;

    TrackSkinPreviewTrack? track;
    LiveOpsTrackSkinTemplate trackSkin = null!;
    int itemLoadingCounter;
    bool itemLoadedAlready;

    public void Setup(LiveOpsTrackSkinTemplate skin)
    {
        // The plain one is drawn by the play itself, and has nothing to show here.
        if (skin == trackSkinSettings.defaultSkin && trackSkinSettings.defaultPreviewSkin is { } stand) skin = stand;
        (itemLoadedAlready, itemLoadingCounter, trackSkin) = (skin == trackSkin, 0, skin);
        if (backgroundGradient) backgroundGradient.Gradient = skin.GetBackgroundGradient(gameConfig);
        topBGImg.Load(skin.topBgImage, skin.topBgTexture, PlaceTopImage);
        // Another look may have brought the same picture, which then doesn't come again.
        PlaceTopImage();
        if (circleImg)
        {
            circleImg.Object.LocalScale = skin.TopCircleScale();
            circleImg.Load(skin.topCircleImage, skin.topCircleTexture);
        }
        foreach (var graphic in vfxColorGraphics) graphic.Color = skin.vfxColor == 0 ? Color.White : ColourUtils.ToColour(skin.vfxColor);
        if (!track)
        {
            // Not among the screens: there, everything is measured in pixels.
            track = vantorFactory.InstantiateFromPrefab<TrackSkinPreviewTrack>(trackTemplate.Original)!;
            screen.Texture = track.Film(pictureWidth, pictureHeight);
        }
        track.Object.Active = true;
        track.Show(skin, userBeatmaps.Songs.FirstOrDefault()?.template);
    }

    /// <summary>As wide as the preview, from its top or around the circle.</summary>
    void PlaceTopImage()
    {
        if (topBGImg.Texture is not { } texture || !texture) return;
        var (place, scale) = (topBGImg.Rect, Rect.Width / texture.Width);
        place.AnchorMin = place.AnchorMax = new(0.5f, 1);
        place.SizeDelta = scale * new Vector2(texture.Width, texture.Height);
        place.Pivot = new(0.5f, trackSkin.topBgAlignsToCircle && topCircle ? 0.5f : 1);
        place.AnchoredPosition = default;
        if (!trackSkin.topBgAlignsToCircle || !topCircle) return;
        topBGImg.Object.Position = topCircle.Object.Position;
        place.AnchoredPosition += new Vector2(0, trackSkin.topBgCircleAlignOffset * scale);
    }

    /// <summary>For what else belongs to the look, and comes later than its pictures and its track.</summary>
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

    /// <summary>The camera rests, and its last picture stays.</summary>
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

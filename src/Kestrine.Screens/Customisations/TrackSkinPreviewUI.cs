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
    [Authored] Graphic[] vfxColorGraphics = [];
    [Authored] SceneObject loading = null!;
    [Authored] int pictureWidth = 720, pictureHeight = 900;

    TrackSkinPreviewTrack? track;
    LiveOpsTrackSkinTemplate trackSkin = null!;

    public void Setup(LiveOpsTrackSkinTemplate skin)
    {
        // The plain one is drawn by the play itself, and has nothing to show here.
        if (skin == trackSkinSettings.defaultSkin && trackSkinSettings.defaultPreviewSkin is { } stand) skin = stand;
        trackSkin = skin;
        if (backgroundGradient) backgroundGradient.Gradient = skin.GetBackgroundGradient(gameConfig);
        topBGImg.Load(skin.topBgImage, skin.topBgTexture, PlaceTopImage);
        // Another look may have brought the same picture, which then doesn't come again.
        PlaceTopImage();
        if (circleImg)
        {
            circleImg.Object.LocalScale = skin.TopCircleScale();
            circleImg.Load(skin.topCircleImage, skin.topCircleTexture);
        }
        foreach (var graphic in vfxColorGraphics)
            graphic.Color = skin.vfxColor == 0
                ? Color.White with { A = graphic.Color.A } : ColourUtils.ToColour(skin.vfxColor) with { A = graphic.Color.A };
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
        place.SizeDelta = scale * new Vector2(texture.Width, texture.Height);
        place.Pivot = new(0.5f, trackSkin.topBgAlignsToCircle && circleImg ? 0.5f : 1);
        place.AnchoredPosition = default;
        if (!trackSkin.topBgAlignsToCircle || !circleImg) return;
        topBGImg.Object.Position = circleImg.Object.Position;
        place.AnchoredPosition += new Vector2(0, trackSkin.topBgCircleAlignOffset * scale);
    }

    protected override void OnUpdate()
    {
        screen.Enabled = track && !track.IsLoading;
        loading.Active = !screen.Enabled || topBGImg.IsLoading || circleImg && circleImg.IsLoading;
    }

    /// <summary>The camera rests while the preview is hidden.</summary>
    protected override void OnDisabled()
    {
        if (track) track.Object.Active = false;
    }

    protected override void OnDestroyed()
    {
        if (track) track.Object.Destroy();
    }
}

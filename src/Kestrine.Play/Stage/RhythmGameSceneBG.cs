/*
 * Sizes the backgrounds to the camera's view and cross-fades them with a single alpha. OnCreated
 * measures the view, builds the default gradient, requests the skin's top image and then registers
 * with the two notifiers. RhythmGameDataChanged puts the song's colours either into the liquid
 * background or into the plain song gradient, using the size and mode that OnCreated has stored.
 * Intensity changes go to the alpha setter, which has this component as its listener, and
 * OnVisualIntensityAlphaChanged applies an alpha to the layers.
 */
using Vantor.Animation;

namespace Kestrine.Play.Stage;

/// <summary>The sky behind the track. As the visual intensity rises, the game's own colours fade, and the song's colours appear.</summary>
public sealed class RhythmGameSceneBG : Component, iVisualIntensityAlphaChangeListener, IVisualIntensityChangeListener,
    IRhythmGameDataChangeListener
{
    [Inject] readonly GameCamera gameCamera = null!;
    [Inject] readonly VisualIntensityChangeNotifier visualIntensityChangeNotifier = null!;
    [Inject] readonly RhythmGameDataChangeNotifier rhythmGameDataChangeNotifier = null!;
    [Inject] readonly KestrineFeatureScaling featureScaling = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly GameInteractionData gameInteractionData = null!;
    [Inject] readonly RhythmGameTrackSkinProvider trackSkinProvider = null!;
    [Inject] readonly SessionTrackSkinAssetLoader skinAssetLoader = null!;

    [Authored] RadialGradientMesh? defaultGradientBackground = null;
    /// <summary>The landscape in front of the sky.</summary>
    [Authored] SceneObject? polygonGradientBackground = null;
    [Authored] RadialGradientMesh? songGradientBackground = null;
    [Authored] RhythmGameLiquidGradientBackground? liquidGradientBackground = null;
    [Authored] VisualIntensityDefinition? visualIntensityDefinition = null;
    [Authored] VisualIntensityAlphaSetter? defaultBGAlphaSetter = null;
    [Authored] Gradient blackBackgroundGrad = new([new(Color.Black, 0), new(Color.Black, 1)], [new(1, 0)]);
    [Authored] Renderer? backgroundMesh = null;

    Vector3 size;
    bool isDeluxeMode;

    /// <summary>
    /// Building and fading both ask this, so the song background that is shown is also the one that
    /// got the song's colours.
    /// </summary>
    bool IsLiquid => isDeluxeMode && featureScaling.LiquidGradientEnabled && liquidGradientBackground;
    Vector2 Center => new(0.5f, RhythmGameHUDUtils.GetCircleCenterYScreenHeightFraction(gameConfig.TopOfFunnelConfig));

    protected override void OnCreated()
    {
        isDeluxeMode = gameInteractionData.IsDeluxeMode;
        var camera = gameCamera.Cam;
        var distance = (Object.Position - camera.Object.Position).Length();
        // The view's opposite corners, taken as far from the camera as this object is, give the
        // width and height in world units.
        size = camera.ViewportToWorld(new(1, 1, distance)) - camera.ViewportToWorld(new(0, 0, distance));
        if (defaultGradientBackground) defaultGradientBackground.CreateMesh(new(size.X, size.Y), GetDefaultGradient(), Center);
        LoadTopImage();
        if (defaultBGAlphaSetter) defaultBGAlphaSetter.Setup(1, 0, visualIntensityDefinition, this);
        // Sets the starting state directly, so that it also holds if no alpha setter is authored.
        OnVisualIntensityAlphaChanged(defaultBGAlphaSetter!, 1);
        // Both registrations ask for an immediate notification, so the size, the mode and the
        // alpha setter must be ready by now.
        visualIntensityChangeNotifier.AddChangeListener(this, notifyImmediately: true);
        rhythmGameDataChangeNotifier.AddChangeListener(this, notifyImmediately: true);
    }

    protected override void OnDestroyed()
    {
        visualIntensityChangeNotifier.RemoveChangeListener(this);
        rhythmGameDataChangeNotifier.RemoveChangeListener(this);
        skinAssetLoader.RemoveInterestInImage(trackSkinProvider.Skin?.topBgImage);
    }

    /// <summary>
    /// Black is used only if the gold skin is on and the track skin has no default gradient with at
    /// least one colour key.
    /// </summary>
    Gradient GetDefaultGradient() =>
        gameInteractionData.UseDeluxeGoldSkin && trackSkinProvider.Skin?.backgroundDefaultGradiant is not { colorKeys.Length: > 0 }
            ? blackBackgroundGrad : trackSkinProvider.Skin.GetBackgroundGradient(gameConfig);

    void LoadTopImage()
    {
        if (!backgroundMesh) return;
        var skin = trackSkinProvider.Skin;
        skinAssetLoader.LoadTextureOrNull(skin?.topBgImage, skin?.topBgTexture, texture =>
        {
            // Checked again, since the mesh may be gone by the time the loader calls back.
            if (!backgroundMesh) return;
            var image = backgroundMesh.Object;
            image.Active = texture;
            if (!texture) return;
            texture.Wrap = WrapMode.Clamp;
            SessionTrackSkinAssetLoader.SetTextureToMaterial(backgroundMesh, texture);

            // The image fills the width and keeps its proportions: a width of 16 and a texture of
            // 2048 by 1024 give a height of 8.
            var height = size.X * texture.Height / texture.Width;
            image.LocalScale = new(size.X, height, Math.Max(size.Z, 1));
            // The offset is in texture pixels. With a view height of 9, a centre at 0.25, an image
            // height of 8 and an offset of 256 of 1024 pixels, y is -2.25 + 2 = -0.25. Without
            // circle alignment, y is 4.5 - 4 = 0.5, which puts the image's top edge at the top of
            // the view.
            image.LocalPosition = skin!.topBgAlignsToCircle
                ? new(0, size.Y * (Center.Y - 0.5f) + height * skin.topBgCircleAlignOffset / texture.Height, 0)
                : new(0, size.Y * 0.5f - height * 0.5f, 0);
        });
    }

    public void RhythmGameDataChanged(
        TrackSplineData? trackSplineData, TrackSplineBeatmapData? trackSplineBeatmapData, BeatmapInstance? beatmapInstance)
    {
        var song = beatmapInstance?.SongTemplate;
        // The liquid background takes its colours from the song alone. The plain gradient prefers
        // the skin's streak colours, if there are any.
        if (IsLiquid) liquidGradientBackground!.Setup(new(size.X, size.Y), Center, song);
        else if (songGradientBackground)
            songGradientBackground.CreateMesh(new(size.X, size.Y),
                trackSkinProvider.Skin?.backgroundStreakGradiant is { colorKeys.Length: > 0 } ofSkin ? ofSkin.ToGradient()
                    : song.GetColorGradientInGame(), Center);
    }

    public void VisualIntensityChanged(int intensityLevel, bool instant)
    {
        if (defaultBGAlphaSetter) defaultBGAlphaSetter.VisualIntensityChanged(intensityLevel, instant);
    }

    /// <summary>
    /// Shows the colours for high visual intensity before the play begins, since drawing them for the first time takes long.
    /// </summary>
    public void EnableForPreWarm() => OnVisualIntensityAlphaChanged(defaultBGAlphaSetter!, 0);
    /// <summary>
    /// Goes back to the low-intensity state. The alpha from before the pre-warm isn't remembered.
    /// </summary>
    public void DisableForPreWarm() => OnVisualIntensityAlphaChanged(defaultBGAlphaSetter!, 1);

    /// <summary>
    /// Fades between the game's own background and the song's colours. <paramref name="alpha"/> is that of the game's own background: 1 at
    /// low visual intensity, and 0 at high intensity.
    /// </summary>
    public void OnVisualIntensityAlphaChanged(VisualIntensityAlphaSetter setter, float alpha)
    {
        Show(defaultGradientBackground, alpha);
        // Outside deluxe mode, the landscape stays even when the default gradient has faded out.
        if (polygonGradientBackground)
            polygonGradientBackground.Active = featureScaling.GameLowPolyWavesEnabled && (alpha > 0 || !isDeluxeMode);
        if (liquidGradientBackground)
        {
            liquidGradientBackground.Object.Active = IsLiquid && alpha < 1;
            Show(liquidGradientBackground.GradientMesh, 1 - alpha);
        }
        // At an alpha of 0.25, the default gradient gets 0.25 and the song's 0.75. In liquid mode,
        // the plain song gradient stays hidden.
        Show(songGradientBackground, IsLiquid ? 0 : 1 - alpha);
    }

    static void Show(RadialGradientMesh? gradient, float alpha)
    {
        if (!gradient) return;
        // A mesh with a shared material is drawn at full alpha, so it switches on and off here
        // instead of fading.
        gradient.Alpha = alpha;
        gradient.Object.Active = alpha > 0;
    }
}

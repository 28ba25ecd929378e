/*
 * Draws the perfect bar and fits its size to the track's speed, the lanes and the skin. Setup has
 * to come first: it stores the data, calculates the sizes, requests the skin's images and places
 * the sprites. The images arrive in callbacks, possibly at once, and each callback creates its
 * sprite again with the stored size. RefreshSkin changes only the skin and reuses those sizes. All
 * steps share populationData, whose skin also tells a callback whether its image is still wanted.
 */
namespace Kestrine.Play.Track;

/// <summary>
/// The perfect bar, at which notes have to be hit, with the indentation around it and its glow. The bar is as high as the time window for a
/// perfect hit.
/// </summary>
public sealed class TrackAccuracyTargetView : Component
{
    public readonly record struct PopulationData(
        Camera Cam, LiveOpsTrackSkinTemplate? Skin, bool UseDeluxeGoldSkin, TrackSplineData TrackSplineData,
        TrackSplineBeatmapData TrackSplineBeatmapData, BeatmapInstance? BeatmapInstance);

    /// <summary>A sprite that a skin can replace, and its default.</summary>
    sealed class SkinnedSprite(RhythmGameSpriteElement element)
    {
        /// <summary>
        /// Default is read when the object is created, so this has to happen before a skin's image
        /// replaces the element's sprite.
        /// </summary>
        public readonly RhythmGameSpriteElement Element = element;
        public readonly Sprite? Default = element.Sprite;
        public float Width;
        /// <summary>The sprite's height. If null, it depends on the width and the proportions of the image.</summary>
        public float? Height;
        /// <summary>Whether the current skin's image is still being loaded.</summary>
        public bool IsLoading;
    }

    static readonly Color defaultIndentTint = new(83 / 255f, 92 / 255f, 96 / 255f, 148 / 255f);

    [Inject] readonly SessionTrackSkinAssetLoader skinAssetLoader = null!;
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly LiveOpsTrackSkinSettings trackSkinSettings = null!;

    [Authored] RhythmGameSpriteElement? perfectTargetZoneSprite = null;
    [Authored] RhythmGameSpriteElement? indentationAreaSprite = null;
    [Authored] RhythmGameSpriteElement? perfectZoneTextSprite = null;
    [Authored] RhythmGameTextElement? perfectZoneText = null;
    [Authored] RhythmGameSpriteElement? perfectZoneDeluxeOutlineSprite = null;
    [Authored] RhythmGameSpriteElement? intensityGlowSpriteMesh = null;
    [Authored] RhythmGameSpriteElement? perfectBarIntensityGlowSpriteMesh = null;
    [Authored] Renderer? bottomBgMesh = null;
    [Authored] float indentFractionOfTrackWidth = 1;
    [Authored] float perfectZoneExtraHeightFractionOfLaneWidth = 0;
    [Authored] float perfectZoneFractionOfTrackWidth = 1;
    [Authored] float perfectZoneTextFractionOfTrackWidth = 1;
    [Authored] float indentHeightMultipler = 1;
    [Authored] float intensityGlowTrackWidthFraction = 1;
    [Authored] float perfectBarIntensityGlowTrackWidthFraction = 0.5f;

    /// <summary>
    /// Before Setup, this is the struct's default value, so even the members that aren't declared
    /// nullable are null. That is why TrackDataSet and UpdateSprites check them.
    /// </summary>
    PopulationData populationData;
    SkinnedSprite? zone, indent, text;
    Color defaultZoneTint;
    /// <summary>
    /// Null until the question is first answered with track data. The answer before Setup is false,
    /// but it isn't stored.
    /// </summary>
    bool? showDeluxeGoldSkin;

    /// <summary>
    /// The position of the perfect bar while the intro slides it in. At 1, the bar is at its final position. At 0, it is nearer to the
    /// player by half the track's length.
    /// </summary>
    public float PerfectZoneLerpValue { get; set; } = 1;
    /// <summary>
    /// Works like PerfectZoneLerpValue, but for the indentation alone, so that the two can slide in
    /// at different times.
    /// </summary>
    public float PerfectZoneIndentLerpValue { get; set; } = 1;
    public float PerfectZoneBarHeightInSeconds { get; private set; }
    /// <summary>
    /// A sprite that the object doesn't have counts as loaded. The background below the track isn't
    /// included.
    /// </summary>
    public bool IsLoadingTrackSkin => zone is { IsLoading: true } || indent is { IsLoading: true } || text is { IsLoading: true };

    /// <summary>Whether the perfect bar has a golden outline. Only the default skin has one.</summary>
    public bool ShowDeluxeGoldSkin => populationData.TrackSplineData != null
        && (showDeluxeGoldSkin ??= populationData is { UseDeluxeGoldSkin: true, Skin: { } skin }
            && (skin.id == 0 || skin == trackSkinSettings.defaultSkin));

    public void Setup(PopulationData data)
    {
        // Has to run before LoadSkin, which overwrites the sprites and the tint that are
        // remembered here.
        RememberDefaults();
        var previousSkin = populationData.Skin;
        populationData = data;
        var track = data.TrackSplineData;
        var lanes = data.TrackSplineBeatmapData;
        // Create reads the track from populationData, so the new data must already be stored.
        CreateGlows(track);

        // The speed of the notes in units of length per second. With a spline of length 10,
        // progress from 0 to 0.72 and a travel time of 2 seconds, it is 7.2 / 2 = 3.6. Without a
        // beatmap, the modifier is 1.
        double speed = track.Spline.TotalLength * (track.SplineProgressOfPerfect - track.SplineProgressOfVisibleStart)
            / ((data.BeatmapInstance?.GetTimeToTravelBetweenVisibleAndPerfectModifier(0)
                ?? 1) * lanes.DefaultTimeForBeatBetweenVisibleAndPerfect);
        // The time window for a perfect hit, in seconds. Without a beatmap, its modifier is 1 as
        // well.
        var window = ScoringData.GetMaximumFractionOfTargetAreaForDefaultScoreType(ScoreType.A, gameConfig)
            * (data.BeatmapInstance?.GetTapAreaModifier(0) ?? 1) * gameConfig.TopOfFunnelConfig.HitAreaDefaultTime;
        // The window is converted to a length, and a part of the lane's width is added. At speed
        // 3.6, a window of 0.1 seconds and an addition of 0.1 give a height of 0.46.
        var zoneHeight = window * (float)speed + lanes.LaneWidth * perfectZoneExtraHeightFractionOfLaneWidth;
        // Converted back to seconds, this contains the added height and can therefore be longer
        // than the window: 0.46 / 3.6 is about 0.128 seconds.
        PerfectZoneBarHeightInSeconds = zoneHeight / (float)speed;

        // The sizes must be set before LoadSkin, because a texture's callback may run immediately
        // and reads them.
        SetSize(zone, perfectZoneFractionOfTrackWidth, zoneHeight);
        SetSize(
            indent, indentFractionOfTrackWidth,
            lanes.LaneWidth * track.TrackCreator.InteractionVisualAreaHeightToWidthRatio * indentHeightMultipler);
        SetSize(text, perfectZoneTextFractionOfTrackWidth, null);
        if (perfectZoneDeluxeOutlineSprite)
        {
            perfectZoneDeluxeOutlineSprite.Object.Active = ShowDeluxeGoldSkin;
            if (ShowDeluxeGoldSkin)
                Create(perfectZoneDeluxeOutlineSprite, track.fullTrackWidth * perfectZoneFractionOfTrackWidth, zoneHeight);
        }
        if (perfectZoneText) perfectZoneText.Initialise(vantorFactory, track.PixelsPerUnit);
        LoadSkin();
        // If the skin stays the same, its images have been requested twice by now. One request is
        // removed here, and the other keeps them in memory.
        ReleaseImages(previousSkin);
        UpdateSprites();
    }

    public bool TrackDataSet => populationData is { TrackSplineData: not null, TrackSplineBeatmapData: not null };
    public bool BeatmapInstanceSet => populationData.BeatmapInstance != null;

    public void BeatmapInstanceChanged(BeatmapInstance? beatmapInstance)
    {
        // The struct is copied with only the beatmap replaced. The sizes from the last Setup stay
        // as they are.
        populationData = populationData with { BeatmapInstance = beatmapInstance };
        UpdateSprites();
    }

    void RememberDefaults()
    {
        // The objects are created once and kept by later calls. Otherwise a second Setup would
        // take the previous skin's image for the default.
        if (zone == null && perfectTargetZoneSprite)
        {
            zone = new(perfectTargetZoneSprite);
            defaultZoneTint = perfectTargetZoneSprite.Tint;
        }
        if (indent == null && indentationAreaSprite) indent = new(indentationAreaSprite);
        if (text == null && perfectZoneTextSprite) text = new(perfectZoneTextSprite);
    }

    void SetSize(SkinnedSprite? sprite, float fractionOfTrack, float? height)
    {
        if (sprite != null)
        {
            sprite.Width = fractionOfTrack * populationData.TrackSplineData.fullTrackWidth;
            sprite.Height = height;
        }
    }

    void Create(RhythmGameSpriteElement element, float width, float height)
    {
        element.Initialise(populationData.TrackSplineData.PixelsPerUnit);
        element.AllocateForHeight(height);
        element.Create(width, height);
    }

    void CreateGlows(TrackSplineData track)
    {
        if (intensityGlowSpriteMesh)
        {
            var height = CreateGlow(intensityGlowSpriteMesh, intensityGlowTrackWidthFraction);
            // Moves the glow up by half its height from the track's near end, so that a sprite
            // with its origin in the centre ends there. With a height of 2 and a length of 10, the
            // progress is 0.9.
            track.PositionAndOrientTransformOnSpline(1 - 0.5f * height / track.Spline.TotalLength, intensityGlowSpriteMesh.Object);
        }
        if (!perfectBarIntensityGlowSpriteMesh) return;
        CreateGlow(perfectBarIntensityGlowSpriteMesh, perfectBarIntensityGlowTrackWidthFraction);
        track.PositionAndOrientTransformOnSpline(track.SplineProgressOfPerfect, perfectBarIntensityGlowSpriteMesh.Object);

        float CreateGlow(RhythmGameSpriteElement glow, float fractionOfTrack)
        {
            // The glow has half the height that its image's proportions would give.
            float width = track.fullTrackWidth * fractionOfTrack, height = glow.GetHeightForWidth(width) / 2;
            Create(glow, width, height);
            return height;
        }
    }

    /// <summary>Moves the sprites to their current positions. Called in every frame while the intro slides them in.</summary>
    public void UpdateSprites()
    {
        if (populationData.TrackSplineData is not { } track) return;
        // With the bar at 0.72, a value of 0 gives 1.22, which is past the track's near end, 0.5
        // gives 0.97 and 1 gives 0.72. Values outside this range are clamped, so the bar can't go
        // past its final position.
        var zoneAt = track.SplineProgressOfPerfect + 0.5f * (1 - Math.Clamp(PerfectZoneLerpValue, 0, 1));
        Place(perfectZoneTextSprite, zoneAt);
        Place(perfectZoneText, zoneAt);
        Place(perfectTargetZoneSprite, zoneAt);
        if (ShowDeluxeGoldSkin) Place(perfectZoneDeluxeOutlineSprite, zoneAt);
        Place(indentationAreaSprite, track.SplineProgressOfPerfect + 0.5f * (1 - Math.Clamp(PerfectZoneIndentLerpValue, 0, 1)));

        void Place(Component? element, float progress)
        {
            if (element) track.PositionAndOrientTransformOnSpline(progress, element.Object);
        }
    }

    public void RefreshSkin(LiveOpsTrackSkinTemplate? skin, bool force)
    {
        // With force, the current skin is loaded again, even though it hasn't changed.
        if (!force && skin == populationData.Skin) return;
        var previousSkin = populationData.Skin;
        // Must be stored before LoadSkin, which reads the skin from here, and so that callbacks
        // for the previous skin recognise that they are outdated.
        populationData = populationData with { Skin = skin };
        LoadSkin();
        ReleaseImages(previousSkin);
        // LoadSkin doesn't tint this text. If no skin defines a colour, the text keeps its current
        // one.
        if (perfectZoneText && ChooseTint(static skin => skin.perfectTxtColor) is { } tint) perfectZoneText.Tint = tint;
    }

    void LoadSkin()
    {
        var skin = populationData.Skin;
        // A streamed image takes precedence over an asset. If the skin has neither, or there is no
        // skin, the callback receives null and the default sprite returns.
        Load(indent, skin?.perfectIndentImage, skin?.perfectIndentTexture);
        Load(text, skin?.perfectLineImage, skin?.perfectLineTexture);
        Load(zone, skin?.tapZoneImage, skin?.tapZoneTexture);
        if (indent != null) indent.Element.Tint = ChooseTint(static skin => skin.perfectIndentTintColor) ?? defaultIndentTint;
        if (zone != null) zone.Element.Tint = GetZoneTint();
        ShowBottomBackground();
    }

    void Load(SkinnedSprite? sprite, StreamableImage? image, VantorAsset? asset)
    {
        if (sprite == null) return;
        var skin = populationData.Skin;
        // Set before the request, because the callback may run before LoadTextureOrNull returns.
        // Set afterwards, it would stay true.
        sprite.IsLoading = true;
        skinAssetLoader.LoadTextureOrNull(image, asset, texture =>
        {
            // If another skin was chosen while the image was loading, the image isn't needed any more.
            if (!sprite.Element || skin != populationData.Skin) return;
            // An outdated callback has returned before this line, so the flag stays set until the
            // current skin's own request is answered.
            sprite.IsLoading = false;

            // Without a texture, the default is shown again. With one, the new sprite takes its
            // pivot, scale and border from the default, or has a centred pivot and the track's
            // scale if there is no default.
            sprite.Element.SetSprite(
                !texture ? sprite.Default
                : sprite.Default ? SessionTrackSkinAssetLoader.ReplaceSpriteWithTexture(sprite.Default, texture)
                : new(texture, new(0, 0, texture.Width, texture.Height), new(0.5f), populationData.TrackSplineData.PixelsPerUnit));
            // An element with neither a skin image nor a default is hidden.
            sprite.Element.Object.Active = sprite.Element.Sprite;
            // Only the text has no fixed height. Its height follows the new image's proportions,
            // so the sprite has to be set first.
            Create(sprite.Element, sprite.Width, sprite.Height ?? sprite.Element.GetHeightForWidth(sprite.Width));
        });
    }

    /// <summary>
    /// Returns a colour of the chosen skin. If the skin doesn't define it, returns the colour of defaultPreviewSkin, or null if neither
    /// skin defines it.
    /// </summary>
    Color? ChooseTint(Func<LiveOpsTrackSkinTemplate, int> ofSkin)
    {
        var packed = populationData.Skin is { } skin ? ofSkin(skin) : 0;
        if (packed == 0 && trackSkinSettings.defaultPreviewSkin is { } other) packed = ofSkin(other);
        return packed == 0 ? null : ColourUtils.ToColour(packed);
    }

    Color GetZoneTint()
    {
        // The colour comes from the skin, then from defaultPreviewSkin, and finally from the tint
        // that the element had at the first Setup.
        var color = FirstBarColor(populationData.Skin) ?? FirstBarColor(trackSkinSettings.defaultPreviewSkin);
        return color == null ? defaultZoneTint : GradientStringExtensions.GetColorFromHexString(color);

        // Only the first streak entry is read. A missing skin, an empty list and an empty colour
        // all give null, which leads to the next choice.
        static string? FirstBarColor(LiveOpsTrackSkinTemplate? skin) =>
            skin is { StreakConfig: [{ PerfectBarColor: { Length: > 0 } bar }, ..] } ? bar : null;
    }

    public void GameStreakColorsChanged(GameStreakColors colors)
    {
        // Replaces the tint that LoadSkin gave the bar, until a skin is loaded again.
        if (perfectTargetZoneSprite) perfectTargetZoneSprite.Tint = colors.perfectBarColor;
        if (perfectZoneTextSprite) perfectZoneTextSprite.Tint = colors.perfectBarTextColor;
        // Here the skin's own text colour takes precedence over the streak's. A value of 0 means
        // that the skin has none.
        if (perfectZoneText)
            perfectZoneText.Tint = populationData.Skin is { perfectTxtColor: not 0 and var ofSkin }
                ? ColourUtils.ToColour(ofSkin) : colors.perfectBarTextColor;
    }

    public void ChangeIntensityGlowSpriteTint(Color color)
    {
        if (intensityGlowSpriteMesh) intensityGlowSpriteMesh.Tint = color;
    }

    void ShowBottomBackground()
    {
        if (!bottomBgMesh) return;
        var skin = populationData.Skin;
        skinAssetLoader.LoadTextureOrNull(skin?.bottomBgImage, skin?.bottomBgTexture, texture =>
        {
            // The mesh may have been destroyed, or the skin changed, while the image was loading.
            if (!bottomBgMesh || skin != populationData.Skin) return;
            // Without a texture, the background is hidden.
            bottomBgMesh.Object.Active = texture;
            if (!texture) return;
            // Keeps the colours of one edge from showing through at the opposite edge.
            texture.Wrap = WrapMode.Clamp;
            SessionTrackSkinAssetLoader.SetTextureToMaterial(bottomBgMesh, texture);

            // The background is as wide as the screen, and begins at the screen's lower edge.
            const float Distance = 10;
            var camera = populationData.Cam;
            var corner = camera.ViewportToWorld(new(0, 0, Distance));
            var width = (camera.ViewportToWorld(new(1, 0, Distance)) - corner).Length();
            var up = Vector3.Normalize(camera.ViewportToWorld(new(0, 1, Distance)) - corner);
            // Keeps the image's proportions. A width of 16 and a texture of 1024 by 256 pixels
            // give a height of 4, so the centre is placed 2 above the screen's lower edge.
            var height = width * texture.Height / texture.Width;

            // Turned like the camera, the background is parallel to the screen.
            bottomBgMesh.Object.Rotation = camera.Object.Rotation;
            bottomBgMesh.Object.LocalScale = new(width, height, 1);
            bottomBgMesh.Object.Position = camera.ViewportToWorld(new(0.5f, 0, Distance)) + up * (height / 2);
        });
    }

    /// <summary>
    /// Releases a skin's images. Called after the next skin's images were requested, so that images that both skins use needn't be loaded
    /// again.
    /// </summary>
    void ReleaseImages(LiveOpsTrackSkinTemplate? skin)
    {
        if (skin == null) return;
        // These are the images that LoadSkin requests. An image added there has to be released
        // here too, or it stays in memory. Images that the skin doesn't have are ignored.
        skinAssetLoader.RemoveInterestInImage(skin.perfectIndentImage);
        skinAssetLoader.RemoveInterestInImage(skin.perfectLineImage);
        skinAssetLoader.RemoveInterestInImage(skin.tapZoneImage);
        skinAssetLoader.RemoveInterestInImage(skin.bottomBgImage);
    }

    /// <summary>
    /// Only the current skin is left to release, since Setup and RefreshSkin release the previous
    /// one at each change.
    /// </summary>
    protected override void OnDestroyed() => ReleaseImages(populationData.Skin);
}

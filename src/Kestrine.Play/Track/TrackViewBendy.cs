/*
 * Fills one mesh for drawing and one for touches from the track data, and shows the skin's lane
 * image on the drawn one. Populate is the entry point for each new track: it refills both meshes,
 * creates the material and renderers on its first run only, and then sets up the lane feedback,
 * the shine and the bend. RefreshSkin requests an image whose callback writes to the material, so
 * Populate has to run before it. The helpers read the track from populationData, which Populate
 * stores.
 */
namespace Kestrine.Play.Track;

/// <summary>Draws the lanes with the skin's image, and contains the mesh that determines which point of the track was touched.</summary>
public sealed class TrackViewBendy : Component
{
    public readonly record struct PopulationData(
        LiveOpsTrackSkinTemplate? Skin, bool IsDeluxeMode, Color TrackGlowColor, TrackSplineData TrackSplineData,
        TrackSplineBeatmapData TrackSplineBeatmapData);

    const float SecondsOfSpline = 5;

    static readonly Color splineColor = new(0, 1, 1);
    static readonly int PictureId = Shader.Property("_Picture");

    [Inject] readonly SessionTrackSkinAssetLoader skinAssetLoader = null!;

    [Authored] SceneObject visualRoot = null!;
    [Authored] Material trackMaterial = null!;
    [Authored] Material? trackMaterialDeluxe = null;
    /// <summary>Writes to the depth buffer before everything else, so that nothing is drawn where the lanes will cover it.</summary>
    [Authored] Material? lidMaterial = null;
    [Authored] bool vertGradient = false;
    [Authored] Color bottomGradient = Color.White;
    [Authored] Color topGradient = Color.White;
    [Authored] float gradientEndSplineProgress = 0.5f;
    [Authored] TrackControllerViewLanesFeedback? LanesFeedback = null;
    [Authored] SceneObject? shineTransform = null;
    [Authored] Vector3 shineNormalisedPosition = default;
    [Authored] bool tintTrack = false;

    /// <summary>
    /// Shared by the track's renderer and the lid's. Populate refills this same object, so the
    /// renderers can stay.
    /// </summary>
    readonly Mesh mesh = new() { Name = "Track" };
    PopulationData populationData;
    MeshRenderer? meshRenderer;
    Material material = null!;
    /// <summary>
    /// The look of the material before any skin, to which ShowLanes returns when a skin has no
    /// texture.
    /// </summary>
    Texture? trackOriginalTexture;
    Vector4 trackOriginalScaleOffset;
    /// <summary>
    /// The skin of the latest request. Callbacks are compared with it, and its image is the one to
    /// release on the next change or on destruction.
    /// </summary>
    LiveOpsTrackSkinTemplate? requestedSkin;

    /// <summary>The mesh that determines which point of the track was touched. Its positions are in world space.</summary>
    public Mesh TrackCollider { get; } = new() { Name = "TrackCollider" };
    /// <summary>
    /// Stays true until the callback of the latest requested skin arrives; callbacks for earlier
    /// skins don't reset it.
    /// </summary>
    public bool IsLoadingTrackSkin { get; private set; }

    public TrackControllerViewLanesFeedback? GetLanesFeedback() => LanesFeedback;

    public void Tick(double songTime)
    {
        if (LanesFeedback) LanesFeedback.TickVisual(songTime);
    }

    public void Populate(PopulationData data)
    {
        // Stored first, since EnsureRenderer, PlaceShine and ShowLanes read it.
        populationData = data;
        TrackMesh.Build(mesh, TrackCollider, data.TrackSplineData, data.TrackSplineBeatmapData, GetRowColor);
        TrackBend.WidenBounds(mesh);
        data.TrackSplineData.Spline.DrawSpline(splineColor, SecondsOfSpline);
        EnsureRenderer();
        if (LanesFeedback) LanesFeedback.Setup(data.TrackSplineData, data.TrackSplineBeatmapData);
        PlaceShine();
        TrackBend.Apply(data.TrackSplineData);
    }

    /// <summary>
    /// Colours a row of the mesh by its progress. With gradientEndSplineProgress 0.5, progress 1
    /// gives the bottom colour, 0.75 an even mix and 0.5 the top colour; rows below 0.5 are white.
    /// </summary>
    Color GetRowColor(float progress)
    {
        if (!vertGradient || progress < gradientEndSplineProgress) return Color.White;
        return Color.Lerp(bottomGradient, topGradient, (1 - progress) / (1 - gradientEndSplineProgress));
    }

    void EnsureRenderer()
    {
        // The rest runs once, so the material, the first skin and the tint come from the first
        // Populate. Later skins go through RefreshSkin.
        if (meshRenderer) return;
        var source = populationData.IsDeluxeMode && trackMaterialDeluxe ? trackMaterialDeluxe : trackMaterial;
        // A separate material is made from the authored one, because its texture, tiling and
        // colour are changed below.
        material = new(source);
        trackOriginalTexture = material.MainTexture;
        trackOriginalScaleOffset = material.MainTextureScaleOffset;

        meshRenderer = new SceneObject("TrackMesh", visualRoot) { Layer = Object.Layer }.Add<MeshRenderer>(renderer =>
        {
            renderer.SharedMesh = mesh;
            renderer.SharedMaterial = material;
        });
        if (lidMaterial)
            new SceneObject("Lid", visualRoot) { Layer = Object.Layer }.Add<MeshRenderer>(renderer =>
            {
                renderer.SharedMesh = mesh;
                renderer.SharedMaterial = lidMaterial;
            });

        // Has to follow the lines that create the material and save its original look, since the
        // callback uses both.
        RefreshSkin(populationData.Skin);
        if (tintTrack) material.Color = populationData.TrackGlowColor;
    }

    void PlaceShine()
    {
        if (!shineTransform) return;
        shineTransform.Active = populationData.IsDeluxeMode;
        if (!populationData.IsDeluxeMode) return;
        var width = populationData.TrackSplineBeatmapData.LaneWidth * populationData.TrackSplineBeatmapData.NumLanes;
        // X runs from 0 to 1 across all lanes and is shifted to be centred on the spline: with a
        // width of 4, 0.25 gives 1 - 2 = -1, and 0.5 gives 0. Y is the progress along the track.
        populationData.TrackSplineData.PositionAndOrientTransformOnSpline(
            shineNormalisedPosition.Y, width * shineNormalisedPosition.X - width / 2, shineNormalisedPosition.Z, shineTransform);
        // This turn is added to the orientation that the call above has just set, so it has to
        // come after it.
        shineTransform.LocalRotation *= Angles.ToRotation(new(90, 0, 0));
    }

    public void RefreshSkin(LiveOpsTrackSkinTemplate? skin)
    {
        if (skin == null) return;
        var previous = requestedSkin?.laneImage;
        // An image that was already requested isn't loaded again. If the previous skin had no
        // image, or there was none, the request goes ahead.
        if (previous != null && previous == skin.laneImage) return;
        // The old image is released before requestedSkin is overwritten, as that field is the only
        // record of it here.
        skinAssetLoader.RemoveInterestInImage(previous);
        requestedSkin = skin;
        IsLoadingTrackSkin = true;
        skinAssetLoader.LoadTextureOrNull(skin.laneImage, skin.laneTexture, texture =>
        {
            // If another skin was chosen while the image was loading, the image isn't needed any more.
            if (skin == requestedSkin) ShowLanes(skin, texture);
        });
    }

    void ShowLanes(LiveOpsTrackSkinTemplate skin, Texture? texture)
    {
        IsLoadingTrackSkin = false;
        material.MainTexture = texture ? texture : trackOriginalTexture;
        material.MainTextureScaleOffset = trackOriginalScaleOffset;
        // Tells the shader whether a skin's texture is shown (1) or the material's original one
        // (0).
        material.Properties.Set(PictureId, texture ? 1f : 0f);
        if (!texture) return;

        texture.Wrap = skin.laneWrapMode switch
        {
            Texture_WrapMode.Mirror => WrapMode.Mirror,
            Texture_WrapMode.Repeat => WrapMode.Repeat,
            _ => WrapMode.Clamp,
        };
        // Other wrap modes are clamped above and keep the original tiling.
        if (skin.laneWrapMode is not (Texture_WrapMode.Mirror or Texture_WrapMode.Repeat or Texture_WrapMode.Clamp)) return;

        var track = populationData.TrackSplineData;
        // The straight distance between the spline's first and last points, which ignores any
        // curve.
        var length = (track.Spline.Points[0].position - track.Spline.Points[^1].position).Length();
        // Repeats the image so that it keeps its proportions across the full width. A length of
        // 40, a width of 4 and an image of 512 by 1024 give 10 * 512 / 1024 = 5 repeats; a
        // laneTextureScale of 2 then halves them to 2.5.
        var repeats = length / track.fullTrackWidth * texture.Width / texture.Height;
        if (skin.laneTextureScale > 0) repeats /= skin.laneTextureScale;
        material.MainTextureScaleOffset = new(1, repeats, 0, -skin.laneTextureOffset);
    }

    protected override void OnDestroyed() => skinAssetLoader.RemoveInterestInImage(requestedSkin?.laneImage);
}

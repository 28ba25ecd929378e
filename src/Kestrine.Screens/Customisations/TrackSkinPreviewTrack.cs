/*
 * Builds a track and films it with its own camera into a texture. Film creates that texture and
 * hands it out, while Show builds the track on its first call and from then on only refreshes the
 * skin. The spline data is filled once and shared by the lanes and both views.
 */
namespace Kestrine.Screens.Customisations;

/// <summary>The lanes and the line of a play, without notes.</summary>
public sealed class TrackSkinPreviewTrack : Component
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly ConfigHandle<GameConfig> gameConfigHandle = null!;

    [Authored] Camera previewCamera = null!;
    [Authored] TrackViewBendy? trackViewBendySkin = null;
    [Authored] TrackAccuracyTargetView? trackAccuracyTargetView = null;

    readonly TrackSplineData trackSplineData = new();
    RenderTexture? picture;
    bool isBuilt;

    /// <summary>
    /// A missing view counts as loaded, so without either view this is false.
    /// </summary>
    public bool IsLoading => trackViewBendySkin && trackViewBendySkin.IsLoadingTrackSkin
        || trackAccuracyTargetView && trackAccuracyTargetView.IsLoadingTrackSkin;

    public Texture Film(int width, int height)
    {
        picture = new(width, height, samples: 4);
        previewCamera.Target = picture;
        return picture;
    }

    /// <summary>
    /// The beatmap matters only on the first call; later calls keep the lanes that were built from
    /// it.
    /// </summary>
    public void Show(LiveOpsTrackSkinTemplate skin, BeatmapTemplate? beatmap)
    {
        if (!isBuilt) Build(skin, beatmap);
        if (trackViewBendySkin) trackViewBendySkin.RefreshSkin(skin);
        if (trackAccuracyTargetView) trackAccuracyTargetView.RefreshSkin(skin, force: false);
    }

    void Build(LiveOpsTrackSkinTemplate skin, BeatmapTemplate? beatmap)
    {
        isBuilt = true;
        BeatmapInstance beatmapInstance = new(gameConfigHandle);
        beatmapInstance.SetupWithBeatmap(beatmap);
        // The order matters: the lanes are worked out from the spline data, and the views below
        // take both.
        new BendyTrackCreator(null!).PopulateTrackSplineData(trackSplineData, previewCamera);
        var lanes = vantorFactory.Instantiate<TrackSplineBeatmapData>();
        lanes.PopulateTrackSplineBeatmapData(trackSplineData, beatmapInstance);
        if (trackViewBendySkin)
            trackViewBendySkin.Populate(new(skin, IsDeluxeMode: false, ColourUtils.ToColour(skin.vfxColor), trackSplineData, lanes));
        if (trackAccuracyTargetView)
            trackAccuracyTargetView.Setup(new(previewCamera, skin, UseDeluxeGoldSkin: false, trackSplineData, lanes, beatmapInstance));
    }

    /// <summary>
    /// The texture belongs to this component, so whoever got it from Film must not use it after
    /// this point.
    /// </summary>
    protected override void OnDestroyed()
    {
        if (picture) picture.Destroy();
    }
}

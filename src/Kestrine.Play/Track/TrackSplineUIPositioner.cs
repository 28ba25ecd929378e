/*
 * Projects the start and end of the overlay's stretch of the track into the canvas, and takes the
 * point halfway between them as the middle. Creation, a changed rectangle and a notice of new
 * track data all lead to Refresh, which calculates the positions and then places the markers.
 * CalculatePositions has to come before UpdatePositions, since the second only copies the stored
 * results. With autoSetup off, Refresh does nothing, and both methods have to be called from
 * elsewhere.
 */
namespace Kestrine.Play.Track;

/// <summary>Moves three objects of the interface to the height of the perfect bar: to its top, middle and bottom.</summary>
public sealed class TrackSplineUIPositioner : Component, IRhythmGameDataChangeListener
{
    [Inject] readonly TrackSplineData trackSplineData = null!;
    [Inject] readonly TrackSplineBeatmapData trackSplineBeatmapData = null!;
    [Inject] readonly RhythmGameAsset rhythmGameAsset = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly RhythmGameDataChangeNotifier rhythmGameDataChangeNotifier = null!;

    [Authored] bool autoSetup = false;
    [Authored] SceneObject? perfectBarTop = null;
    [Authored] SceneObject? perfectBarMiddle = null;
    [Authored] SceneObject? perfectBarBottom = null;
    [Authored] bool keepPositionX = false;

    public Vector3 perfectBarPosTopUI { get; private set; }
    public Vector3 perfectBarPosMiddleUI { get; private set; }
    public Vector3 perfectBarPosBottomUI { get; private set; }

    protected override void OnCreated()
    {
        // No immediate notice is needed, because Refresh is called directly afterwards.
        rhythmGameDataChangeNotifier.AddChangeListener(this, notifyImmediately: false);
        Refresh();
    }

    /// <summary>
    /// The projection goes through the canvas, so the heights are computed again when the rectangle
    /// changes.
    /// </summary>
    protected override void OnRectChanged() => Refresh();

    protected override void OnDestroyed() => rhythmGameDataChangeNotifier.RemoveChangeListener(this);

    /// <summary>
    /// The arguments only signal a change; the values are read from the injected track objects.
    /// </summary>
    public void RhythmGameDataChanged(
        TrackSplineData? trackSplineData, TrackSplineBeatmapData? trackSplineBeatmapData, BeatmapInstance? beatmapInstance) => Refresh();

    public void CalculatePositions()
    {
        // After an early call, the three positions keep their last values.
        if (trackSplineData.Spline == null || trackSplineBeatmapData.NumLanes == 0)
        {
            Logger.WarnCh("Game", "Tried to call CalculatePositions too early - needs the trackSplineBeatmapData. Aborting.");
            return;
        }
        perfectBarPosBottomUI = WorldToUIPosition(
            trackSplineData.CalculatePositionAndOrientOnSpline(trackSplineBeatmapData.SplineProgressForOverlayStart).position);
        perfectBarPosTopUI = WorldToUIPosition(
            trackSplineData.CalculatePositionAndOrientOnSpline(trackSplineBeatmapData.SplineProgressForOverlayEnd).position);
        // The middle is taken between the projected heights, not on the track: 100 and 300 give
        // 200, whatever the perspective.
        perfectBarPosMiddleUI = (perfectBarPosBottomUI + perfectBarPosTopUI) / 2;
    }

    public void UpdatePositions()
    {
        Place(perfectBarTop, perfectBarPosTopUI);
        Place(perfectBarMiddle, perfectBarPosMiddleUI);
        Place(perfectBarBottom, perfectBarPosBottomUI);
    }

    /// <summary>Converts a position in the world to a height in the interface. The other coordinates are 0.</summary>
    public Vector3 WorldToUIPosition(Vector3 worldPos) => new(0, rhythmGameAsset.WorldToUISpace(gameCanvas.Get<Canvas>()!, worldPos).Y, 0);

    void Refresh()
    {
        // Tested here too, so that a refresh before the spline exists ends without the warning.
        if (!autoSetup || trackSplineData.Spline == null) return;
        CalculatePositions();
        UpdatePositions();
    }

    void Place(SceneObject? marker, Vector3 position)
    {
        // WorldToUIPosition leaves X at 0, so without keepPositionX the marker moves to X 0. Y and
        // Z are overwritten in both cases.
        if (marker) marker.Position = keepPositionX ? position with { X = marker.Position.X } : position;
    }
}

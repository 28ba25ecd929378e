/*
 * Places, turns and scales one scene object from authored values that are measured as progress
 * along the track's spline. The owner calls Refresh with the current track data; position,
 * rotation and scaling are independent steps, so an object can use just one of them. A scaling
 * component only converts a measured distance into a scale, and null from it leaves the object's
 * scale as it was.
 */
namespace Kestrine.Play.Track;

/// <summary>Places an object on the track, and turns and scales it to fit a part of the track.</summary>
public sealed class TrackSplinePositioner
{
    [Authored] SceneObject? toPosition = null;
    [Authored] bool position = true;
    [Authored] float positionValue = 0;
    [Authored] int laneIndex = 0;
    [Authored] float laneWidthMultiplier = 1;
    [Authored] bool rotate = true;
    [Authored] float rotationStartValue = 0.5f;
    [Authored] float rotationEndValue = 1;
    [Authored] TrackSplinePositionerScaling? scaling = null;
    [Authored] float scalingStartValue = 0;
    [Authored] float scalingEndValue = 1;

    public void Refresh(TrackSplineData? trackSplineData, TrackSplineBeatmapData? trackSplineBeatmapData)
    {
        // Without a target, a spline or lane data, the object keeps its former transform.
        if (!toPosition || trackSplineData?.Spline == null || trackSplineBeatmapData == null) return;
        Vector3 At(float progress) => trackSplineData.CalculatePositionAndOrientOnSpline(progress).position;
        if (position)
        {
            var point = trackSplineData.CalculatePositionAndOrientOnSpline(positionValue);
            // The lane offset runs along the side vector at this point, so a multiplier of 0 puts
            // the object on the spline itself.
            toPosition.Position = point.position
                + point.side * (trackSplineBeatmapData.GetLaneCenterOffset(laneIndex) * laneWidthMultiplier);
        }
        // The direction runs from the end value to the start value: with 0.5 and 1, from progress
        // 1 back to 0.5.
        if (rotate) toPosition.Rotation = Angles.Look(At(rotationStartValue) - At(rotationEndValue), Vector3.UnitY);
        // The distance is the straight line between the two points, not the length along the
        // curve.
        if (scaling && scaling.GetScale(Vector3.Distance(At(scalingEndValue), At(scalingStartValue))) is { } scale)
            toPosition.LocalScale = scale;
    }
}

/// <summary>Scales an object to the length of a part of the track. This base class doesn't change the scale.</summary>
public class TrackSplinePositionerScaling : Component
{
    public virtual Vector3? GetScale(float distance) => null;
}

public sealed class TrackSplinePositionerScalingVFX : TrackSplinePositionerScaling
{
    [Authored] Vantor.Graphics.ParticleSystem? particle = null;
    [Authored] Vector3 shapeMultiplier = default;
    [Authored] Vector3 outputScaleMultiplier = default;

    /// <summary>
    /// The dot product picks the emitter's size along the wanted axis. With shape scale (1, 1, 5),
    /// shapeMultiplier (0, 0, 1) and distance 20, outputScaleMultiplier is multiplied by 20 / 5 =
    /// 4.
    /// </summary>
    public override Vector3? GetScale(float distance) =>
        particle ? outputScaleMultiplier * (distance / Vector3.Dot(shapeMultiplier, particle.ShapeScale)) : null;
}

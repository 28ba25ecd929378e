namespace Kestrine.Play.Track;

/// <summary>Creates a track along a curve from the configuration.</summary>
public sealed class TrackGenerationTrackCreator(TrackGenerationTemplate template, RhythmGameAsset rhythmGameAsset) : ITrackCreator
{
    public float InteractionVisualAreaHeightToWidthRatio => template.InteractionVisualAreaHeightToWidthRatio;
    public TrackGenerationTimingType TimingType => template.TimingType;
    public float TimeForInteractionToTravelFromVisibleToPerfect => template.TimeToPerfect;
    public float NumberOfBeatsBetweenVisibleAndPerfect => template.BeatsPerHeight;
    public float SpeedOfMovement => template.SpeedOfMovement;

    public void PopulateTrackSplineData(TrackSplineData trackSplineData)
    {
        var camera = rhythmGameAsset.InteractionCamera;
        var corners = new TrackScreenLayout(template.ScreenHeightPercentageAtStart, template.ScreenWidthPercentageAtStart,
            template.ScreenHeightPercentageOfEndPoint, template.ScreenWidthPercentageOfEndPoint).Unproject(camera);

        var spline = new TrackSpline().AddPoints(GetPoints(corners));
        spline.ApplyFadeValues(template.FadeStartProgress, template.FadeEndProgress);
        trackSplineData.Spline = spline;
        trackSplineData.SplineProgressOfPerfect = FindPerfect(spline, camera);
        trackSplineData.SplineProgressOfVisibleStart = 0;
        trackSplineData.SplineProgressOfVisibleEnd = 1;
        trackSplineData.FullTrackWidth = corners.Width;
        trackSplineData.SplineProgressOfFadeStart = template.FadeStartProgress;
        trackSplineData.SplineProgressOfFadeEnd = template.FadeEndProgress;
        trackSplineData.TrackCreator = this;
    }

    /// <summary>
    /// Returns the track's points from the far end to the near end. Their heights are taken from the configured curve, which is stretched
    /// to fit the track's ends.
    /// </summary>
    List<Vector3> GetPoints(TrackCorners corners)
    {
        var curve = template.Curve!.ToCurve();
        var keys = template.Curve!.keyFrames;
        float minTime = keys.Min(key => key.time), maxTime = keys.Max(key => key.time);
        var height = (corners.Top.Y - corners.Bottom.Y) / (keys.Max(key => key.value) - keys.Min(key => key.value));
        var depth = (corners.TopDepth - corners.BottomDepth) / (maxTime - minTime);
        List<Vector3> points = [];
        for (var i = template.NumTrackDivisions - 1; i >= 0; i--)
        {
            var time = maxTime / (template.NumTrackDivisions - 1) * i;
            points.Add(corners.Bottom + new Vector3(0, height * curve.Evaluate(time), depth * time));
        }
        return points;
    }

    float FindPerfect(TrackSpline spline, Camera camera)
    {
        var perfectY = camera.PixelRect.Height * template.ScreenHeightPercentageOfPerfect;
        for (var i = 1; i < spline.Points.Count; i++)
        {
            float near = camera.WorldToScreen(spline.Points[i].position).Y, far = camera.WorldToScreen(spline.Points[i - 1].position).Y;
            if (near > perfectY || perfectY > far) continue;
            var stretch = spline.LengthAtPoints[i] - spline.LengthAtPoints[i - 1];
            return (spline.LengthAtPoints[i] - (perfectY - near) / (far - near) * stretch) / spline.TotalLength;
        }
        return 0;
    }
}

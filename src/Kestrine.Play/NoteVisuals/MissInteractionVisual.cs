namespace Kestrine.Play.NoteVisuals;

/// <summary>A cross where a touch has hit no note. It moves on with the track and fades.</summary>
public sealed class MissInteractionVisual : Component
{
    const double ACTIVE_TIME = 0.6;

    [Inject] readonly TrackSplineData trackSplineData = null!;
    [Inject] readonly TrackSplineBeatmapData trackSplineBeatmapData = null!;

    [Authored] RhythmGameSpriteElement crossMeshSprite = null!;

    double songTimeOfAppear, songTimeOfInteractionPoint;
    float splineProgressPerSecond, sideOffset;

    public bool IsComplete { get; private set; } = true;

    /// <summary>Called once before the song, so that no memory is allocated when the cross is shown.</summary>
    public void DoAllocations()
    {
        var width = trackSplineBeatmapData.LaneWidth * 0.5f;
        crossMeshSprite.Initialise(trackSplineData.PixelsPerUnit);
        crossMeshSprite.Create(width, crossMeshSprite.GetHeightForWidth(width));
        Object.Active = false;
    }

    public void Show(double songTimeOfAppear, double songTimeOfInteractionPoint, float sideOffset, float beatsInHeightModifier)
    {
        this.songTimeOfAppear = songTimeOfAppear;
        this.songTimeOfInteractionPoint = songTimeOfInteractionPoint;
        this.sideOffset = sideOffset;
        splineProgressPerSecond = (trackSplineData.SplineProgressOfPerfect - trackSplineData.SplineProgressOfVisibleStart)
            / (trackSplineBeatmapData.DefaultTimeForBeatBetweenVisibleAndPerfect * beatsInHeightModifier);
        IsComplete = false;
        Object.Active = true;
        Tick(songTimeOfAppear);
    }

    public void Tick(double songTime)
    {
        if (IsComplete) return;
        var passed = songTime - songTimeOfAppear;
        // If the song has been rewound, the passed time can be negative.
        if (passed is < 0 or >= ACTIVE_TIME)
        {
            Hide();
            return;
        }
        var progress = (float)((songTime - songTimeOfInteractionPoint) * splineProgressPerSecond + trackSplineData.SplineProgressOfPerfect);
        trackSplineData.PositionAndOrientTransformOnSpline(progress, sideOffset, 0, Object);
        crossMeshSprite.Alpha = (float)(1 - passed / ACTIVE_TIME);
    }

    public void Hide()
    {
        IsComplete = true;
        Object.Active = false;
    }
}

namespace Kestrine.Play.Track;

/// <summary>Light on one lane. It is held until it is stopped, or fades with the song's time.</summary>
public sealed class TrackControllerViewLaneFeedback : Component
{
    [Inject] readonly DeviceSettings deviceSettings = null!;

    [Authored] RhythmGameSpriteElement laneHighlightSpriteMesh = null!;
    [Authored] float startSplineProgress = 0;
    [Authored] float endSplineProgress = 1;

    double songTimeOfHighlight, songTimeOfHighlightEnd;
    Color highlightColor;
    bool fadeHighlight;

    public bool ShowingHighlight { get; private set; }

    public void SetupForLane(TrackSplineData track, TrackSplineBeatmapData lanes, int laneIndex)
    {
        float part = endSplineProgress - startSplineProgress, length = part * track.Spline.TotalLength;
        laneHighlightSpriteMesh.Initialise(track.PixelsPerUnit);
        laneHighlightSpriteMesh.AllocateForHeight(length);
        laneHighlightSpriteMesh.Create(lanes.LaneWidth, length);
        track.PositionAndOrientTransformOnSpline(startSplineProgress + part / 2, lanes.GetLaneCenterOffset(laneIndex), 0, Object);
        ClearHighlight();
    }

    public void HighlightWithColor(double songTime, Color color, double timeToFadeOut) =>
        Highlight(songTime, color, songTime + timeToFadeOut, fades: true);

    public void HighlightWithColor(double songTime, Color color) => Highlight(songTime, color, double.MaxValue, fades: false);

    void Highlight(double songTime, Color color, double end, bool fades)
    {
        if (!deviceSettings.Developer.DebugSettings_LaneFeedback.Value) return;
        songTimeOfHighlight = songTime;
        songTimeOfHighlightEnd = end;
        highlightColor = color;
        fadeHighlight = fades;
        ShowingHighlight = true;
        laneHighlightSpriteMesh.Tint = color;
        laneHighlightSpriteMesh.Object.Active = true;
    }

    public void StopHighlight(double songTime, double timeToFadeOut)
    {
        // A light that is already fading would flash again. Others are turned off even if the setting has been switched off meanwhile.
        if (!ShowingHighlight || fadeHighlight) return;
        songTimeOfHighlight = songTime;
        songTimeOfHighlightEnd = songTime + timeToFadeOut;
        fadeHighlight = true;
    }

    public void ClearHighlight()
    {
        ShowingHighlight = false;
        laneHighlightSpriteMesh.Object.Active = false;
    }

    public void TickVisual(double songTime)
    {
        if (!ShowingHighlight) return;
        // The song may have been rewound.
        if (songTime < songTimeOfHighlight || songTime >= songTimeOfHighlightEnd)
        {
            ClearHighlight();
            return;
        }
        if (!fadeHighlight) return;
        var passed = (songTime - songTimeOfHighlight) / (songTimeOfHighlightEnd - songTimeOfHighlight);
        laneHighlightSpriteMesh.Tint = highlightColor.WithAlpha(highlightColor.A * (float)(1 - passed));
    }
}

namespace Kestrine.Play.Track;

/// <summary>The light on a lane. It either stays on until it is turned off, or fades out by itself.</summary>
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
        // A light that is already fading is left alone, since a new fade would start at full brightness. The setting for lights isn't
        // checked here: a light must go out even if the setting was disabled meanwhile.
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
        // If the song has been rewound, the time can be earlier than the light's start.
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

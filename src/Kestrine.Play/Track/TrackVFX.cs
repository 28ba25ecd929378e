/*
 * Puts effects in their places when a track is built, and passes the processing switch on to the
 * intensity effects. The base class listens for tweakables before it listens for track data, so
 * ProcessingEnabled is settled before the first Build reads it.
 */
using static Kestrine.Play.Notes.RhythmGameTweakables;

namespace Kestrine.Play.Track;

/// <summary>Effects at certain points of the track, or at the HUD's circle.</summary>
public sealed class TrackVFX : TrackPart
{
    [Inject] readonly GameCamera gameCamera = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly KestrineFeatureScaling featureScaling = null!;

    [Authored] TrackSplinePositioner[] positioners = [];
    [Authored] SceneObject[] moveToCircleCenter = [];
    [Authored] VisualIntensityVFX[] visualIntensityVfxs = [];

    protected override Tweakable[] Groups { get; } = [Tweakable.VFX];
    protected override bool IsAffordable => featureScaling.GameTrackVFXActive;

    public override void RhythmGameTweakablesChanged(RhythmGameTweakables tweakables)
    {
        // The base class works out ProcessingEnabled from the group and the device, so it has to
        // run before the value is passed on.
        base.RhythmGameTweakablesChanged(tweakables);
        SetProcessingEnabled(ProcessingEnabled);
    }

    /// <summary>
    /// Also stores the value that Build tests. A value set from outside lasts until the next change
    /// of the tweakables.
    /// </summary>
    public void SetProcessingEnabled(bool on)
    {
        ProcessingEnabled = on;
        foreach (var effect in visualIntensityVfxs) effect.SetProcessingEnabled(on);
    }

    protected override void Build(TrackSplineData track, TrackSplineBeatmapData lanes, BeatmapInstance beatmap)
    {
        if (!ProcessingEnabled) return;
        foreach (var positioner in positioners) positioner.Refresh(track, lanes);
        foreach (var effect in moveToCircleCenter)
            RhythmGameHUDUtils.PositionToCircleCenter(gameCamera.Cam, effect, gameConfig.TopOfFunnelConfig);
    }
}

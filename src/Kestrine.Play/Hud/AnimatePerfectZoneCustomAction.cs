using Kestrine.Game.UI.Animation.Custom;

namespace Kestrine.Play.Hud;

/// <summary>Slides the bar at which notes are due in, or out.</summary>
public class AnimatePerfectZoneCustomAction : LerpCustomAction
{
    /// <summary>A loading screen is older than the play: it gets this once the track is there.</summary>
    [Inject(Optional = true)] public TrackAccuracyTargetRhythmGame? trackAccuracyTargetView = null;

    [Authored] bool animateIn = true;

    /// <summary>1 is all there.</summary>
    public float Value { get; private set; }
    public float From => animateIn ? 0 : 1;
    public float To => 1 - From;

    /// <summary>Puts it where the way in, or out, begins.</summary>
    public void Setup(bool animateIn)
    {
        this.animateIn = animateIn;
        Show(0);
    }

    protected sealed override void Show(float progress)
    {
        Value = float.Lerp(From, To, progress);
        if (trackAccuracyTargetView)
            Apply(trackAccuracyTargetView, Value);
    }

    protected virtual void Apply(TrackAccuracyTargetRhythmGame view, float value) => view.PerfectZoneLerpValue = value;
}

/// <summary>The same for the hollow that the bar lies in.</summary>
public sealed class AnimatePerfectZoneIndentCustomAction : AnimatePerfectZoneCustomAction
{
    protected override void Apply(TrackAccuracyTargetRhythmGame view, float value) => view.PerfectZoneIndentLerpValue = value;
}

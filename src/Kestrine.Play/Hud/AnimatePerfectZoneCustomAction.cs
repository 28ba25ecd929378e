namespace Kestrine.Play.Hud;

/// <summary>Slides in, or out, the bar at which notes are due.</summary>
public class AnimatePerfectZoneCustomAction : LerpCustomAction
{
    [Inject(Optional = true)] readonly TrackAccuracyTargetRhythmGame? viewOfPlay = null;

    [Authored] TrackAccuracyTargetRhythmGame? trackAccuracyTargetView = null;
    [Authored] bool animateIn = true;

    /// <summary>The bar to animate: by default the play's. A loading screen is created before the play, and gets its bar later.</summary>
    public TrackAccuracyTargetRhythmGame? TrackAccuracyTargetView
    {
        get => trackAccuracyTargetView ? trackAccuracyTargetView : viewOfPlay;
        set => trackAccuracyTargetView = value;
    }

    /// <summary>From 0 (hidden) to 1 (fully shown).</summary>
    public float Value { get; private set; }
    public float From => animateIn ? 0 : 1;
    public float To => 1 - From;

    /// <summary>Sets the direction, and shows the animation's first frame.</summary>
    public void Setup(bool animateIn)
    {
        this.animateIn = animateIn;
        Show(0);
    }

    protected sealed override void Show(float progress)
    {
        Value = float.Lerp(From, To, progress);
        if (TrackAccuracyTargetView is { } view && view)
            Apply(view, Value);
    }

    protected virtual void Apply(TrackAccuracyTargetRhythmGame view, float value) => view.PerfectZoneLerpValue = value;
}

/// <summary>Slides in, or out, the hollow that the bar lies in.</summary>
public sealed class AnimatePerfectZoneIndentCustomAction : AnimatePerfectZoneCustomAction
{
    protected override void Apply(TrackAccuracyTargetRhythmGame view, float value) => view.PerfectZoneIndentLerpValue = value;
}

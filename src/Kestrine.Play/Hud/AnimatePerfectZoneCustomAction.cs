namespace Kestrine.Play.Hud;

/// <summary>Slides the bar at which notes are due in, or out.</summary>
public class AnimatePerfectZoneCustomAction : LerpCustomAction
{
    [Inject(Optional = true)] readonly TrackAccuracyTargetRhythmGame? viewOfPlay = null;

    [Authored] TrackAccuracyTargetRhythmGame? trackAccuracyTargetView = null;
    [Authored] bool animateIn = true;

    /// <summary>That of the play, unless another is named. A loading screen is older than the play, and gets it later.</summary>
    public TrackAccuracyTargetRhythmGame? TrackAccuracyTargetView
    {
        get => trackAccuracyTargetView ? trackAccuracyTargetView : viewOfPlay;
        set => trackAccuracyTargetView = value;
    }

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
        if (TrackAccuracyTargetView is { } view && view)
            Apply(view, Value);
    }

    protected virtual void Apply(TrackAccuracyTargetRhythmGame view, float value) => view.PerfectZoneLerpValue = value;
}

/// <summary>The same for the hollow that the bar lies in.</summary>
public sealed class AnimatePerfectZoneIndentCustomAction : AnimatePerfectZoneCustomAction
{
    protected override void Apply(TrackAccuracyTargetRhythmGame view, float value) => view.PerfectZoneIndentLerpValue = value;
}

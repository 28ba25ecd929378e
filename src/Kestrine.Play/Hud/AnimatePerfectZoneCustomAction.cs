namespace Kestrine.Play.Hud;

/// <summary>Slides the perfect bar in or out. Notes have to be hit at this bar.</summary>
public class AnimatePerfectZoneCustomAction : LerpCustomAction
{
    [Inject(Optional = true)] readonly TrackAccuracyTargetRhythmGame? viewOfPlay = null;

    [Authored] TrackAccuracyTargetRhythmGame? trackAccuracyTargetView = null;
    [Authored] bool animateIn = true;

    /// <summary>
    /// The perfect bar to animate. By default, this is the bar of the current play. It has to be set for animations that are created before
    /// the play, such as those of a loading screen.
    /// </summary>
    public TrackAccuracyTargetRhythmGame? TrackAccuracyTargetView
    {
        get => trackAccuracyTargetView ? trackAccuracyTargetView : viewOfPlay;
        set => trackAccuracyTargetView = value;
    }

    /// <summary>How much of the bar is shown, from 0 to 1.</summary>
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

/// <summary>Slides the indentation around the perfect bar in or out.</summary>
public sealed class AnimatePerfectZoneIndentCustomAction : AnimatePerfectZoneCustomAction
{
    protected override void Apply(TrackAccuracyTargetRhythmGame view, float value) => view.PerfectZoneIndentLerpValue = value;
}

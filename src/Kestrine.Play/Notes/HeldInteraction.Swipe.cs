using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes;

// The swipe at the end of some held notes.
public abstract partial class HeldInteraction
{
    /// <summary>Null if the hold doesn't end in a swipe.</summary>
    EndFlick? flick;

    public FlickDirection FlickDirection => flick?.FlickDirection ?? FlickDirection.None;
    public float FlickAngleInDegrees => flick?.FlickAngleInDegrees ?? 0;
    public int SwipeScore { get; private set; }
    /// <summary>The swipe's score before multipliers.</summary>
    public int RawSwipeScore { get; private set; }
    protected bool IsSwipeDue => flick is { InFlickZone: true };

    public bool IsSwipe(Vector3 start, Vector3 end) => flick != null && flick.IsSwipe(start, end);

    public void SetSwipeScore(int score, int rawScore)
    {
        SwipeScore = score;
        RawSwipeScore = rawScore;
    }

    /// <summary>Only writes to the log, since <see cref="OnDragEnd"/> determines whether the touch was a swipe.</summary>
    public override void OnTouchEnd(TouchInput touch, double songTime)
    {
        if (!LogicComplete) flick?.Log(" OnTouchEnd but we don't actually handle this");
    }

    public override void OnDragUpdate(TouchInput touch, double songTime)
    {
        if (flick == null || LogicComplete) return;
        if (!IsHeldBy(touch.FingerId)) flick.LogOtherFinger("OnDragUpdate", touch, TouchFingerId);
        else if (flick.DragUpdated(touch)) Complete(songTime);
    }

    public override void OnDragEnd(TouchInput touch, double songTime)
    {
        if (flick == null) return;
        flick.Log(" OnDragEnd");
        if (LogicComplete || !IsHeldBy(touch.FingerId))
        {
            flick.LogOtherFinger("OnDragEnd", touch, TouchFingerId);
            return;
        }
        IsTouching = false;
        if (flick.DragEnded(touch)) Complete(songTime);
        else Fail(songTime);
    }

    /// <summary>
    /// Begins the swipe's time window when it is due, and fails the note when the window has passed. Called while the note is held.
    /// </summary>
    protected void WaitForSwipe(double songTime)
    {
        if (flick == null) return;
        flick.InFlickZone |= songTime >= flick.TimeForFlickHitZoneStart;
        if (songTime < flick.TimeForFlickHitZoneEnd) return;
        flick.Log(" Failed because passed timeForFlickHitZoneEnd");
        Fail(flick.TimeForFlickHitZoneEnd);
    }

    protected override void Fail(double time)
    {
        IsTouching = false;
        UpdateIntermediateBeats(time, IntermediateBeatScoringMethodType.IfSongTimeIsAfter);
        UpdateHapticBeats(time - HoldStartOffsetFromPerfect);
        base.Fail(time);
    }
}

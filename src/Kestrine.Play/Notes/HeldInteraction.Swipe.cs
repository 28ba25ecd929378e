using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes;

// The swipe that some held notes end with.
public abstract partial class HeldInteraction
{
    /// <summary>Null where lifting the finger ends the hold.</summary>
    EndFlick? flick;

    public FlickDirection FlickDirection => flick?.FlickDirection ?? FlickDirection.None;
    public float FlickAngleInDegrees => flick?.FlickAngleInDegrees ?? 0;
    public int SwipeScore { get; private set; }
    /// <summary>Before multipliers.</summary>
    public int RawSwipeScore { get; private set; }
    protected bool IsSwipeDue => flick is { InFlickZone: true };

    public bool IsSwipe(Vector3 start, Vector3 end) => flick != null && flick.IsSwipe(start, end);

    public void SetSwipeScore(int score, int rawScore)
    {
        SwipeScore = score;
        RawSwipeScore = rawScore;
    }

    /// <summary>Only logs: the end of the drag decides whether it was a swipe.</summary>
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

    /// <summary>Opens the swipe's time window, and fails the note when it has passed. Called while the note is held.</summary>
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

/*
 * Judges a note that needs a touch followed by a swipe. TakeTouch stores the finger and starts the
 * note, drag events then complete it once the finger's path counts as a swipe, and lifting without
 * one or running out of time fails it. Drag events count only for the stored finger, so a touch
 * must be taken first.
 */
namespace Kestrine.Play.Notes;

/// <summary>A note that the player touches and then swipes in its direction.</summary>
public sealed class FlickInteraction : Interaction
{
    FlickData flickData;

    public FlickDirection FlickDirection => flickData.FlickDirection;
    public float FlickAngleInDegrees => flickData.AngleInDegrees;

    public bool IsSwipe(Vector3 start, Vector3 end) =>
        InteractionUtils.DidFlickHappen(start, end, flickData, deviceProfile.Dpi, gameConfig);

    public override void Setup(InteractionInfo info)
    {
        base.Setup(info);
        flickData = InteractionUtils.CalculateFlickData(info.Data.GetSanitisedFlickDirection(featureFlags), gameConfig);
    }

    /// <summary>Fails the note if it wasn't swiped in time, even if it was touched.</summary>
    public override void TickLogic(double songTime)
    {
        if (!LogicComplete && songTime > MissTime) MissStart(TimeOfFailure);
    }

    public override bool IsInterestedInTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint) => true;

    public override bool OnTouchStart(TouchInput touch, double songTime, double songTimeOfTouchPoint)
    {
        if (LogicComplete) return false;
        TakeTouch(touch, songTime, songTimeOfTouchPoint);
        return true;
    }

    public override void TakeTouch(TouchInput touch, double songTime, double songTimeOfTouchPoint)
    {
        TouchFingerId = touch.FingerId;
        IsBeingHandled = true;
        // The second argument is the touched point's distance from the song time: at 10.00, a
        // point that belongs to 9.95 gives 0.05.
        Start(songTime, songTime - songTimeOfTouchPoint);
    }

    public override void OnDragUpdate(TouchInput touch, double songTime)
    {
        if (IsOwn(touch) && IsSwipe(touch)) Complete(songTime);
    }

    public override void OnDragEnd(TouchInput touch, double songTime)
    {
        if (!IsOwn(touch)) return;
        if (IsSwipe(touch)) Complete(songTime);
        else Fail(TimeOfFailure);
    }

    /// <summary>
    /// These three test the path alone, not the stored finger, so they also answer for a touch that
    /// the note hasn't taken.
    /// </summary>
    public override bool ShouldClaimTouchOnDragStart(TouchInput touch, double songTime) => IsSwipe(touch);
    public override bool ShouldClaimTouchOnDragUpdate(TouchInput touch, double songTime) => IsSwipe(touch);
    public override bool ShouldClaimTouchOnDragEnd(TouchInput touch, double songTime) => IsSwipe(touch);

    /// <summary>
    /// A failure is dated to the end of the scoring window, even if the finger lifts sooner: a
    /// perfect time of 10 and a half window of 0.15 give 10.15.
    /// </summary>
    double TimeOfFailure => TimeForPerfect + Info.HalfTimeForScoring;

    bool IsOwn(TouchInput touch) => IsBeingHandled && !LogicComplete && touch.FingerId == TouchFingerId;

    bool IsSwipe(TouchInput touch) => IsSwipe(touch.StartPosition, touch.LastPosition);
}

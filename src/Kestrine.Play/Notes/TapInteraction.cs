namespace Kestrine.Play.Notes;

/// <summary>A note that is complete as soon as it is touched.</summary>
public sealed class TapInteraction : Interaction
{
    /// <summary>How old the touch was when it arrived.</summary>
    public double LastTouchSystemDelta { get; private set; }

    public override void TickLogic(double songTime)
    {
        if (!LogicComplete && songTime > MissTime) MissStart(MissTime);
    }

    public override bool OnTouchStart(TouchInput? touch, double songTime, double songTimeOfTouchPoint)
    {
        if (LogicComplete) return false;
        LastTouchSystemDelta = touch?.LastSystemTimeDelta ?? 0;
        TakeTouch(touch, songTime, songTimeOfTouchPoint);
        return true;
    }

    public override void TakeTouch(TouchInput? touch, double songTime, double songTimeOfTouchPoint)
    {
        IsBeingHandled = true;
        Complete(songTime);
    }
}

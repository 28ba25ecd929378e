namespace Kestrine.Play.Notes;

/// <summary>A note that only has to be touched.</summary>
public sealed class TapInteraction : Interaction
{
    /// <summary>How many seconds had passed between the touch and the moment when the game received it.</summary>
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

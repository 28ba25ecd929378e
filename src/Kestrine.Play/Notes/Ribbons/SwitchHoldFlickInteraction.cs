namespace Kestrine.Play.Notes.Ribbons;

/// <summary>A switch hold that ends in a swipe. If the finger is lifted without a swipe, the note fails.</summary>
public sealed class SwitchHoldFlickInteraction : SwitchInteraction
{
    public override void TickLogic(double songTime)
    {
        if (LogicComplete) return;
        JudgeFinger(songTime);
        if (!TryCountBeats(songTime)) return;
        UpdateHapticBeats(songTime);
        if (!IsTouching) return;
        WaitForSwipe(songTime);
        if (!IsSwipeDue) interactionListener.Held(this, songTime);
    }
}

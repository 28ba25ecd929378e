namespace Kestrine.Play.Notes;

/// <summary>A hold that ends in a swipe.</summary>
public sealed class HoldFlickInteraction : HeldInteraction
{
    public override void TickLogic(double songTime)
    {
        if (!TryCountBeats(songTime)) return;
        UpdateHapticBeats(songTime - HoldStartOffsetFromPerfect);
        if (IsTouching) WaitForSwipe(songTime);
    }
}

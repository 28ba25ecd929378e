/*
 * Runs a hold that the player may end by lifting the finger. Each tick judges the finger and the
 * beats, then ends the hold at its end time; a lift takes the same route through HandleTouchEnd,
 * which does nothing unless the note is being touched.
 */
using static Kestrine.Play.Notes.InteractionUtils;

namespace Kestrine.Play.Notes.Ribbons;

/// <summary>A switch hold that ends when the finger is lifted, or at its end time.</summary>
public sealed class SwitchHoldInteraction : SwitchInteraction
{
    public override void TickLogic(double songTime)
    {
        if (LogicComplete) return;
        JudgeFinger(songTime);
        if (TryMissStart(songTime)) return;
        UpdateIntermediateBeats(songTime, IntermediateBeatScoringMethodType.IfSongTimeIsAfter);
        UpdateHapticBeats(songTime);
        if (!IsTouching) return;
        interactionListener.Held(this, songTime);
        if (songTime >= AutoEndTime) HandleTouchEnd(songTime, forceEnd: true);
    }

    public override void OnTouchEnd(TouchInput touch, double songTime)
    {
        if (!LogicComplete) HandleTouchEnd(songTime, forceEnd: false);
    }

    void HandleTouchEnd(double songTime, bool forceEnd)
    {
        if (!IsTouching) return;
        Logger.LogCh("Input", "Triggering Touch End");
        // The beats are brought up to date while the note still counts as touched, before it is
        // completed.
        UpdateIntermediateBeats(songTime, GetMethodForEnd(forceEnd));
        UpdateHapticBeats(songTime);
        IsTouching = false;
        Complete(songTime);
    }
}

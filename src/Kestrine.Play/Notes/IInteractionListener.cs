namespace Kestrine.Play.Notes;

/// <summary>
/// Hears what happens to every note, before those who draw it. The handler scores it and writes the score into the note during the
/// call. Times are song times. What a listener doesn't care for it leaves out.
/// </summary>
public interface IInteractionListener
{
    void TapComplete(TapInteraction tap, double timeOfComplete) { }
    void TapFailed(TapInteraction tap, double timeOfFail) { }

    void HoldStartComplete(HoldInteraction hold, double timeOfStart) { }
    void HoldStartFailed(HoldInteraction hold, double timeOfFail) { }
    void HoldIntermediateScoringBeatComplete(HoldInteraction hold, int beatIndex, double timeOfComplete) { }
    void HoldIntermediateScoringBeatFailed(HoldInteraction hold, int beatIndex, double timeOfFail) { }
    void HoldHapticBeatComplete(HoldInteraction hold, int beatIndex, double timeOfComplete) { }
    void HoldEndComplete(HoldInteraction hold, double timeOfComplete) { }

    void SwitchHoldStartComplete(SwitchHoldInteraction switchHold, double timeOfStart, ScoreType scoreType) { }
    void SwitchHoldUpdate(SwitchHoldInteraction switchHold, double songTime) { }
    void SwitchHoldStartFailed(SwitchHoldInteraction switchHold, double timeOfFail) { }
    void SwitchHoldIntermediateScoringBeatComplete(
        SwitchHoldInteraction switchHold, int beatIndex, double timeOfComplete, ScoreType scoreType) { }
    void SwitchHoldIntermediateScoringBeatFailed(SwitchHoldInteraction switchHold, int beatIndex, double timeOfFail) { }
    void SwitchHoldHapticBeatComplete(SwitchHoldInteraction switchHold, int beatIndex, double timeOfComplete) { }
    void SwitchHoldEndComplete(SwitchHoldInteraction switchHold, double timeOfComplete) { }

    void FlickStart(FlickInteraction flick, double timeOfStart) { }
    void FlickComplete(FlickInteraction flick, double timeOfComplete) { }
    void FlickFailed(FlickInteraction flick, double timeOfFail) { }
    void FlickFailedWithoutInteraction(FlickInteraction flick, double timeOfFail) { }

    void HoldFlickStartComplete(HoldFlickInteraction holdFlick, double timeOfStart) { }
    /// <summary>No note calls it: a missed start comes as <see cref="HoldFlickFailedWithoutInteraction"/>.</summary>
    void HoldFlickStartFailed(HoldFlickInteraction holdFlick, double timeOfFail) { }
    void HoldFlickIntermediateScoringBeatComplete(HoldFlickInteraction holdFlick, int beatIndex, double timeOfComplete) { }
    void HoldFlickIntermediateScoringBeatFailed(HoldFlickInteraction holdFlick, int beatIndex, double timeOfFail) { }
    void HoldFlickHapticBeatComplete(HoldFlickInteraction holdFlick, int beatIndex, double timeOfComplete) { }
    void HoldFlickEndFlickComplete(HoldFlickInteraction holdFlick, double timeOfComplete) { }
    void HoldFlickEndFlickFailed(HoldFlickInteraction holdFlick, double timeOfFail) { }
    void HoldFlickFailedWithoutInteraction(HoldFlickInteraction holdFlick, double timeOfFail) { }

    void SwitchHoldFlickStartComplete(SwitchHoldFlickInteraction switchHoldFlick, double timeOfStart, ScoreType scoreType) { }
    void SwitchHoldFlickTouchingPreFlickUpdate(SwitchHoldFlickInteraction switchHoldFlick, double songTime) { }
    void SwitchHoldFlickStartFailed(SwitchHoldFlickInteraction switchHoldFlick, double timeOfFail) { }
    void SwitchHoldFlickIntermediateScoringBeatComplete(
        SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfComplete, ScoreType scoreType) { }
    void SwitchHoldFlickEndFlickComplete(SwitchHoldFlickInteraction switchHoldFlick, double timeOfComplete) { }
    void SwitchHoldFlickEndFlickFailed(SwitchHoldFlickInteraction switchHoldFlick, double timeOfFail) { }
    void SwitchHoldFlickIntermediateScoringBeatFailed(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfFail) { }
    void SwitchHoldFlickHapticBeatComplete(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfComplete) { }

    void CollectableCollected(CollectableCollectionData data) { }
    void CollectableMissed(CollectableCollectionData data) { }
}

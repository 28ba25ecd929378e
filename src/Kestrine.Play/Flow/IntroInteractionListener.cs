namespace Kestrine.Play.Flow;

/// <summary>Hears the notes on which the thumbs rest before a song: nothing comes of them.</summary>
sealed class IntroInteractionListener : IInteractionListener
{
    public void TapComplete(TapInteraction tap, double timeOfComplete) { }
    public void TapFailed(TapInteraction tap, double timeOfFail) { }
    public void HoldStartComplete(HoldInteraction hold, double timeOfStart) { }
    public void HoldStartFailed(HoldInteraction hold, double timeOfFail) { }
    public void HoldIntermediateScoringBeatComplete(HoldInteraction hold, int beatIndex, double timeOfComplete) { }
    public void HoldIntermediateScoringBeatFailed(HoldInteraction hold, int beatIndex, double timeOfFail) { }
    public void HoldHapticBeatComplete(HoldInteraction hold, int beatIndex, double timeOfComplete) { }
    public void HoldEndComplete(HoldInteraction hold, double timeOfComplete) { }
    public void SwitchHoldStartComplete(SwitchHoldInteraction switchHold, double timeOfStart, ScoreType scoreType) { }
    public void SwitchHoldUpdate(SwitchHoldInteraction switchHold, double songTime) { }
    public void SwitchHoldStartFailed(SwitchHoldInteraction switchHold, double timeOfFail) { }
    public void SwitchHoldIntermediateScoringBeatComplete(SwitchHoldInteraction switchHold, int beatIndex, double timeOfComplete, ScoreType scoreType) { }
    public void SwitchHoldIntermediateScoringBeatFailed(SwitchHoldInteraction switchHold, int beatIndex, double timeOfFail) { }
    public void SwitchHoldHapticBeatComplete(SwitchHoldInteraction switchHold, int beatIndex, double timeOfComplete) { }
    public void SwitchHoldEndComplete(SwitchHoldInteraction switchHold, double timeOfComplete) { }
    public void FlickStart(FlickInteraction flick, double timeOfStart) { }
    public void FlickComplete(FlickInteraction flick, double timeOfComplete) { }
    public void FlickFailed(FlickInteraction flick, double timeOfFail) { }
    public void FlickFailedWithoutInteraction(FlickInteraction flick, double timeOfFail) { }
    public void HoldFlickStartComplete(HoldFlickInteraction holdFlick, double timeOfStart) { }
    public void HoldFlickStartFailed(HoldFlickInteraction holdFlick, double timeOfFail) { }
    public void HoldFlickIntermediateScoringBeatComplete(HoldFlickInteraction holdFlick, int beatIndex, double timeOfComplete) { }
    public void HoldFlickIntermediateScoringBeatFailed(HoldFlickInteraction holdFlick, int beatIndex, double timeOfFail) { }
    public void HoldFlickHapticBeatComplete(HoldFlickInteraction holdFlick, int beatIndex, double timeOfComplete) { }
    public void HoldFlickEndFlickComplete(HoldFlickInteraction holdFlick, double timeOfComplete) { }
    public void HoldFlickEndFlickFailed(HoldFlickInteraction holdFlick, double timeOfFail) { }
    public void HoldFlickFailedWithoutInteraction(HoldFlickInteraction holdFlick, double timeOfFail) { }
    public void SwitchHoldFlickStartComplete(SwitchHoldFlickInteraction switchHoldFlick, double timeOfStart, ScoreType scoreType) { }
    public void SwitchHoldFlickTouchingPreFlickUpdate(SwitchHoldFlickInteraction switchHoldFlick, double songTime) { }
    public void SwitchHoldFlickStartFailed(SwitchHoldFlickInteraction switchHoldFlick, double timeOfFail) { }
    public void SwitchHoldFlickIntermediateScoringBeatComplete(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfComplete, ScoreType scoreType) { }
    public void SwitchHoldFlickEndFlickComplete(SwitchHoldFlickInteraction switchHoldFlick, double timeOfComplete) { }
    public void SwitchHoldFlickEndFlickFailed(SwitchHoldFlickInteraction switchHoldFlick, double timeOfFail) { }
    public void SwitchHoldFlickIntermediateScoringBeatFailed(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfFail) { }
    public void SwitchHoldFlickHapticBeatComplete(SwitchHoldFlickInteraction switchHoldFlick, int beatIndex, double timeOfComplete) { }
    public void CollectableCollected(CollectableCollectionData data) { }
    public void CollectableMissed(CollectableCollectionData data) { }
}

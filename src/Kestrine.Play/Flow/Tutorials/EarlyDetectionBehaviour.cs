/*
 * Counts early hits in a row and, once there are enough, shows the overlay with a text.
 * ScoreRecorded starts this, and there are two ways on from there. With BlockAndStop, StateChanged
 * follows the song as it stops and plays again before the overlay's time starts to run; without
 * it, the time runs at once. Tick hides overlay and text when the time is up, and goes back to
 * waiting for early hits.
 */
using static Kestrine.Play.Hud.RhythmGameTutorialOverlay;

namespace Kestrine.Play.Flow.Tutorials;

/// <summary>The tutorial for players who repeatedly hit notes too early. It shows them where the notes have to be hit.</summary>
public sealed class EarlyDetectionBehaviour : TutorialBehaviour
{
    enum ProgressState { WaitingForEarlyCombo, WaitingForBlockAndDropComplete, WaitingForPlay, WaitingForHideOverlay }

    ProgressState currentState;
    float overlayCountdownDuration;
    int earlyCombo;

    public override void ScoreRecorded(ScoreRecordedEvent evt, bool isBlockedByOtherBehaviour)
    {
        // A score that arrives while another tutorial blocks this one neither adds to the row nor
        // breaks it.
        if (isBlockedByOtherBehaviour) return;
        var isEarly = evt.ScoreType == Ftue.gameplayEarlyTutorialScore && evt.TimeFromPerfect < 0;
        // Any score that isn't early sets the count back to 0. With a trigger of 3, the scores
        // early, early, on time, early leave it at 1, and nothing is shown.
        earlyCombo = isEarly ? earlyCombo + 1 : 0;
        if (!isEarly || earlyCombo < Ftue.gameplayEarlyTutorialTriggersAt) return;

        earlyCombo = 0;
        analytics.TrackTutorial(5, "tap.correction.overlay");
        ShowOverlay(fast: true);
        overlay.ShowTextInstruction(TextInstruction.Instructions_PerfectZone, hideAllOthers: true);

        if (Ftue.gameplayBlockAndStopForEarlyTaps)
        {
            gameBehaviourOptions.BlockAndStop = true;
            overlayCountdownDuration = Ftue.gameplayEarlyTutorialOverlayDuration;
            currentState = ProgressState.WaitingForBlockAndDropComplete;
        }
        else
        {
            overlayCountdownDuration = Ftue.gameplayNoBlockAndStopForEarlyTapsTextDuration;
            currentState = ProgressState.WaitingForHideOverlay;
        }
    }

    public override void StateChanged(GameControllerStateChangedEvent evt, bool isBlockedByOtherBehaviour)
    {
        switch (currentState, evt.NewState)
        {
            case (ProgressState.WaitingForBlockAndDropComplete, GameControllerState.WaitingForInputOnInteractions):
                currentState = ProgressState.WaitingForPlay;
                break;
            // The text goes as soon as the song plays on, but the overlay stays until Tick has
            // counted its duration.
            case (ProgressState.WaitingForPlay, GameControllerState.Playing):
                overlay.HideTextInstructions();
                currentState = ProgressState.WaitingForHideOverlay;
                break;
        }
    }

    public override void Debug_PrintOutState() =>
        Logger.InfoCh(GameBehaviourController.Channel, $"currentState: {currentState}, {OverlayState}, earlyCombo: {earlyCombo}");

    public override void Tick(InteractionSnapshotData evt, bool isBlockedByOtherBehaviour)
    {
        // The player hit the next note in time, so the song didn't stop.
        if (currentState == ProgressState.WaitingForBlockAndDropComplete && !gameBehaviourOptions.BlockAndStop)
            currentState = ProgressState.WaitingForHideOverlay;
        if (currentState != ProgressState.WaitingForHideOverlay) return;
        // DeltaTime is 0 while the song isn't played, so a pause doesn't use up the overlay's
        // time.
        overlayCountdown += evt.DeltaTime;
        if (overlayCountdown <= overlayCountdownDuration) return;
        HideOverlay();
        overlay.HideTextInstructions();
        currentState = ProgressState.WaitingForEarlyCombo;
    }
}

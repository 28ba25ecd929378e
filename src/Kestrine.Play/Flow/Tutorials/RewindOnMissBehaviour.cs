/*
 * Turns on RewindOnMiss and follows the rewind through the play's states. StateChanged moves from
 * the miss to the stop at the note, where the text appears, and on to the moment the song plays
 * again; Tick then hides the overlay after its duration. It blocks the other tutorials from the
 * rewind until the overlay is hidden. It doesn't look at isBlockedByOtherBehaviour itself, so a
 * miss is also handled while the tutorial of the first song blocks the others.
 */
namespace Kestrine.Play.Flow.Tutorials;

/// <summary>
/// Lets the player repeat a missed note. The song is rewound to the note and waits there, while a text explains how to play it.
/// </summary>
public sealed class RewindOnMissBehaviour : TutorialBehaviour
{
    enum ProgressState { WaitingForMiss, WaitingForTap, WaitingForPlay, WaitingForHideOverlay }

    [Inject] readonly WaitingNotes waitingNotes = null!;
    [Inject] readonly GameBehaviourController gameBehaviourController = null!;
    [Inject] readonly MissedFeedbackController missedFeedbackController = null!;

    ProgressState currentState;
    FirstPlayGameBehaviour? firstPlayGameBehaviour;
    bool softFailEnabled, isEnabled;

    public override bool BlockOtherBehaviours() => currentState != ProgressState.WaitingForMiss;

    public override void Initialise(bool softFailEnabled)
    {
        this.softFailEnabled = softFailEnabled;
        // The controller creates all tutorials before it initialises any, so this lookup doesn't
        // depend on their order. The result is null if the first-song tutorial isn't due.
        firstPlayGameBehaviour = gameBehaviourController.GetGameBehaviour<FirstPlayGameBehaviour>();
        // With soft fail, the song usually goes on after a miss. It is rewound only in the tutorial of the first song.
        ActivateOptions(!softFailEnabled || firstPlayGameBehaviour != null);
    }

    /// <summary>
    /// Failing is switched off in both cases: after a miss the song is either rewound or, with soft
    /// fail, goes on.
    /// </summary>
    void ActivateOptions(bool enable)
    {
        isEnabled = enable;
        gameBehaviourOptions.FailOnMiss = false;
        gameBehaviourOptions.FailOnWrongTap = false;
        gameBehaviourOptions.RewindOnMiss = enable;
    }

    public override void StateChanged(GameControllerStateChangedEvent evt, bool isBlockedByOtherBehaviour)
    {
        if (!isEnabled) return;
        switch (currentState, evt.NewState)
        {
            // The player can miss again while the overlay is still up from the last rewind. The
            // countdown then starts over, so the overlay gets its full duration after the next
            // tap.
            case (ProgressState.WaitingForMiss or ProgressState.WaitingForHideOverlay, GameControllerState.RewindForMiss):
                overlayCountdown = 0;
                currentState = ProgressState.WaitingForTap;
                break;
            case (ProgressState.WaitingForTap, GameControllerState.WaitingForInputOnInteractions):
                ShowOverlay(fast: true);
                // The text depends on the notes the song is waiting for, so WaitingNotes has to be
                // filled before this state is announced.
                overlay.ShowGenericTextInstruction(missedFeedbackController.GetTextLoc(
                    missedFeedbackController.CreateMissedFeedbackFTUEData(waitingNotes.Notes)), hideAllOthers: true);
                currentState = ProgressState.WaitingForPlay;
                analytics.TrackTutorial(4, "tap.after.miss");
                break;
            case (ProgressState.WaitingForPlay, GameControllerState.Playing):
                overlay.HideTextInstructions();
                currentState = ProgressState.WaitingForHideOverlay;
                break;
        }
    }

    public override void Debug_PrintOutState() =>
        Logger.InfoCh(GameBehaviourController.Channel, $"currentState: {currentState}, {OverlayState}");

    public override void Tick(InteractionSnapshotData evt, bool isBlockedByOtherBehaviour)
    {
        if (!isEnabled) return;
        if (currentState == ProgressState.WaitingForHideOverlay)
        {
            overlayCountdown += evt.DeltaTime;
            if (overlayCountdown <= Ftue.gameplayRewindOnMissOverlayDuration) return;
            HideOverlay();
            currentState = ProgressState.WaitingForMiss;
        }
        // Rewinding was on only for the first song's tutorial, so it ends with it. Waiting for
        // WaitingForMiss lets a rewind that has begun run to its end first.
        if (softFailEnabled && currentState == ProgressState.WaitingForMiss && firstPlayGameBehaviour is { IsComplete: true })
            ActivateOptions(false);
    }
}

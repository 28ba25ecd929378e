/*
 * Turns a missed note into a lesson that goes round four steps. StateChanged pairs the current
 * step with the new game state: a rewind opens the lesson, the wait for input puts up the text,
 * and playing again hides it. Tick then counts down to the overlay's release, which leads back to
 * the first step. Until Initialise has switched it on, neither method does anything.
 */
using Kestrine.Game.Play.Hud;
using static Kestrine.Game.Play.GameController;

namespace Kestrine.Game.Play.Behaviours;

/// <summary>A missed note comes back, and the song waits there for the player to do what it asks. With soft fails only in the first play.</summary>
public sealed class RewindOnMissBehaviour(TutorialMessage message) : IGameBehaviour
{
    enum ProgressState { WaitingForMiss, WaitingForTap, WaitingForPlay, WaitingForHideOverlay }

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly GameBehaviourOptions gameBehaviourOptions = null!;
    [Inject] readonly GameController gameController = null!;
    [Inject] readonly GameBehaviourController gameBehaviourController = null!;
    [Inject] readonly MissedFeedbackController missedFeedbackController = null!;

    ProgressState currentState;
    FirstPlayGameBehaviour? firstPlayGameBehaviour;
    bool softFailEnabled, isEnabled;

    /// <summary>
    /// Stays true after the song plays on, until the overlay is released.
    /// </summary>
    public bool BlockOtherBehaviours => currentState != ProgressState.WaitingForMiss;

    public void Initialise(bool softFailEnabled)
    {
        this.softFailEnabled = softFailEnabled;
        firstPlayGameBehaviour = gameBehaviourController.GetGameBehaviour<FirstPlayGameBehaviour>();
        ActivateOptions(!softFailEnabled || firstPlayGameBehaviour != null);
    }

    void ActivateOptions(bool isEnabled)
    {
        this.isEnabled = gameBehaviourOptions.RewindOnMiss = isEnabled;
        // Cleared also when the rewind is switched off, so a miss doesn't begin to fail the play
        // through these options.
        gameBehaviourOptions.FailOnMiss = gameBehaviourOptions.FailOnWrongTap = false;
    }

    public void ScoreRecorded(ScoreRecordedEvent score, bool isBlockedByOtherBehaviour) { }

    public void StateChanged(GameControllerStateChangedEvent change)
    {
        if (!isEnabled) return;
        switch (currentState, change.NewState)
        {
            // A new miss may come before the overlay is released; the countdown then starts again
            // from zero.
            case (ProgressState.WaitingForMiss or ProgressState.WaitingForHideOverlay, StateType.RewindForMiss):
                message.RestartCountdown();
                currentState = ProgressState.WaitingForTap;
                break;
            case (ProgressState.WaitingForTap, StateType.WaitingForInputOnInteractions):
                message.ShowGeneric(missedFeedbackController.GetTextLoc(
                    missedFeedbackController.CreateMissedFeedbackFTUEData(gameController.InteractionsRequiringInput)));
                currentState = ProgressState.WaitingForPlay;
                break;
            case (ProgressState.WaitingForPlay, StateType.Playing):
                message.HideText();
                currentState = ProgressState.WaitingForHideOverlay;
                break;
        }
    }

    public void Tick(InteractionSnapshotData frame)
    {
        if (!isEnabled) return;
        // HasLasted adds the frame's time as it is asked, so the step has to be checked first.
        if (currentState == ProgressState.WaitingForHideOverlay && message.HasLasted(gameConfig.FtueConfig.gameplayRewindOnMissOverlayDuration, frame.DeltaTime))
        {
            message.Release();
            currentState = ProgressState.WaitingForMiss;
        }
        // Switched off only between lessons: in the middle of one, the early return above would
        // keep the overlay from being released.
        if (softFailEnabled && currentState == ProgressState.WaitingForMiss && firstPlayGameBehaviour is { IsComplete: true }) ActivateOptions(false);
    }
}

/*
 * Counts early hits in a row and, when there are enough, shows an instruction about the perfect
 * zone. If the config asks for a stop, StateChanged follows the controller until it waits for
 * input and then plays again; otherwise the message goes straight to its timed end. Tick closes
 * the message and makes the behaviour ready for another streak.
 */
using Kestrine.Game.Play.Hud;

namespace Kestrine.Game.Play.Behaviours;

/// <summary>Shows players who are early again and again where to wait for the tiles.</summary>
public sealed class EarlyDetectionBehaviour(TutorialMessage message) : IGameBehaviour
{
    /// <summary>
    /// In the order they are passed through; without a stop, the middle two are skipped.
    /// </summary>
    enum ProgressState { WaitingForEarlyCombo, WaitingForBlockAndDropComplete, WaitingForPlay, WaitingForHideOverlay }

    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly GameBehaviourOptions gameBehaviourOptions = null!;

    ProgressState currentState;
    int earlyCombo;

    FtueConfig Config => gameConfig.FtueConfig;
    public bool BlockOtherBehaviours => false;

    public void Initialise(bool softFailEnabled) { }

    public void ScoreRecorded(ScoreRecordedEvent score, bool isBlockedByOtherBehaviour)
    {
        // A blocked score neither adds to the streak nor breaks it.
        if (isBlockedByOtherBehaviour) return;
        // The same score can be given for a late hit, so the sign of the time decides. Anything
        // but an early hit sets the streak back to 0.
        bool isEarly = score.ScoreType == Config.gameplayEarlyTutorialScore && score.TimeFromPerfect < 0;
        earlyCombo = isEarly ? earlyCombo + 1 : 0;
        // With a trigger of 3, the third early hit in a row shows the message.
        if (!isEarly || earlyCombo < Config.gameplayEarlyTutorialTriggersAt) return;
        earlyCombo = 0;
        message.Show(RhythmGameTutorialOverlay.TextInstruction.Instructions_PerfectZone, fast: true);
        if (Config.gameplayBlockAndStopForEarlyTaps) gameBehaviourOptions.BlockAndStop = true;
        currentState = Config.gameplayBlockAndStopForEarlyTaps ? ProgressState.WaitingForBlockAndDropComplete : ProgressState.WaitingForHideOverlay;
    }

    public void StateChanged(GameControllerStateChangedEvent change)
    {
        if (currentState == ProgressState.WaitingForBlockAndDropComplete && change.NewState == GameController.StateType.WaitingForInputOnInteractions)
            currentState = ProgressState.WaitingForPlay;
        else if (currentState == ProgressState.WaitingForPlay && change.NewState == GameController.StateType.Playing)
        {
            // The text goes as soon as play resumes, but the message is held until Tick releases
            // it.
            message.HideText();
            currentState = ProgressState.WaitingForHideOverlay;
        }
    }

    public void Tick(InteractionSnapshotData frame)
    {
        if (currentState != ProgressState.WaitingForHideOverlay) return;
        float duration = Config.gameplayBlockAndStopForEarlyTaps
            ? Config.gameplayEarlyTutorialOverlayDuration
            : Config.gameplayNoBlockAndStopForEarlyTapsTextDuration;
        if (!message.HasLasted(duration, frame.DeltaTime)) return;
        message.Release();
        // Needed where there was no stop, as the text is still showing then.
        message.HideText();
        currentState = ProgressState.WaitingForEarlyCombo;
    }
}

/*
 * Leads the player through the first note and then through a countdown to each following one.
 * StateChanged follows the controller from the start to the pause at the first note and on to
 * playing; Tick then runs the countdown until enough notes are hit and the overlay has lasted long
 * enough. Until it is complete, it blocks the other behaviours.
 */
using static Kestrine.Game.Play.GameController;
using static Kestrine.Game.Play.Hud.RhythmGameTutorialOverlay;

namespace Kestrine.Game.Play.Behaviours;

/// <summary>The first song waits at its first note, and counts down to the next ones until the player has hit enough of them.</summary>
public sealed class FirstPlayGameBehaviour(TutorialMessage message) : IGameBehaviour
{
    /// <summary>
    /// Passed through in this order, though WaitingForTap is skipped if the first note is hit
    /// without a pause.
    /// </summary>
    enum ProgressState { WaitingForStart, WaitingForPause, WaitingForTap, WaitingForHideOverlay, Complete }

    /// <summary>
    /// SongTime is the number of seconds left before a note, not a position in the song.
    /// </summary>
    readonly record struct CountdownData(double SongTime, TextInstruction TextToShow);

    /// <summary>
    /// The index is the number of countdown steps before the note, so the order matters to Init and
    /// CountDown.
    /// </summary>
    static readonly TextInstruction[] texts =
    [
        TextInstruction.Countdown_TapNow, TextInstruction.Countdown_1, TextInstruction.Countdown_2, TextInstruction.Countdown_3,
        TextInstruction.Countdown_4, TextInstruction.Countdown_5,
    ];

    [Inject] readonly GameBehaviourOptions gameBehaviourOptions = null!;
    [Inject] readonly GameInteractionController gameInteractionController = null!;

    /// <summary>What is shown how long before a note, the shortest time first.</summary>
    CountdownData[] countdownData = [];
    float overlayDuration, hideAfterNote;
    int tilesToTap;
    ProgressState currentState;
    /// <summary>
    /// The note being counted down to, kept from frame to frame until it is hit or has gone by.
    /// Null makes CountDown look for another.
    /// </summary>
    Interaction? countdownNextInteraction;
    /// <summary>
    /// Remembered so that the message is changed once per step, not in each frame.
    /// </summary>
    TextInstruction? shownText;
    int countdownTilesTapped;

    [Inject]
    void Init(GameConfig gameConfig, BeatmapPlayer beatmapPlayer)
    {
        FtueConfig config = gameConfig.FtueConfig;
        tilesToTap = config.gameplayCountdownNumTiles;
        float beat = beatmapPlayer.BeatIndexToSeconds;
        overlayDuration = beat * config.gameplayFirstSongInteractiveOverlayBeats;
        hideAfterNote = beat * config.gameplayCountdownMissBeatMultiple;
        // With beats of 0.5 s, one beat per step, no offsets and a maximum of 3, the steps are 0,
        // 0.5, 1 and 1.5 s, for "tap now", 1, 2 and 3. The extra one in Take is for "tap now", and
        // a maximum above 5 adds nothing, as there are six texts.
        countdownData = [.. texts.Take(config.gameplayCountdownMaxCount + 1).Select((text, i) => new CountdownData(config.gameplayCountdownTimeOffset
            + beat * (i * config.gameplayCountdownNumBeats) + (i == 0 ? config.gameplayCountdownTapNowTimeOffset : 0), text))];
    }

    public bool IsComplete => currentState == ProgressState.Complete;
    public bool BlockOtherBehaviours => !IsComplete;
    bool IsCountdownComplete => countdownTilesTapped >= tilesToTap;

    public void Initialise(bool softFailEnabled) { }
    public void ScoreRecorded(ScoreRecordedEvent score, bool isBlockedByOtherBehaviour) { }

    public void StateChanged(GameControllerStateChangedEvent change)
    {
        if (currentState == ProgressState.WaitingForStart && change.NewState == StateType.WaitingForStart)
        {
            message.Show(TextInstruction.FirstPlay_WaitForIt, fast: false);
            gameBehaviourOptions.BlockAndStop = true;
            // While the player is learning to wait, a wrong tap must not end the play.
            gameBehaviourOptions.FailOnWrongTap = false;
            currentState = ProgressState.WaitingForPause;
        }
        else if (currentState == ProgressState.WaitingForPause && change.NewState == StateType.WaitingForInputOnInteractions)
        {
            message.ChangeText(TextInstruction.Countdown_TapNow);
            currentState = ProgressState.WaitingForTap;
        }
        else if (currentState == ProgressState.WaitingForTap && change.NewState == StateType.Playing) BeginCountdown();
    }

    /// <summary>
    /// Reached when play resumes after the pause, or from Tick when the first note was hit without
    /// one.
    /// </summary>
    void BeginCountdown()
    {
        HideText();
        currentState = ProgressState.WaitingForHideOverlay;
    }

    public void Tick(InteractionSnapshotData frame)
    {
        // A first note hit in time causes no pause, so no state change would move this on. An
        // empty list doesn't match.
        if (currentState == ProgressState.WaitingForPause && gameInteractionController.Interactions is [{ IsBeingHandled: true }, ..]) BeginCountdown();
        if (currentState != ProgressState.WaitingForHideOverlay) return;
        // HasLasted stands first so that it gets the time of each frame, even while notes are
        // still to be hit. The other way round, it would be skipped until the countdown is
        // complete.
        if (message.HasLasted(overlayDuration, frame.DeltaTime) && IsCountdownComplete)
        {
            message.Release();
            // The text is hidden already, by the last counted hit or, if none were required, by
            // BeginCountdown.
            currentState = ProgressState.Complete;
        }
        else if (!IsCountdownComplete && frame.DeltaTime > 0) CountDown(frame.SongTime);
    }

    void CountDown(double songTime)
    {
        // Skips notes whose time has come, so each countdown leads to a note still ahead.
        countdownNextInteraction ??= gameInteractionController.Interactions.Find(note => !note.IsBeingHandled && note.Info.StartExecuteTime > songTime);
        if (countdownNextInteraction == null) return;
        // Checked before the time, so a late hit still counts if it comes before the note is given
        // up.
        if (countdownNextInteraction.IsBeingHandled)
        {
            HideText();
            countdownTilesTapped++;
            countdownNextInteraction = null;
            return;
        }
        double left = countdownNextInteraction.Info.StartExecuteTime - songTime;
        // Negative once the note's time has passed: with hideAfterNote at 0.25, the note is given
        // up 0.25 s after its start, without being counted.
        if (left <= -hideAfterNote)
        {
            // It has gone by: the next one is another chance.
            HideText();
            countdownNextInteraction = null;
            return;
        }
        foreach (CountdownData step in countdownData)
        {
            // The shortest step that still covers the time is taken: with steps of 0, 0.5 and 1 s,
            // 0.7 s left shows 2. If more time is left than the longest step, nothing changes.
            if (left > step.SongTime) continue;
            if (shownText != step.TextToShow) message.ChangeText(step.TextToShow);
            shownText = step.TextToShow;
            return;
        }
    }

    void HideText()
    {
        message.HideText();
        // Otherwise the next note's countdown would leave out a text equal to the last one shown.
        shownText = null;
    }
}

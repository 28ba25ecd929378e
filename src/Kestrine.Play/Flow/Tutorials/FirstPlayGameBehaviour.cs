/*
 * Leads the player through the first notes, blocking the other tutorials until it is complete.
 * StateChanged shows the overlay, makes the song stop at the first note and starts the countdown
 * when the song plays on; if the first note is already being handled, Tick starts the countdown
 * without a stop. From then on Tick does two things side by side: it measures how long the overlay
 * has been up, and it counts down to one note after another. PrepareCountdown has to run first, as
 * it turns the configured beats into seconds.
 */
using static Kestrine.Play.Hud.RhythmGameTutorialOverlay;

namespace Kestrine.Play.Flow.Tutorials;

/// <summary>
/// The tutorial in a player's very first song. The song waits at the first note until it is tapped, then a countdown leads to each of the
/// next notes.
/// </summary>
public sealed class FirstPlayGameBehaviour : TutorialBehaviour
{
    enum ProgressState { WaitingForStart, WaitingForPause, WaitingForTap, WaitingForHideOverlay, Complete }

    /// <summary>A text, and how many seconds before a note it is shown.</summary>
    public readonly record struct CountdownData(double SongTime, TextInstruction TextToShow);

    /// <summary>
    /// The position is part of the meaning: CreateCountdown multiplies it by the beats per step, so
    /// a text's index says how many steps before the note it appears.
    /// </summary>
    static readonly TextInstruction[] countdownTexts =
    [
        TextInstruction.Countdown_TapNow, TextInstruction.Countdown_1, TextInstruction.Countdown_2, TextInstruction.Countdown_3,
        TextInstruction.Countdown_4, TextInstruction.Countdown_5,
    ];

    [Inject] readonly BeatmapPlayer beatmapPlayer = null!;
    [Inject] readonly GameInteractionController gameInteractionController = null!;

    /// <summary>
    /// Kept only for the debug output; the setter of currentState fills it.
    /// </summary>
    ProgressState previousState;
    ProgressState currentState
    {
        get;
        set
        {
            previousState = field;
            field = value;
        }
    }
    CountdownData[] countdownData = [];
    double lastTickSongTime;
    float overlayDuration;
    Interaction? countdownNextInteraction;
    int countdownTilesTapped, scoresReported;

    public bool IsComplete => currentState == ProgressState.Complete;
    public override bool BlockOtherBehaviours() => !IsComplete;
    /// <summary>
    /// Only notes that the player handles are counted. A missed note is skipped, so the countdown
    /// goes on for one note more.
    /// </summary>
    bool IsCountdownComplete => countdownTilesTapped >= Ftue.gameplayCountdownNumTiles;

    [Inject]
    void PrepareCountdown()
    {
        overlayDuration = beatmapPlayer.BeatIndexToSeconds * Ftue.gameplayFirstSongInteractiveOverlayBeats;
        countdownData = CreateCountdown(Ftue, beatmapPlayer.BeatIndexToSeconds);
    }

    /// <summary>Returns the countdown's texts in reverse order: the text that is shown last comes first.</summary>
    public static CountdownData[] CreateCountdown(FtueConfig ftue, float secondsPerBeat) =>
        [.. countdownTexts.Take(ftue.gameplayCountdownMaxCount + 1).Select((text, i) => new CountdownData(
            ftue.gameplayCountdownTimeOffset + secondsPerBeat * (i * ftue.gameplayCountdownNumBeats)
                + (i == 0 ? ftue.gameplayCountdownTapNowTimeOffset : 0), text))];

    public override void StateChanged(GameControllerStateChangedEvent evt, bool isBlockedByOtherBehaviour)
    {
        switch (currentState, evt.NewState)
        {
            case (ProgressState.WaitingForStart, GameControllerState.WaitingForStart):
                ShowOverlay(fast: false);
                overlay.ShowTextInstruction(TextInstruction.FirstPlay_WaitForIt, hideAllOthers: true);
                gameBehaviourOptions.BlockAndStop = true;
                gameBehaviourOptions.FailOnWrongTap = false;
                currentState = ProgressState.WaitingForPause;
                break;
            case (ProgressState.WaitingForPause, GameControllerState.WaitingForInputOnInteractions):
                overlay.ShowTextInstruction(TextInstruction.Countdown_TapNow, hideAllOthers: true);
                currentState = ProgressState.WaitingForTap;
                break;
            case (ProgressState.WaitingForTap, GameControllerState.Playing):
                BeginCountdown();
                break;
        }
    }

    void BeginCountdown()
    {
        overlay.HideTextInstructions();
        currentState = ProgressState.WaitingForHideOverlay;
        // The state event carries no song time, so the search starts from the time of the last
        // Tick. The note that was just tapped is left out because it is being handled.
        countdownNextInteraction = FindNextAfter(lastTickSongTime);
    }

    public override void ScoreRecorded(ScoreRecordedEvent evt, bool isBlockedByOtherBehaviour)
    {
        // The number is raised only when a hit is reported, so the reported hits are numbered from
        // 0 without gaps.
        if (!isBlockedByOtherBehaviour && !IsCountdownComplete) analytics.TrackTutorialHit(scoresReported++, evt.ScoreType);
    }

    public override void Debug_PrintOutState() => Logger.InfoCh(GameBehaviourController.Channel,
        $"currentState: {currentState}, previousState: {previousState}, {OverlayState}, "
        + $"countdownNextInteractionIndex: {countdownNextInteraction?.Info.Id ?? -1}, countdownTilesTapped: {countdownTilesTapped}");

    public override void Tick(InteractionSnapshotData evt, bool isBlockedByOtherBehaviour)
    {
        // Must be set before anything below, because BeginCountdown and CountDown search for the
        // next note from this time.
        lastTickSongTime = evt.SongTime;
        // If the player hits the first note in time, the song needn't pause.
        if (currentState == ProgressState.WaitingForPause && gameInteractionController.Interactions is [{ IsBeingHandled: true }, ..])
            BeginCountdown();
        else if (currentState == ProgressState.WaitingForHideOverlay)
        {
            overlayCountdown += evt.DeltaTime;
            // Both conditions are needed: the overlay stays past its duration while there are
            // still notes to count down to.
            if (overlayCountdown > overlayDuration && IsCountdownComplete)
            {
                HideOverlay();
                currentState = ProgressState.Complete;
            }
        }

        // Without a positive DeltaTime the song isn't moving, so the text on the screen is left as
        // it is.
        if (IsCountdownComplete || evt.DeltaTime <= 0 || countdownNextInteraction is not { } next) return;
        if (next.IsBeingHandled)
        {
            overlay.HideTextInstructions();
            countdownTilesTapped++;
            countdownNextInteraction = FindNextAfter(evt.SongTime);
        }
        else CountDown(next.Info.StartExecuteTime - evt.SongTime);
    }

    /// <summary>
    /// Returns the first note in list order that starts later than songTime and isn't being
    /// handled, or null if there is none. With null, Tick skips the countdown.
    /// </summary>
    Interaction? FindNextAfter(double songTime)
    {
        foreach (var note in gameInteractionController.Interactions)
            if (!note.IsBeingHandled && note.Info.StartExecuteTime > songTime) return note;
        return null;
    }

    void CountDown(double secondsToNote)
    {
        // The time left turns negative once the note's start has passed. With a multiple of 0.5
        // and beats of 0.5 seconds, the note is given up 0.25 seconds after its start.
        if (secondsToNote <= -Ftue.gameplayCountdownMissBeatMultiple * beatmapPlayer.BeatIndexToSeconds)
        {
            overlay.HideTextInstructions();
            // The note was missed, so the next countdown leads to the note after it.
            countdownNextInteraction = FindNextAfter(lastTickSongTime);
            return;
        }
        // The first entry that isn't below the time left wins, which is why the shortest time has
        // to come first. With entries at 0, 0.5 and 1 seconds and 0.7 seconds left, the first two
        // are passed over and Countdown_2 is shown. If the note is further away than every entry,
        // the text doesn't change.
        foreach (var text in countdownData)
        {
            if (secondsToNote > text.SongTime) continue;
            overlay.ShowTextInstruction(text.TextToShow, hideAllOthers: true);
            return;
        }
    }
}

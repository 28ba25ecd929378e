/*
 * Advances the visible track by one frame, with the play's state deciding which parts move. Tick
 * hands the same song time to each part, so that they agree on where the notes are. The streak
 * display and the beat lines are ticked in every state, before the state is looked at.
 */
namespace Kestrine.Play.Flow;

/// <summary>
/// Moves the track and everything on it to the current song time. Notes that the player hasn't hit in time become misses.
/// </summary>
public sealed class TrackMotion(
    PlayProgress progress, TrackViewBendyRhythmGame trackView, TrackBeatLineView beatLines, TrackAccuracyTargetRhythmGame accuracyTarget,
    GameInteractionController notes, IntroNotes intro, Misses misses, StreakAnnouncer streak)
{
    public void Tick(double songTime)
    {
        streak.Tick();
        beatLines.Tick(songTime);

        switch (progress.State)
        {
            case GameControllerState.TutorialPopups or GameControllerState.SongIntro:
                trackView.Tick(songTime);
                accuracyTarget.Tick(songTime);
                intro.TickIntroInteractionVisuals(songTime);
                break;
            case GameControllerState.WaitingForStart:
                trackView.Tick(songTime);
                intro.TickIntroInteractionVisuals(songTime);
                break;
            case GameControllerState.Playing:
                trackView.Tick(songTime);
                // Misses are ticked before the notes' own logic, and the notes' visuals come after
                // both, when this frame's outcome is settled.
                misses.TickMissedInteractions(songTime);
                accuracyTarget.Tick(songTime);
                notes.TickLogic(songTime);
                notes.TickVisuals(songTime);
                intro.TickIntroInteractionVisuals(songTime);
                break;
            // The track view and the misses are left out here, so this method turns no note into a
            // miss during a pause.
            case GameControllerState.Paused:
                notes.TickVisuals(songTime);
                break;
            case GameControllerState.WaitingForInputOnInteractions or GameControllerState.Failed or GameControllerState.RewindForMiss
                or GameControllerState.SongCompleteWaitingForResults:
                trackView.Tick(songTime);
                misses.TickMissedInteractions(songTime);
                notes.TickVisuals(songTime);
                break;
        }
    }
}

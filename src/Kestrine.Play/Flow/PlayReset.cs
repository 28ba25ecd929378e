using System.Collections;

namespace Kestrine.Play.Flow;

/// <summary>Resets everything that depends on the song's notes, so that the song can begin again.</summary>
public sealed class PlayReset(
    BeatmapInstance beatmapInstance, BeatmapInstanceSetupCreator beatmapInstanceSetupCreator, BeatmapPlayer beatmapPlayer,
    GameSetup gameSetup, MutatorController mutators, RhythmGameTotaliserEventTilesSystem totaliserEventTilesSystem,
    GameInteractionController notes, VisibleInteractions visibleInteractions, IInteractionVisualFactory visualFactory, NoteTouches touches,
    NoteOutcomes outcomes, Misses misses, WaitingSong waitingSong, GameScoring gameScoring, StreakAnnouncer streak,
    TrackBeatLineView beatLines, IntroNotes intro, RhythmGameHUD hud, RhythmGameAsset rhythmGameAsset)
{
    /// <summary>Restarts the song. This counts as a new play.</summary>
    public IEnumerator Restart(bool showIntro)
    {
        intro.IntroEnabled = showIntro;
        beatmapInstance.SetupWithBeatmap(gameSetup.BeatMap, gameSetup.BeatmapOverrideTemplate,
            beatmapInstanceSetupCreator.CreateBeatmapInstanceSetup(gameSetup.BeatMap));
        beatmapPlayer.Reset();
        misses.ResetMissedInteractions();
        misses.ResetFailState();
        RebuildInteractions();

        // The results screen may have hidden the stage.
        rhythmGameAsset.IsStageVisible = true;
        yield return hud.Reset(showIntro);
        if (!hud) yield break;
        hud.Hide();
        hud.EnableRestartButton = !showIntro;

        gameSetup.GenerateNewPlayId();
        totaliserEventTilesSystem.Reset();
        ResetScore();
    }

    /// <summary>Creates the notes again, after the chart has changed or for another try.</summary>
    public void RebuildInteractions()
    {
        beatmapInstance.Refresh();
        mutators.RebuildMutators();
        visibleInteractions.Notes.Clear();
        notes.CreateInteractions();
        gameScoring.InteractionsChanged(notes.Interactions);
        touches.ResetInputListener();
        gameScoring.ResetScore();
        hud.MarkScoreDirtyForNextFrame();
        outcomes.ResetCompletedInteractions();
        waitingSong.Reset();
        beatLines.Reset();
        visualFactory.UpdateVisualChangesForInteractions(notes.Interactions);
    }

    /// <summary>Resets the score, the streak and everything that depends on the streak, when a play begins.</summary>
    public void ResetScore()
    {
        gameScoring.ResetScore();
        hud.MarkScoreDirtyForNextFrame();
        streak.Reset();
    }
}
